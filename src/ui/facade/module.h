/*
 * Declares the function that adds the facade's script table to a class registry.
 */
#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeUiFacade(Engine::ClassRegistry& registry);
