/*
 * Declares the one call that registers the UI root's types.
 */
#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeUiRoot(Engine::ClassRegistry& registry);
