#include "worldmap/module.h"

void DescribeWorldMap(Engine::ClassRegistry& registry) {
  DescribeWorldFog(registry);
  DescribeWorldMarches(registry);
  DescribeWorldLooks(registry);
  DescribeWorldEffects(registry);
  DescribeWorldMath(registry);
  DescribeWorldPasses(registry);
  DescribeWorldMapHelpers(registry);
  DescribeWorldView(registry);
}
