#pragma once

#include "engine/kit/KitDraggableCamera.h"
#include "ui/legacy/scroll/MVViewport.h"
#include "ui/legacy/scroll/ScrollViewBase.h"
#include "ui/widgets/older/ViewPortOwner.h"

// The first generation of the older scroll view. Its content is not clipped: a camera of its own draws it into the
// view's rectangle, and scrolling moves that camera.
//
//   view        MVScrollView, RenderContainer
//     content   RenderContainer
//     camera    Camera, KitDraggableCamera, MVViewport, and a BoxCollider whose size is the view's
//     bar, and the viewport's two corners
class MVScrollView : public Legacy::ScrollViewBase, public Widgets::ViewPortOwner {
 public:
  static void Describe(Engine::TypeInfo<MVScrollView>& type);

  // The node of the camera that shows the content.
  Engine::Ref<Engine::Node> m_camera_trans;

  // Lets the view cover the area between two corners.
  void UpdateViewPort(Engine::Vector3 topLeft, Engine::Vector3 bottomRight) override;
  Engine::KitDraggableCamera* GetDraggableCamera();  // null when the template lacks it
  void SetDragEffect(int32_t effect);                // a KitDragEffect; any other number is none
  // Whether a finger holds the content.
  bool CheckIsPressCamera();

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  bool TakeParts() override;
  bool HasParts() const override { return m_camera_trans && m_draggable_camera && m_camera && m_viewport; }
  void Prepare() override;
  void ApplyDirection() override;
  void EnableRelays(bool enabled) override;
  Engine::KitDraggable& Dragged() const override { return *m_draggable_camera; }
  Engine::KitSpring* Spring() const override;
  Engine::Vector3 ViewportSize() const override;
  Engine::Vector3 ViewMiddle() const override { return ViewPlace() - m_objects_panel_trans->LocalPosition(); }
  void SetViewMiddle(Engine::Vector3 middle) override;
  Engine::Vector3 ViewPlace() const override { return m_camera_trans->LocalPosition(); }
  Engine::Vector3 ViewInWorld() const override { return m_camera_trans->Position(); }
  void MoveViewInWorld(Engine::Vector3 point) override { m_camera_trans->SetPosition(point); }
  Engine::Vector3 Pull() const override { return m_draggable_camera->CameraOffset(); }
  void Reposition(Engine::Vector2 alignment) override;
  void RestoreContentPlace() override;
  void FitViewport() override { m_viewport->UpdateCam(); }
  Engine::Vector3 PreviewOrigin() const override { return {}; }
  void MoveIntoView(Engine::Node& node) override;
  void SpringFrom(Engine::Vector3 start, Action finished) override;
  void TravelFrom(Engine::Vector3 start, Action finished, float duration) override;

 private:
  bool HasCorners();
  Engine::Vector3 ViewportCenter();
  Engine::Vector3 OffsetShift() const;
  void AddDragCamera(const Engine::Node& parent);

  Engine::Ref<Engine::KitDraggableCamera> m_draggable_camera;
  Engine::Ref<Engine::Camera> m_camera;
  Engine::Ref<MVViewport> m_viewport;
};
