/*
 * Declares the single entry point that registers the fight view's classes.
 */
#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeFightView(Engine::ClassRegistry& registry);
