/*
 * Joins one simulated unit to its view and spreads what the simulation reports over the parts for
 * body, looks, bars, texts, avatar and buffs. SetLogicCharacter must come first, since nearly
 * everything else reads the card through the unit. Health and energy changes leave marks when they
 * come in, and OnLateFrame draws them once per frame. DestroySelf gives back the model and its
 * entity, while AtDestruction ends the parts however the component goes.
 */
#include "cardbattle/view/unit/RPGBattleCharacter.h"

#include <utility>

#include "cardbattle/sim/data/SkillRecords.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/sound/RPGBattleMusicManager.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "ui/root/paths/Searches.h"

void RPGBattleCharacter::SetLogicCharacter(LogicCharacter& unit) {
  m_logic_character = &unit;
  m_chest = MVUI::FindTrans(&GetNode(), "hit");
  body.FindAnimator();
  // The simulation gets a handle that refers to this view without keeping it alive, so it can
  // notice that the view is gone.
  unit.SetShowCharacter(std::make_shared<CardView::ShownUnit>(*this));
}

const RPGBattleCard& RPGBattleCharacter::CardData() const {
  return *m_logic_character->m_card;
}

Engine::Node& RPGBattleCharacter::ChestTrans() const {
  return m_chest ? *m_chest : GetNode();
}

Engine::RoutineHandle RPGBattleCharacter::Run(Engine::Routine routine) {
  return StartRoutine(std::move(routine), RoutineOptions::KeepWhileHidden);
}

void RPGBattleCharacter::OnStart() {
  if (m_logic_character && !CardData().IsSpecialObject()) looks.CollectRenderers();
}

void RPGBattleCharacter::OnFrame() {
  if (!m_logic_character) return;
  bars.Place();
  buffs.PlaceIcons();
  // After the battle's end the animator keeps the speed it had last.
  if (!m_logic_character->mLogicBattleManager->m_battle_end) body.UpdateAnimatorSpeed();
}

// What the simulation has told blow by blow is shown once a frame.
void RPGBattleCharacter::OnLateFrame() {
  if (!m_logic_character) return;
  bars.ShowChanges();
  avatar.UpdateAvatarHP();
  if (!CardView::IsOnHook()) avatar.ShowReady(m_logic_character->CanCastUltimate());
  // Reads and clears the mark in one step, so three changes within a frame redraw the energy once.
  if (std::exchange(m_hasNewEnergy, false)) {
    bars.UpdateEnergyBar();
    avatar.UpdateAvatarEnergy();
  }
  if (std::exchange(m_isStruck, false)) looks.Redden();
}

// The text shows one number and the bar follows another: with shown 500, actual 0 and no shield,
// 500 appears and the bar is told nothing.
void RPGBattleCharacter::ChangeHP(int32_t shown, EnumRPGBattleHudType kind, int32_t actual, EnumShieldType shield) {
  if (actual != 0 || shield != EnumShieldType::None) bars.NoteChange(actual, shield);
  texts.ShowHpChange(shown, kind);
  m_isStruck = true;
}

void RPGBattleCharacter::ChangeEnergy(int32_t change, int32_t before, bool show_text, EnumEnergyChangeType type) {
  if (CardView::IsOnHook()) return;
  if (change != 0 && show_text) texts.ShowEnergyChange(change, type);
  const RPGBattleCard& card = CardData();
  // The guide is told at the moment of filling up. With a maximum of 1000, a change from 900 to
  // full counts, but one that starts at 1000 does not. The card already holds the new energy here.
  if (card.is_player && before < card.m_max_energy && card.IsEnergyFull()) avatar.TellGuideOfFullEnergy();
  m_hasNewEnergy = true;
}

void RPGBattleCharacter::DisplayForepartAttackEnd(const RPGBattleSkill& skill) {
  m_hasNewEnergy = true;
  RPGBattleMusicManager::PlayBattleSound(BattleSound::SkillForepartEnd, CardData(), skill.skill_index);
  if (skill.IsActiveSkill()) focus.ShakeCameraFor(skill);
}

void RPGBattleCharacter::FadeInHudAndStatusBar(bool real_time) {
  texts.FadeIn(real_time);
  bars.FadeIn(real_time);
  buffs.FadeIconsIn(real_time);
}

void RPGBattleCharacter::FadeOutHudAndStatusBar(bool real_time) {
  // In an on-hook battle the bars and icons are left alone and just the texts fade.
  if (!CardView::IsOnHook()) {
    bars.FadeOut(real_time);
    buffs.FadeIconsOut(real_time);
  }
  texts.FadeOut(real_time);
}

void RPGBattleCharacter::BeginToDie() {
  RPGBattleMusicManager::PlayDieMusic(CardData().type_id, CardData().is_titan);
  Engine::Tweens::Kill(&GetNode());
}

// The order matters for on-hook battles, which stop after the animation and leave avatar and HUD
// untouched. Summoned heroes skip the avatar steps but still fade out.
void RPGBattleCharacter::Die() {
  BeginToDie();
  body.ResetSkillTrigger();
  const RPGBattleCard& card = CardData();
  const LogicBattleManager& battle = *card.mLogicBattleManager;
  // On a first run the map's configuration can keep certain units standing, and they play "idle"
  // instead of "die".
  const bool staysUp = battle.m_is_first &&
                       CardView::MapConfig().CheckNeedPlayIdleInstead(card.is_player, battle.m_floor_id, card.type_id);
  body.Play(staysUp ? "idle" : "die");
  if (battle.IsOnHookBattle()) return;
  if (card.is_player && !card.is_summon_hero) {
    avatar.SetHeroIconBtn(false);
    avatar.SetAvatarGray();
    avatar.UpdateAvatarEnergy();
  }
  FadeOutHudAndStatusBar(false);
}

void RPGBattleCharacter::FallUnseen() {
  body.Play("die");
  FadeOutHudAndStatusBar(false);
}

// The handle is copied out first, because the component no longer exists when the entity is
// removed. Body and looks are restored before that, so the entity gets its model back as it was
// lent.
void RPGBattleCharacter::DestroySelf() {
  const int32_t handle = std::exchange(m_entityHandleId, 0);
  if (handle != 0 && !CardData().IsSpecialObject()) body.PlayIdleAction(false);
  body.RestoreModel();
  looks.RestoreModel();
  if (m_ownsModel) Engine::Destroy(&GetNode());
  Engine::DestroyNow(this);
  if (auto* entities = MavoGame::EntityMgr::Instance(); entities && handle != 0) entities->RemoveEntity(handle);
}

// Also when the scripts have destroyed the model.
void RPGBattleCharacter::AtDestruction() {
  if (!m_logic_character) return;
  // Routines stop before the parts they work on are ended.
  StopAllRoutines();
  body.End();
  looks.End();
  focus.End();
  buffs.End();
  bars.UnInitStatusBar();
  texts.UnInitHud();
  avatar.ReleaseAvatarEffect();
  avatar.ReleaseGuideAvatarEffect();
}

void RPGBattleBossBomb::Die() {
  RPGBattleCharacterObject::Die();
  // Has to be the last step, since this object is gone afterwards.
  DestroySelf();
}

void CardView::ShownUnit::SetPosition(Vector3 position) {
  if (view) view->GetNode().SetPosition(position);
}
