/*
 * Turns taps and drags on the screen into calls to BattleFieldMgr, by sending rays from the field
 * camera. A drag lives in the hero's node, the pointer's id and two start positions; OnBeginDrag
 * sets them, OnDrag reads them, and ForgetDrag frees node and pointer for the next drag.
 */
#include "fightgame/view/field/FieldPointers.h"

#include <algorithm>

#include "engine/pointer/PointerEvent.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "fightgame/view/field/BattleFieldMgr.h"
#include "worldmap/looks/URPBaseCamera.h"

namespace MavoGame {
namespace {

const Engine::Camera* FieldCamera() {
  const URPBaseCamera* base = URPBaseCamera::GetInstance();
  return base ? base->GetCamera() : nullptr;
}

}  // namespace

void BattleFieldTouchEvent::OnCreated() {
  Instance = this;
  GetNode().SetActive(false);
}

void BattleFieldTouchEvent::OnPointerClick(Engine::PointerEvent& eventData) {
  // The click that comes at the end of a drag is not a tap.
  if (eventData.isDragging) return;
  BattleFieldMgr& field = BattleFieldMgr::Required();
  // The nearest own marker or lined-up hero wins and ends the loop, so a ray through a hero and
  // the marker below reports once. Enemy markers are passed over.
  for (const Engine::RayHit& hit : GetHitColliderTrans(eventData)) {
    if (const auto* slot = hit.node->Get<BattleFieldPos>(); slot && slot->IsSelf) return field.OnPosClick(slot->Index);
    if (const int32_t slot = field.SlotOf(*hit.node)) return field.OnPosClick(slot);
  }
}

void BattleFieldTouchEvent::OnBeginDrag(Engine::PointerEvent& eventData) {
  if (!IsSameDrag(eventData)) return;
  BattleFieldMgr& field = BattleFieldMgr::Required();
  for (const Engine::RayHit& hit : GetHitColliderTrans(eventData)) {
    if (field.SlotOf(*hit.node) == 0) continue;
    mDragTrans = hit.node;
    _pointerId = eventData.pointerId;
    mTransStartPos = mDragTrans->Position();
    mPointStartPos = GetCurSceneClickPos(eventData.position);
    return field.OnDragBegin(*mDragTrans);
  }
}

void BattleFieldTouchEvent::OnDrag(Engine::PointerEvent& eventData) {
  if (!IsSameDrag(eventData) || !mDragTrans) return;
  // The hero moves by the pointer's shift on the ground, so he doesn't jump to the pointer and
  // keeps his height. From (2, 0, 1), with the pointer going from (2.3, 0, 1.2) to (3.3, 0, 0.2),
  // he comes to (3, 0, 0).
  const Engine::Vector3 moved = GetCurSceneClickPos(eventData.position) - mPointStartPos;
  mDragTrans->SetPosition(mTransStartPos + Engine::Vector3(moved.x, 0, moved.z));
  BattleFieldMgr::Required().OnDrag(*mDragTrans, IntersectRadius);
}

void BattleFieldTouchEvent::OnEndDrag(Engine::PointerEvent& eventData) {
  if (!IsSameDrag(eventData)) return;
  Engine::Node* hero = mDragTrans;
  // Comes before the call, so the next drag can begin even if OnDragEnd throws; the node is kept
  // in a local for that.
  ForgetDrag();
  if (hero) BattleFieldMgr::Required().OnDragEnd(*hero, IntersectRadius);
}

void BattleFieldTouchEvent::ForgetDrag() {
  mDragTrans = nullptr;
  _pointerId = NonePointerId;
}

bool BattleFieldTouchEvent::IsSameDrag(const Engine::PointerEvent& eventData) const {
  // While no pointer is held, each one passes; OnDrag therefore also checks that there is a hero.
  return _pointerId == NonePointerId || _pointerId == eventData.pointerId;
}

std::vector<Engine::RayHit> BattleFieldTouchEvent::GetHitColliderTrans(const Engine::PointerEvent& eventData) const {
  constexpr float kReach = 1000;
  if (!FieldCamera()) return {};
  std::vector<Engine::RayHit> hits = Engine::Rays::All(FieldCamera()->ScreenRay(eventData.position), kReach);
  // The callers take the first hit that fits, so the order decides which hero or marker is meant.
  std::ranges::stable_sort(hits, {}, &Engine::RayHit::distance);
  return hits;
}

Engine::Vector3 BattleFieldTouchEvent::GetCurSceneClickPos(Engine::Vector2 screenPos) const {
  if (!FieldCamera()) return {};
  const Engine::Ray ray = FieldCamera()->ScreenRay(screenPos);
  float distance = 0;
  return Engine::Plane(Engine::Vector3::Up, {}).Hit(ray, distance) ? ray.At(distance) : Engine::Vector3();
}

}  // namespace MavoGame
