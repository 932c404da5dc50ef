#pragma once

#include <memory>
#include <string_view>

#include "cardbattle/sim/BattleTypes.h"
#include "cardbattle/sim/core/FixedVectors.h"
#include "engine/values/PluggedIn.h"

struct RPGBattleEffectBullet;
struct RPGBattleEffectInfo;
struct RPGBattleEndDataModel;
struct RPGBattleSpawnCharacter;

// The view's object for something of the battle: a unit's body, an effect, a bullet. The simulation keeps it and
// hands it back, and never asks it anything.
class ShownObject {
 public:
  virtual ~ShownObject() = default;
};
using Shown = std::shared_ptr<ShownObject>;  // none while the battle is hidden

// Commands without parameters for a unit's view.
enum class UnitCue : int32_t {
  // Actions
  Idle,
  Dizzy,
  Interrupted,
  ShowAction,
  ShowActionTwice,
  Hit,
  BumpEnd,
  BossCome,
  Die,
  TeleportBefore,
  TeleportAfter,
  TeleportBreak,
  ChangeTwin,
  StopAllTrigger,
  Destroy,
  // Light and focus
  ShowLight,
  ShowNormal,
  UltimateSkillBegin,
  FocusEnd,
  FocusSkillEnd,
  StopFocusEffect,
  // Bars and avatar
  PauseHud,
  RestartHud,
  ResetAvatarGray,
  // Floating texts
  ImmuneControllHud,
  SkillFailureHud,
  SelfIncreasedDefenseHud,
  DecreaseDefenseHud,
  SelfIncreasedDamageHud,
  SelfDecreasedDamageHud,
  IncreasedEnergyRecoverHud,
  DecreaseEnergyRecoverHud,
  SpeedUpSkillHud,
  SlowDownSkillHud
};

enum class BattleSound : int32_t {
  SkillStart,
  SkillFire,
  SkillForepartEnd,
  SkillHit,
  BuffStart,
  BuffNormal,
  BuffSpecial
};

// Visuals of particular kinds of buffs, each with its own lifetime.
enum class BuffPicture : int32_t {
  ShelterLink,      // to the unit that the holder shelters; without one it hides
  Totem,            // with a bar that runs down over the buff's duration
  ImmunityBar,      // runs down over the buff's duration
  MedicalPackages,  // as many as `number`
  EnergyPackage,    // one, which is there while `number` is 1
  Cloak             // nearly transparent, until it ends
};

// The port through which a battle is shown. The simulation calls it through LogicBattleManager::View(), which is silent
// while the battle is hidden; the operations marked "always" are called then, too. No answer but that of IsTest may
// change a battle, and no error: GuardedView stands between, so a new operation needs a row there. This default shows
// nothing.
class BattleView : public Engine::PluggedIn<BattleView> {
 public:
  virtual ~BattleView() = default;

  // -- The battle
  virtual bool IsTest() { return Note(__func__), false; }  // a developer tries skills: no cooldowns, no time-out
  virtual void StartCurWave() { Note(__func__); }
  virtual void WaveEnd(bool /*is_last_wave*/) { Note(__func__); }  // always
  virtual void HideDieCharacter() { Note(__func__); }
  virtual void InitCountDown() { Note(__func__); }  // always
  virtual void UpdateCountDown(float /*left_seconds*/) { Note(__func__); }
  virtual void BattleEnd(bool /*is_win*/, std::shared_ptr<const RPGBattleEndDataModel>, EnumRPGBattleResult) {
    Note(__func__);
  }
  virtual void UpdateAllianceHuntHarm() { Note(__func__); }
  virtual void FadeOutSkillName() { Note(__func__); }
  virtual void PlayGuideAnim() { Note(__func__); }
  virtual void SetTimeScale(float /*time_scale*/) { Note(__func__); }
  virtual void ChangeTimeScale(float /*time_scale*/) { Note(__func__); }  // unless time stands still
  virtual void SetHudTimeScale(float /*time_scale*/) { Note(__func__); }
  virtual void SetAllCharacterPlaySpeed(float /*speed*/) { Note(__func__); }

  // -- Units
  virtual void SpawnCharacter(const RPGBattleSpawnCharacter&, LogicCharacter* unit) { Note(__func__, unit); }
  // These two are always called for a summoned hero, but for a clone only while the battle is shown.
  virtual void LoadSingleCharacter(LogicCharacter* unit) { Note(__func__, unit); }
  virtual void InitCharacterBar(LogicCharacter* unit) { Note(__func__, unit); }
  virtual void ReleaseCharacter(LogicCharacter* unit) { Note(__func__, unit); }
  virtual void Play(LogicCharacter* unit, UnitCue) { Note(__func__, unit); }
  virtual void PlayWalkAction(LogicCharacter* unit, EnumWalkActionType) { Note(__func__, unit); }
  virtual void PlayAnimation(LogicCharacter* unit, std::string_view /*name*/) { Note(__func__, unit); }
  virtual void PlaySkillAction(LogicCharacter* unit, std::string_view /*trigger*/) { Note(__func__, unit); }
  virtual void SetAnimationSpeed(LogicCharacter* unit, float /*speed*/) { Note(__func__, unit); }
  virtual void Rotate(LogicCharacter* unit, const Vector3Fix& /*direction*/) { Note(__func__, unit); }
  virtual void SetEulerAngles(LogicCharacter* unit, int32_t /*degrees*/) { Note(__func__, unit); }
  virtual void LookAt(LogicCharacter* unit, LogicCharacter* /*target*/) { Note(__func__, unit); }
  virtual void ChangeHP(LogicCharacter* unit, int32_t /*hp*/, EnumRPGBattleHudType, int32_t /*actual_change_hp*/,
                        EnumShieldType) {
    Note(__func__, unit);
  }
  virtual void ChangeEnergy(LogicCharacter* unit, int32_t /*energy*/, int32_t /*last_energy*/, bool /*is_show_hud*/,
                            EnumEnergyChangeType) {
    Note(__func__, unit);
  }
  virtual void ChangeKillNum(LogicCharacter* unit, int32_t /*kills*/) { Note(__func__, unit); }
  virtual void LoadAvatarEffect(LogicCharacter* unit, EnumAvatarEffectType) { Note(__func__, unit); }
  virtual void SetHeroIconBtn(LogicCharacter* unit, bool /*display*/) { Note(__func__, unit); }
  virtual void UltimateSkillBeforeScaleHero(LogicCharacter* unit, bool /*need_focus*/) { Note(__func__, unit); }
  virtual void FocusBegin(LogicCharacter* unit, const RPGBattleSkill*) { Note(__func__, unit); }
  virtual void DisplayForepartAttackEnd(LogicCharacter* unit, const RPGBattleSkill*) { Note(__func__, unit); }

  // -- What moves with the simulation: units' bodies and the effects that a cast moves
  virtual void SetPosition(const Shown&, const Vector3Fix& /*position*/) { Note(__func__); }

  // -- The effects of one cast
  virtual Shown DisplayEffect(LogicSkillPlayer*, const RPGBattleEffectInfo*, const CharacterList& /*targets*/,
                              bool /*is_bullet*/) {
    return Note(__func__), nullptr;
  }
  virtual void DisplayLaser(LogicSkillPlayer*, const RPGBattleEffectInfo*, const CharacterList& /*targets*/) {
    Note(__func__);
  }
  virtual Shown GetLoadedEffect(LogicSkillPlayer*, std::string_view /*name*/) { return Note(__func__), nullptr; }
  virtual void DestroyEffect(LogicSkillPlayer*, const RPGBattleEffectInfo*) { Note(__func__); }
  virtual void DestroyEffectsWhichNeedToDelete(LogicSkillPlayer*) { Note(__func__); }  // always
  virtual void DestroyAllEffects(LogicSkillPlayer*) { Note(__func__); }                // always

  // -- Bullets. The view computes their path by itself and arrives when the simulation says.
  // A further hop starts where the bullet of the hop before stands.
  virtual Shown DisplayNextBullet(LogicSkillPlayer*, const RPGBattleEffectBullet&, const Shown& /*last*/) {
    return Note(__func__), nullptr;
  }
  // Toward the target, or the point when there is none; so they fly, too.
  virtual void TurnBullet(const Shown&, const RPGBattleEffectBullet&, LogicCharacter* /*target*/,
                          const Vector3Fix& /*point*/, fp /*seconds*/) {
    Note(__func__);
  }
  virtual void FlyBullet(LogicSkillPlayer*, const Shown&, const RPGBattleEffectBullet&, LogicCharacter* /*target*/,
                         const Vector3Fix& /*point*/, fp /*seconds*/) {
    Note(__func__);
  }
  virtual void FlyPenetratingBullet(LogicSkillPlayer*, const Shown&, const RPGBattleEffectBullet&,
                                    LogicCharacter* /*target*/, const std::vector<Vector3Fix>& /*path*/,
                                    fp /*seconds*/) {
    Note(__func__);
  }
  virtual void HideBullet(const Shown&) { Note(__func__); }
  // On the target, or where the bullet stands when there is none.
  virtual void DisplayBulletHit(LogicSkillPlayer*, const Shown& /*bullet*/, const RPGBattleEffectBullet&,
                                LogicCharacter* /*target*/) {
    Note(__func__);
  }

  // -- Other effects
  virtual Shown PlayEffectOnWorld(const Vector3Fix& /*position*/, const RPGBattleEffectInfo*) {
    return Note(__func__), nullptr;
  }
  virtual Shown PlayEffectOnCharacter(LogicCharacter* unit, const RPGBattleEffectInfo*,
                                      bool /*use_character_scale*/ = true, bool /*ignore_close_effect*/ = false) {
    return Note(__func__, unit), nullptr;
  }
  virtual std::vector<Shown> StaticDisplayLaser(LogicCharacter* attacker, const RPGBattleEffectInfo*,
                                                const CharacterList& /*targets*/) {
    return Note(__func__, attacker), std::vector<Shown>();
  }
  virtual void ReturnEffect(const Shown&, fp /*delay*/ = fp::_0) { Note(__func__); }

  // -- Buffs
  virtual void AddBuff(LogicCharacter* unit, BSMBuffBase*) { Note(__func__, unit); }
  virtual void RemoveBuff(LogicCharacter* unit, BSMBuffBase*) { Note(__func__, unit); }
  virtual void RemoveBuffEffect(LogicCharacter* unit, BSMBuffBase*) { Note(__func__, unit); }
  virtual void AddShowIconBuff(LogicCharacter* unit, BSMBuffBase*) { Note(__func__, unit); }
  virtual void RemoveShowIconBuff(LogicCharacter* unit, BSMBuffBase*) { Note(__func__, unit); }
  virtual Shown ShowPicture(BuffPicture, BSMBuffBase*, LogicCharacter* /*other*/ = nullptr, int32_t /*number*/ = 0) {
    return Note(__func__), nullptr;
  }
  virtual void SetPictureNumber(const Shown&, int32_t /*number*/) { Note(__func__); }
  // From a picture of packages. One that still flies ends with that picture.
  virtual void ThrowPackage(const Shown&, LogicCharacter* receiver) { Note(__func__, receiver); }
  virtual void EndPicture(const Shown&, bool /*at_once*/ = true) { Note(__func__); }  // only the cloak can fade
  virtual void LoadBomb(LogicCharacter* bomb) { Note(__func__, bomb); }
  virtual void ShowShieldHud(LogicCharacter* unit, std::string_view /*text*/) { Note(__func__, unit); }
  virtual void ShowDecreaseShieldHud(LogicCharacter* unit, std::string_view /*text*/) { Note(__func__, unit); }
  virtual void HideShieldBarLater(LogicCharacter* unit, EnumShieldType) { Note(__func__, unit); }
  virtual void SetFrozen(LogicCharacter* unit, bool /*on*/) { Note(__func__, unit); }
  virtual void SetStone(LogicCharacter* unit, bool /*on*/) { Note(__func__, unit); }
  virtual float GetAnimatorSpeed(LogicCharacter* unit) { return Note(__func__, unit), 1.0f; }
  virtual void SetAnimatorSpeed(LogicCharacter* unit, float /*speed*/) { Note(__func__, unit); }
  virtual void SetBodyShown(LogicCharacter* unit, bool /*on*/) { Note(__func__, unit); }  // with its bars

  // -- Sounds
  // `id` is an effect id for buffs' sounds and a skill index for those of skills.
  virtual void PlaySound(BattleSound, LogicCharacter* unit, int32_t /*id*/) { Note(__func__, unit); }
  virtual void StopCurCharacterMusicSource(LogicCharacter* unit) { Note(__func__, unit); }
  virtual void ReleaseMusic() { Note(__func__); }

 protected:
  // Every operation above ends here unless it is overridden; a view for tests records the calls.
  virtual void Note(std::string_view /*operation*/, const LogicCharacter* /*unit*/ = nullptr) {}
};
