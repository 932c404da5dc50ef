/*
 * Describes the group widgets to the engine's type registry, so that their fields, properties and
 * methods can be reached by name. Each Describe fills the TypeInfo of its own class by chained
 * calls, and DescribeWidgetGroups adds the classes to the registry. The strings are the names seen
 * from outside, so renaming a C++ member need not change them, while changing a string breaks
 * whoever uses it.
 */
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

// Serves TabGroup and TabGroupGameobject, which have the same m_tab and SetTab members but no
// common base that declares them. SetTab is overloaded, so its plain address would be ambiguous
// and Pick names the signature. Both overloads are registered under one name, one for a node and
// one for a string.
template <class Group>
void DescribeNodeTabs(TypeInfo<Group>& type) {
  type.template Field<&Group::m_tab>("m_tab")
      .template Method<Pick<void(Node*) const>(&Group::SetTab)>("SetTab")
      .template Method<Pick<void(std::string_view) const>(&Group::SetTab)>("SetTab");
}

}  // namespace

void MVUIList::Describe(TypeInfo<MVUIList>& type) {
  using L = MVUIList;
  type.Base<Component>();
  DescribeFields<&L::UseMoveActive, &L::objectPanel, &L::autoShrinkWidth, &L::originWidth, &L::itemPrefix,
                 &L::editorItemList>(type);
  // The order in this chain matters: Defaults stands right after the method whose arguments it is
  // for, so a new method must not be put between the two.
  type.Method<&L::UpdateView>("UpdateView")
      .Method<&L::AddItems>("AddItems")
      .Defaults(nullptr)
      .Method<&L::AddItemsByIndex>("AddItemsByIndex")
      .Method<&L::AddItemsByIndexOneType>("AddItemsByIndexOneType")
      .Method<&L::AddSetItemFunc>("AddSetItemFunc")
      .Method<&L::RestoreItem>("RestoreItem")
      .Method<&L::SetEditorItems>("SetEditorItems")
      .Method<&L::UseEditorValue>("UseEditorValue");
}

void MVUIGrid::Describe(TypeInfo<MVUIGrid>& type) {
  using G = MVUIGrid;
  type.Base<Component>();
  DescribeFields<&G::m_col_style, &G::minRowHeight, &G::rowVerticalPadding, &G::objPanel, &G::columnNum>(type);
  // These two go through Field because their outside names differ from the member names:
  // m_highlightRow becomes "_highlightRow". Hidden is repeated since it belongs to the one field
  // before it.
  type.Field<&G::m_highlightRow>("_highlightRow").Hidden().Field<&G::m_editorRowNum>("_editorRowNum").Hidden();
  // HighlightRow is given a single accessor, unlike SelectBtn of the button groups, which has a
  // getter and a setter.
  type.Property<&G::HighlightRow>("HighlightRow")
      .Method<&G::AddSetItemFunc>("AddSetItemFunc")
      .Method<&G::AddAdaptItemFunc>("AddAdaptItemFunc")
      .Method<&G::AddItems>("AddItems")
      .Defaults(nullptr, nullptr)
      .Method<&G::AddItemsByIndex>("AddItemsByIndex")
      .Method<&G::AddItemsByIndexOneType>("AddItemsByIndexOneType")
      .Defaults(-1)
      .Method<&G::UpdateView>("UpdateView")
      .Defaults(-1)
      .Method<&G::SetEditorValue>("SetEditorValue")
      .Method<&G::UseEditorValue>("UseEditorValue");
}

void MVUITabGroup::Describe(TypeInfo<MVUITabGroup>& type) {
  using T = MVUITabGroup;
  // ActiveTabName has a getter only, so the name cannot be set past the switch that belongs to it.
  // The homes are registered, though hidden, because a saved or copied group needs them to bring
  // back tabs that were moved away.
  type.Base<Component>().Property<&T::ActiveTabName>("ActiveTabName").Field<&T::m_homes>("homes").Hidden();
  DescribeFields<&T::UseMoveActive, &T::tabList, &T::editorActiveTabName>(type);
}

void MVUIAnimatedTabGroup::Describe(TypeInfo<MVUIAnimatedTabGroup>& type) {
  // Naming MVUITabGroup as the base brings in its fields, so only the duration is added here.
  type.Base<MVUITabGroup>().Field<&MVUIAnimatedTabGroup::animDuration>("animDuration");
}

void MVUIAlphaTabGroup::Describe(TypeInfo<MVUIAlphaTabGroup>& type) {
  // The list is registered under a name of its own and hidden, as it follows tabList and is
  // refilled by CanvasGroups.
  type.Base<MVUIAnimatedTabGroup>().Field<&MVUIAlphaTabGroup::m_canvasGroupList>("_canvasGroupList").Hidden();
}

void MVUIButtonGroup::Describe(TypeInfo<MVUIButtonGroup>& type) {
  using B = MVUIButtonGroup;
  // Registered with a getter and a setter, so assigning the property goes through SetSelectButton.
  type.Base<Component>().Property<&B::SelectBtn, &B::SetSelectButton>("SelectBtn");
  DescribeFields<&B::UseMoveActive, &B::buttonList>(type);
}

void MVUIButtonGroup2::Describe(TypeInfo<MVUIButtonGroup2>& type) {
  using B = MVUIButtonGroup2;
  type.Base<Component>().Property<&B::SelectBtn, &B::SetSelectButton>("SelectBtn").Method<&B::SetItem>("SetItem");
  DescribeFields<&B::dir, &B::expand, &B::buttonList, &B::isStatic, &B::itemStr>(type);
}

void TabGroup::Describe(TypeInfo<TabGroup>& type) {
  // TabGroup is a plain value and no component, so it gets a constructor where the other classes
  // name a base.
  type.Constructor<>()
      .Method<&TabGroup::AddTab>("AddTab")
      .Method<&TabGroup::DelTab>("DelTab")
      .Method<&TabGroup::DelAll>("DelAll");
  DescribeNodeTabs(type);
}

void TabGroupGameobject::Describe(TypeInfo<TabGroupGameobject>& type) {
  // Base returns the same type description, which is why it can be passed straight on. Unlike
  // TabGroup, this class offers no methods to add or remove nodes.
  DescribeNodeTabs(type.Base<Component>());
}

void MVUIToggledComponents::Describe(TypeInfo<MVUIToggledComponents>& type) {
  type.Base<Component>();
  DescribeFields<&MVUIToggledComponents::activate, &MVUIToggledComponents::deactivate>(type);
}

void MVUISlider::Describe(TypeInfo<MVUISlider>& type) {
  using S = MVUISlider;
  type.Base<Component>();
  // m_value is described as a field beside the Value property below; only the property goes
  // through SetValue.
  DescribeFields<&S::background, &S::foreground, &S::thumb, &S::direction, &S::m_value, &S::foregroundSize>(type);
  type.Property<&S::Value, &S::SetValue>("Value")
      .Method<&S::Init>("Init")
      .Method<&S::IsHorizontal>("IsHorizontal")
      .Method<&S::SetSubmitCallback>("SetSubmitCallback")
      .Method<&S::SetChangeCallback>("SetChangeCallback")
      .Method<&S::SetOnAllChange>("SetOnAllChange");
}

void MVUIReward::Describe(TypeInfo<MVUIReward>& type) {
  // The two defaults belong to UpdateView, the method right before them.
  type.Base<Component>()
      .Field<&MVUIReward::editorRewardStyle>("editorRewardStyle")
      .Method<&MVUIReward::UpdateView>("UpdateView")
      .Defaults(nullptr, nullptr)
      .Method<&MVUIReward::OnHandleClick>("OnHandleClick")
      .Method<&MVUIReward::UseEditorValue>("UseEditorValue")
      .Method<&MVUIReward::UnInit>("UnInit");
}

// Adds the classes one by one. The three tab groups stand in the order of their inheritance, each
// after its base. A new widget group needs a line here as well as its Describe.
void DescribeWidgetGroups(Engine::ClassRegistry& registry) {
  registry.Add<MVUIList>();
  registry.Add<MVUIGrid>();
  registry.Add<MVUITabGroup>();
  registry.Add<MVUIAnimatedTabGroup>();
  registry.Add<MVUIAlphaTabGroup>();
  registry.Add<MVUIButtonGroup>();
  registry.Add<MVUIButtonGroup2>();
  registry.Add<TabGroup>();
  registry.Add<TabGroupGameobject>();
  registry.Add<MVUIToggledComponents>();
  registry.Add<MVUISlider>();
  registry.Add<MVUIReward>();
}
