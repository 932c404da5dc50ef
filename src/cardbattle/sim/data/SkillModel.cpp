/*
 * Turns rows of the battle tables into the skill records that a battle runs on, and works out
 * which skills a unit has. GetSkillByIdAndLevel copies the plain settings and factors of a skill
 * first, then builds its segments, and each segment gets effects of its own. That order matters:
 * the effects look into the skill's factors while they are made. MergeCombos and SkillsOfUnit work
 * on ids alone and come before any skill is built. Skills, segments and effects are made through
 * the arena, and they point back at each other with raw pointers.
 */
#include <string>

#include "base/runtime/GameMistakes.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/data/TableRows.h"
#include "engine/values/Dictionary.h"

using TableRows::Scaled;

namespace {

// Entries that shorter, older rows lack read as 0.
int32_t AtOrZero(const std::vector<int32_t>& row, size_t position) {
  return position < row.size() ? row[position] : 0;
}

// What all segments of one group share.
struct Group {
  // A reference into the table's row, so a Group must not outlive that row. The callers below
  // build it just for one call of AddSegments.
  const CardSkillCobra::SkillEffect& row;
  EnumBSMEffectFrom effect_from;
  bool is_passive;
  RPGBattleSkill* skill;
};

// The row needs at least 11 entries, because at() throws for a missing one; positions 9, 11, 12
// and 13 may be absent. Position 5 isn't read here: AddSegments uses it to choose the segments
// that get the effect.
BSMEffect* MakeEffect(BattleArena& arena, const std::vector<int32_t>& row, const Group& group,
                      BSMSkillSegment* segment) {
  auto* effect = arena.New<BSMEffect>();
  effect->trigger_condition = static_cast<BSMEffectTriggerCondition>(row.at(0));
  effect->target_type = static_cast<EnumBSMTargetType>(row.at(1));
  effect->rate = row.at(2);
  effect->effect_id = row.at(3);
  // The -1 bypasses the conversion to frames, so that GetEffectDurationType still sees a negative
  // number and answers Persistent.
  effect->duration = row.at(4) == -1 ? -1 : LogicBattleUtil::TimeToFrame(Scaled(row[4]));
  effect->duration_type = GetEffectDurationType(effect->duration);
  effect->affected_by_enemey_lv = row.at(6) == 1;
  effect->range_x = Scaled(row.at(7));
  effect->range_y = Scaled(row.at(8));
  effect->affect_range = static_cast<EnumBSMTargetType>(AtOrZero(row, 9));
  effect->factor_index = row.at(10);
  effect->take_effect_interval = LogicBattleUtil::TimeToFrame(Scaled(AtOrZero(row, 11)));
  effect->trigger_count = AtOrZero(row, 12);
  effect->show_icon = AtOrZero(row, 13) == 1;
  effect->is_passive_segment = group.is_passive;
  effect->effect_from = group.effect_from;
  effect->source_skill = group.skill;
  effect->source_skill_segment = segment;
  const auto& factors = group.skill->skill_factor_list;
  // A factor_index outside the list is accepted and leaves effect_value_type at 0, as does a
  // factor row with fewer than four entries.
  if (effect->factor_index >= 0 && static_cast<size_t>(effect->factor_index) < factors.size()) {
    effect->effect_value_type = AtOrZero(factors[effect->factor_index], 3);
  }
  // Needs effect_id, which finds the row with the properties that are the same wherever this
  // effect is used.
  SetEffectFixedProperty(*effect);
  return effect;
}

BSMSkillSegment* MakeSegment(BattleArena& arena, const Group& group, int32_t index) {
  const CardSkillCobra::SkillEffect::SkillEffectD& description = group.row.d;
  auto* segment = arena.New<BSMSkillSegment>();
  segment->index = index;
  segment->source_skill = group.skill;
  RPGBattleSkillDamage& damage = *segment->skill_damage;
  damage.target_type = static_cast<EnumBSMTargetType>(description.a0);
  damage.damage_type = static_cast<EnumBSMDamageType>(description.a2);
  damage.damage_range_x = Scaled(description.a3);
  damage.damage_range_y = Scaled(description.a4);
  // Only the first number of each entry is taken, and an empty entry makes at() throw.
  for (const std::vector<int32_t>& entry : description.a1) {
    damage.damage_info_list.push_back({static_cast<EnumBSMDamageCalculateMode>(entry.at(0))});
  }
  return segment;
}

// A group makes some equal segments; most of its effects come with the last one only. The segments are numbered on from
// those that the list has.
void AddSegments(BattleArena& arena, const Group& group, std::vector<BSMSkillSegment*>& segments) {
  if (group.row.t < 0) {
    LogMistake("game_skill_segment.t < 0 !!!!!!!!!!!!! skill_id: " + group.skill->skill_id);
  }
  for (int32_t i = 0; i < group.row.t; ++i) {
    // The size is read before the push_back below, so index equals the segment's position in the
    // list. With two segments there already and t = 3, the new ones get 2, 3 and 4.
    BSMSkillSegment* segment = MakeSegment(arena, group, static_cast<int32_t>(segments.size()));
    const bool isLast = i == group.row.t - 1;
    for (const std::vector<int32_t>& row : group.row.e) {
      // With t = 3, a row with 0 at position 5 yields three separate effects, one for each
      // segment; another value there yields one, on the third.
      if (isLast || row.at(5) == 0) segment->effect_list.push_back(MakeEffect(arena, row, group, segment));
    }
    segments.push_back(segment);
  }
}

// The list needs at least 12 entries; positions 12 to 14 may be absent. The two flags that are
// true by default in the record become false here unless the table says 1.
void FillFromList(RPGBattleSkill& skill, const std::vector<int32_t>& a) {
  skill.skill_type = static_cast<EnumRPGBattleSkillType>(a.at(0));
  skill.target_camp = static_cast<EnumBSMTargetCamp>(a.at(1));
  skill.calc_mode = static_cast<EnumBSMDamageCalculateMode>(a.at(3));
  skill.is_continous_cast = a.at(4) == 1;
  skill.is_real_active_skill = a.at(5) == 1;
  skill.recover_enemy_energy = a.at(8);
  skill.affectedByAccelerate = a.at(9) == 1;
  skill.range_type = static_cast<ShapeType>(a.at(10));
  skill.mustWalkToNormalAttackRange = a.at(11) == 1;
  skill.interrupt_damage_hp_percent = AtOrZero(a, 12);
  skill.interrupt_chance = AtOrZero(a, 13);
  skill.failure_probability = AtOrZero(a, 14);
}

}  // namespace

RPGBattleSkill* RPGBattleCardSkillModel::GetSkillByIdAndLevel(BattleArena& arena, int32_t skill_id,
                                                              int32_t skill_level) {
  auto* skill = arena.New<RPGBattleSkill>();
  const CardSkillCobra* row = BattleTables::Current().GetCardSkillCobraByID(skill_id);
  // An unknown id gives a blank skill, not null. Its skill_id is empty and its level stays 0
  // whatever was asked for, so UnLock() is false.
  if (!row) return skill;
  skill->skill_id = std::to_string(skill_id);
  skill->skill_level = skill_level;
  FillFromList(*skill, row->a);
  skill->skill_factor_list = row->u;
  const EnumBSMEffectFrom from = skill->skill_type == EnumRPGBattleSkillType::PurePassive
                                     ? EnumBSMEffectFrom::PurePassiveSkill
                                     : EnumBSMEffectFrom::NormalSkill;
  // Passive and cast segments go to separate lists, so each numbering starts at 0, while the
  // groups of the loop below continue one numbering.
  AddSegments(arena, {row->p, from, true, skill}, skill->passive_skill);
  for (const CardSkillCobra::SkillEffect& group : row->n) {
    AddSegments(arena, {group, from, false, skill}, skill->normal_skill);
  }
  return skill;
}

std::vector<MergedSkill> MergeCombos(const std::vector<int32_t>& skill_id_list) {
  std::vector<int32_t> ids = skill_id_list;
  Engine::Dictionary<int32_t, int32_t> partners;  // by position
  // Walking backwards keeps ids[i] in step with skill_id_list[i]: an erase at i moves only later
  // entries, which are done already.
  for (int32_t i = static_cast<int32_t>(skill_id_list.size()) - 1; i >= 0; --i) {
    const CardSkillCobra* row = BattleTables::Current().GetCardSkillCobraByID(skill_id_list[i]);
    if (!row || row->combo <= 0 || static_cast<size_t>(row->combo) > ids.size()) continue;
    const int32_t place = row->combo - 1;
    partners.Add(place, i);
    // For ids 1001, 1002, 1003 where the third has combo 1, place is 0 and ids[0] becomes 1001 *
    // 1000 + 3 = 1001003. The result is {1001003, 3} and {1002, 0}, the second number being the
    // partner's position counted from 1. The product fits an int32_t for ids up to 2147483.
    ids[place] = ids[place] * 1000 + ids[i] % 100;
    ids.erase(ids.begin() + i);
  }
  std::vector<MergedSkill> skills;
  for (int32_t place = 0; place < static_cast<int32_t>(ids.size()); ++place) {
    const int32_t* partner = partners.Find(place);
    skills.push_back({ids[place], partner ? *partner + 1 : 0});
  }
  return skills;
}

std::vector<MergedSkill> SkillsOfUnit(const std::vector<int32_t>& skill_id_list, bool is_titan) {
  // Titans skip the merging: their ids stay as they are, in the same order.
  if (!is_titan) return MergeCombos(skill_id_list);
  std::vector<MergedSkill> skills;
  for (int32_t id : skill_id_list) skills.push_back({id});
  return skills;
}

BSMEffectDurationType GetEffectDurationType(int32_t duration) {
  return duration == 0  ? BSMEffectDurationType::Immediate
         : duration > 0 ? BSMEffectDurationType::Delay
                        : BSMEffectDurationType::Persistent;
}

void SetEffectFixedProperty(BSMEffect& effect) {
  const SkillEffectCobra* row = BattleTables::Current().GetSkillEffectCobraByID(effect.effect_id);
  // An effect without a row keeps the values that it came with.
  if (!row) return;
  const std::vector<int32_t>& a = row->a;
  // Here 0 means yes, unlike the flags below, where 1 does.
  effect.is_buff = a.at(1) == 0;
  effect.is_accumulation = a.at(2) == 1;
  effect.is_trigger_in_controlled = a.at(3) == 1;
  effect.ignore_resist = a.at(6) == 1;
  effect.can_be_dispel = a.at(8) == 1;
  // Shorter rows leave these as they are.
  if (a.size() > 9) effect.is_controll_buff = a[9] == 1;
  if (a.size() > 10) effect.is_accumulation_with_same_skill = a[10] == 1;
  if (a.size() > 11) effect.can_add_to_dead = a[11] == 1;
  if (!row->icon.empty()) effect.buff_icon_list = row->icon;
}
