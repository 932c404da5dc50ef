/*
 * Describes the effect components to the engine's type system and adds them to the class registry.
 * Each Describe names the stored fields of one class and, where there are some, the methods and
 * states that can be reached by name. DescribeCardBattleEffects then registers the classes, and
 * DescribeCardBattleView calls it as its first step.
 */
#include "cardbattle/view/module.h"
#include "cardbattle/view/effects/EffectComponents.h"
#include "cardbattle/view/effects/ParabolaMove.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "cardbattle/view/effects/RPGBattleFlyBulletSpwan.h"
#include "cardbattle/view/effects/RpgBattleEffectPool.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Fields.h"
#include "engine/values/TypeInfo.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

// These three have nothing to list, but registered classes still come with a Describe, so the
// bodies are empty.
void RpgBattleEffectHelper::Describe(TypeInfo<RpgBattleEffectHelper>&) {}
void RPGBattleSkillEffectHook::Describe(TypeInfo<RPGBattleSkillEffectHook>&) {}
void LineRendererPositionUpdate::Describe(TypeInfo<LineRendererPositionUpdate>&) {}

void RPGBattleAttackDisplayerMgr::Describe(TypeInfo<RPGBattleAttackDisplayerMgr>& type) {
  // The map of running casts is left out, since it only has meaning while a battle runs.
  DescribeFields<&RPGBattleAttackDisplayerMgr::GlobalEffectRoot>(type);
}

void RPGBattleEffectOwnerFlag::Describe(TypeInfo<RPGBattleEffectOwnerFlag>& type) {
  DescribeFields<&RPGBattleEffectOwnerFlag::IsPlayer>(type);
}

void RPGBattleEffectReuseId::Describe(TypeInfo<RPGBattleEffectReuseId>& type) {
  DescribeFields<&RPGBattleEffectReuseId::ReuseId>(type);
}

void RPGBattleFollowTarget::Describe(TypeInfo<RPGBattleFollowTarget>& type) {
  DescribeFields<&RPGBattleFollowTarget::TargetTrans>(type);
}

void SkillEffectScaleable::Describe(TypeInfo<SkillEffectScaleable>& type) {
  using T = SkillEffectScaleable;
  DescribeFields<&T::ScaleX, &T::ScaleY, &T::ScaleZ, &T::BaseFactor>(type);
  type.Method<&T::Set>("Set");
}

void ScaleableEffectUpdate::Describe(TypeInfo<ScaleableEffectUpdate>& type) {
  using T = ScaleableEffectUpdate;
  DescribeFields<&T::OriginTrans, &T::TargetTrans>(type);
  // Both names lead to the same method, so a call of "Init" performs an ordinary update. Renaming
  // DoUpdate in C++ leaves the two strings, and so their callers, as they are.
  type.Method<&T::DoUpdate>("DoUpdate").Method<&T::DoUpdate>("Init");
}

void RPGTimeManager::Describe(TypeInfo<RPGTimeManager>& type) {
  type.Field<&RPGTimeManager::speed>("speed");
}

void AnimationEventReceiver::Describe(TypeInfo<AnimationEventReceiver>& type) {
  DescribeFields<&AnimationEventReceiver::go>(type);
}

void ModelPointInfo::Describe(TypeInfo<ModelPointInfo>& type) {
  DescribeFields<&ModelPointInfo::MainWeapon>(type);
}

void RPGBattleFlyBulletSpwan::Describe(TypeInfo<RPGBattleFlyBulletSpwan>& type) {
  using T = RPGBattleFlyBulletSpwan;
  // IsPlayer, which picks the side that the bullets fly at, is described by the base class and not
  // repeated here. The private bullet pool, arrivals and flights are run-time state and stay
  // undescribed.
  type.Base<RPGBattleEffectOwnerFlag>();
  DescribeFields<&T::spward_root_list, &T::bullet_trans_root, &T::start_wait_time, &T::bullet_fly_time,
                 &T::shoot_gap_time, &T::shoot_time, &T::bullet_name>(type);
}

void ParabolaMove::Describe(TypeInfo<ParabolaMove>& type) {
  using T = ParabolaMove;
  DescribeFields<&T::TargetPosition, &T::height, &T::time, &T::isChangeAngle>(type);
  type.State<&T::EndCallback>("EndCallback").State<&T::DestroyCallback>("DestroyCallback");
}

// A new component needs both a Describe above and a line here. RPGBattleEffectOwnerFlag stands
// before RPGBattleFlyBulletSpwan, which names it as its base; keep a base ahead of its derived
// class.
void DescribeCardBattleEffects(Engine::ClassRegistry& registry) {
  registry.Add<RpgBattleEffectHelper>();
  registry.Add<RPGBattleAttackDisplayerMgr>();
  registry.Add<RPGBattleEffectOwnerFlag>();
  registry.Add<RPGBattleEffectReuseId>();
  registry.Add<RPGBattleFollowTarget>();
  registry.Add<RPGBattleSkillEffectHook>();
  registry.Add<LineRendererPositionUpdate>();
  registry.Add<SkillEffectScaleable>();
  registry.Add<ScaleableEffectUpdate>();
  registry.Add<RPGTimeManager>();
  registry.Add<AnimationEventReceiver>();
  registry.Add<ModelPointInfo>();
  registry.Add<RPGBattleFlyBulletSpwan>();
  registry.Add<ParabolaMove>();
}
