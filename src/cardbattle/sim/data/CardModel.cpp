/*
 * Makes new cards and fills in what the game tables say of a unit, before the battle's input is
 * applied. GetCardById creates the card in the manager's arena and takes the titan's or the hero's
 * path; both get their normal attack from CreateNormalAttack. That method and CreateDieSkill share
 * one skeleton for skills without a table row. Cards and skills come from the arena, and nothing
 * here deletes them.
 */
#include <string>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/data/BattleConst.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/data/RPGBattleCard.h"
#include "cardbattle/sim/data/TableRows.h"

using TableRows::Scaled;

namespace {

// A skill that no table has: one segment with one damage entry.
RPGBattleSkill* NewBuiltInSkill(BattleArena& arena, EnumBSMTargetType target, EnumBSMDamageType damage_type,
                                EnumBSMDamageCalculateMode calc_mode) {
  auto* segment = arena.New<BSMSkillSegment>();
  segment->skill_damage->target_type = target;
  segment->skill_damage->damage_type = damage_type;
  segment->skill_damage->damage_info_list.push_back({calc_mode});
  auto* skill = arena.New<RPGBattleSkill>();
  // The segment points back at its skill, so the two are linked both ways. The calc_mode stands in
  // the damage entry and on the skill, with the same value.
  segment->source_skill = skill;
  skill->normal_skill.push_back(segment);
  skill->skill_level = 1;
  skill->calc_mode = calc_mode;
  return skill;
}

void FillFromTitan(RPGBattleCard& card, BattleArena& arena) {
  const auto attackOf = [&](int32_t type_id) {
    const BattleTitan& titan = TableRows::Titan(type_id);
    return RPGBattleCardModel::CreateNormalAttack(arena, type_id, titan.melee,
                                                  static_cast<EnumBSMDamageCalculateMode>(titan.attack_mode),
                                                  titan.cooldown.at(0), card.range_type, 0);
  };
  card.m_battle_line = BattleLine::FrontLine;
  card.m_max_energy = RPGBattleConst::EnergyUpperLimit();
  // The twin's id has to be stored before HasTwin() is asked. The twin's attack is made from its
  // own row, with its own cooldown.
  card.m_twin_id = TableRows::Titan(card.type_id).twin_id;
  card.m_normal_attack = attackOf(card.type_id);
  if (!card.HasTwin()) return;
  card.m_twin_normal_attack = attackOf(card.m_twin_id);
  card.m_twin_normal_attack->is_twin_skill = true;
}

void FillFromHero(RPGBattleCard& card, BattleArena& arena) {
  const GameMaxHero& hero = TableRows::Hero(card.type_id);
  const GameMaxHero::Rpg::RpgA& a = hero.rpg.a;
  card.m_battle_line = static_cast<BattleLine>(a.a1);
  // A negative a40 stands for the common limit; 0 is taken as it is.
  card.m_max_energy = a.a40 < 0 ? RPGBattleConst::EnergyUpperLimit() : a.a40;
  card.m_main_property = static_cast<EnumMainProperty>(a.a2);
  card.m_camp_type = static_cast<EnumCampType>(hero.a.a1);
  card.m_fetal_star = hero.a.a4;
  // Has to be set before the normal attack is made, since that takes its shape from the card.
  card.range_type = static_cast<ShapeType>(a.a17);
  card.mInitialPosOffsetX = Scaled(a.a22);
  card.mFindTargetPosOffsetX = Scaled(a.a23);
  card.main_scale = Scaled(a.a24);
  card.m_normal_attack =
      RPGBattleCardModel::CreateNormalAttack(arena, card.type_id, -1, static_cast<EnumBSMDamageCalculateMode>(a.a12),
                                             hero.rpg.cooldown.at(0), card.range_type, a.a27);
  card.m_sputtering_range_x = Scaled(a.a28);
  card.m_sputtering_range_z = Scaled(a.a29);
  card.m_outside_battle_move_speed = fp(a.a16);
  card.m_skill1_add_energy = a.a18;
  card.m_skill2_add_energy = a.a19;
  card.m_skill3_add_energy = a.a20;
  card.m_skill4_add_energy = a.a21;
  card.interrupt_damage_hp_percent = a.a25;
  card.interrupt_chance = a.a26;
  card.m_warning_range = Scaled(a.a6);
}

}  // namespace

// type_id has to be set before the rest is filled in, because both paths look up their rows by it.
RPGBattleCard* RPGBattleCardModel::GetCardById(int32_t type_id, bool is_titan, LogicBattleManager* manager) {
  BattleArena& arena = manager->m_arena;
  auto* card = arena.New<RPGBattleCard>(manager);
  card->id = manager->CardID();
  card->type_id = type_id;
  card->m_die_skill = CreateDieSkill(arena, type_id);
  if (is_titan) {
    FillFromTitan(*card, arena);
  } else {
    FillFromHero(*card, arena);
  }
  return card;
}

RPGBattleSkill* RPGBattleCardModel::CreateNormalAttack(BattleArena& arena, int32_t type_id, int32_t melee,
                                                       EnumBSMDamageCalculateMode calc_mode, int32_t cool_down,
                                                       ShapeType range_shape, int32_t failure_probability) {
  RPGBattleSkill* skill;
  // A melee of -1 builds the attack here and needs a hero row for type_id. Any other value is a
  // skill id from the tables, and then calc_mode, range_shape and failure_probability go unused.
  if (melee == -1) {
    skill = NewBuiltInSkill(arena, EnumBSMTargetType::NormalAttackEnemy, EnumBSMDamageType::Attack, calc_mode);
    skill->target_camp = EnumBSMTargetCamp::Enemy;
    skill->skill_factor_list = {{10000, 0, 0, 0, 0}};
    skill->range_type = range_shape;
    skill->failure_probability = failure_probability;
    skill->recover_enemy_energy = TableRows::Hero(type_id).rpg.a.a15;
  } else {
    skill = RPGBattleCardSkillModel::GetSkillByIdAndLevel(arena, melee, 1);
  }
  // These fields overwrite what a table skill brought with it, so both kinds are marked alike:
  // type 12 gets the id a-12, index 0 and a cooldown.
  skill->skill_type = EnumRPGBattleSkillType::NormalAttack;
  skill->skill_id = "a-" + std::to_string(type_id);
  skill->skill_index = 0;
  skill->m_general_cd = LogicBattleUtil::TimeToFrame(Scaled(cool_down));
  skill->m_have_cd = true;
  return skill;
}

RPGBattleSkill* RPGBattleCardModel::CreateDieSkill(BattleArena& arena, int32_t type_id) {
  RPGBattleSkill* skill = NewBuiltInSkill(arena, EnumBSMTargetType::Oneself, EnumBSMDamageType::None,
                                          EnumBSMDamageCalculateMode::PhysicalDamage);
  skill->target_camp = EnumBSMTargetCamp::Oneself;
  skill->skill_factor_list = {{0}};
  skill->is_die_skill = true;
  skill->skill_type = EnumRPGBattleSkillType::Die;
  skill->skill_id = std::to_string(type_id) + "-die";
  // This keeps it apart from the normal attack at 0 and the listed skills, which start at 1.
  skill->skill_index = -1;
  return skill;
}
