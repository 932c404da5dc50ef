#include "ui/widgets/module.h"

void DescribeWidgets(Engine::ClassRegistry& registry) {
  DescribeWidgetBars(registry);
  DescribeWidgetPool(registry);
  DescribeWidgetLayout(registry);
}
