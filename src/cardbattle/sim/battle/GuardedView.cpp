/*
 * Wraps a BattleView so that each call to it goes through Engine::Guarded. The overrides only hand
 * their arguments to Tell, which calls the same operation on the wrapped view and has a default
 * value ready for those that return something. GetAnimatorSpeed alone calls the guard directly,
 * because it needs another default. The rest of the program gets the wrapper from GuardView and
 * sees just a BattleView.
 */
#include "cardbattle/sim/battle/GuardedView.h"

#include <type_traits>
#include <utility>

#include "engine/device/Guarded.h"

namespace {

// An operation that is added to BattleView needs an override here as well. If it is pure,
// GuardView no longer compiles. If it has a body of its own, that body would run and the wrapped
// view would never hear of the call.
class GuardedView final : public BattleView {
 public:
  explicit GuardedView(BattleView& view) : m_view(view) {}

  using Unit = LogicCharacter;
  using Cast = LogicSkillPlayer;
  using Effect = RPGBattleEffectInfo;
  using Bullet = RPGBattleEffectBullet;

  // The default for a bool is false, so when the guard has to answer for the view, the battle does
  // not count as a test.
  bool IsTest() override { return Tell(&BattleView::IsTest); }
  // C++ lets a void function return a void expression, so the operations without a result can have
  // the same form as those with one.
  void StartCurWave() override { return Tell(&BattleView::StartCurWave); }
  void WaveEnd(bool is_last_wave) override { return Tell(&BattleView::WaveEnd, is_last_wave); }
  void HideDieCharacter() override { return Tell(&BattleView::HideDieCharacter); }
  void InitCountDown() override { return Tell(&BattleView::InitCountDown); }
  void UpdateCountDown(float left_seconds) override { return Tell(&BattleView::UpdateCountDown, left_seconds); }
  void BattleEnd(bool is_win, std::shared_ptr<const RPGBattleEndDataModel> record,
                 EnumRPGBattleResult result) override {
    // The record is held by a shared pointer and moved along, so the view may keep it after the
    // call. It is const, so the view can read but not change it.
    return Tell(&BattleView::BattleEnd, is_win, std::move(record), result);
  }
  void UpdateAllianceHuntHarm() override { return Tell(&BattleView::UpdateAllianceHuntHarm); }
  void FadeOutSkillName() override { return Tell(&BattleView::FadeOutSkillName); }
  void PlayGuideAnim() override { return Tell(&BattleView::PlayGuideAnim); }
  void SetTimeScale(float time_scale) override { return Tell(&BattleView::SetTimeScale, time_scale); }
  void ChangeTimeScale(float time_scale) override { return Tell(&BattleView::ChangeTimeScale, time_scale); }
  void SetHudTimeScale(float time_scale) override { return Tell(&BattleView::SetHudTimeScale, time_scale); }
  void SetAllCharacterPlaySpeed(float speed) override { return Tell(&BattleView::SetAllCharacterPlaySpeed, speed); }
  void SpawnCharacter(const RPGBattleSpawnCharacter& input, Unit* unit) override {
    // The input is passed on by reference and not copied, so it is good for the length of the
    // call.
    return Tell(&BattleView::SpawnCharacter, input, unit);
  }
  void LoadSingleCharacter(Unit* unit) override { return Tell(&BattleView::LoadSingleCharacter, unit); }
  void InitCharacterBar(Unit* unit) override { return Tell(&BattleView::InitCharacterBar, unit); }
  void ReleaseCharacter(Unit* unit) override { return Tell(&BattleView::ReleaseCharacter, unit); }
  void Play(Unit* unit, UnitCue cue) override { return Tell(&BattleView::Play, unit, cue); }
  void PlayWalkAction(Unit* unit, EnumWalkActionType type) override {
    return Tell(&BattleView::PlayWalkAction, unit, type);
  }
  void PlayAnimation(Unit* unit, std::string_view name) override {
    // The name is only a view of the caller's characters. A wrapped view that needs it after the
    // call must make its own copy.
    return Tell(&BattleView::PlayAnimation, unit, name);
  }
  void PlaySkillAction(Unit* unit, std::string_view trigger) override {
    return Tell(&BattleView::PlaySkillAction, unit, trigger);
  }
  void Rotate(Unit* unit, const Vector3Fix& direction) override { return Tell(&BattleView::Rotate, unit, direction); }
  void SetEulerAngles(Unit* unit, int32_t degrees) override { return Tell(&BattleView::SetEulerAngles, unit, degrees); }
  void LookAt(Unit* unit, Unit* target) override { return Tell(&BattleView::LookAt, unit, target); }
  void ChangeHP(Unit* unit, int32_t hp, EnumRPGBattleHudType kind, int32_t actual_change_hp,
                EnumShieldType type) override {
    return Tell(&BattleView::ChangeHP, unit, hp, kind, actual_change_hp, type);
  }
  void ChangeEnergy(Unit* unit, int32_t energy, int32_t last_energy, bool is_show_hud,
                    EnumEnergyChangeType type) override {
    // Energy and last energy are both int32_t, so swapping them would compile and show the change
    // the wrong way round. Keep the order of the declaration.
    return Tell(&BattleView::ChangeEnergy, unit, energy, last_energy, is_show_hud, type);
  }
  void ChangeKillNum(Unit* unit, int32_t kills) override { return Tell(&BattleView::ChangeKillNum, unit, kills); }
  void SetHeroIconBtn(Unit* unit, bool display) override { return Tell(&BattleView::SetHeroIconBtn, unit, display); }
  void UltimateSkillBeforeScaleHero(Unit* unit, bool need_focus) override {
    return Tell(&BattleView::UltimateSkillBeforeScaleHero, unit, need_focus);
  }
  void FocusBegin(Unit* unit, const RPGBattleSkill* skill) override {
    return Tell(&BattleView::FocusBegin, unit, skill);
  }
  void DisplayForepartAttackEnd(Unit* unit, const RPGBattleSkill* skill) override {
    return Tell(&BattleView::DisplayForepartAttackEnd, unit, skill);
  }
  void SetPosition(const Shown& shown, const Vector3Fix& position) override {
    return Tell(&BattleView::SetPosition, shown, position);
  }
  Shown DisplayEffect(Cast* cast, const Effect* info, const CharacterList& targets, bool is_bullet) override {
    // When the guard supplies the result, the caller gets a default Shown. Operations that take a
    // Shown, such as SetPosition or HideBullet, may then be handed one that stands for nothing.
    return Tell(&BattleView::DisplayEffect, cast, info, targets, is_bullet);
  }
  void DisplayLaser(Cast* cast, const Effect* info, const CharacterList& targets) override {
    return Tell(&BattleView::DisplayLaser, cast, info, targets);
  }
  Shown GetLoadedEffect(Cast* cast, std::string_view name) override {
    return Tell(&BattleView::GetLoadedEffect, cast, name);
  }
  void DestroyEffect(Cast* cast, const Effect* info) override { return Tell(&BattleView::DestroyEffect, cast, info); }
  void DestroyEffectsWhichNeedToDelete(Cast* cast) override {
    return Tell(&BattleView::DestroyEffectsWhichNeedToDelete, cast);
  }
  void DestroyAllEffects(Cast* cast) override { return Tell(&BattleView::DestroyAllEffects, cast); }
  Shown DisplayNextBullet(Cast* cast, const Bullet& info, const Shown& last) override {
    return Tell(&BattleView::DisplayNextBullet, cast, info, last);
  }
  void TurnBullet(const Shown& shown, const Bullet& info, Unit* target, const Vector3Fix& point, fp seconds) override {
    return Tell(&BattleView::TurnBullet, shown, info, target, point, seconds);
  }
  void FlyBullet(Cast* cast, const Shown& shown, const Bullet& info, Unit* target, const Vector3Fix& point,
                 fp seconds) override {
    return Tell(&BattleView::FlyBullet, cast, shown, info, target, point, seconds);
  }
  void FlyPenetratingBullet(Cast* cast, const Shown& shown, const Bullet& info, Unit* target,
                            const std::vector<Vector3Fix>& path, fp seconds) override {
    // The path goes on by reference while the flight lasts for some seconds. A view that follows
    // it over time cannot count on the caller's list and needs a copy.
    return Tell(&BattleView::FlyPenetratingBullet, cast, shown, info, target, path, seconds);
  }
  void HideBullet(const Shown& shown) override { return Tell(&BattleView::HideBullet, shown); }
  void DisplayBulletHit(Cast* cast, const Shown& bullet, const Bullet& info, Unit* target) override {
    return Tell(&BattleView::DisplayBulletHit, cast, bullet, info, target);
  }
  Shown PlayEffectOnWorld(const Vector3Fix& position, const Effect* info) override {
    return Tell(&BattleView::PlayEffectOnWorld, position, info);
  }
  Shown PlayEffectOnCharacter(Unit* unit, const Effect* info, bool use_character_scale,
                              bool ignore_close_effect) override {
    // Two bools stand side by side here, and the compiler would not notice if they changed places.
    return Tell(&BattleView::PlayEffectOnCharacter, unit, info, use_character_scale, ignore_close_effect);
  }
  std::vector<Shown> StaticDisplayLaser(Unit* attacker, const Effect* info, const CharacterList& targets) override {
    // The default is an empty vector, so a caller that loops over the lasers just finds none.
    return Tell(&BattleView::StaticDisplayLaser, attacker, info, targets);
  }
  // The guard covers this call alone. What the view puts off until the delay is over runs outside
  // it.
  void ReturnEffect(const Shown& shown, fp delay) override { return Tell(&BattleView::ReturnEffect, shown, delay); }
  void AddBuff(Unit* unit, BSMBuffBase* buff) override { return Tell(&BattleView::AddBuff, unit, buff); }
  void RemoveBuff(Unit* unit, BSMBuffBase* buff) override { return Tell(&BattleView::RemoveBuff, unit, buff); }
  void RemoveBuffEffect(Unit* unit, BSMBuffBase* buff) override {
    return Tell(&BattleView::RemoveBuffEffect, unit, buff);
  }
  void AddShowIconBuff(Unit* unit, BSMBuffBase* buff) override {
    return Tell(&BattleView::AddShowIconBuff, unit, buff);
  }
  void RemoveShowIconBuff(Unit* unit, BSMBuffBase* buff) override {
    return Tell(&BattleView::RemoveShowIconBuff, unit, buff);
  }
  Shown ShowPicture(BuffPicture kind, BSMBuffBase* buff, Unit* other, int32_t number) override {
    // The Shown that comes back is how SetPictureNumber and EndPicture name this picture later.
    return Tell(&BattleView::ShowPicture, kind, buff, other, number);
  }
  void SetPictureNumber(const Shown& shown, int32_t number) override {
    return Tell(&BattleView::SetPictureNumber, shown, number);
  }
  void ThrowPackage(const Shown& shown, Unit* receiver) override {
    return Tell(&BattleView::ThrowPackage, shown, receiver);
  }
  void EndPicture(const Shown& shown, bool at_once) override { return Tell(&BattleView::EndPicture, shown, at_once); }
  void LoadBomb(Unit* bomb) override { return Tell(&BattleView::LoadBomb, bomb); }
  void ShowShieldHud(Unit* unit, std::string_view text) override {
    return Tell(&BattleView::ShowShieldHud, unit, text);
  }
  void ShowDecreaseShieldHud(Unit* unit, std::string_view text) override {
    return Tell(&BattleView::ShowDecreaseShieldHud, unit, text);
  }
  void HideShieldBarLater(Unit* unit, EnumShieldType type) override {
    return Tell(&BattleView::HideShieldBarLater, unit, type);
  }
  void SetFrozen(Unit* unit, bool on) override { return Tell(&BattleView::SetFrozen, unit, on); }
  void SetStone(Unit* unit, bool on) override { return Tell(&BattleView::SetStone, unit, on); }
  float GetAnimatorSpeed(Unit* unit) override {
    // Tell would fall back to 0, which as a speed means a standing animation. Here the default is
    // the normal speed 1, so a caller that keeps the value and later gives it to SetAnimatorSpeed
    // does not freeze the unit.
    return Engine::Guarded(1.0f, [&] { return m_view.GetAnimatorSpeed(unit); });
  }
  void SetAnimatorSpeed(Unit* unit, float speed) override { return Tell(&BattleView::SetAnimatorSpeed, unit, speed); }
  void SetBodyShown(Unit* unit, bool on) override { return Tell(&BattleView::SetBodyShown, unit, on); }
  void PlaySound(BattleSound sound, Unit* unit, int32_t id) override {
    return Tell(&BattleView::PlaySound, sound, unit, id);
  }
  void StopCurCharacterMusicSource(Unit* unit) override { return Tell(&BattleView::StopCurCharacterMusicSource, unit); }
  void ReleaseMusic() override { return Tell(&BattleView::ReleaseMusic); }

 private:
  // Result and Parameters are deduced from the member pointer alone, and type_identity_t keeps the
  // arguments out of it. Without that DisplayEffect would not compile: the pointer says const
  // CharacterList& for the targets, but the argument would give plain CharacterList, and the two
  // conflict.
  template <class Result, class... Parameters>
  Result Tell(Result (BattleView::*operation)(Parameters...), std::type_identity_t<Parameters>... arguments) {
    // The pointer names a virtual function, so the override of the wrapped view's class runs.
    // Forwarding moves the arguments taken by value, such as the record of BattleEnd, and leaves
    // references as they are. The lambda refers to the parameters of Tell, so it must run before
    // Tell returns, and only once because of the moves.
    const auto call = [&] { return (m_view.*operation)(std::forward<Parameters>(arguments)...); };
    // There is no value of type void to fall back on, so this case calls the guard without a
    // default. The branch that does not fit is dropped at compile time and need not be valid for
    // the type.
    if constexpr (std::is_void_v<Result>) {
      Engine::Guarded(call);
    } else {
      // Result() is the zero or empty value of its type: false, an empty vector or a default
      // Shown.
      return Engine::Guarded(Result(), call);
    }
  }

  BattleView& m_view;
};

}  // namespace

// The caller owns the wrapper but not the view behind it, which is held by reference and must
// outlive the wrapper.
std::unique_ptr<BattleView> GuardView(BattleView& view) {
  return std::make_unique<GuardedView>(view);
}
