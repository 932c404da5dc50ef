/*
 * Describes the members of the four field classes by name in their type information, which is how
 * scripts reach them. Each Describe fills in one class, and DescribeFightField registers all four
 * in a single call. Where a C++ signature or field type doesn't suit a caller from outside, a
 * small adapter is described in its place.
 */
#include "engine/pointer/PointerEvent.h"
#include "fightgame/view/Describing.h"
#include "fightgame/view/field/BattleFieldMgr.h"
#include "fightgame/view/field/CViewCardBattleField.h"
#include "fightgame/view/field/FieldPointers.h"
#include "fightgame/view/views/CViewCreature.h"
#include "framework/runtime/DescribeManager.h"

namespace MavoGame {

void CViewCardBattleField::Describe(Engine::TypeInfo<CViewCardBattleField>& type) {
  using T = CViewCardBattleField;
  // The handle arrays are private and fixed in size, so HandlesOf gives them out as newly built
  // arrays. Changing such an array doesn't change the view's own handles.
  DescribeMembers<&T::POS_COUNT, &T::ShowPosition, &T::HideAllPosition, &T::ShowPosQuality, &T::HidePosQuality,
                  &T::SetPositionInfo>(type.Base<CViewBase>())
      .Property<&T::HandlesOf<&T::SelfPosEntityArray>>("SelfPosEntityArray")
      .Property<&T::HandlesOf<&T::EnemyPosEntityArray>>("EnemyPosEntityArray")
      .Property<&T::HandlesOf<&T::SelfQualityPosEntityArray>>("SelfQualityPosEntityArray")
      .Property<&T::HandlesOf<&T::EnemyQualityPosEntityArray>>("EnemyQualityPosEntityArray");
}

void BattleFieldMgr::Describe(Engine::TypeInfo<BattleFieldMgr>& type) {
  using T = BattleFieldMgr;
  DescribeManager<&T::BattleField, &T::InitTransList, &T::CurrentIntersectIndex, &T::RuntimeTransDict,
                  &T::SetBattleField, &T::PrepareComplete, &T::ClearBattleField, &T::InitBattleField, &T::OnUpHero,
                  &T::RemoveHero, &T::OnPosClick, &T::OnDragBegin, &T::OnDrag, &T::OnDragEnd, &T::HandleTransform>(type)
      .Extension<[](T& field, CViewCreature* view1, int32_t index1, CViewCreature* view2, int32_t index2) {
        // SwapHero is described twice, for views and for nodes. This form takes the node out of
        // each view; a null view becomes a null node, which empties its slot.
        field.SwapHero(view1 ? view1->GetObject() : nullptr, index1, view2 ? view2->GetObject() : nullptr, index2);
      }>("SwapHero")
      .Method<&T::SwapHero>("SwapHero")
      .Extension<[](T& field, Engine::Node& trans, float radius, int32_t& target) {
        // The pair is split for the caller: with origin 2 and target 4 it returns 2 and writes 4
        // to the reference parameter.
        const Intersection found = field.CheckIntersect(trans, radius);
        target = found.target;
        return found.origin;
      }>("CheckIntersect");
}

void BattleFieldPos::Describe(Engine::TypeInfo<BattleFieldPos>& type) {
  using T = BattleFieldPos;
  DescribeMembers<&T::Index, &T::IsSelf>(type).State<&T::OnBattleFieldPosClick>("OnBattleFieldPosClick");
}

void BattleFieldTouchEvent::Describe(Engine::TypeInfo<BattleFieldTouchEvent>& type) {
  using T = BattleFieldTouchEvent;
  DescribeMembers<&T::Instance, &T::NonePointerId, &T::IntersectRadius, &T::IsSameDrag, &T::GetHitColliderTrans,
                  &T::GetCurSceneClickPos>(type);
  // These fields are private, and can be named here because Describe is a member of the class.
  DescribeState<&T::mDragTrans, &T::mPointStartPos, &T::mTransStartPos, &T::_pointerId>(type);
}

void DescribeFightField(Engine::ClassRegistry& registry) {
  RegisterAll<CViewCardBattleField, BattleFieldMgr, BattleFieldPos, BattleFieldTouchEvent>(registry);
}

}  // namespace MavoGame
