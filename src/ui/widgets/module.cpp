#include "ui/widgets/module.h"

void DescribeWidgets(Engine::ClassRegistry& registry) {
  DescribeWidgetLayout(registry);
}
