/*
 * Describes the world map to a registry by handing it to ten folder functions, one after the
 * other.
 */
#include "worldmap/module.h"

void DescribeWorldMap(Engine::ClassRegistry& registry) {
  DescribeWorldFog(registry);
  DescribeWorldMasks(registry);
  DescribeWorldBorders(registry);
  DescribeWorldMarches(registry);
  DescribeWorldLooks(registry);
  DescribeWorldEffects(registry);
  DescribeWorldMath(registry);
  DescribeWorldPasses(registry);
  DescribeWorldMapHelpers(registry);
  DescribeWorldView(registry);
}
