/*
 * Describes the older scroll views to a class registry, so that their fields and methods can be
 * reached under text names. DescribeLegacyScroll adds the types, and the Describe function of each
 * class supplies its names. What the two views share is described once, on ScrollViewBase, and
 * each view builds on that through Base. The quoted names stand apart from the C++ ones: a method
 * can be renamed in C++ as long as its string stays.
 */
#include "ui/legacy/module.h"

#include "engine/values/Fields.h"
#include "engine/values/TypeInfo.h"
#include "ui/legacy/scroll/MVScrollView.h"
#include "ui/legacy/scroll/MVScrollView2.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

void Legacy::ScrollViewBase::Describe(TypeInfo<ScrollViewBase>& type) {
  using T = ScrollViewBase;
  // m_direction is absent here because the two views publish it under different names,
  // "m_dirction" and "m_direction", each in its own Describe.
  DescribeFields<&T::m_drag_forward, &T::m_objects_panel_trans, &T::m_offset_index, &T::m_scroll_bar,
                 &T::m_float_window_list>(type);
  // "OnStart" leads to RunStartRoutine and not to the OnStart override, so a call by name repeats
  // a start routine that the override would run just once. Each Defaults belongs to the method
  // above it and fits its last parameters: for PreviewTrans, no `finished` and an offset of 0.
  type.Method<&T::RunStartRoutine>("OnStart")
      .Method<&T::SetDirect>("SetDirect")
      .Method<&T::SetOnRefresh>("SetOnRefresh")
      .Defaults(nullptr)
      .Method<&T::SetCameraDepthIsInit>("SetCameraDepthIsInit")
      .Method<&T::Draggable>("Draggable")
      .Method<&T::UpdateView>("UpdateView")
      .Method<&T::UpdateViewUntyped>("UpdateView")
      .Defaults(nullptr)
      .Method<&T::PreviewTrans>("PreviewTrans")
      .Defaults(nullptr, 0.0f)
      .Method<&T::ConstrainTrans>("ConstrainTrans")
      .Defaults(nullptr)
      .Method<&T::CanPreviewTrans>("CanPreviewTrans")
      .Method<&T::SetCameraPosition>("SetCameraPosition")
      .Defaults(nullptr)
      .Method<&T::SetSpringPosition>("SetSpringPosition")
      .Method<&T::ImmediateConstrain>("ImmediateConstrain")
      .Method<&T::ConstrainToBounds>("ConstrainToBounds");
  type.Method<&T::SetScrollBarState>("SetScrollBarState")
      .Method<&T::CaculateScrollStopTime>("CaculateScrollStopTime")
      .Method<&T::UpdateFloatWindowPosition>("UpdateFloatWindowPosition")
      .Method<&T::GetFloatTrans>("GetFloatTrans")
      .Method<&T::SetDragCallback>("SetDragCallback")
      .Method<&T::SetDragTopCallback>("SetDragTopCallback")
      .Method<&T::SetDragBottomCallback>("SetDragBottomCallback")
      .Method<&T::SetLeftOrRightDragCallBack>("SetLeftOrRightDragCallBack")
      .Method<&T::OnUpdate>("OnUpdate");
}

void MVScrollView::Describe(TypeInfo<MVScrollView>& type) {
  using T = MVScrollView;
  type.Base<ScrollViewBase>()
      .Field<&T::m_direction>("m_dirction")
      .Field<&T::m_camera_trans>("m_camera_trans")
      .Method<&T::UpdateViewPort>("UpdateViewPort")
      .Method<&T::GetDraggableCamera>("GetDraggableCamera")
      .Method<&T::SetDragEffect>("SetDragEffect")
      .Method<&T::CheckIsPressCamera>("CheckIsPressCamera");
}

void MVScrollView2::Describe(TypeInfo<MVScrollView2>& type) {
  using T = MVScrollView2;
  // This view has no draggable camera, yet it answers to "GetDraggableCamera" with null, so the
  // name exists on both views.
  type.Base<ScrollViewBase>()
      .Field<&T::m_direction>("m_direction")
      .Field<&T::m_drag_scrollview_trans>("m_drag_scrollview_trans")
      .Method<&T::UpdateViewPort>("UpdateViewPort")
      .Method<&T::MoveAbsolute>("MoveAbsolute")
      .Method<&T::MoveRelative>("MoveRelative")
      .Method<&T::GetScrollView>("GetScrollView")
      .Method<&T::GetViewOffset>("GetViewOffset")
      .Extension<[](T&) -> Engine::KitDraggableCamera* { return nullptr; }>("GetDraggableCamera");
}

void MVViewport::Describe(TypeInfo<MVViewport>& type) {
  using T = MVViewport;
  DescribeFields<&T::sourceCamera, &T::topLeft, &T::bottomRight, &T::fullSize>(type);
  type.Method<&T::Init>("Init").Method<&T::UpdateCam>("UpdateCam");
}

void DescribeLegacyScroll(Engine::ClassRegistry& registry) {
  registry.Add<ScrollDirction>();
  registry.Add<Legacy::ScrollViewBase>();
  registry.Add<MVViewport>();
  registry.Add<MVScrollView>();
  registry.Add<MVScrollView2>();
}
