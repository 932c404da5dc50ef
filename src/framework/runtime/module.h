/*
 * Declares the one call that registers the fight runtime's classes.
 */
#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeFightRuntime(Engine::ClassRegistry& registry);
