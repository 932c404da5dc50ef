#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeStartup(Engine::ClassRegistry& registry);

// The parts of it, each in its subfolder.
void DescribeStartupWindows(Engine::ClassRegistry& registry);
void DescribeDebugMenu(Engine::ClassRegistry& registry);
void DescribeLoading(Engine::ClassRegistry& registry);
