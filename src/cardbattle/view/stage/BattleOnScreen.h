/*
 * Puts a battle's events on the screen by overriding the calls of BattleView, so that whoever
 * holds a BattleView can show things without naming the scene. The class adds no fields: what has
 * to be remembered between two calls is carried by the caller in Shown handles, which some calls
 * return and others take back. Units are named by their logic object, effects and bullets mostly
 * by their configured info together with the cast. Since the class is final, a different picture
 * has to derive from BattleView itself.
 */
#pragma once

#include "cardbattle/sim/BattleView.h"

// The picture that the game plugs into its battles. It only forwards: to the scene's manager, to a unit's view, to the
// effects or to the sounds. What has no receiver is dropped.
class BattleOnScreen final : public BattleView {
 public:
  using Unit = LogicCharacter;
  using Cast = LogicSkillPlayer;
  using Effect = RPGBattleEffectInfo;
  using Bullet = RPGBattleEffectBullet;

  bool IsTest() override;
  void StartCurWave() override;
  void WaveEnd(bool is_last_wave) override;
  void HideDieCharacter() override;
  void InitCountDown() override;
  void UpdateCountDown(float left_seconds) override;
  // The end data is shared and const, so a receiver may keep it beyond the call but can't change
  // it through this pointer.
  void BattleEnd(bool, std::shared_ptr<const RPGBattleEndDataModel>, EnumRPGBattleResult) override;
  void UpdateAllianceHuntHarm() override;
  void FadeOutSkillName() override;
  void PlayGuideAnim() override;
  void SetTimeScale(float time_scale) override;
  void ChangeTimeScale(float time_scale) override;
  void SetHudTimeScale(float time_scale) override;
  void SetAllCharacterPlaySpeed(float speed) override;

  void SpawnCharacter(const RPGBattleSpawnCharacter& input, Unit* unit) override;
  void LoadSingleCharacter(Unit* unit) override;
  void InitCharacterBar(Unit* unit) override;
  void ReleaseCharacter(Unit* unit) override;
  void Play(Unit* unit, UnitCue cue) override;
  void PlayWalkAction(Unit* unit, EnumWalkActionType type) override;
  void PlayAnimation(Unit* unit, std::string_view name) override;
  void PlaySkillAction(Unit* unit, std::string_view trigger) override;
  void Rotate(Unit* unit, const Vector3Fix& direction) override;
  void SetEulerAngles(Unit* unit, int32_t degrees) override;
  void LookAt(Unit* unit, Unit* target) override;
  void ChangeHP(Unit* unit, int32_t hp, EnumRPGBattleHudType kind, int32_t actual, EnumShieldType shield) override;
  void ChangeEnergy(Unit* unit, int32_t energy, int32_t last, bool is_show_hud, EnumEnergyChangeType type) override;
  void ChangeKillNum(Unit* unit, int32_t kills) override;
  void SetHeroIconBtn(Unit* unit, bool display) override;
  void UltimateSkillBeforeScaleHero(Unit* unit, bool need_focus) override;
  void FocusBegin(Unit* unit, const RPGBattleSkill* skill) override;
  void DisplayForepartAttackEnd(Unit* unit, const RPGBattleSkill* skill) override;
  // Takes a handle instead of a unit, so what it moves is something that an earlier call has
  // returned.
  void SetPosition(const Shown& shown, const Vector3Fix& position) override;

  // The caller keeps the returned handle to name this very effect later. DestroyEffect goes by
  // cast and info instead and needs no handle.
  Shown DisplayEffect(Cast* cast, const Effect* info, const CharacterList& targets, bool is_bullet) override;
  void DisplayLaser(Cast* cast, const Effect* info, const CharacterList& targets) override;
  Shown GetLoadedEffect(Cast* cast, std::string_view name) override;
  void DestroyEffect(Cast* cast, const Effect* info) override;
  void DestroyEffectsWhichNeedToDelete(Cast* cast) override;
  void DestroyAllEffects(Cast* cast) override;

  // Takes the handle of the last bullet and returns one for the next, so the caller carries the
  // chain along.
  Shown DisplayNextBullet(Cast* cast, const Bullet& info, const Shown& last) override;
  void TurnBullet(const Shown& bullet, const Bullet& info, Unit* target, const Vector3Fix& point, fp seconds) override;
  void FlyBullet(Cast* cast, const Shown& bullet, const Bullet& info, Unit* target, const Vector3Fix& point,
                 fp seconds) override;
  // Gets a list of points where FlyBullet gets a single one.
  void FlyPenetratingBullet(Cast* cast, const Shown& bullet, const Bullet& info, Unit* target,
                            const std::vector<Vector3Fix>& path, fp seconds) override;
  void HideBullet(const Shown& bullet) override;
  void DisplayBulletHit(Cast* cast, const Shown& bullet, const Bullet& info, Unit* target) override;

  Shown PlayEffectOnWorld(const Vector3Fix& position, const Effect* info) override;
  Shown PlayEffectOnCharacter(Unit* unit, const Effect* info, bool use_character_scale,
                              bool ignore_close_effect) override;
  // Unlike DisplayLaser it hands its effects back as a list of handles, and each can then be
  // passed to ReturnEffect.
  std::vector<Shown> StaticDisplayLaser(Unit* attacker, const Effect* info, const CharacterList& targets) override;
  void ReturnEffect(const Shown& effect, fp delay) override;

  void AddBuff(Unit* unit, BSMBuffBase* buff) override;
  void RemoveBuff(Unit* unit, BSMBuffBase* buff) override;
  void RemoveBuffEffect(Unit* unit, BSMBuffBase* buff) override;
  void AddShowIconBuff(Unit* unit, BSMBuffBase* buff) override;
  void RemoveShowIconBuff(Unit* unit, BSMBuffBase* buff) override;
  // The returned handle is what SetPictureNumber, ThrowPackage and EndPicture expect, so the
  // caller has to hold it as long as it wants to change or end the picture.
  Shown ShowPicture(BuffPicture kind, BSMBuffBase* buff, Unit* other, int32_t number) override;
  void SetPictureNumber(const Shown& picture, int32_t number) override;
  void ThrowPackage(const Shown& picture, Unit* receiver) override;
  void EndPicture(const Shown& picture, bool at_once) override;
  void LoadBomb(Unit* bomb) override;
  void ShowShieldHud(Unit* unit, std::string_view text) override;
  void ShowDecreaseShieldHud(Unit* unit, std::string_view text) override;
  void HideShieldBarLater(Unit* unit, EnumShieldType type) override;
  void SetFrozen(Unit* unit, bool on) override;
  void SetStone(Unit* unit, bool on) override;
  // Reading the speed before SetAnimatorSpeed lets a caller put the old value back afterwards.
  float GetAnimatorSpeed(Unit* unit) override;
  void SetAnimatorSpeed(Unit* unit, float speed) override;
  void SetBodyShown(Unit* unit, bool on) override;

  void PlaySound(BattleSound sound, Unit* unit, int32_t id) override;
  void StopCurCharacterMusicSource(Unit* unit) override;
  void ReleaseMusic() override;
};
