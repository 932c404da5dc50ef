/*
 * Describes the bar as a slider with four fields of its own, and adds the class to the registry it
 * is given.
 */
#include "ui/widgets/module.h"

#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "ui/widgets/bars/MVUIProgressBar.h"

void MVUIProgressBar::Describe(Engine::TypeInfo<MVUIProgressBar>& type) {
  using B = MVUIProgressBar;
  type.Base<Engine::Slider>();
  Engine::DescribeFields<&B::slideArea, &B::background, &B::onSubmit, &B::onClick>(type);
}

void DescribeWidgetBars(Engine::ClassRegistry& registry) {
  registry.Add<MVUIProgressBar>();
}
