/*
 * Passes one registry to the describing functions of both subfolders in turn.
 */
#include "data/module.h"

void DescribeData(Engine::ClassRegistry& registry) {
  DescribeServerTables(registry);
  DescribeTables(registry);
}
