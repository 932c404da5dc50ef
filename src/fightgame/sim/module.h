/*
 * Lets other modules register the simulation's types with one call.
 */
#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeFightSimulation(Engine::ClassRegistry& registry);
