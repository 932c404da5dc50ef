/*
 * Registers the city's classes by passing one registry to each subfolder's function.
 */
#include "city/module.h"

void DescribeCity(Engine::ClassRegistry& registry) {
  DescribeCityPaths(registry);
  DescribeCityWalkers(registry);
  DescribeCityPeople(registry);
  DescribeCityInput(registry);
  DescribeCityCells(registry);
  DescribeCityScene(registry);
}
