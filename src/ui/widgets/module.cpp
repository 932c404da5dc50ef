/*
 * Passes one registry through the registration of each widget folder in turn; a new folder needs
 * its call here, or DescribeWidgets leaves its classes out.
 */
#include "ui/widgets/module.h"

void DescribeWidgets(Engine::ClassRegistry& registry) {
  DescribeWidgetTexts(registry);
  DescribeWidgetHud(registry);
  DescribeWidgetPictures(registry);
  DescribeOlderWindows(registry);
  DescribeWidgetEffects(registry);
  DescribeWidgetBars(registry);
  DescribeWidgetPool(registry);
  DescribeWidgetLayout(registry);
  DescribeWidgetWindows(registry);
  DescribeWidgetPointer(registry);
  DescribeWidgetScroll(registry);
  DescribeWidgetList(registry);
  DescribeWidgetGroups(registry);
  DescribeWidgetStatus(registry);
}
