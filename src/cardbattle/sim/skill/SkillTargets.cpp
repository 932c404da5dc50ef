/*
 * Finds the units that each skill segment reaches, deals the damage and records who was hit. The
 * queries go through Calculator, and some also save their result in m_cur_target_list, which
 * HasTargetNow consults. DamageSkillSegmentTargets fills the dictionaries of reached units, which
 * are passed into later queries, so earlier segments can steer later ones. m_attack_segment marks
 * the segment whose turn it is.
 */
#include <algorithm>

#include "base/runtime/Debuger.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// Whom a cast reaches, and the damage that it hands them. Each query may draw random numbers, so the order of the
// queries is part of the battle, and some are made for that alone.

namespace {

// Units in the order in which they came, each once.
void AddOnce(SegmentTargets& targets, int32_t segment_index, CharacterList::const_iterator begin,
             CharacterList::const_iterator end) {
  // A segment that isn't found has index -1 and must not get an entry. With A and B recorded, a
  // new range of B and C leaves A, B, C.
  if (begin == end || segment_index < 0) return;
  CharacterList& reached = targets[segment_index];
  for (auto unit = begin; unit != end; ++unit) {
    if (std::ranges::find(reached, *unit) == reached.end()) reached.push_back(*unit);
  }
}

bool IsAlive(const LogicCharacter* unit) {
  return !unit->m_card->is_dead;
}

}  // namespace

// -- Segments

bool LogicSkillPlayer::NoNextAttackSegement() const {
  return m_attack_segment >= static_cast<int32_t>(m_skill->normal_skill.size());
}

// Once the segments are used up this keeps returning the last one, so callers that must stop ask
// NoNextAttackSegement first. The skill needs at least one segment, or back() has nothing to
// return.
BSMSkillSegment* LogicSkillPlayer::NextAttackSegement() const {
  return NoNextAttackSegement() ? m_skill->normal_skill.back() : m_skill->normal_skill[m_attack_segment];
}

int32_t LogicSkillPlayer::GetSkillSegementIdx(const BSMSkillSegment* segment) const {
  const auto& segments = m_skill->normal_skill;
  const auto place = std::ranges::find(segments, segment);
  return place == segments.end() ? -1 : static_cast<int32_t>(place - segments.begin());
}

// Sorts a copy by card id, so the result doesn't depend on who was hit first: units 7, 3, 5 come
// back as 3, 5, 7, while the record keeps its order. A segment without a record gives an empty
// list.
CharacterList LogicSkillPlayer::GetPreviousSegmentTargets(int32_t previous_segment) const {
  const CharacterList* reached = m_skill_segment_targets_dict.Find(previous_segment);
  CharacterList units = reached ? *reached : CharacterList();
  std::ranges::sort(units, {}, [](const LogicCharacter* unit) { return unit->m_card->id; });
  return units;
}

void LogicSkillPlayer::ClearSkillSegmentTarget() {
  m_skill->attacked_targets.clear();
  for (BSMSkillSegment* segment : m_skill->normal_skill) {
    segment->random_target = nullptr;
    segment->random_target_list.clear();
    segment->bump_target = nullptr;
  }
}

// -- Queries

CharacterList LogicSkillPlayer::GetSkillEffectTargetList(BSMSkillSegment* segment, bool save_target_list,
                                                         bool include_buff_target) {
  using enum EnumBSMTargetType;
  const EnumBSMTargetType rule = segment->skill_damage->target_type;
  // Both the segment and the card's buff state must name the ordinary enemy target. If a buff has
  // redirected the normal attack, the general query below takes over, and its result isn't cut to
  // one unit.
  const bool isUsualNormalAttack =
      rule == NormalAttackEnemy && m_attacker->m_card->round_buff_impact.m_normal_attack_target == NormalAttackEnemy;
  CharacterList targets;
  if (isUsualNormalAttack || rule == NormalAttackSelf) {
    targets = Calculator->GetTargetCardList(m_attacker, rule, segment->source_skill->range_type, fp::_0, fp::_0);
    if (targets.size() > 1) targets.resize(1);
  } else {
    targets = Calculator->GetSkillSemgentDamageTargetList(segment, m_attacker, m_skill_segment_targets_dict,
                                                          include_buff_target);
  }
  if (save_target_list) m_cur_target_list = targets;
  return targets;
}

// With no segment left, nothing is queried and m_cur_target_list keeps its earlier content.
CharacterList LogicSkillPlayer::GetCurrentTargets() {
  return NoNextAttackSegement() ? CharacterList() : GetSkillEffectTargetList(NextAttackSegement(), true, false);
}

CharacterList LogicSkillPlayer::GetSkillSemgentDamageTargetList(BSMSkillSegment* segment) {
  return Calculator->GetSkillSemgentDamageTargetList(segment, m_attacker, m_skill_segment_targets_dict, false);
}

CharacterList LogicSkillPlayer::GetTargetCardList(LogicCharacter* card, EnumBSMTargetType target_type) {
  return Calculator->GetTargetCardList(card, target_type, ShapeType::Rectangle, fp::_0, fp::_0);
}

CharacterList LogicSkillPlayer::GetTargetCardList(LogicCharacter* card, BSMSkillSegment* segment) {
  const RPGBattleSkillDamage& damage = *segment->skill_damage;
  return Calculator->GetTargetCardList(card, damage.target_type, segment->source_skill->range_type,
                                       damage.damage_range_x, damage.damage_range_y, &m_skill_segment_targets_dict,
                                       segment->index, segment);
}

bool LogicSkillPlayer::HasTargetNow() {
  // An empty saved list means that no targets are known yet, so the next segment is tried without
  // saving what it finds.
  if (m_cur_target_list.empty()) {
    return !NoNextAttackSegement() && !GetSkillEffectTargetList(NextAttackSegement(), false, false).empty();
  }
  if (std::ranges::any_of(m_cur_target_list, IsAlive)) return true;
  // New targets don't keep a cast going. They are looked for all the same: later queries depend on the draws and on
  // the list that this leaves behind.
  for (size_t index = m_attack_segment; index < m_skill->normal_skill.size(); ++index) {
    GetSkillEffectTargetList(m_skill->normal_skill[index], true, false);
    Debuger::LogError("EqualsList");
  }
  return false;
}

// -- Damage

CharacterList LogicSkillPlayer::DamageSkillSegmentTargets(BSMSkillSegment* segment) {
  if (!m_damage_enabled) return {};
  // The returned list is dropped on purpose: the call is there to refresh m_cur_target_list and to
  // make its random draws before the calculation makes its own.
  GetSkillEffectTargetList(segment, true, false);
  const CharacterList targets =
      Calculator->CalculateSkillSegment(segment, m_attacker, m_skill, m_skill_segment_targets_dict, _mExtraData.get(),
                                        Id, *m_skill_segment_one_targets_dict);
  const int32_t index = GetSkillSegementIdx(segment);
  AddOnce(m_skill_segment_targets_dict, index, targets.begin(), targets.end());
  // Only the first unit goes into this second record, so a hit on A and B adds just A. The
  // condition keeps the iterator from moving past the end of an empty list.
  AddOnce(*m_skill_segment_one_targets_dict, index, targets.begin(), targets.begin() + (targets.empty() ? 0 : 1));
  return targets;
}

void LogicSkillPlayer::DisplayDamage(const EffectInfo& info) {
  if (NoNextAttackSegement()) return;
  BSMSkillSegment* segment = NextAttackSegement();
  // Returns without advancing, so this segment stays the next one.
  if (m_stop_move_action && mLogicBattleManager->Rules().IsSkillSegmentContainsBuff(segment, kChangeTwinBuff)) return;
  // Both flags are read before the blow, since the damage may change them. Comparing with the
  // earlier value lets a cast that was already destroyed still show its effect, and stops only one
  // that this blow has ended.
  const bool isEnabled = m_damage_enabled, wasDestroyed = m_isDestroyed;
  const CharacterList targets = DamageSkillSegmentTargets(segment);
  // The segment counts as used even when damage is disabled and nobody was hit.
  ++m_attack_segment;
  if (!info || m_isDestroyed != wasDestroyed) return;  // its own blow broke the cast
  switch (info->loaded_location) {
    using enum EnumRPGBattleEffectTargetType;
    case SkillSegmentTargets:
    case SkillSegmentTargetsCenter:
    case SkillSegmentTargetExceptSelf:
      if (isEnabled) ShowEffect(info, targets, false);
      break;
    default:
      DisplayEffect(info, false);
  }
}
