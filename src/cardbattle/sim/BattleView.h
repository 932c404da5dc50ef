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
  FollowPause,  // the battle has been paused, or goes on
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
// change a battle, and no error: GuardedView stands between.
class BattleView : public Engine::PluggedIn<BattleView> {
 public:
  virtual ~BattleView() = default;

  // -- The battle
  virtual bool IsTest() = 0;  // a developer tries skills: no cooldowns, no time-out
  virtual void StartCurWave() = 0;
  virtual void WaveEnd(bool is_last_wave) = 0;  // always
  virtual void HideDieCharacter() = 0;
  virtual void InitCountDown() = 0;  // always
  virtual void UpdateCountDown(float left_seconds) = 0;
  virtual void BattleEnd(bool is_win, std::shared_ptr<const RPGBattleEndDataModel>, EnumRPGBattleResult) = 0;
  virtual void UpdateAllianceHuntHarm() = 0;
  virtual void FadeOutSkillName() = 0;
  virtual void PlayGuideAnim() = 0;
  virtual void SetTimeScale(float time_scale) = 0;
  virtual void ChangeTimeScale(float time_scale) = 0;  // unless time stands still
  virtual void SetHudTimeScale(float time_scale) = 0;
  virtual void SetAllCharacterPlaySpeed(float speed) = 0;

  // -- Units
  virtual void SpawnCharacter(const RPGBattleSpawnCharacter&, LogicCharacter* unit) = 0;
  // These two are always called for a summoned hero, but for a clone only while the battle is shown.
  virtual void LoadSingleCharacter(LogicCharacter* unit) = 0;
  virtual void InitCharacterBar(LogicCharacter* unit) = 0;
  virtual void ReleaseCharacter(LogicCharacter* unit) = 0;
  virtual void Play(LogicCharacter* unit, UnitCue) = 0;
  virtual void PlayWalkAction(LogicCharacter* unit, EnumWalkActionType) = 0;
  virtual void PlayAnimation(LogicCharacter* unit, std::string_view name) = 0;
  virtual void PlaySkillAction(LogicCharacter* unit, std::string_view trigger) = 0;
  virtual void Rotate(LogicCharacter* unit, const Vector3Fix& direction) = 0;
  virtual void SetEulerAngles(LogicCharacter* unit, int32_t degrees) = 0;
  virtual void LookAt(LogicCharacter* unit, LogicCharacter* target) = 0;
  virtual void ChangeHP(LogicCharacter* unit, int32_t hp, EnumRPGBattleHudType, int32_t actual_change_hp,
                        EnumShieldType) = 0;
  virtual void ChangeEnergy(LogicCharacter* unit, int32_t energy, int32_t last_energy, bool is_show_hud,
                            EnumEnergyChangeType) = 0;
  virtual void ChangeKillNum(LogicCharacter* unit, int32_t kills) = 0;
  virtual void SetHeroIconBtn(LogicCharacter* unit, bool display) = 0;
  virtual void UltimateSkillBeforeScaleHero(LogicCharacter* unit, bool need_focus) = 0;
  virtual void FocusBegin(LogicCharacter* unit, const RPGBattleSkill*) = 0;
  virtual void DisplayForepartAttackEnd(LogicCharacter* unit, const RPGBattleSkill*) = 0;

  // -- What moves with the simulation: units' bodies and the effects that a cast moves
  virtual void SetPosition(const Shown&, const Vector3Fix& position) = 0;

  // -- The effects of one cast
  virtual Shown DisplayEffect(LogicSkillPlayer*, const RPGBattleEffectInfo*, const CharacterList& targets,
                              bool is_bullet) = 0;
  virtual void DisplayLaser(LogicSkillPlayer*, const RPGBattleEffectInfo*, const CharacterList& targets) = 0;
  virtual Shown GetLoadedEffect(LogicSkillPlayer*, std::string_view name) = 0;
  virtual void DestroyEffect(LogicSkillPlayer*, const RPGBattleEffectInfo*) = 0;
  virtual void DestroyEffectsWhichNeedToDelete(LogicSkillPlayer*) = 0;  // always
  virtual void DestroyAllEffects(LogicSkillPlayer*) = 0;                // always

  // -- Bullets. The view computes their path by itself and arrives when the simulation says.
  // A further hop starts where the bullet of the hop before stands.
  virtual Shown DisplayNextBullet(LogicSkillPlayer*, const RPGBattleEffectBullet&, const Shown& last) = 0;
  // Toward the target, or the point when there is none; so they fly, too.
  virtual void TurnBullet(const Shown&, const RPGBattleEffectBullet&, LogicCharacter* target, const Vector3Fix& point,
                          fp seconds) = 0;
  virtual void FlyBullet(LogicSkillPlayer*, const Shown&, const RPGBattleEffectBullet&, LogicCharacter* target,
                         const Vector3Fix& point, fp seconds) = 0;
  virtual void FlyPenetratingBullet(LogicSkillPlayer*, const Shown&, const RPGBattleEffectBullet&,
                                    LogicCharacter* target, const std::vector<Vector3Fix>& path, fp seconds) = 0;
  virtual void HideBullet(const Shown&) = 0;
  // On the target, or where the bullet stands when there is none.
  virtual void DisplayBulletHit(LogicSkillPlayer*, const Shown& bullet, const RPGBattleEffectBullet&,
                                LogicCharacter* target) = 0;

  // -- Other effects
  virtual Shown PlayEffectOnWorld(const Vector3Fix& position, const RPGBattleEffectInfo*) = 0;
  virtual Shown PlayEffectOnCharacter(LogicCharacter* unit, const RPGBattleEffectInfo*, bool use_character_scale = true,
                                      bool ignore_close_effect = false) = 0;
  virtual std::vector<Shown> StaticDisplayLaser(LogicCharacter* attacker, const RPGBattleEffectInfo*,
                                                const CharacterList& targets) = 0;
  virtual void ReturnEffect(const Shown&, fp delay = fp::_0) = 0;

  // -- Buffs
  virtual void AddBuff(LogicCharacter* unit, BSMBuffBase*) = 0;
  virtual void RemoveBuff(LogicCharacter* unit, BSMBuffBase*) = 0;
  virtual void RemoveBuffEffect(LogicCharacter* unit, BSMBuffBase*) = 0;
  virtual void AddShowIconBuff(LogicCharacter* unit, BSMBuffBase*) = 0;
  virtual void RemoveShowIconBuff(LogicCharacter* unit, BSMBuffBase*) = 0;
  virtual Shown ShowPicture(BuffPicture, BSMBuffBase*, LogicCharacter* other = nullptr, int32_t number = 0) = 0;
  virtual void SetPictureNumber(const Shown&, int32_t number) = 0;
  // From a picture of packages. One that still flies ends with that picture.
  virtual void ThrowPackage(const Shown&, LogicCharacter* receiver) = 0;
  virtual void EndPicture(const Shown&, bool at_once = true) = 0;  // only the cloak can fade
  virtual void LoadBomb(LogicCharacter* bomb) = 0;
  virtual void ShowShieldHud(LogicCharacter* unit, std::string_view text) = 0;
  virtual void ShowDecreaseShieldHud(LogicCharacter* unit, std::string_view text) = 0;
  virtual void HideShieldBarLater(LogicCharacter* unit, EnumShieldType) = 0;
  virtual void SetFrozen(LogicCharacter* unit, bool on) = 0;
  virtual void SetStone(LogicCharacter* unit, bool on) = 0;
  virtual float GetAnimatorSpeed(LogicCharacter* unit) = 0;
  virtual void SetAnimatorSpeed(LogicCharacter* unit, float speed) = 0;
  virtual void SetBodyShown(LogicCharacter* unit, bool on) = 0;  // with its bars

  // -- Sounds
  // `id` is an effect id for buffs' sounds and a skill index for those of skills.
  virtual void PlaySound(BattleSound, LogicCharacter* unit, int32_t id) = 0;
  virtual void StopCurCharacterMusicSource(LogicCharacter* unit) = 0;
  virtual void ReleaseMusic() = 0;
};

// Shows nothing: the view while none is plugged in. Every operation ends in Note; a view for tests records the calls.
class NullBattleView : public BattleView {
 public:
  bool IsTest() override { return Note(__func__), false; }
  void StartCurWave() override { Note(__func__); }
  void WaveEnd(bool) override { Note(__func__); }
  void HideDieCharacter() override { Note(__func__); }
  void InitCountDown() override { Note(__func__); }
  void UpdateCountDown(float) override { Note(__func__); }
  void BattleEnd(bool, std::shared_ptr<const RPGBattleEndDataModel>, EnumRPGBattleResult) override { Note(__func__); }
  void UpdateAllianceHuntHarm() override { Note(__func__); }
  void FadeOutSkillName() override { Note(__func__); }
  void PlayGuideAnim() override { Note(__func__); }
  void SetTimeScale(float) override { Note(__func__); }
  void ChangeTimeScale(float) override { Note(__func__); }
  void SetHudTimeScale(float) override { Note(__func__); }
  void SetAllCharacterPlaySpeed(float) override { Note(__func__); }
  void SpawnCharacter(const RPGBattleSpawnCharacter&, LogicCharacter* unit) override { Note(__func__, unit); }
  void LoadSingleCharacter(LogicCharacter* unit) override { Note(__func__, unit); }
  void InitCharacterBar(LogicCharacter* unit) override { Note(__func__, unit); }
  void ReleaseCharacter(LogicCharacter* unit) override { Note(__func__, unit); }
  void Play(LogicCharacter* unit, UnitCue) override { Note(__func__, unit); }
  void PlayWalkAction(LogicCharacter* unit, EnumWalkActionType) override { Note(__func__, unit); }
  void PlayAnimation(LogicCharacter* unit, std::string_view) override { Note(__func__, unit); }
  void PlaySkillAction(LogicCharacter* unit, std::string_view) override { Note(__func__, unit); }
  void Rotate(LogicCharacter* unit, const Vector3Fix&) override { Note(__func__, unit); }
  void SetEulerAngles(LogicCharacter* unit, int32_t) override { Note(__func__, unit); }
  void LookAt(LogicCharacter* unit, LogicCharacter*) override { Note(__func__, unit); }
  void ChangeHP(LogicCharacter* unit, int32_t, EnumRPGBattleHudType, int32_t, EnumShieldType) override {
    Note(__func__, unit);
  }
  void ChangeEnergy(LogicCharacter* unit, int32_t, int32_t, bool, EnumEnergyChangeType) override {
    Note(__func__, unit);
  }
  void ChangeKillNum(LogicCharacter* unit, int32_t) override { Note(__func__, unit); }
  void SetHeroIconBtn(LogicCharacter* unit, bool) override { Note(__func__, unit); }
  void UltimateSkillBeforeScaleHero(LogicCharacter* unit, bool) override { Note(__func__, unit); }
  void FocusBegin(LogicCharacter* unit, const RPGBattleSkill*) override { Note(__func__, unit); }
  void DisplayForepartAttackEnd(LogicCharacter* unit, const RPGBattleSkill*) override { Note(__func__, unit); }
  void SetPosition(const Shown&, const Vector3Fix&) override { Note(__func__); }
  Shown DisplayEffect(LogicSkillPlayer*, const RPGBattleEffectInfo*, const CharacterList&, bool) override {
    return Note(__func__), nullptr;
  }
  void DisplayLaser(LogicSkillPlayer*, const RPGBattleEffectInfo*, const CharacterList&) override { Note(__func__); }
  Shown GetLoadedEffect(LogicSkillPlayer*, std::string_view) override { return Note(__func__), nullptr; }
  void DestroyEffect(LogicSkillPlayer*, const RPGBattleEffectInfo*) override { Note(__func__); }
  void DestroyEffectsWhichNeedToDelete(LogicSkillPlayer*) override { Note(__func__); }
  void DestroyAllEffects(LogicSkillPlayer*) override { Note(__func__); }
  Shown DisplayNextBullet(LogicSkillPlayer*, const RPGBattleEffectBullet&, const Shown&) override {
    return Note(__func__), nullptr;
  }
  void TurnBullet(const Shown&, const RPGBattleEffectBullet&, LogicCharacter*, const Vector3Fix&, fp) override {
    Note(__func__);
  }
  void FlyBullet(LogicSkillPlayer*, const Shown&, const RPGBattleEffectBullet&, LogicCharacter*, const Vector3Fix&,
                 fp) override {
    Note(__func__);
  }
  void FlyPenetratingBullet(LogicSkillPlayer*, const Shown&, const RPGBattleEffectBullet&, LogicCharacter*,
                            const std::vector<Vector3Fix>&, fp) override {
    Note(__func__);
  }
  void HideBullet(const Shown&) override { Note(__func__); }
  void DisplayBulletHit(LogicSkillPlayer*, const Shown&, const RPGBattleEffectBullet&, LogicCharacter*) override {
    Note(__func__);
  }
  Shown PlayEffectOnWorld(const Vector3Fix&, const RPGBattleEffectInfo*) override { return Note(__func__), nullptr; }
  Shown PlayEffectOnCharacter(LogicCharacter* unit, const RPGBattleEffectInfo*, bool, bool) override {
    return Note(__func__, unit), nullptr;
  }
  std::vector<Shown> StaticDisplayLaser(LogicCharacter* attacker, const RPGBattleEffectInfo*,
                                        const CharacterList&) override {
    return Note(__func__, attacker), std::vector<Shown>();
  }
  void ReturnEffect(const Shown&, fp) override { Note(__func__); }
  void AddBuff(LogicCharacter* unit, BSMBuffBase*) override { Note(__func__, unit); }
  void RemoveBuff(LogicCharacter* unit, BSMBuffBase*) override { Note(__func__, unit); }
  void RemoveBuffEffect(LogicCharacter* unit, BSMBuffBase*) override { Note(__func__, unit); }
  void AddShowIconBuff(LogicCharacter* unit, BSMBuffBase*) override { Note(__func__, unit); }
  void RemoveShowIconBuff(LogicCharacter* unit, BSMBuffBase*) override { Note(__func__, unit); }
  Shown ShowPicture(BuffPicture, BSMBuffBase*, LogicCharacter*, int32_t) override { return Note(__func__), nullptr; }
  void SetPictureNumber(const Shown&, int32_t) override { Note(__func__); }
  void ThrowPackage(const Shown&, LogicCharacter* receiver) override { Note(__func__, receiver); }
  void EndPicture(const Shown&, bool) override { Note(__func__); }
  void LoadBomb(LogicCharacter* bomb) override { Note(__func__, bomb); }
  void ShowShieldHud(LogicCharacter* unit, std::string_view) override { Note(__func__, unit); }
  void ShowDecreaseShieldHud(LogicCharacter* unit, std::string_view) override { Note(__func__, unit); }
  void HideShieldBarLater(LogicCharacter* unit, EnumShieldType) override { Note(__func__, unit); }
  void SetFrozen(LogicCharacter* unit, bool) override { Note(__func__, unit); }
  void SetStone(LogicCharacter* unit, bool) override { Note(__func__, unit); }
  float GetAnimatorSpeed(LogicCharacter* unit) override { return Note(__func__, unit), 1.0f; }
  void SetAnimatorSpeed(LogicCharacter* unit, float) override { Note(__func__, unit); }
  void SetBodyShown(LogicCharacter* unit, bool) override { Note(__func__, unit); }
  void PlaySound(BattleSound, LogicCharacter* unit, int32_t) override { Note(__func__, unit); }
  void StopCurCharacterMusicSource(LogicCharacter* unit) override { Note(__func__, unit); }
  void ReleaseMusic() override { Note(__func__); }

 protected:
  virtual void Note(std::string_view /*operation*/, const LogicCharacter* /*unit*/ = nullptr) {}
};

template <>
inline BattleView& Engine::PluggedIn<BattleView>::None() {
  static NullBattleView none;
  return none;
}
