
/*
 * Fills a card that has already been made from the game tables. AssignAttributeByDataStruct copies
 * the input's numbers, then adds the unit's own, twin and foreign skills, and last works out HP
 * and energy. It needs the card's manager, type_id and m_max_energy to be in place, because skills
 * are made in the manager's arena and rows are looked up by type_id. CloneFrom instead takes
 * another card's totals and leaves the skill list empty, ready for AddSkills.
 */
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/data/BattleConfig.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/data/RPGBattleCard.h"
#include "cardbattle/sim/data/TableRows.h"

// How a card gets its numbers: from an entry of the battle's input, or from another unit's card.

using TableRows::Scaled;

namespace {

// What the card takes as it stands in the input's list of attributes.
constexpr struct {
  // An index into the input's list a. Positions 15 and 16 are missing here because they have to be
  // scaled, and 28 is read again later as the share of HP to start with.
  size_t position;
  int32_t RPGBattleCard::*member;
} kPlainAttributes[] = {
    {1, &RPGBattleCard::m_position_priority},
    {2, &RPGBattleCard::m_real_power},
    {3, &RPGBattleCard::m_real_agile},
    {4, &RPGBattleCard::m_real_intelligence},
    {5, &RPGBattleCard::m_real_max_hp},
    {6, &RPGBattleCard::m_real_physical_attack},
    {7, &RPGBattleCard::m_real_magic_attack},
    {8, &RPGBattleCard::m_real_physical_defense},
    {9, &RPGBattleCard::m_real_magic_defense},
    {10, &RPGBattleCard::m_real_dodge},
    {11, &RPGBattleCard::m_real_spell_penetration},
    {12, &RPGBattleCard::m_real_armor_penetration},
    {13, &RPGBattleCard::m_real_critical},
    {14, &RPGBattleCard::m_real_steal_life_ratio},
    {17, &RPGBattleCard::m_normal_attack_max_target_num},
    {18, &RPGBattleCard::m_attack_add_energy},
    {19, &RPGBattleCard::m_loss_hp_add_energy},
    {20, &RPGBattleCard::m_kill_enemy_add_energy},
    {22, &RPGBattleCard::m_level},
    {23, &RPGBattleCard::m_force},
    {28, &RPGBattleCard::m_real_start_health_percent},
    {30, &RPGBattleCard::m_accelerate_skill},
    {31, &RPGBattleCard::m_physical_damage_decrease_ratio},
    {32, &RPGBattleCard::m_magic_damage_decrease_ratio},
    {33, &RPGBattleCard::m_hit_ratio},
    {34, &RPGBattleCard::m_star},
};

// A position from the input, where the zero vector means none.
std::optional<Vector3Fix> PlaceOf(const Engine::Vector3& place) {
  if (place == Engine::Vector3()) return std::nullopt;
  return Vector3Fix::FromVector3(place);
}

// The angle counts from straight ahead to the right. Those to the left come out as their opposites: a unit shows one
// and the same face.
Vector3Fix DirectionOf(int32_t degrees) {
  // Adds or takes off half a turn once: -45 becomes 135 and 270 becomes 90. At 0 the unit looks
  // along z, at 90 along x.
  const int32_t folded = degrees < 0 ? degrees + 180 : degrees > 180 ? degrees - 180 : degrees;
  const fp angle = fp(folded) * fp::pi / fp(180);
  return {fixmath::Sin(angle), fp::_0, fixmath::Cos(angle)};
}

// The four factors of damage that the input gives a unit for the whole battle. Shorter lists have fewer of them.
void AddDamageMultiples(BSMBuffImpact& impact, const std::vector<int32_t>& a) {
  const auto scaledAt = [&](size_t position) { return a.size() > position ? Scaled(a[position]) : fp::_0; };
  // Position 39 counts for both kinds of damage, 40 for physical and 41 for magical. The sums are
  // added to, not set, so filling the same card twice would count the factors twice.
  impact.m_sum_physical_damage_multiple += scaledAt(39) + scaledAt(40);
  impact.m_sum_magical_damage_multiple += scaledAt(39) + scaledAt(41);
  impact.m_sum_receive_physical_damage_multiple -= scaledAt(42);
  impact.m_sum_receive_magical_damage_multiple -= scaledAt(42);
}

// The entries of a skill in the lists of its unit's row; the first ones are those of the normal attack.
void SetCooldown(RPGBattleSkill& skill, const std::vector<int32_t>& first, const std::vector<int32_t>& general) {
  // A wait of -1 leaves the skill without a cooldown, and both frame counts stay untouched. A wait
  // of -2 marks it to be cast at first, but it still has a cooldown and takes m_general_cd from
  // its row.
  constexpr int32_t none = -1, castAtFirst = -2;
  const int32_t wait = first.at(skill.skill_index);
  skill.m_have_cd = wait != none;
  skill.m_cast_at_first = wait == castAtFirst;
  if (!skill.m_have_cd) return;
  skill.m_init_cd = LogicBattleUtil::TimeToFrame(Scaled(wait));
  skill.m_general_cd = LogicBattleUtil::TimeToFrame(Scaled(general.at(skill.skill_index)));
}

}  // namespace

// A skill's index is the list's length after it was added, so the first one on an empty list gets
// 1 and reads entry 1 of both cooldown lists. The index has to be set before SetCooldown, which
// looks up by it. If a list has no entry for a skill, at() throws.
void AddSkills(RPGBattleCard& card, const std::vector<MergedSkill>& skills, const std::vector<int32_t>& first,
               const std::vector<int32_t>& general) {
  for (const MergedSkill& merged : skills) {
    RPGBattleSkill* skill =
        RPGBattleCardSkillModel::GetSkillByIdAndLevel(card.mLogicBattleManager->m_arena, merged.skill_id, 1);
    card.m_skill_list.push_back(skill);
    skill->skill_index = static_cast<int32_t>(card.m_skill_list.size());
    skill->combo_skill_index = merged.combo_skill_index;
    SetCooldown(*skill, first, general);
  }
}

namespace {

void AddOwnSkills(RPGBattleCard& card, const std::vector<int32_t>& skill_id_list) {
  card.m_skill_list.clear();
  // A skill's position after merging, not the one in the input, decides which cooldown it gets.
  const std::vector<MergedSkill> skills = SkillsOfUnit(skill_id_list, card.is_titan);
  if (card.is_titan) {
    const BattleTitan& titan = TableRows::Titan(card.type_id);
    AddSkills(card, skills, titan.cooldown_init, titan.cooldown);
    card.m_titan_element = static_cast<EnumTitanElementType>(titan.element);
  } else {
    const GameMaxHero::Rpg& hero = TableRows::Hero(card.type_id).rpg;
    AddSkills(card, skills, hero.cooldown_init, hero.cooldown);
  }
}

void AddTwinSkills(RPGBattleCard& card, const std::vector<int32_t>& skill_level_list) {
  const BattleTitan* twin = card.HasTwin() ? BattleTables::Current().GetTitanByID(card.m_twin_id) : nullptr;
  if (!twin) return;
  card.m_twin_skill_list.clear();
  // The twin's row says which skills there are, and the input gives their levels by position. Of
  // each list in the row the first id is taken. skill_level_list must be at least as long as
  // twin->skills, or at() throws.
  for (size_t i = 0; i < twin->skills.size(); ++i) {
    RPGBattleSkill* skill = RPGBattleCardSkillModel::GetSkillByIdAndLevel(
        card.mLogicBattleManager->m_arena, twin->skills[i].at(0), skill_level_list.at(i));
    skill->skill_index = static_cast<int32_t>(i) + 1;
    skill->is_twin_skill = true;
    card.m_twin_skill_list.push_back(skill);
  }
}

// Skills that the unit has from elsewhere: its main artifacts, its equipment, the player's skill tree.
void AddForeignSkills(RPGBattleCard& card, const RPGBattleDataStruct& data,
                      const std::vector<std::vector<int32_t>>& tree_skill_list) {
  const auto makeSkill = [&](int32_t id) {
    return RPGBattleCardSkillModel::GetSkillByIdAndLevel(card.mLogicBattleManager->m_arena, id, 1);
  };
  // Artifacts all get index 6 and equipment gets 5, whatever the length of the unit's own list.
  // The artifact and tree lists aren't cleared first, so a card should be filled once.
  for (const MainArtifactSkillInput& artifact : data.artifact_effect) {
    RPGBattleSkill* skill = makeSkill(artifact.m_skill_id);
    skill->is_artifact_skill = true;
    skill->skill_index = 6;
    card.m_main_artifact_skill_list.push_back(skill);
  }
  if (const int32_t equipment = data.a.at(35); equipment != -1) {
    card.mEquipSkill = makeSkill(equipment);
    card.mEquipSkill->skill_index = 5;
  }
  // Professions count from 1: profession 2 takes tree_skill_list[1]. Zero, or a number beyond the
  // list, means no tree skills.
  const size_t profession = static_cast<size_t>(card.professions);
  if (profession == 0 || profession > tree_skill_list.size()) return;
  for (int32_t id : tree_skill_list[profession - 1]) card.m_tree_skill.push_back(makeSkill(id));
}

}  // namespace

void RPGBattleCard::AssignAttributeByDataStruct(const RPGBattleDataStruct& data,
                                                const std::vector<std::vector<int32_t>>& tree_skill_list,
                                                fp battle_for_suppress_ratio, bool attribute_factor_active) {
  const std::vector<int32_t>& a = data.a;
  // Positions up to 35 are required in all, and at() throws without them; those from 36 on are
  // optional and have defaults.
  for (const auto& [position, member] : kPlainAttributes) this->*member = a.at(position);
  m_attack_range_x = Scaled(a.at(15));
  m_attack_range_y = Scaled(a.at(16));
  mInjuryRecoveryEnergyAddition = a.size() > 36 ? fp::_1 + Scaled(a[36]) : fp::_1;
  mCritDamageAdditon = a.size() > 37 ? a[37] : 0;
  AddDamageMultiples(round_buff_impact, a);

  // is_titan has to be set before the skills and the speed, which both depend on it.
  is_titan = data.is_titan;
  is_boss = data.is_boss;
  m_icon_name = data.icon_name;
  m_camp_icon = data.m_camp_icon;
  m_stage_bg_icon = data.stage_bg_icon;
  m_star_num = data.star_num;
  m_pos = data.m_pos;
  m_init_pos = PlaceOf(data.init_pos);
  mModelAngle = data.modelAngle;
  mfaceAngle = data.faceAngle;
  mFaceDir = DirectionOf(mfaceAngle);
  mFindTargetPos = PlaceOf(data.findTargetPos);

  AddOwnSkills(*this, data.skill_id_list);
  AddTwinSkills(*this, data.skill_level_list);
  AddForeignSkills(*this, data, tree_skill_list);

  // If one of the three conditions fails, the card keeps the ratio it had.
  if (attribute_factor_active && battle_for_suppress_ratio > fp::_0 && mLogicBattleManager->m_is_pve) {
    m_battle_for_suppress_ratio = battle_for_suppress_ratio;
  }
  m_move_speed = RPGBattleConfig::GetMapConfig().GetMoveSpeed(is_titan);
  // The share is rounded before it is taken: a ten-thousandth of 5000 HP is nothing.
  m_real_cur_hp = (fp(m_real_max_hp) * Scaled(a.at(28))).AsInt();
  m_cur_energy = (fp(m_max_energy) * Scaled(a.at(29))).AsInt();
  m_die_energy = 0;
  // A unit whose share comes to less than 1 HP starts dead. The flag isn't reset for the others.
  if (m_real_cur_hp < 1) is_dead = true;
}

// The copy gets full HP and no energy, whatever state the source is in. type_id, the starting
// places and the facing aren't copied, and skills have to be added afterwards.
void RPGBattleCard::CloneFrom(const RPGBattleCard& source) {
  is_titan = source.is_titan;
  is_boss = source.is_boss;
  m_icon_name = source.m_icon_name;
  m_soldier_factor = source.m_soldier_factor;
  m_sputtering_range_x = source.m_sputtering_range_x;
  m_sputtering_range_z = source.m_sputtering_range_z;
  m_outside_battle_move_speed = source.m_outside_battle_move_speed;
  for (int32_t RPGBattleCard::*member :
       {&RPGBattleCard::m_position_priority, &RPGBattleCard::m_real_power, &RPGBattleCard::m_real_agile,
        &RPGBattleCard::m_real_intelligence, &RPGBattleCard::m_real_max_hp, &RPGBattleCard::m_real_start_health_percent,
        &RPGBattleCard::m_physical_damage_decrease_ratio, &RPGBattleCard::m_magic_damage_decrease_ratio,
        &RPGBattleCard::m_pos, &RPGBattleCard::m_normal_attack_max_target_num, &RPGBattleCard::m_attack_add_energy,
        &RPGBattleCard::m_loss_hp_add_energy, &RPGBattleCard::m_kill_enemy_add_energy, &RPGBattleCard::m_level,
        &RPGBattleCard::m_force}) {
    this->*member = source.*member;
  }

  // What the source has from its buffs is the copy's own.
  m_real_physical_attack = source.TotalPhysicalAttack();
  // The totals become base values: a source with 100 attack and 30 more from buffs gives a copy
  // with a base of 130, which stays when the source's buffs end. Copying the buffs as well would
  // count them twice.
  m_real_magic_attack = source.TotalMagicAttack();
  m_real_physical_defense = source.TotalPhysicalDefense();
  m_real_magic_defense = source.TotalMagicDefense();
  m_real_dodge = source.TotalDodge();
  m_real_spell_penetration = source.TotalSpellPenetration();
  m_real_armor_penetration = source.TotalArmorPenetration();
  m_real_critical = source.TotalCritical();
  m_real_steal_life_ratio = source.StealLifeRatio();
  m_hit_ratio = source.TotalHit();
  m_accelerate_skill = source.TotalAccelerateSkill();
  m_attack_range_x = source.TotalAttackRangeX();
  m_attack_range_y = source.TotalAttackRangeZ();

  m_skill_list.clear();
  m_move_speed = RPGBattleConfig::GetMapConfig().GetMoveSpeed(is_titan);
  // MaxHp() is the copy's own, so it has to come after m_real_max_hp was copied.
  m_real_cur_hp = MaxHp();
  m_cur_energy = 0;
  m_die_energy = 0;
  if (m_real_cur_hp < 1) is_dead = true;
}
