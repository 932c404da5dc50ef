/*
 * Registers the list widgets' constructors, fields, states, properties and methods with the
 * engine's type system. Each Describe fills the TypeInfo of its own class through chained calls,
 * and DescribeWidgetList adds the classes to the registry. State, Property and Method take a
 * string as the registered name, which need not match the C++ name: SetLayoutManager is reached as
 * the setter of "layoutManager". A class that derives from another one names it with Base.
 */
#include "ui/widgets/module.h"

#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "ui/widgets/AnimCurve.h"
#include "ui/widgets/list/MVUIListView.h"

using Engine::DescribeFields;
using Engine::Node;
using Engine::Pick;
using Engine::TypeInfo;

void AnimCurve::Describe(TypeInfo<AnimCurve>& type) {
  type.Base<Component>().Field<&AnimCurve::curve>("curve");
}

void RectVector::Describe(TypeInfo<RectVector>& type) {
  // Two ways to build one: empty, or from four floats.
  type.Constructor<>().Constructor<float, float, float, float>();
  DescribeFields<&RectVector::left, &RectVector::right, &RectVector::top, &RectVector::bottom>(type);
}

void EditorItem::Describe(TypeInfo<EditorItem>& type) {
  type.Constructor<>().Constructor<std::string, int32_t>();
  DescribeFields<&EditorItem::name, &EditorItem::num>(type);
}

void IListViewLayout::Describe(TypeInfo<IListViewLayout>& type) {
  using L = IListViewLayout;
  // MaxWidth gets a getter and no setter here. No constructor is registered either, unlike for the
  // two layouts below, which name this class as their base.
  type.State<&L::maxColumn>("maxColumn")
      .State<&L::autoShrinkWidth>("autoShrinkWidth")
      .Property<&L::MaxWidth>("MaxWidth")
      .Method<&L::GetTotalSize>("GetTotalSize");
}

void ListViewFlowLayout::Describe(TypeInfo<ListViewFlowLayout>& type) {
  type.Base<IListViewLayout>().Constructor<>();
}

void ListViewHorizontalLayout::Describe(TypeInfo<ListViewHorizontalLayout>& type) {
  type.Base<IListViewLayout>().Constructor<>();
}

void MVUIListViewAnim::Describe(TypeInfo<MVUIListViewAnim>& type) {
  using A = MVUIListViewAnim;
  // This base has no constructor registered; MVUIListViewAnimDefault below has one.
  DescribeFields<&A::direction, &A::viewTrans, &A::contentTrans, &A::horizontalRevert, &A::verticalRevert>(type);
}

void MVUIListViewAnimDefault::Describe(TypeInfo<MVUIListViewAnimDefault>& type) {
  type.Base<MVUIListViewAnim>().Constructor<>();
  DescribeFields<&MVUIListViewAnimDefault::horizontalAnimDelay, &MVUIListViewAnimDefault::maxAnimIdx>(type);
}

void MVUIListView::Describe(TypeInfo<MVUIListView>& type) {
  using L = MVUIListView;
  type.Base<MVUIScrollView>();
  DescribeFields<&L::UseMoveActive, &L::padding, &L::AutoShrinkWidth, &L::AutoShrinkHeight, &L::MaxColumn,
                 &L::AutoScroll, &L::originSize, &L::itemPrefix, &L::editorItemList>(type);
  // Of the properties, layoutManager has both a getter and a setter, while ContentWidth and
  // ContentHeight have a getter alone.
  type.State<&L::newAnim>("newAnim")
      .State<&L::addAnim>("addAnim")
      .State<&L::moveAnim>("moveAnim")
      .State<&L::removeAnim>("removeAnim")
      .Property<&L::LayoutManager, &L::SetLayoutManager>("layoutManager")
      .Property<&L::ContentWidth>("ContentWidth")
      .Property<&L::ContentHeight>("ContentHeight");
  // Pick selects one overload of UpdateView by its signature. Each Defaults belongs to the Method
  // just before it: UpdateItemByIndex, for instance, gets -1 and "". A pointer to a member
  // function carries no default arguments, so they are spelled out here, and a change to those in
  // the class declaration does not reach this list.
  type.Method<Pick<void(bool, bool)>(&L::UpdateView)>("UpdateView")
      .Method<&L::AddSetItemFunc>("AddSetItemFunc")
      .Method<&L::AddItems>("AddItems")
      .Defaults(nullptr, nullptr)
      .Method<&L::AddExtraItems>("AddExtraItems")
      .Defaults(nullptr, nullptr)
      .Method<&L::AddItemsByIndex>("AddItemsByIndex")
      .Defaults(nullptr, nullptr)
      .Method<&L::AddItemsByIndexOneType>("AddItemsByIndexOneType")
      .Defaults(nullptr, nullptr)
      .Method<&L::AddExtraItemsByIndex>("AddExtraItemsByIndex")
      .Defaults(nullptr, nullptr)
      .Method<&L::UpdateItem>("UpdateItem")
      .Defaults(nullptr, nullptr)
      .Method<&L::UpdateItemByIndex>("UpdateItemByIndex")
      .Defaults(-1, "")
      .Method<&L::ReplaceItems>("ReplaceItems")
      .Defaults(nullptr, nullptr)
      .Method<&L::ReplaceItemsByIndex>("ReplaceItemsByIndex")
      .Defaults(nullptr, nullptr)
      .Method<&L::RemoveItems>("RemoveItems")
      .Method<&L::RestoreItem>("RestoreItem")
      .Method<&L::GetIdxList>("GetIdxList")
      .Method<&L::SetItemAlpha>("SetItemAlpha")
      .Method<&L::SetReuseByHash>("SetReuseByHash");
  // PreviewTrans is registered twice under one name, once for a node and once for a text, so the
  // first parameter tells the two apart. Neither gets defaults, unlike PreviewIndex, which has
  // three.
  type.Method<&L::PreviewIndex>("PreviewIndex")
      .Defaults(nullptr, Vector2(), -1.0f)
      .Method<Pick<bool(Node*, bool, Action, Vector2)>(&L::PreviewTrans)>("PreviewTrans")
      .Method<Pick<bool(std::string_view, bool, Action, Vector2)>(&L::PreviewTrans)>("PreviewTrans")
      .Method<&L::IsPreviewIndex>("IsPreviewIndex")
      .Defaults(Vector2())
      .Method<&L::SetDragInViewCallback>("SetDragInViewCallback");
  type.Method<&L::InitAnim>("InitAnim")
      .Method<&L::SetHorizontalAnimValue>("SetHorizontalAnimValue")
      .Method<&L::AddUIRecycleListener>("AddUIRecycleListener")
      .Method<&L::RemoveUIRecycleListener>("RemoveUIRecycleListener")
      .Method<&L::SetEditorItems>("SetEditorItems")
      .Method<&L::AlignTemplateItem>("AlignTemplateItem")
      .Method<&L::UseEditorValue>("UseEditorValue")
      .Method<&L::TestSetItem>("TestSetItem");
}

// The bases that are described above come before the classes that name them: IListViewLayout
// before its two layouts, MVUIListViewAnim before its default. A new class needs its line here as
// well as its Describe.
void DescribeWidgetList(Engine::ClassRegistry& registry) {
  registry.Add<AnimCurve>();
  registry.Add<RectVector>();
  registry.Add<EditorItem>();
  registry.Add<IListViewLayout>();
  registry.Add<ListViewFlowLayout>();
  registry.Add<ListViewHorizontalLayout>();
  registry.Add<MVUIListViewAnim>();
  registry.Add<MVUIListViewAnimDefault>();
  registry.Add<MVUIListView>();
}
