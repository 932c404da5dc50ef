/*
 * Prepares one cast and starts its frames. PlaySkill stores the caller's arguments, rolls for
 * failure, runs the buff hooks and hands over to ChooseShow, which settles the facing, the
 * timings, the trigger and the show entry. Suffixes from the skill, this player and the extra data
 * steer that choice, so they must be set before ChooseShow runs.
 */
#include "base/runtime/GameMistakes.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/data/BattleConfig.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// How a cast begins: the failure roll and the buffs come first, then the show is chosen that it plays.

using ShowModel = RPGBattleSkillShowModel;

void LogicSkillPlayer::PlaySkill(LogicCharacter* attacker, RPGBattleSkill* skill, EndCallback end_callback,
                                 EndCallback can_release_next_skill_callback, ExtraData data) {
  _mExtraData = std::move(data);
  m_attacker = attacker;
  m_skill = skill;
  // One number is drawn for every cast, even at a probability of 0, so the random sequence doesn't
  // depend on that value. The scale is ten thousand: 2500 fails about one cast in four.
  skill->is_failure = mLogicBattleManager->m_random_generator.RandRangeInt(0, 10000) < skill->failure_probability;
  m_end_callback = std::move(end_callback);
  m_can_release_next_skill_callback = std::move(can_release_next_skill_callback);
  skill->m_temp_skill_player = Self();
  // The segments belong to the skill and may still hold targets from its previous cast, so they
  // are wiped before the hooks and queries below run.
  ClearSkillSegmentTarget();

  BattleRules& rules = mLogicBattleManager->Rules();
  rules.HandleBuffOnTeammateCastSkill(attacker, skill);
  rules.HandleBuffOnCastSkill(attacker, skill);
  rules.HandleBuffOnCastSkillAfter(attacker, skill);

  ChooseShow();
  DisplayUltimateSkillStart();
  StartFrameUpdate();
}

// The plain id decides the fallbacks; the suffix joins only in the final lookup. An active skill
// without a show of its own tries the card type's entry for index 0, then "0-1", while other
// skills end at "0-0". If the suffixed id finds nothing, "0-1" is tried for both.
void LogicSkillPlayer::ChooseShow() {
  const RPGBattleCard& card = *m_attacker->m_card;
  const int32_t type = card.GetCurTypeId();
  std::string trigger = std::to_string(m_skill->skill_index);
  std::string id = m_skill->is_artifact_skill || m_skill->is_die_skill
                       ? m_skill->skill_id
                       : ShowModel::GetSkillComboShowId(type, m_skill->skill_index, m_skill->combo_skill_index);
  if (!ShowModel::GetRPGBattleSkillShowById(id)) {
    trigger = m_skill->IsActiveSkill() ? "1" : "0";
    id = ShowModel::GetSkillShowId(card.type_id, 0);
    if (!ShowModel::GetRPGBattleSkillShowById(id)) id = "0-" + trigger;
  }
  // This may change m_cur_target_dir, which FaceBattleField reads, so it has to come first.
  SetSkillFaceDir();
  FaceBattleField(ShowModel::GetRPGBattleSkillShowById(id).get());

  mAnimationTime = ShowModel::GetAnimationTime(type, card.is_titan, trigger);
  mSpellTime = ShowModel::GetSkillForpartEndTime(type, card.is_titan, trigger);
  if (mSpellTime == fp::minus_one) mSpellTime = m_skill->IsActiveSkill() ? fp(0.8f) : fp::_0;
  PlaySkillAction(std::move(trigger));

  m_skillShow = ShowModel::GetRPGBattleSkillShowById(id + GetShowSuffix());
  if (!m_skillShow) m_skillShow = ShowModel::GetRPGBattleSkillShowById("0-1");
  if (!m_skillShow || m_skillShow->action_list.empty()) {
    LogMistake("A cast has nothing to show: " + id + GetShowSuffix());
    // The loop below dereferences m_skillShow, so an empty show stands in for a missing one.
    if (!m_skillShow) m_skillShow = std::make_shared<RPGBattleSkillShow>();
    m_effect_end = true;
  }
  for (const RPGBattleEffectAction& action : m_skillShow->action_list) {
    if (action.action_type == EnumRPGBattleEffectActionType::Bump && action.bump) m_has_bump = true;
  }
}

// The parts are joined in a fixed order: a healing normal attack with buff suffix "a" and extra
// suffix "b" gives "-cure-a-b". The skill's own suffix displaces the player's.
std::string LogicSkillPlayer::GetShowSuffix() const {
  const auto& segments = m_skill->normal_skill;
  const bool isCure = m_skill->skill_type == EnumRPGBattleSkillType::NormalAttack && !segments.empty() &&
                      segments.front()->skill_damage->damage_type == EnumBSMDamageType::Cure;
  std::string suffix = isCure ? "-cure" : "";
  const std::string& ofBuffs =
      m_skill->skill_show_id_suffix.empty() ? skill_show_id_suffix : m_skill->skill_show_id_suffix;
  if (!ofBuffs.empty()) suffix += "-" + ofBuffs;
  if (_mExtraData && !_mExtraData->extra_skill_show_suffix.empty()) {
    suffix += "-" + _mExtraData->extra_skill_show_suffix;
  }
  return suffix;
}

// Unlike the show id, the trigger takes one suffix at most: the caller's, else the player's, else
// the skill's. "2" with "a" becomes "2_a". The sound plays even when the extra data holds back the
// action.
void LogicSkillPlayer::PlaySkillAction(std::string trigger) {
  if (m_skill->is_artifact_skill) return;
  BattleView& view = mLogicBattleManager->View();
  if (!_mExtraData || !_mExtraData->cant_display_skill_action) {
    const std::string ofCaller = _mExtraData ? _mExtraData->extra_trigger_suffix : "";
    const std::string& ofBuffs = trigger_suffix.empty() ? m_skill->skill_action_id_suffix : trigger_suffix;
    const std::string& suffix = ofCaller.empty() ? ofBuffs : ofCaller;
    if (!suffix.empty()) trigger += "_" + suffix;
    view.PlaySkillAction(m_attacker, trigger);
  }
  view.PlaySound(BattleSound::SkillStart, m_attacker, m_skill->skill_index);
}

// Toward whom it will hit first.
void LogicSkillPlayer::SetSkillFaceDir() {
  if (!RPGBattleConfig::GetAttackConfig().openSkillFaceDir || m_skill->is_artifact_skill ||
      m_skill->skill_type == EnumRPGBattleSkillType::PurePassive) {
    return;
  }
  // The first segment with targets settles it, even if its first target is the attacker, who then
  // keeps the present direction. Passing false leaves m_cur_target_list untouched.
  for (BSMSkillSegment* segment : m_skill->normal_skill) {
    const CharacterList targets = GetSkillEffectTargetList(segment, false, true);
    if (targets.empty()) continue;
    if (targets.front()->m_card->id != m_attacker->m_card->id) m_attacker->LookAt(targets.front());
    return;
  }
}

void LogicSkillPlayer::FaceBattleField(const RPGBattleSkillShow* show) {
  if (!show || !show->faceToBattleField) return;
  const RPGBattleCard& card = *m_attacker->m_card;
  int32_t turn = 0;
  // Players start out facing right and enemies left, so only the opposite direction needs a half
  // turn: a player's card with angle 90 that looks left is shown at -90.
  if (card.is_player && m_attacker->m_cur_target_dir == EnumTarget::TargetLeft) turn = -180;
  if (!card.is_player && m_attacker->m_cur_target_dir == EnumTarget::TargetRight) turn = 180;
  mLogicBattleManager->View().SetEulerAngles(m_attacker, card.mfaceAngle + turn);
}

// The player's best heroes announce their ultimate. That goes on when the cast is broken.
void LogicSkillPlayer::DisplayUltimateSkillStart() {
  constexpr int32_t kStar = 2;
  const RPGBattleCard& card = *m_attacker->m_card;
  if (card.m_fetal_star < kStar || !m_skill->IsActiveSkill() || !card.is_player) return;
  const fp delay = RPGBattleConfig::GetAttackConfig().ultimateSkillStartEffectDelay;
  // The callback holds a share of this player, which keeps it in memory until the delay has run.
  mLogicBattleManager->mLogicFrameTimer->DelayFrame(LogicBattleUtil::TimeToFrame(delay), [self = Self()] {
    self->DisplayEffect(ShowModel::GetBuffEffectInfoById("ultimate_skill_start_effect"), false);
  });
}
