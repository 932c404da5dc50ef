/*
 * Registers the net types for scripts, one subfolder after another.
 */
#include "net/module.h"

void DescribeNet(Engine::ClassRegistry& registry) {
  DescribeProtocol(registry);
  DescribeTransport(registry);
  DescribeDriver(registry);
  DescribeSelection(registry);
  DescribeHttp(registry);
  DescribeLegacy(registry);
}
