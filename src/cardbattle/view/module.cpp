/*
 * Does for the battle's stage, units, sound and chapter selection what the effects' module does
 * for effects: it describes each component's fields, methods and base, and then registers the
 * classes. DescribeCardBattleView is the entry point for both groups.
 */
#include "cardbattle/view/module.h"

#include "cardbattle/view/chapters/RPGSelectChapterManager.h"
#include "cardbattle/view/sound/RPGBattleMusicManager.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "cardbattle/view/stage/RPGBattleMapCtl.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "cardbattle/view/unit/RPGBattleHudTextCtl.h"
#include "engine/render/Camera.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Fields.h"
#include "engine/values/TypeInfo.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

// The one class here that offers a method by name.
void RPGBattleMusicManager::Describe(TypeInfo<RPGBattleMusicManager>& type) {
  type.Method<&RPGBattleMusicManager::Play>("Play");
}

// Scripts speak to the components below through the bus alone, so they have stored fields and no methods.

void RPGBattleManager::Describe(TypeInfo<RPGBattleManager>& type) {
  using T = RPGBattleManager;
  DescribeFields<&T::rpg_battle_map_control, &T::scene_camera>(type);
  // OpenEffect is a static member, which the effect placer reads without a manager instance when
  // it chooses between an effect's own file and its default.
  type.Field<&T::OpenFrame60>("OpenFrame60").Field<&T::OpenBloom>("OpenBloom").Field<&T::OpenEffect>("OpenEffect");
}

void BackgroundParallax::Describe(TypeInfo<BackgroundParallax>& type) {
  using T = BackgroundParallax;
  DescribeFields<&T::backgrounds, &T::parallaxScale, &T::parallaxReductionFactor, &T::smoothing>(type);
}

void RPGBattleHudTextCtl::Describe(TypeInfo<RPGBattleHudTextCtl>& type) {
  DescribeFields<&RPGBattleHudTextCtl::min_interval>(type);
}

void RPGBattleMapCtl::Describe(TypeInfo<RPGBattleMapCtl>&) {}
void RPGSelectChapterManager::Describe(TypeInfo<RPGSelectChapterManager>&) {}
void RPGBattleCharacter::Describe(TypeInfo<RPGBattleCharacter>&) {}

// The bases form a chain: RPGBattleBossBomb names this class, and this class names
// RPGBattleCharacter. Each states only its direct base.
void RPGBattleCharacterObject::Describe(TypeInfo<RPGBattleCharacterObject>& type) {
  type.Base<RPGBattleCharacter>();
}

void RPGBattleBossBomb::Describe(TypeInfo<RPGBattleBossBomb>& type) {
  type.Base<RPGBattleCharacterObject>();
}

// Registers the effects first, then the unit classes from base to derived, so a base is in the
// registry before the class that names it.
void DescribeCardBattleView(Engine::ClassRegistry& registry) {
  DescribeCardBattleEffects(registry);
  registry.Add<RPGBattleCharacter>();
  registry.Add<RPGBattleCharacterObject>();
  registry.Add<RPGBattleBossBomb>();
  registry.Add<RPGBattleHudTextCtl>();
  registry.Add<RPGBattleManager>();
  registry.Add<RPGBattleMusicManager>();
  registry.Add<RPGBattleMapCtl>();
  registry.Add<BackgroundParallax>();
  registry.Add<RPGSelectChapterManager>();
}
