/*
 * Hands one registry in turn to nine describing functions, in alphabetical order of their names.
 */
#include "core/module.h"

void DescribeCore(Engine::ClassRegistry& registry) {
  DescribeAccount(registry);
  DescribeBus(registry);
  DescribeCipher(registry);
  DescribeClocks(registry);
  DescribeDevices(registry);
  DescribeFiles(registry);
  DescribeJson(registry);
  DescribeLua(registry);
  DescribeSettings(registry);
}
