/*
 * Registers the developer tools' classes by running each part's function in turn.
 */
#include "devtools/module.h"

void DescribeDevTools(Engine::ClassRegistry& registry) {
  DescribeOverlays(registry);
  DescribeStatistics(registry);
  DescribeGizmos(registry);
  DescribeGraphEditor(registry);
  DescribeTestPanels(registry);
  DescribeSceneTools(registry);
}
