#pragma once

#include "engine/kit/KitPanel.h"
#include "engine/kit/KitScrollView.h"
#include "ui/legacy/scroll/ScrollViewBase.h"

// The second generation of the older scroll view. Scrolling moves the content's panel, and its clip offset the opposite
// way, so that the clip window stands still.
//
//   view        MVScrollView2, RenderContainer
//     content   KitPanel, KitScrollView, RenderContainer
//     drag      KitScrollDragRelay, BoxCollider
//     bar       optional
class MVScrollView2 : public Legacy::ScrollViewBase {
 public:
  static void Describe(Engine::TypeInfo<MVScrollView2>& type);

  // The node that takes the drags.
  Engine::Ref<Engine::Node> m_drag_scrollview_trans;

  void UpdateViewPort(Engine::Vector3 topLeft, Engine::Vector3 bottomRight);  // in the panel's space
  // Puts the content at this place in its parent.
  void MoveAbsolute(float x, float y, float z);
  // Moves the content by a distance in UI units.
  void MoveRelative(float x, float y, float z);
  Engine::KitScrollView* GetScrollView();  // null when the template lacks it
  Engine::Vector3 GetViewOffset();         // the pull past the ends

 protected:
  bool TakeParts() override;
  bool HasParts() const override { return m_drag_scrollview_trans && m_scrollview && m_viewpanel; }
  void Prepare() override;
  void ApplyDirection() override;
  void EnableRelays(bool enabled) override;
  Engine::KitDraggable& Dragged() const override { return *m_scrollview; }
  Engine::KitSpring* Spring() const override;
  Engine::Vector3 ViewportSize() const override { return m_viewpanel->ViewSize(); }
  Engine::Vector3 ViewMiddle() const override;
  void SetViewMiddle(Engine::Vector3 middle) override;
  Engine::Vector3 ViewPlace() const override { return m_objects_panel_trans->LocalPosition() + ViewMiddle(); }
  Engine::Vector3 ViewInWorld() const override { return m_objects_panel_trans->ToWorld(ViewMiddle()); }
  void MoveViewInWorld(Engine::Vector3 point) override { SetViewMiddle(m_objects_panel_trans->ToLocal(point)); }
  Engine::Vector3 Pull() const override { return m_scrollview->ConstraintOffset(); }
  void Reposition(Engine::Vector2 alignment) override;
  void RestoreContentPlace() override { PlacePanel(m_objects_panel_init_pos); }
  Engine::Vector3 PreviewOrigin() const override { return ViewMiddle(); }
  void MoveIntoView(Engine::Node& node) override;
  void SpringFrom(Engine::Vector3 start, Action finished) override;
  void TravelFrom(Engine::Vector3 start, Action finished, float duration) override;
  void StopTravel() override;
  bool IsTravelling() const override;

 private:
  Engine::Vector3 ViewportCenter() const;
  void PlacePanel(Engine::Vector3 place);
  void AddDragScrollView(const Engine::Node& parent);

  Engine::Ref<Engine::KitScrollView> m_scrollview;
  Engine::Ref<Engine::KitPanel> m_viewpanel;
};
