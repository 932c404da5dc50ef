// What a unit's view does for each cue of the simulation.

#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "data/tables/DocmData.h"

namespace {

using CueView = RPGBattleCharacter;

// The lambdas in the table capture nothing, which lets them convert to this plain function pointer
// and lets the table be constexpr.
struct CueAction {
  UnitCue cue;
  void (*run)(CueView& view);
};

// The order of the rows has no meaning, since Play compares the cue itself. Two cues may share an
// action, as TeleportAfter and TeleportBreak do.
constexpr CueAction kCueActions[] = {
    {UnitCue::Idle, [](CueView& view) { view.body.PlayIdleAction(false); }},
    {UnitCue::Dizzy, [](CueView& view) { view.body.Play("vertigo01"); }},
    {UnitCue::Interrupted, [](CueView& view) { view.body.Play("interrupt"); }},
    {UnitCue::ShowAction, [](CueView& view) { view.body.Play("show"); }},
    {UnitCue::ShowActionTwice, [](CueView& view) { view.body.PlayShowActionTwice(); }},
    {UnitCue::Hit, [](CueView& view) { view.body.Play("hit"); }},
    {UnitCue::BumpEnd, [](CueView& view) { view.body.PlaySkillAction("bump_end"); }},
    {UnitCue::BossCome, [](CueView& view) { view.body.PlayBossComeEffect(); }},
    {UnitCue::Die, [](CueView& view) { view.Die(); }},
    {UnitCue::TeleportBefore, [](CueView& view) { view.body.TeleportBefore(); }},
    {UnitCue::TeleportAfter, [](CueView& view) { view.body.TeleportAfter(); }},
    {UnitCue::TeleportBreak, [](CueView& view) { view.body.TeleportAfter(); }},
    {UnitCue::ChangeTwin, [](CueView& view) { view.body.ChangeTwin(); }},
    {UnitCue::StopAllTrigger, [](CueView& view) { view.body.StopAllTrigger(); }},
    {UnitCue::FollowPause, [](CueView& view) { view.body.UpdateAnimatorSpeed(); }},
    {UnitCue::Destroy, [](CueView& view) { view.DestroySelf(); }},
    {UnitCue::ShowLight, [](CueView& view) { view.looks.ShowLight(); }},
    {UnitCue::ShowNormal, [](CueView& view) { view.looks.ShowNormal(); }},
    {UnitCue::UltimateSkillBegin, [](CueView& view) { view.avatar.ReleaseGuideAvatarEffect(); }},
    {UnitCue::FocusEnd, [](CueView& view) { view.focus.FocusEnd(); }},
    {UnitCue::FocusSkillEnd, [](CueView& view) { view.focus.FocusSkillEnd(); }},
    {UnitCue::StopFocusEffect, [](CueView& view) { view.focus.StopFocusEffect(); }},
    {UnitCue::PauseHud, [](CueView& view) { view.texts.PauseHud(); }},
    {UnitCue::RestartHud, [](CueView& view) { view.texts.RestartHud(); }},
    {UnitCue::ResetAvatarGray, [](CueView& view) { view.avatar.ResetAvatarGray(); }},
};

// A cue that only shows a word over the unit needs no function, just the label and the flag that
// ShowEffectText takes.
struct CueText {
  UnitCue cue;
  DocBattleLabelId label;
  bool isGood;
};

// The flag follows the effect on the unit: increased defense counts as good, decreased damage as
// bad.
constexpr CueText kCueTexts[] = {
    {UnitCue::SkillFailureHud, DocBattleLabelId::Dodged, true},
    {UnitCue::SelfIncreasedDamageHud, DocBattleLabelId::IncreasedDamage, true},
    {UnitCue::SelfDecreasedDamageHud, DocBattleLabelId::DecreasedDamage, false},
    {UnitCue::SelfIncreasedDefenseHud, DocBattleLabelId::IncreasedDefense, true},
    {UnitCue::DecreaseDefenseHud, DocBattleLabelId::DecreaseDefense, false},
    {UnitCue::SpeedUpSkillHud, DocBattleLabelId::SpeedUpSkill, true},
    {UnitCue::SlowDownSkillHud, DocBattleLabelId::SlowDownSkill, false},
    {UnitCue::IncreasedEnergyRecoverHud, DocBattleLabelId::IncreasedEnergyRecover, true},
    {UnitCue::DecreaseEnergyRecoverHud, DocBattleLabelId::DecreaseEnergyRecover, false},
    {UnitCue::ImmuneControllHud, DocBattleLabelId::ImmuneControll, true},
};

// The 25 actions and 10 texts make 35 rows, so SlowDownSkillHud must have the value 34 and stay
// the last cue. Only the totals are compared: a new cue needs exactly one row in one of the two
// tables, and if it is placed behind SlowDownSkillHud, its name must replace that one here.
static_assert(std::size(kCueActions) + std::size(kCueTexts) == static_cast<size_t>(UnitCue::SlowDownSkillHud) + 1,
              "every cue has a row");

}  // namespace

// Searches the actions first, then the texts, and stops at the first match, so a cue listed in
// both would only run its action. A cue found in neither does nothing.
void RPGBattleCharacter::Play(UnitCue cue) {
  for (const CueAction& action : kCueActions) {
    // Nothing of this view is touched after the action has run, which matters for Destroy.
    if (action.cue == cue) return action.run(*this);
  }
  for (const CueText& text : kCueTexts) {
    if (text.cue == cue) return texts.ShowEffectText(text.label, text.isGood);
  }
}
