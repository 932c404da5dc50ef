#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeCity(Engine::ClassRegistry& registry);

// The parts of it, each in its subfolder.
void DescribeCityPaths(Engine::ClassRegistry& registry);
void DescribeCityWalkers(Engine::ClassRegistry& registry);
