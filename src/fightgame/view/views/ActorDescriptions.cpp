// The views of creatures, skills and coins for scripts.
#include "fightgame/view/Describing.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/hud/heads/CThingHead.h"
#include "fightgame/view/views/CViewDropCoins.h"
#include "fightgame/view/views/CViewPartsCreature.h"
#include "fightgame/view/views/CViewSkillBase.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/entities/BattleEntity.h"

namespace MavoGame {

using Engine::Pick;
using Engine::Value;

// ---- Creatures ----

void SBindPont::Describe(Engine::TypeInfo<SBindPont>& type) {
  using T = SBindPont;
  // No names are written here, so scripts see the members under their C++ names, and renaming one
  // changes what scripts have to use. The constants are the same strings that GetBindPont returns.
  DescribeMembers<&T::ATTACK01_R, &T::ATTACK01_L, &T::ATTACK02_R, &T::ATTACK02_L, &T::LeftHand, &T::RightHand,
                  &T::BLOOD, &T::HIT, &T::SHADOW, &T::SHOOT, &T::HEAD, &T::CHEST, &T::ORIGIN, &T::GetBindPont>(type);
}

void SPartPoint::Describe(Engine::TypeInfo<SPartPoint>& type) {
  using T = SPartPoint;
  // GetPartPoint is listed with the constants, so a script can ask by ViewPart or use a node's
  // name directly.
  DescribeMembers<&T::HAIR, &T::TORSO, &T::LEGS, &T::FEET, &T::BACK_PART, &T::GetPartPoint>(type);
}

void SWeaponPoint::Describe(Engine::TypeInfo<SWeaponPoint>& type) {
  // CLEAVER_SLOT and GUN_SLOT are the two names that GetWeaponPoint can find, for the weapon types
  // 1 and 4.
  DescribeMembers<&SWeaponPoint::CLEAVER_SLOT, &SWeaponPoint::GUN_SLOT, &SWeaponPoint::GetWeaponPoint>(type);
}

// Describes the creature view on top of CViewObject. Some names are entered twice: GetEnt for this
// class's const overload and for the one of CViewBase, and SetCamp with and without the bTeam
// flag. Pick names the signature because the address of an overloaded method is ambiguous without
// it. The extensions with empty bodies let scripts make these calls without an error.
void CViewCreature::Describe(Engine::TypeInfo<CViewCreature>& type) {
  using T = CViewCreature;
  // Create stands last in the list because the Defaults call after it belongs to the entry just
  // before. A member added behind Create would take over that default.
  DescribeMembers<&T::m_head, &T::m_mtInfo, &T::m_bDead, &T::m_bShowCmap, &T::m_bTeam, &T::m_state, &T::m_stateFly,
                  &T::m_iShowState, &T::m_headPosOffset, &T::ShadowMoveStopFrame, &T::_isBarrier, &T::m_bRotateing,
                  &T::CreateHead, &T::OnEntityLoaded, &T::SetMaster, &T::GetObject, &T::GetResId, &T::PlayMove,
                  &T::PlayMoveStop, &T::PlayIdle, &T::PlayMoveSound, &T::ClearMoveSound, &T::DirectRotate,
                  &T::StartRotate, &T::_UpdateRotate, &T::DoCmdFspLife, &T::SetShowState, &T::CheckState, &T::IsVisible,
                  &T::SetScale, &T::SetAccelerate, &T::SetBarrierData, &T::SetBarrierCollider, &T::ShowChatStr,
                  &T::HideChat, &T::Create>(type.Base<CViewObject>())
      .Defaults(Value())
      .State<&T::entityLoadCb>("entityLoadCb")
      .Hidden()
      .Method<Pick<std::shared_ptr<BattleEntity>() const>(&T::GetEnt)>("GetEnt")
      .Method<&CViewBase::GetEnt>("GetEnt")
      // The module of the battle controls; nil when there is none.
      .Extension<[](T&) { return BattleControlModule::Registered(); }>("GetBattleControlModule")
      // Has no effect.
      .Extension<[](T& view, NewEntity*) { view.SetHpAndCamp(); }>("SetHpAndCamp")
      // Tells it whether it is on the player's side, which nothing shows. The entity has no effect.
      .Extension<[](T& view, NewEntity*, bool bTeam) { view.SetCamp(bTeam); }>("SetCamp")
      // Has no effect.
      .Extension<[](T&, NewEntity*) {}>("SetCamp")
      // Has no effect.
      .Extension<[](T&, NewEntity*) {}>("SetCollider")
      // Has no effect.
      .Extension<[](T&, NewEntity*) {}>("SetShadow")
      // Has no effect.
      .Extension<[](T&) {}>("ResetState")
      // Has no effect.
      .Extension<[](T&) {}>("DestoryCamp");
  // Adds more of the view's fields to the same description, mainly those for the barrier and for a
  // running turn.
  DescribeMembers<&T::m_deadEffectHid, &T::m_moveSoundHid, &T::m_dicBuff, &T::mShowChat, &T::_barrierPos,
                  &T::_barrierDir, &T::_barrierScale, &T::m_rotateCurQua, &T::m_rotateDestQua, &T::m_rotateTime,
                  &T::m_rotateCurTime>(type);
}

void MtPartsCreatureInfo::Describe(Engine::TypeInfo<MtPartsCreatureInfo>& type) {
  using T = MtPartsCreatureInfo;
  // The empty constructor lets scripts make such an object themselves and then fill in the parts
  // and the weapon.
  DescribeMembers<&T::PartsResIdDict, &T::WeaponResId>(type.Base<MtCreatureInfo>()).Constructor<>();
}

// Two names of the base mean something else here. Create is entered again with this class's own
// version, and "m_mtInfo" leads to m_partsInfo, so a script that reads it from this view gets the
// info with the parts. It is read-only, so scripts cannot put another object in its place.
void CViewPartsCreature::Describe(Engine::TypeInfo<CViewPartsCreature>& type) {
  using T = CViewPartsCreature;
  // SetWeapon has to stay last, as the Defaults call that follows applies to it. Create has its
  // own below.
  DescribeMembers<&T::PartHandleIdDict, &T::WeaponHandleId, &T::MainWeaponVisible, &T::SetPart, &T::RemovePart,
                  &T::ResetPart, &T::RemoveAllParts, &T::GetBasePart, &T::RemoveWeapon, &T::SetMainWeaponVisible,
                  &T::SetWeapon>(type.Base<CViewCreature>())
      .Defaults(Value())
      .Method<&T::Create>("Create")
      .Defaults(Value())
      .State<&T::m_partsInfo>("m_mtInfo")
      .ReadOnly();
}

// ---- Skills ----

void SkillStep::Describe(Engine::TypeInfo<SkillStep>& type) {
  using T = SkillStep;
  // Only fields are described here, since a step is plain data that scripts can create and fill.
  DescribeState<&T::index, &T::fBeginTime, &T::eventEnd, &T::bEnd>(type).Constructor<>();
}

void CViewSkillBase::Describe(Engine::TypeInfo<CViewSkillBase>& type) {
  using T = CViewSkillBase;
  using Engine::Vector3;
  // _UpdateMove is overloaded, so Pick selects the version with two floats. CreateEffectEnt goes
  // through a lambda that takes one more argument than it passes on. Its two defaults stand for
  // the last two parameters, so a script may give just the index and the position.
  DescribeMembers<&T::m_skillEditer, &T::m_casterMt, &T::m_curSkillCmd, &T::m_casterData, &T::m_hitData,
                  &T::m_flyHitData, &T::m_flyData, &T::m_showType, &T::m_events, &T::m_curSkillTime, &T::m_Move,
                  &T::m_dynimacEffectNum, &T::m_casterHid, &T::Init, &T::Start, &T::AddEvent, &T::AddEffectEnt,
                  &T::_UpdateEvent, &T::RemoveEffectEnt, &T::SetSkillDir, &T::GetAccelerateTime, &T::IsDynamicEffect,
                  &T::IsBattleEntity, &T::GetCasterEnt, &T::CheckShowCastProgress>(type.Base<CViewObject>())
      .Method<Pick<void(float, float)>(&T::_UpdateMove)>("_UpdateMove")
      .Extension<[](T& view, int32_t index, Vector3 tarPos, EntityCallback loaded, int32_t /*team*/) {
        // The team is accepted but not used. The callback is moved on, as the lambda owns its
        // copy.
        view.CreateEffectEnt(index, tarPos, std::move(loaded));
      }>("CreateEffectEnt")
      .Defaults(Value(), 0);
}

void CViewSkillSingleBullet::Describe(Engine::TypeInfo<CViewSkillSingleBullet>& type) {
  // StopMove is a method of CViewSkillBase, but the description of that class does not list it. It
  // is entered for this type, so the other skill views here do not offer it by their own
  // descriptions.
  type.Base<CViewSkillBase>().Method<&CViewSkillBase::StopMove>("StopMove");
}

void CViewSkillMultiBullet::Describe(Engine::TypeInfo<CViewSkillMultiBullet>& type) {
  // Nothing is added to the base, here or in the next two types. They are still described so that
  // each has its own type with CViewSkillBase as its base.
  type.Base<CViewSkillBase>();
}

void CViewSkillAoe::Describe(Engine::TypeInfo<CViewSkillAoe>& type) {
  type.Base<CViewSkillBase>();
}

void CViewSkillCurve::Describe(Engine::TypeInfo<CViewSkillCurve>& type) {
  type.Base<CViewSkillBase>();
}

// ---- Coins ----

void CViewMoveToTarget::Describe(Engine::TypeInfo<CViewMoveToTarget>& type) {
  using T = CViewMoveToTarget;
  // Init is last in the list, so its final argument is the one that gets the default. The end
  // callback is entered separately so that Hidden applies to it alone.
  DescribeMembers<&T::_trans, &T::_target, &T::_offset, &T::_speed, &T::_endDistance, &T::Init>(
      type.Base<CViewObject>())
      .Defaults(Value())
      .Property<&T::_targetPos>("_targetPos")
      .State<&T::_endCallback>("_endCallback")
      .Hidden();
}

void CViewDropCoins::Coin::Describe(Engine::TypeInfo<Coin>& type) {
  // A coin has no described base and can be made by scripts without arguments.
  DescribeMembers<&Coin::dropPos, &Coin::dropTime, &Coin::dropped, &Coin::moveToEnd, &Coin::entHid>(type)
      .Constructor<>();
}

void CViewDropCoins::Describe(Engine::TypeInfo<CViewDropCoins>& type) {
  using T = CViewDropCoins;
  // AllowsNil belongs to Init, the last entry of the list. The two properties are computed by
  // lambdas at each read: _coins is returned by value, not as a reference to the member, and
  // _flyTargetEntity is looked up from m_targetHid, so it follows what EntityMgr holds at that
  // moment.
  DescribeMembers<&T::DelayDropCoin, &T::TimeLowerLimit, &T::TimeUpperLimit, &T::FlyTime, &T::Radius, &T::RotateAngle,
                  &T::_time, &T::_allCoinsMoveToEnd, &T::_triggerFly, &T::_firstMoveToEndCoin, &T::PlaySprinkleEffect,
                  &T::DropCoin, &T::FlyCoins, &T::PlayCollectEffect, &T::CheckAllCoinMoveToEnd, &T::Init>(
      type.Base<CViewObject>())
      .AllowsNil()
      .ExtensionProperty<[](T& view) { return view._coins; }>("_coins")
      .ExtensionProperty<[](T& view) { return EntityMgr::Required().GetEnity(view.m_targetHid); }>("_flyTargetEntity");
}

void DescribeFightActors(Engine::ClassRegistry& registry) {
  // A type described above reaches scripts through this list, so a new Describe needs an entry
  // here too. Coin is named on its own, because listing CViewDropCoins does not include its nested
  // type. Bases stand before the types derived from them.
  RegisterAll<SBindPont, SPartPoint, SWeaponPoint, CViewCreature, MtPartsCreatureInfo, CViewPartsCreature, SkillStep,
              CViewSkillBase, CViewSkillSingleBullet, CViewSkillMultiBullet, CViewSkillAoe, CViewSkillCurve,
              CViewMoveToTarget, CViewDropCoins, CViewDropCoins::Coin>(registry);
}

}  // namespace MavoGame
