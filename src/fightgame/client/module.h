/*
 * Declares the single call that describes the fight client's classes.
 */
#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeFightClient(Engine::ClassRegistry& registry);
