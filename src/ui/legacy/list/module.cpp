/*
 * Tells the script side which operations the two list views offer. Most of them belong to the
 * VirtualList inside a view, so Forward wraps each in a static function that takes the view first
 * and passes the call on to List(). DescribeListOperations registers this common set for both
 * views, and several entries share a name to accept different arguments. DescribeLegacyList adds
 * the views and the depth image types to the registry.
 */
#include "ui/legacy/module.h"

#include "engine/values/TypeInfo.h"
#include "ui/legacy/list/MVImgDepth.h"
#include "ui/legacy/list/MVListView.h"

using Engine::TypeInfo;
using Engine::Value;
using Engine::Vector2;
using Legacy::VirtualList;

namespace {

// An operation of the list as one of the view that holds it.
template <class View, auto Operation>
struct OfList;

template <class View, class Result, class... Args, Result (VirtualList::*Operation)(Args...)>
struct OfList<View, Operation> {
  static Result Call(View& view, Args... args) { return (view.List().*Operation)(std::forward<Args>(args)...); }
};

// A pointer to a const method has a type of its own, so queries such as GetIdxList need this
// second form.
template <class View, class Result, class... Args, Result (VirtualList::*Operation)(Args...) const>
struct OfList<View, Operation> {
  static Result Call(View& view, Args... args) { return (view.List().*Operation)(std::forward<Args>(args)...); }
};

// Operation is given by the caller and View is deduced from the type, so one line per operation
// serves both views.
template <auto Operation, class View>
TypeInfo<View>& Forward(TypeInfo<View>& type, std::string_view name) {
  return type.template Extension<&OfList<View, Operation>::Call>(name);
}

bool FlagOf(bool flag) {
  return flag;
}
// Only null counts as false: a value that holds false or 0 still gives true.
bool FlagOf(const Value& untyped) {
  return !untyped.IsNull();
}
// Null for a real flag, so the report is given only the arguments that came untyped.
const Value* IfUntyped(const bool&) {
  return nullptr;
}
const Value* IfUntyped(const Value& untyped) {
  return &untyped;
}

template <class View, class First, class Second>
void UpdateUntyped(View& view, First rePosition, Second needAnim) {
  Legacy::ReportUntypedListUpdate(IfUntyped(rePosition), IfUntyped(needAnim));
  view.List().UpdateView(FlagOf(rePosition), FlagOf(needAnim));
}

template <class View>
void PreviewByDistance(View& view, int32_t idx, bool immediate, VirtualList::Action finished, Vector2 offset) {
  // A duration below 0 lets the distance decide.
  view.List().PreviewIndex(idx, immediate, std::move(finished), offset, -1);
}

template <class View>
void DescribeListOperations(TypeInfo<View>& type) {
  using L = VirtualList;
  // The two defaults are for the fill and hash functions.
  Forward<&L::AddItems>(type, "AddItems").Defaults(nullptr, nullptr);
  Forward<&L::AddExtraItems>(type, "AddExtraItems").Defaults(nullptr, nullptr);
  Forward<&L::ReplaceItems>(type, "ReplaceItems").Defaults(nullptr, nullptr);
  Forward<&L::UpdateItem>(type, "UpdateItem").Defaults(nullptr, nullptr);
  Forward<&L::ClearAllItems>(type, "ClearAllItems");
  Forward<&L::SetReUseItemIdx>(type, "SetReUseItemIdx");
  Forward<&L::GetIdxList>(type, "GetIdxList");
  type.template Method<&View::SetEditorItems>("SetEditorItems");
  type.template Method<&View::UseEditorItems>("UseEditorItems").Defaults(nullptr);

  // The typed flags come first; the forms after them accept any value in place of one or both
  // flags, and report it.
  Forward<&L::UpdateView>(type, "UpdateView")
      .template Method<&Legacy::ScrollViewBase::UpdateView>("UpdateView")
      .template Method<&Legacy::ScrollViewBase::UpdateViewUntyped>("UpdateView")
      .Defaults(nullptr)
      .template Extension<&UpdateUntyped<View, bool, const Value&>>("UpdateView")
      .template Extension<&UpdateUntyped<View, const Value&, bool>>("UpdateView")
      .template Extension<&UpdateUntyped<View, const Value&, const Value&>>("UpdateView");

  type.template Extension<&PreviewByDistance<View>>("PreviewIndex").Defaults(nullptr, Vector2());
  type.template Method<&Legacy::ScrollViewBase::PreviewTrans>("PreviewTrans").Defaults(nullptr, 0.0f);
  // The entry above takes a single number as its offset, while this one takes a vector.
  Forward<&L::PreviewTrans>(type, "PreviewTrans");
  Forward<&L::IsPreviewIndex>(type, "IsPreviewIndex").Defaults(Vector2());
  Forward<&L::GetMaxIdxInScreen>(type, "GetMaxIdxInScreen");

  Forward<&L::SetHorizontalAnimValue>(type, "SetHorizontalAnimValue");
  Forward<&L::SetCameraLeaveStableRectCallback>(type, "SetCameraLeaveStableRectCallback").Defaults(nullptr);
  Forward<&L::SetPressCallback>(type, "SetPressCallback").Defaults(nullptr);
  type.template Method<&View::SetDragInViewCallback>("SetDragInViewCallback").Defaults(nullptr);
  type.template Field<&View::m_editor_item_str_list>("m_editor_item_str_list");
}

}  // namespace

void MVListView::Describe(TypeInfo<MVListView>& type) {
  DescribeListOperations(type.Base<MVScrollView>());
}

void MVListView2::Describe(TypeInfo<MVListView2>& type) {
  DescribeListOperations(type.Base<MVScrollView2>());
  // The form with a duration is added only here, as an MVListView ignores that argument.
  Forward<&VirtualList::PreviewIndex>(type, "PreviewIndex");
}

void MVImgDepth::Describe(TypeInfo<MVImgDepth>& type) {
  type.Field<&MVImgDepth::m_depthType>("m_depthType").State<&MVImgDepth::m_depthType>("depthType");
}

void DescribeLegacyList(Engine::ClassRegistry& registry) {
  registry.Add<MVListView>();
  registry.Add<MVListView2>();
  registry.Add<ImgDepthType>();
  registry.Add<MVImgDepth>();
}
