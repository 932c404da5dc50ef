/*
 * Declares the one function that describes the fight configuration to a class registry.
 */
#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeFightConfig(Engine::ClassRegistry& registry);
