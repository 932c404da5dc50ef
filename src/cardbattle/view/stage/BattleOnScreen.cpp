/*
 * Passes the battle's orders on to what stands on the screen. The receiver is looked up on each
 * use: the stage through Stage, a unit's view through ViewOf, a cast's effects through its
 * displayer, and single effects or pictures through the Shown handles that earlier calls returned.
 * Where a stage or view is missing, the calls that test for it do nothing, so the battle can go on
 * without it. Most fixed-point values become floats here, on their way to the view.
 */
#include "cardbattle/view/stage/BattleOnScreen.h"

#include <algorithm>

#include "cardbattle/sim/BSMBuffBase.h"
#include "cardbattle/sim/battle/BattleResult.h"
#include "cardbattle/sim/core/FixedVectors.h"
#include "cardbattle/sim/data/BattleInput.h"
#include "cardbattle/sim/data/SkillRecords.h"
#include "cardbattle/view/ShownThing.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/BuffPictures.h"
#include "cardbattle/view/effects/Bullets.h"
#include "cardbattle/view/effects/HeldEffect.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayer.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "cardbattle/view/sound/RPGBattleMusicManager.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "core/bus/MsgManager.h"
#include "engine/device/Clock.h"
#include "engine/scene/Scene.h"
#include "ui/widgets/hud/HUDTextRpgBattle.h"

using CardView::ShownEffect;
using CardView::ViewOf;

namespace {

using EffectPlacer = RPGBattleAttackDisplayerMgr;

// Null while the battle is being set up, and after the scripts have destroyed the scene.
RPGBattleManager* Stage() {
  RPGBattleManager* manager = RPGBattleManager::Instance();
  return manager && manager->GetBattle() ? manager : nullptr;
}

// Null without a stage as well as for a picture that the stage doesn't find, so callers need a
// single test.
CardView::ShownPicture* PictureOf(const Shown& picture) {
  return Stage() ? Stage()->pictures.Find(picture) : nullptr;
}

}  // namespace

// -- The battle

bool BattleOnScreen::IsTest() {
  return Stage() && Stage()->IsTest();
}

void BattleOnScreen::StartCurWave() {
  const auto& floors = RPGBattleConfig::GetGuideConfig().need_send_begin_move_camera_floor;
  // The message goes out once if the battle's floor is listed in the guide's config: with floors 3
  // and 5, floor 5 sends it and floor 4 doesn't. A floor listed twice still sends one message.
  if (Stage() && std::ranges::count(floors, Stage()->GetBattle()->m_floor_id)) {
    MsgManager::BroadcastToLua("RPGBattle:action_begin_move_camera", "");
  }
}

void BattleOnScreen::WaveEnd(bool is_last_wave) {
  if (Stage()) Stage()->WaveEnd(is_last_wave);
}

// Switches the models off without destroying them; ReleaseCharacter does the destroying.
void BattleOnScreen::HideDieCharacter() {
  if (!Stage()) return;
  for (const Unit* unit : Stage()->GetBattle()->m_cur_wave_die_character) SetActiveSelf(CardView::NodeOf(unit), false);
}

void BattleOnScreen::InitCountDown() {
  if (Stage()) Stage()->InitCountDown();
}

// Static in the manager, so unlike InitCountDown it needs no stage.
void BattleOnScreen::UpdateCountDown(float left_seconds) {
  RPGBattleManager::UpdateCountDown(left_seconds);
}

// The outcome in the parameters is not used here; the manager's BattleEnd is called without it.
void BattleOnScreen::BattleEnd(bool, std::shared_ptr<const RPGBattleEndDataModel>, EnumRPGBattleResult) {
  if (Stage()) Stage()->BattleEnd();
}

// Adds up the harm of the left side's cards in 64 bits, as the sum of many cards may outgrow 32.
// Two screens listen under different prefixes, so the same text is sent twice: 1200 and 800 give
// "2000" to both.
void BattleOnScreen::UpdateAllianceHuntHarm() {
  if (!Stage()) return;
  int64_t total = 0;
  for (const auto& [card, status] : Stage()->GetBattle()->m_statistics.Left()) total += status.harm;
  MsgManager::BroadcastToLua("HeroBattleMain:action_update_alliance_hunt_total_harm", std::to_string(total));
  MsgManager::BroadcastToLua("RPGBattle:action_update_alliance_hunt_total_harm", std::to_string(total));
}

void BattleOnScreen::FadeOutSkillName() {
  MsgManager::BroadcastToLua("HeroBattleMain:action_fade_out_skill_name", "");
}

// Only units of the current left wave whose type is listed in the guide's config get the effect.
void BattleOnScreen::PlayGuideAnim() {
  if (!Stage()) return;
  Stage()->ForEachView(Stage()->GetBattle()->m_cur_left_wave_character, [](RPGBattleCharacter& view) {
    const auto& roles = RPGBattleConfig::GetGuideConfig().need_show_effect_avatar_role;
    if (std::ranges::count(roles, view.CardData().type_id)) view.avatar.LoadGuideAvatarEffect();
  });
}

void BattleOnScreen::SetTimeScale(float time_scale) {
  if (Stage()) Stage()->SetTimeScale(time_scale);
}

// A clock that stands at 0 is left alone, so a change of speed can't set a stopped game going
// again. SetTimeScale makes no such test and is the way to start it.
void BattleOnScreen::ChangeTimeScale(float time_scale) {
  if (Engine::Clock::TimeScale() != 0) SetTimeScale(time_scale);
}

void BattleOnScreen::SetHudTimeScale(float time_scale) {
  HUDTextRpgBattle::SetHudTimeScale(time_scale);
}

void BattleOnScreen::SetAllCharacterPlaySpeed(float speed) {
  if (Stage()) Stage()->SetAllCharacterPlaySpeed(speed);
}

// -- Units

void BattleOnScreen::SpawnCharacter(const RPGBattleSpawnCharacter& input, Unit* unit) {
  // The handle id comes from the request that asked for the unit, which lets the stage tie the new
  // unit to it.
  if (Stage()) Stage()->units.SpawnCharacter(input.entity_handle_id, *unit);
}

void BattleOnScreen::LoadSingleCharacter(Unit* unit) {
  if (Stage()) Stage()->units.LoadSingleCharacter(*unit);
}

// The bar is made for a view, so the unit must have one by now; otherwise the call is passed over.
void BattleOnScreen::InitCharacterBar(Unit* unit) {
  if (Stage() && ViewOf(unit)) Stage()->screen.InitCharacterBar(*ViewOf(unit));
}

void BattleOnScreen::ReleaseCharacter(Unit* unit) {
  // The node is fetched before the cue is played, because the view may let go of its unit while it
  // handles Destroy, and the model could then no longer be found through it.
  Engine::Node* model = CardView::NodeOf(unit);
  Play(unit, UnitCue::Destroy);
  Engine::Destroy(model);
}

// A unit may have no view, for instance without a model, and the cue is then dropped. The other
// calls for units below follow the same pattern.
void BattleOnScreen::Play(Unit* unit, UnitCue cue) {
  if (auto* view = ViewOf(unit)) view->Play(cue);
}

void BattleOnScreen::PlayWalkAction(Unit* unit, EnumWalkActionType type) {
  if (auto* view = ViewOf(unit)) view->body.PlayWalkAction(type);
}

void BattleOnScreen::PlayAnimation(Unit* unit, std::string_view name) {
  if (auto* view = ViewOf(unit)) view->body.Play(name);
}

void BattleOnScreen::PlaySkillAction(Unit* unit, std::string_view trigger) {
  if (auto* view = ViewOf(unit)) view->body.PlaySkillAction(trigger);
}

void BattleOnScreen::Rotate(Unit* unit, const Vector3Fix& direction) {
  if (auto* view = ViewOf(unit)) view->body.Rotate(direction.ToVector3());
}

void BattleOnScreen::SetEulerAngles(Unit* unit, int32_t degrees) {
  if (auto* view = ViewOf(unit)) view->body.SetEulerAngles(degrees);
}

// Turns the unit on the ground plane only. The difference in height is dropped so that the model
// doesn't tilt: from the origin, a target at (3, 1, 4) is faced along (3, 0, 4).
void BattleOnScreen::LookAt(Unit* unit, Unit* target) {
  RPGBattleCharacter* view = ViewOf(unit);
  if (!view || !target) return;
  const Engine::Vector3 direction = (target->GetPosition() - unit->GetPosition()).ToVector3();
  // A target straight above, below or on the same spot gives no direction to look in, so the unit
  // keeps its rotation.
  if (direction.x != 0 || direction.z != 0)
    view->body.SetRotation(Engine::Quaternion::LookRotation({direction.x, 0, direction.z}));
}

void BattleOnScreen::ChangeHP(Unit* unit, int32_t hp, EnumRPGBattleHudType kind, int32_t actual,
                              EnumShieldType shield) {
  if (auto* view = ViewOf(unit)) view->ChangeHP(hp, kind, actual, shield);
}

void BattleOnScreen::ChangeEnergy(Unit* unit, int32_t energy, int32_t last, bool is_show_hud,
                                  EnumEnergyChangeType type) {
  if (auto* view = ViewOf(unit)) view->ChangeEnergy(energy, last, is_show_hud, type);
}

void BattleOnScreen::ChangeKillNum(Unit* unit, int32_t kills) {
  if (auto* view = ViewOf(unit)) view->texts.ChangeKillNum(kills);
}

void BattleOnScreen::SetHeroIconBtn(Unit* unit, bool display) {
  if (auto* view = ViewOf(unit)) view->avatar.SetHeroIconBtn(display);
}

void BattleOnScreen::UltimateSkillBeforeScaleHero(Unit* unit, bool need_focus) {
  if (auto* view = ViewOf(unit)) view->focus.UltimateSkillBeforeScaleHero(need_focus);
}

void BattleOnScreen::FocusBegin(Unit* unit, const RPGBattleSkill* skill) {
  // The view takes the skill by reference, so a null skill has to be stopped here.
  if (auto* view = ViewOf(unit); view && skill) view->focus.FocusBegin(*skill);
}

void BattleOnScreen::DisplayForepartAttackEnd(Unit* unit, const RPGBattleSkill* skill) {
  if (auto* view = ViewOf(unit); view && skill) view->DisplayForepartAttackEnd(*skill);
}

void BattleOnScreen::SetPosition(const Shown& shown, const Vector3Fix& position) {
  // The cast gives null both for an empty handle and for something shown that has no position to
  // set, and both are passed over.
  if (auto* thing = dynamic_cast<CardView::ShownThing*>(shown.get())) thing->SetPosition(position.ToVector3());
}

// -- The effects of casts

Shown BattleOnScreen::DisplayEffect(Cast* cast, const Effect* info, const CharacterList& targets, bool is_bullet) {
  // A null info stands for a cast without this effect and gives a null handle. The cast itself
  // must exist, as it is dereferenced to find its displayer.
  return info ? ShownEffect::From(EffectPlacer::DisplayerOf(*cast)->DisplayEffect(*info, targets, is_bullet)) : nullptr;
}

void BattleOnScreen::DisplayLaser(Cast* cast, const Effect* info, const CharacterList& targets) {
  EffectPlacer::DisplayerOf(*cast)->DisplayLaser(info, targets);
}

Shown BattleOnScreen::GetLoadedEffect(Cast* cast, std::string_view name) {
  return ShownEffect::From(EffectPlacer::DisplayerOf(*cast)->GetLoadedEffect(name));
}

void BattleOnScreen::DestroyEffect(Cast* cast, const Effect* info) {
  if (info) EffectPlacer::DisplayerOf(*cast)->DestroyEffect(*info);
}

// Shares EndCast with DestroyAllEffects; the flag is the whole difference between the two.
void BattleOnScreen::DestroyEffectsWhichNeedToDelete(Cast* cast) {
  EffectPlacer::EndCast(cast, false);
}

void BattleOnScreen::DestroyAllEffects(Cast* cast) {
  EffectPlacer::EndCast(cast, true);
}

// -- Bullets

Shown BattleOnScreen::DisplayNextBullet(Cast* cast, const Bullet& info, const Shown& last) {
  // The battle knows a bullet just by its handle. Of turns the last one back into the view's
  // effect, and From wraps the next one, which the calls for turning, flying, hiding and hitting
  // then take.
  return ShownEffect::From(CardView::Bullets::DisplayNext(*cast, info, ShownEffect::Of(last)));
}

void BattleOnScreen::TurnBullet(const Shown& bullet, const Bullet& info, Unit* target, const Vector3Fix& point,
                                fp seconds) {
  CardView::Bullets::Turn(ShownEffect::Of(bullet), info, target, point.ToVector3(), seconds.AsFloat());
}

// The battle sets the duration of the flight, and the view has to fit its movement into these
// seconds.
void BattleOnScreen::FlyBullet(Cast* cast, const Shown& bullet, const Bullet& info, Unit* target,
                               const Vector3Fix& point, fp seconds) {
  CardView::Bullets::Fly(*cast, ShownEffect::Of(bullet), info, target, point.ToVector3(), seconds.AsFloat());
}

void BattleOnScreen::FlyPenetratingBullet(Cast* cast, const Shown& bullet, const Bullet& info, Unit* target,
                                          const std::vector<Vector3Fix>& path, fp seconds) {
  // The path is handed on in fixed point, unlike the single point of the other flights, which is
  // converted here.
  CardView::Bullets::FlyThrough(*cast, ShownEffect::Of(bullet), info, target, path, seconds.AsFloat());
}

// Only makes the bullet invisible. Its effect is still held until it is given back through
// ReturnEffect.
void BattleOnScreen::HideBullet(const Shown& bullet) {
  ShownEffect::Of(bullet).SetShow(false);
}

void BattleOnScreen::DisplayBulletHit(Cast* cast, const Shown& bullet, const Bullet& info, Unit* target) {
  CardView::Bullets::DisplayHit(*cast, ShownEffect::Of(bullet), info, target);
}

// -- Other effects

Shown BattleOnScreen::PlayEffectOnWorld(const Vector3Fix& position, const Effect* info) {
  return ShownEffect::From(EffectPlacer::PlayEffectOnWorld(position.ToVector3(), info));
}

Shown BattleOnScreen::PlayEffectOnCharacter(Unit* unit, const Effect* info, bool use_character_scale,
                                            bool ignore_close_effect) {
  // The two flags are passed as one record and filled by position, so their order here must match
  // its fields.
  return ShownEffect::From(
      EffectPlacer::PlayEffectOnCharacter(CardView::NodeOf(unit), info, {use_character_scale, ignore_close_effect}));
}

// Takes the attacker instead of a cast. Each laser gets a handle of its own, in the displayer's
// order, so that the caller can address them one by one.
std::vector<Shown> BattleOnScreen::StaticDisplayLaser(Unit* attacker, const Effect* info,
                                                      const CharacterList& targets) {
  std::vector<Shown> lasers;
  for (const auto& laser : RPGBattleAttackDisplayer::StaticDisplayLaser(attacker, info, targets))
    lasers.push_back(ShownEffect::From(laser));
  return lasers;
}

void BattleOnScreen::ReturnEffect(const Shown& effect, fp delay) {
  ShownEffect::Of(effect).Return(delay.AsFloat());
}

// -- Buffs

void BattleOnScreen::AddBuff(Unit* unit, BSMBuffBase* buff) {
  // The buff is dereferenced as soon as the unit has a view, so it must not be null. The two calls
  // for icons below accept a null buff and skip it.
  if (auto* view = ViewOf(unit)) view->buffs.AddBuff(*buff);
}

void BattleOnScreen::RemoveBuff(Unit* unit, BSMBuffBase* buff) {
  if (auto* view = ViewOf(unit)) view->buffs.RemoveBuff(*buff);
}

void BattleOnScreen::RemoveBuffEffect(Unit* unit, BSMBuffBase* buff) {
  if (auto* view = ViewOf(unit)) view->buffs.RemoveBuffEffect(*buff);
}

void BattleOnScreen::AddShowIconBuff(Unit* unit, BSMBuffBase* buff) {
  if (auto* view = ViewOf(unit); view && buff) view->buffs.AddShowIconBuff(*buff);
}

void BattleOnScreen::RemoveShowIconBuff(Unit* unit, BSMBuffBase* buff) {
  if (auto* view = ViewOf(unit); view && buff) view->buffs.RemoveShowIconBuff(*buff);
}

// The handle is a key to the stage's pictures rather than the picture itself. Later calls look it
// up again, so one that has gone in the meantime is passed over. Without a stage the handle is
// null.
Shown BattleOnScreen::ShowPicture(BuffPicture kind, BSMBuffBase* buff, Unit* other, int32_t number) {
  return Stage() ? Stage()->pictures.Show(kind, *buff, other, number) : nullptr;
}

void BattleOnScreen::SetPictureNumber(const Shown& picture, int32_t number) {
  if (auto* shown = PictureOf(picture)) shown->SetNumber(number);
}

void BattleOnScreen::ThrowPackage(const Shown& picture, Unit* receiver) {
  // The receiver is dereferenced once the picture is found, so the caller must name one.
  if (auto* shown = PictureOf(picture)) shown->ThrowPackage(*receiver);
}

void BattleOnScreen::EndPicture(const Shown& picture, bool at_once) {
  if (Stage()) Stage()->pictures.End(picture, at_once);
}

void BattleOnScreen::LoadBomb(Unit* bomb) {
  if (Stage()) Stage()->units.LoadBomb(*bomb);
}

void BattleOnScreen::ShowShieldHud(Unit* unit, std::string_view text) {
  if (auto* view = ViewOf(unit)) view->texts.ShowShieldHud(text);
}

void BattleOnScreen::ShowDecreaseShieldHud(Unit* unit, std::string_view text) {
  if (auto* view = ViewOf(unit)) view->texts.ShowDecreaseShieldHud(text);
}

void BattleOnScreen::HideShieldBarLater(Unit* unit, EnumShieldType type) {
  if (auto* view = ViewOf(unit)) view->bars.CoroutineDelayHideShieldBar(type);
}

void BattleOnScreen::SetFrozen(Unit* unit, bool on) {
  if (auto* view = ViewOf(unit)) view->looks.SetFrozen(on);
}

void BattleOnScreen::SetStone(Unit* unit, bool on) {
  if (auto* view = ViewOf(unit)) view->looks.SetStone(on);
}

float BattleOnScreen::GetAnimatorSpeed(Unit* unit) {
  // Without a view the answer is 1, the normal speed, so a caller that scales or restores the
  // value still works with a sensible number.
  return ViewOf(unit) ? ViewOf(unit)->body.GetAnimatorSpeed() : 1;
}

void BattleOnScreen::SetAnimatorSpeed(Unit* unit, float speed) {
  if (auto* view = ViewOf(unit)) view->body.SetAnimatorSpeed(speed);
}

// The bars follow the body, or they would hang in the air over a hidden unit. The unit's node
// stays active, unlike in HideDieCharacter.
void BattleOnScreen::SetBodyShown(Unit* unit, bool on) {
  RPGBattleCharacter* view = ViewOf(unit);
  if (!view) return;
  on ? view->body.SetRoleShow() : view->body.SetRoleHide();
  view->bars.SetUIBarRootActive(on);
}

// -- Sounds

void BattleOnScreen::PlaySound(BattleSound sound, Unit* unit, int32_t id) {
  // Sounds are looked up by the unit's card, so without a unit there is nothing to play. For a
  // buff this is the unit that gave it.
  if (unit) RPGBattleMusicManager::PlayBattleSound(sound, *unit->m_card, id);
}

// Sounds are filed under the card's id, so the unit must still have its card when this is called.
void BattleOnScreen::StopCurCharacterMusicSource(Unit* unit) {
  RPGBattleMusicManager::StopCurCharacterMusicSource(unit->m_card->id);
}

// Doesn't silence what is playing: the sources are forgotten and run out by themselves, while
// clips that still load are kept from starting.
void BattleOnScreen::ReleaseMusic() {
  RPGBattleMusicManager::Unit();
}
