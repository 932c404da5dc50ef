#include "worldmap/module.h"

void DescribeWorldMap(Engine::ClassRegistry& registry) {
  DescribeWorldLooks(registry);
  DescribeWorldEffects(registry);
}
