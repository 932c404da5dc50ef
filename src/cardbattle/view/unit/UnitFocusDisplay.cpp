/*
 * Runs the close-up of a skill: game time stops while the unit's animator and the particles
 * started meanwhile go on in real time. The clock and speed of the animator belong to the view's
 * body and the lighting to its looks; kept here are the focus effect, the camera shake and the
 * particle players that were switched to unscaled time. These players gather while anybody is in
 * focus, and FocusSkillEnd returns them to game time.
 */
#include "cardbattle/view/unit/UnitFocusDisplay.h"

#include <algorithm>
#include <utility>

#include "assets/audio/SoundManager.h"
#include "cardbattle/sim/data/SkillRecords.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "core/bus/MsgManager.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "worldmap/effects/ParticleSystemUnscaledTime.h"
#include "worldmap/looks/GlobalColor.h"

namespace CardView {
namespace {

constexpr const char* kFocusSound = "snd_clickheroskill";

// The record is built on the first call and lives as long as the program, so the pointer given to
// the effect player stays valid.
const RPGBattleEffectInfo& FocusEffectInfo() {
  static const RPGBattleEffectInfo info = [] {
    RPGBattleEffectInfo made;
    made.id = "eff_zhandoujujiao";
    made.fileName = "rpggeneral/eff_zhandoujujiao";
    made.duration = 10000;
    made.is_follow = EnumRPGBattleEffectFollowType::Follow;
    return made;
  }();
  return info;
}

}  // namespace

void UnitFocusDisplay::FocusBegin(const RPGBattleSkill& skill) {
  if (RPGBattleManager* manager = RPGBattleManager::Instance()) manager->SetTimeScale(0);
  // At a time scale of 0 the animator would stop with everything else, so it leaves the engine's
  // clock here. FocusAfterScaleHero then gives it a speed of its own.
  m_view.body.SetOnRealTime(true);
  FocusAfterScaleHero();
  MsgManager::BroadcastToLua("HeroBattleMain:action_show_skill_name", skill.skill_id);
}

void UnitFocusDisplay::UltimateSkillBeforeScaleHero(bool need_focus) {
  // Only the dimming, the light, the effect and the sound depend on the flag. The shine comes on
  // either way.
  if (need_focus) {
    GlobalColor::TweenGlobalColorDark();
    m_view.looks.ShowLight();
    m_view.looks.Fresnel();
    m_focusEffect = RPGBattleAttackDisplayerMgr::PlayEffectOnCharacter(&m_view.GetNode(), &FocusEffectInfo());
    SoundManager::Play(kFocusSound, true);
  }
  m_view.looks.SetShine(true);
}

void UnitFocusDisplay::FocusAfterScaleHero() {
  // On real time the engine's scale no longer reaches the animator, so the simulation's own time
  // scale becomes its base speed: a battle running at 2 plays the animation at 2.
  m_view.body.SetAnimatorSpeed(m_view.CardData().mLogicBattleManager->m_time.GetCurTimeScale().AsFloat());
}

void UnitFocusDisplay::FocusEnd() {
  m_view.Run(HideFocusMaskSoon());
}

Engine::Routine UnitFocusDisplay::HideFocusMaskSoon() {
  co_await Engine::Seconds(0.05);
  LogicCharacter& unit = m_view.GetLogicCharacter();
  RPGBattleManager::HideFocusMask();
  m_view.looks.ShowNormal();
  unit.mLogicBattleManager->SetAllCharacterSharderNormal(false);
  unit.need_to_light = true;
}

void UnitFocusDisplay::FocusSkillEnd() {
  m_view.body.SetOnRealTime(false);
  // The speed is reset before the loop because LastAnimatorSpeed, read there, depends on it.
  m_view.body.SetAnimatorSpeed(1);
  // The list is emptied at once, so the next close-up starts with no old players. A Ref in it can
  // be empty by now, hence the check.
  for (ParticleSystemUnscaledTime* player : std::exchange(m_particlesInFocus, {})) {
    if (!player) continue;
    player->SetSpeed(m_view.body.LastAnimatorSpeed());
    player->SetUseUnscaledTime(false);
  }
}

void UnitFocusDisplay::StopFocusEffect() {
  GlobalColor::TweenGlobalColorDefault();
  m_view.looks.ShowNormal();
  std::exchange(m_focusEffect, {}).Destroy();
  SoundManager::Stop(kFocusSound);
}

void UnitFocusDisplay::SetRunning(bool running) {
  // Pausing or restarting a unit outside the close-up must change nothing here, or it would be put
  // on real time by mistake.
  if (!m_view.GetLogicCharacter().m_in_focus) return;
  m_view.body.SetOnRealTime(running);
  // Players on unscaled time don't heed the time scale, so they have to be switched off and on by
  // hand.
  for (ParticleSystemUnscaledTime* player : m_particlesInFocus) {
    if (player) player->SetEnabled(running);
  }
}

void UnitFocusDisplay::ShakeCameraFor(const RPGBattleSkill& skill) {
  const RPGBattleManager* manager = RPGBattleManager::Instance();
  // The configuration names a skill by card type and index: type 12 with skill index 3 is looked
  // up as "12-3".
  const std::string key = std::to_string(m_view.CardData().type_id) + "-" + std::to_string(skill.skill_index);
  if (!manager || !manager->scene_camera || !std::ranges::count(AttackConfig().shake_camera_skills, key)) return;
  const Engine::Shake shake{.strength = {0, 0.3f, 0.1f}, .vibrato = 30, .randomness = 90};
  m_shake.Add(Engine::Tweens::ShakePosition(&manager->scene_camera->GetNode(), shake, 0.3f)->SetLate());
}

void UnitFocusDisplay::ProcessParticleWhenInFocus(Node& particles) {
  if (!IsAnybodyInFocus()) return;
  // The player gets its speed there first; only the switch to unscaled time and the entry in the
  // list are added for the close-up.
  ParticleSystemUnscaledTime& player = ProcessParticleWhenInForeSwing(particles);
  player.SetUseUnscaledTime(true);
  m_particlesInFocus.emplace_back(&player);
}

ParticleSystemUnscaledTime& UnitFocusDisplay::ProcessParticleWhenInForeSwing(Node& particles) {
  // A node that already has a player keeps it and just gets the present speed.
  auto& player = *particles.GetOrAdd<ParticleSystemUnscaledTime>();
  player.SetSpeed(m_view.body.LastAnimatorSpeed());
  return player;
}

}  // namespace CardView
