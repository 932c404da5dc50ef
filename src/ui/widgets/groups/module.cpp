#include "ui/widgets/module.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "ui/widgets/groups/MVUIButtonGroup.h"
#include "ui/widgets/groups/MVUIGrid.h"
#include "ui/widgets/groups/MVUIList.h"
#include "ui/widgets/groups/MVUIReward.h"
#include "ui/widgets/groups/MVUISlider.h"
#include "ui/widgets/groups/MVUITabGroup.h"
#include "ui/widgets/groups/TabGroup.h"
#include "ui/widgets/status/MVUIStatus.h"

using Engine::DescribeFields;
using Engine::Node;
using Engine::Pick;
using Engine::TypeInfo;

namespace {

template <class Group>
void DescribeNodeTabs(TypeInfo<Group>& type) {
  type.template Field<&Group::m_tab>("m_tab")
      .template Method<Pick<void(Node*) const>(&Group::SetTab)>("SetTab")
      .template Method<Pick<void(std::string_view) const>(&Group::SetTab)>("SetTab");
}

}  // namespace

void MVUITabGroup::Describe(TypeInfo<MVUITabGroup>& type) {
  using T = MVUITabGroup;
  type.Base<Component>().Property<&T::ActiveTabName>("ActiveTabName");
  DescribeFields<&T::UseMoveActive, &T::tabList, &T::editorActiveTabName>(type);
}

void MVUIAnimatedTabGroup::Describe(TypeInfo<MVUIAnimatedTabGroup>& type) {
  type.Base<MVUITabGroup>().Field<&MVUIAnimatedTabGroup::animDuration>("animDuration");
}

void MVUIAlphaTabGroup::Describe(TypeInfo<MVUIAlphaTabGroup>& type) {
  type.Base<MVUIAnimatedTabGroup>().Field<&MVUIAlphaTabGroup::m_canvasGroupList>("_canvasGroupList").Hidden();
}

void TabGroup::Describe(TypeInfo<TabGroup>& type) {
  type.Constructor<>()
      .Method<&TabGroup::AddTab>("AddTab")
      .Method<&TabGroup::DelTab>("DelTab")
      .Method<&TabGroup::DelAll>("DelAll");
  DescribeNodeTabs(type);
}

void TabGroupGameobject::Describe(TypeInfo<TabGroupGameobject>& type) {
  DescribeNodeTabs(type.Base<Component>());
}

void MVUIToggledComponents::Describe(TypeInfo<MVUIToggledComponents>& type) {
  type.Base<Component>();
  DescribeFields<&MVUIToggledComponents::activate, &MVUIToggledComponents::deactivate>(type);
}

void MVUISlider::Describe(TypeInfo<MVUISlider>& type) {
  using S = MVUISlider;
  type.Base<Component>();
  DescribeFields<&S::background, &S::foreground, &S::thumb, &S::direction, &S::m_value, &S::foregroundSize>(type);
  type.Property<&S::Value, &S::SetValue>("Value")
      .Method<&S::Init>("Init")
      .Method<&S::IsHorizontal>("IsHorizontal")
      .Method<&S::SetSubmitCallback>("SetSubmitCallback")
      .Method<&S::SetChangeCallback>("SetChangeCallback")
      .Method<&S::SetOnAllChange>("SetOnAllChange");
}

void DescribeWidgetGroups(Engine::ClassRegistry& registry) {
  registry.Add<MVUITabGroup>();
  registry.Add<MVUIAnimatedTabGroup>();
  registry.Add<MVUIAlphaTabGroup>();
  registry.Add<TabGroup>();
  registry.Add<TabGroupGameobject>();
  registry.Add<MVUIToggledComponents>();
  registry.Add<MVUISlider>();
}
