/*
 * Declares DescribeCity, which registers the city's classes, and the six functions it calls in
 * turn with the same registry, one for each subfolder.
 */
#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeCity(Engine::ClassRegistry& registry);

// The parts of it, each in its subfolder.
void DescribeCityPaths(Engine::ClassRegistry& registry);
void DescribeCityWalkers(Engine::ClassRegistry& registry);
void DescribeCityPeople(Engine::ClassRegistry& registry);
void DescribeCityInput(Engine::ClassRegistry& registry);
void DescribeCityCells(Engine::ClassRegistry& registry);
void DescribeCityScene(Engine::ClassRegistry& registry);
