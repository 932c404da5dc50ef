#pragma once

#include <cstdint>

#include "engine/canvas/Graphic.h"
#include "engine/canvas/HitFilter.h"
#include "engine/pointer/PointerHandlers.h"
#include "ui/widgets/MissingPart.h"

namespace Engine {
class PolygonCollider;
}

// Draws nothing and takes hits: an invisible click area.
class MVUIEmptyButton final : public Engine::Graphic {
 public:
  static void Describe(Engine::TypeInfo<MVUIEmptyButton>& type);

 protected:
  void BuildMesh(Engine::MeshBuilder&) override {}
};

// Lets touches pass through the transparent pixels of the image beside it.
class IrregularButton final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<IrregularButton>& type);
  void OnCreated() override;
};

// Takes hits only inside a polygon.
class PolygonEventArea final : public Engine::Component, public Engine::HitFilter {
 public:
  static void Describe(Engine::TypeInfo<PolygonEventArea>& type);

  // The polygon.
  Engine::Ref<Engine::PolygonCollider> polygonArea;

  bool AcceptsHit(Engine::Vector2 screenPoint, Engine::Camera* camera) override;

 private:
  Widgets::MissingPart m_missing;
};

// Takes hits only inside a ring around the node's pivot.
class CircleEventArea final : public Engine::Component, public Engine::HitFilter {
 public:
  static void Describe(Engine::TypeInfo<CircleEventArea>& type);

  // The ring's outer and inner radius in the node's units; an inner one of 0 makes it a disc.
  float radius = 0, innerRadius = 0;

  bool AcceptsHit(Engine::Vector2 screenPoint, Engine::Camera* camera) override;
};

// Takes hits only inside a mask. A nested canvas in a scroll view needs it, because the view's mask doesn't reach it.
class RectMask2DEventProxy final : public Engine::Component, public Engine::HitFilter {
 public:
  static void Describe(Engine::TypeInfo<RectMask2DEventProxy>& type);

  // The mask.
  Engine::Ref<Engine::RectangleMask> mask;

  bool AcceptsHit(Engine::Vector2 screenPoint, Engine::Camera* camera) override;
};

// What the pointer has done.
enum class eDragEvent : int32_t { Enter, Exit, Up, Down, Drag };

// Hands the pointer events of its node to one callback, each with the pointer's movement since the last frame.
class UIDragListener final : public Engine::Component,
                             public Engine::PointerEnterHandler,
                             public Engine::PointerExitHandler,
                             public Engine::PointerDownHandler,
                             public Engine::PointerUpHandler,
                             public Engine::DragHandler {
 public:
  static void Describe(Engine::TypeInfo<UIDragListener>& type);
  static UIDragListener& Get(Engine::Node& node);  // the node's, which is added when missing

  Engine::Callback<void(eDragEvent, Engine::Vector2 delta)> OnDragEvent;

  void OnPointerEnter(Engine::PointerEvent& event) override { Tell(eDragEvent::Enter, event); }
  void OnPointerExit(Engine::PointerEvent& event) override { Tell(eDragEvent::Exit, event); }
  void OnPointerDown(Engine::PointerEvent& event) override { Tell(eDragEvent::Down, event); }
  void OnPointerUp(Engine::PointerEvent& event) override { Tell(eDragEvent::Up, event); }
  void OnDrag(Engine::PointerEvent& event) override { Tell(eDragEvent::Drag, event); }

 private:
  void Tell(eDragEvent kind, const Engine::PointerEvent& event) const;
};
