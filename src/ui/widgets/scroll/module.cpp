/*
 * Binds the scroll view and its clip proxy to the names under which they can be reached through
 * the engine's type information. Each Describe function fills in a TypeInfo with a base class and,
 * for MVUIScrollView, with fields, properties and methods; DescribeWidgetScroll adds the types to
 * the registry. The strings are independent of the C++ names: renaming a member forces a change of
 * the member pointer here, while the string can stay so that users of the name notice nothing. No
 * scrolling is done here.
 */
#include "ui/widgets/module.h"

#include "engine/canvas/RectangleMask.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"
#include "ui/widgets/scroll/ClipProxy.h"
#include "ui/widgets/scroll/MVUIScrollView.h"

using Engine::Node;
using Engine::Pick;
using Engine::TypeInfo;

void ClipProxy::Describe(TypeInfo<ClipProxy>& type) {
  type.Base<Graphic>();
}

void MVUIScrollView::Describe(TypeInfo<MVUIScrollView>& type) {
  using S = MVUIScrollView;
  // VerticalRevert and HorizontalRevert are bound twice, as a hidden field with an underscore and
  // as a state without one. Both entries point at the same member, so a change of its type
  // concerns both.
  type.Base<ScrollRectangle>()
      .Field<&S::VerticalRevert>("_verticalRevert")
      .Hidden()
      .Field<&S::HorizontalRevert>("_horizontalRevert")
      .Hidden()
      .Field<&S::m_clipProxy>("_clipProxy")
      .Hidden()
      .Field<&S::direction>("direction")
      .Field<&S::DynamicClipEffect>("DynamicClipEffect")
      .State<&S::VerticalRevert>("VerticalRevert")
      .State<&S::HorizontalRevert>("HorizontalRevert")
      .Property<&S::IsDragging>("IsDragging")
      .Property<&S::Mask>("Mask")
      .Property<&S::ViewPortWidth>("ViewPortWidth")
      .Property<&S::ViewPortHeight>("ViewPortHeight");
  // Defaults belongs to the method just before it: `false` is for UpdateView, not for
  // UpdateViewPort. Keep the pairs together when lines are moved or inserted.
  type.Method<&S::ScrollingSqrDistance>("ScrollingSqrDistance")
      .Method<&S::UpdateView>("UpdateView")
      .Defaults(false)
      .Method<&S::UpdateViewPort>("UpdateViewPort")
      .Method<&S::SetSize>("SetSize")
      .Extension<[](S& self, float x, float y) {
        // Packs two numbers into the vector that the member function takes, so SetSize(300, 200)
        // ends up as SetSize({300, 200}). Both forms share one name.
        self.SetSize({x, y});
      }>("SetSize")
      .Method<&S::SetDirect>("SetDirect")
      .Method<&S::Draggable>("Draggable")
      .Method<&S::SetElasticity>("SetElasticity")
      .Method<&S::GetAnchorWithRevert>("GetAnchorWithRevert")
      .Method<&S::GetScrollPos>("GetScrollPos")
      .Method<&S::GetViewPortCenterPos>("GetViewPortCenterPos");
  // PreviewTrans and ConstrainTrans are overloaded, so a plain member pointer would be ambiguous;
  // Pick names the signature that is meant. Defaults fill the last parameters: for PreviewTrans
  // nullptr is the Action and 0.0f the float, and the target and the bool must still be passed.
  // Each overload needs its own Defaults.
  type.Method<&S::ScrollTo>("ScrollTo")
      .Method<&S::ScrollToCenter>("ScrollToCenter")
      .Method<&S::ScrollRelative>("ScrollRelative")
      .Method<&S::ResetScroll>("ResetScroll")
      .Method<&S::AutoScrollToPos>("AutoScrollToPos")
      .Defaults(nullptr, -1.0f, true)
      .Method<&S::StopAutoScroll>("StopAutoScroll")
      .Method<&S::IsAutoScrolling>("IsAutoScrolling")
      .Method<&S::CanPreviewTrans>("CanPreviewTrans")
      .Method<Pick<bool(Node*, bool, Action, float)>(&S::PreviewTrans)>("PreviewTrans")
      .Defaults(nullptr, 0.0f)
      .Method<Pick<bool(std::string_view, bool, Action, float)>(&S::PreviewTrans)>("PreviewTrans")
      .Defaults(nullptr, 0.0f)
      .Method<Pick<bool(Node*, bool, Action)>(&S::ConstrainTrans)>("ConstrainTrans")
      .Defaults(nullptr)
      .Method<Pick<bool(std::string_view, bool, Action)>(&S::ConstrainTrans)>("ConstrainTrans")
      .Defaults(nullptr)
      .Method<&S::ConstrainToBounds>("ConstrainToBounds")
      .Method<&S::ImmediateConstrain>("ImmediateConstrain");
  type.Method<&S::InitClipProxy>("InitClipProxy")
      .Method<&S::UpdateClip>("UpdateClip")
      .Method<&S::AddMaskGraphic>("AddMaskGraphic")
      .Method<&S::AddEffectToClip>("AddEffectToClip")
      .Method<&S::ForcePerformClipping>("ForcePerformClipping");
  type.Method<&S::SetOnRefresh>("SetOnRefresh")
      .Method<&S::SetPureDragCallback>("SetPureDragCallback")
      .Method<&S::SetEndDragCallback>("SetEndDragCallback")
      .Method<&S::SetPressCallback>("SetPressCallback")
      .Method<&S::SetDragCallback>("SetDragCallback")
      .Defaults(nullptr, 50)
      .Method<&S::SetDragTopCallback>("SetDragTopCallback")
      .Defaults(0)
      .Method<&S::SetDragBottomCallback>("SetDragBottomCallback")
      .Defaults(0)
      .Method<&S::SetLeftOrRightDragCallBack>("SetLeftOrRightDragCallBack")
      .Defaults(0);
  type.Method<&S::OnBeginDrag>("OnBeginDrag")
      .Method<&S::OnDrag>("OnDrag")
      .Method<&S::OnEndDrag>("OnEndDrag")
      .Method<&S::OnWindowOpen>("OnWindowOpen")
      .Method<&S::OnWindowClose>("OnWindowClose");
  // Calls the function of SetPressCallback with true.
  type.Extension<[](S& self) { self.m_onPressCallback(true); }>("OnPointerDown")
      // Calls the function of SetPressCallback with false.
      .Extension<[](S& self) { self.m_onPressCallback(false); }>("OnPointerUp");
}

// Describing a type doesn't register it; it also needs a line here.
void DescribeWidgetScroll(Engine::ClassRegistry& registry) {
  registry.Add<ClipProxy>();
  registry.Add<MVUIScrollView::Direction>();
  registry.Add<MVUIScrollView>();
}
