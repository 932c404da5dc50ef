/*
 * Fills one registry with the startup classes, windows before the menu that builds on them.
 */
#include "startup/module.h"

void DescribeStartup(Engine::ClassRegistry& registry) {
  DescribeStartupWindows(registry);
  DescribeDebugMenu(registry);
  DescribeLoading(registry);
}
