/*
 * Registers the classes of the legacy UI by passing one registry to each folder's function in
 * turn.
 */
#include "ui/legacy/module.h"

void DescribeLegacyUi(Engine::ClassRegistry& registry) {
  DescribeLegacyScroll(registry);
  DescribeLegacyList(registry);
  DescribeLegacyWidgets(registry);
  DescribeLegacyMotion(registry);
  DescribeLegacyXml(registry);
  DescribeLegacyHandles(registry);
  DescribeLegacyBars(registry);
  DescribeLegacyText(registry);
}
