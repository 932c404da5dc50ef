#pragma once

#include <cstdint>
#include <vector>

#include "engine/physics/Rays.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// The two components through which pointers reach the line-up field.
namespace MavoGame {

// On the model of a slot marker: which slot it is. BattleFieldTouchEvent takes the taps, and reports each once. The
// function here is only called under a camera with a ColliderReceiver.
class BattleFieldPos final : public Engine::Component,
                             public Engine::PointerUpHandler,
                             public Engine::PointerClickHandler,
                             public Engine::EndDragHandler {
 public:
  void OnPointerUp(Engine::PointerEvent&) override { OnBattleFieldPosClick(Index); }
  void OnPointerClick(Engine::PointerEvent&) override { OnBattleFieldPosClick(Index); }
  void OnEndDrag(Engine::PointerEvent&) override { OnBattleFieldPosClick(Index); }

  static void Describe(Engine::TypeInfo<BattleFieldPos>& type);

  int32_t Index = -1;
  bool IsSelf = false;
  Engine::Callback<void(int32_t index)> OnBattleFieldPosClick;
};

// Covers the screen behind the UI, and turns its taps and drags into rays at the field's markers and heroes. One
// pointer at a time drags a hero over the ground. Its node is inactive until BattleFieldMgr::PrepareComplete.
class BattleFieldTouchEvent final : public Engine::Component,
                                    public Engine::PointerDownHandler,
                                    public Engine::PointerUpHandler,
                                    public Engine::PointerClickHandler,
                                    public Engine::BeginDragHandler,
                                    public Engine::DragHandler,
                                    public Engine::EndDragHandler {
 public:
  static constexpr int32_t NonePointerId = -10000;
  static inline Engine::Ref<BattleFieldTouchEvent> Instance;

  void OnCreated() override;
  void OnDisabled() override { ForgetDrag(); }
  void OnPointerDown(Engine::PointerEvent&) override {}
  void OnPointerUp(Engine::PointerEvent&) override {}
  void OnPointerClick(Engine::PointerEvent& eventData) override;
  void OnBeginDrag(Engine::PointerEvent& eventData) override;
  void OnDrag(Engine::PointerEvent& eventData) override;
  void OnEndDrag(Engine::PointerEvent& eventData) override;

  bool IsSameDrag(const Engine::PointerEvent& eventData) const;
  std::vector<Engine::RayHit> GetHitColliderTrans(const Engine::PointerEvent& eventData) const;  // nearest first
  Engine::Vector3 GetCurSceneClickPos(Engine::Vector2 screenPos) const;  // on the ground; zero when the ray misses it

  static void Describe(Engine::TypeInfo<BattleFieldTouchEvent>& type);

  float IntersectRadius = 1;  // how near a dragged hero must come to another slot

 private:
  void ForgetDrag();

  Engine::Ref<Engine::Node> mDragTrans;
  Engine::Vector3 mPointStartPos, mTransStartPos;
  int32_t _pointerId = NonePointerId;
};

}  // namespace MavoGame
