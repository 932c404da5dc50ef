/*
 * Registers the asset classes by passing one registry through the describe function of each
 * folder.
 */
#include "assets/module.h"

void DescribeAssets(Engine::ClassRegistry& registry) {
  DescribeAssetFiles(registry);
  DescribeAssetUpdate(registry);
  DescribeAssetPools(registry);
  DescribeAssetResources(registry);
  DescribeOlderLoaders(registry);
  DescribeAssetBundles(registry);
  DescribeAudio(registry);
}
