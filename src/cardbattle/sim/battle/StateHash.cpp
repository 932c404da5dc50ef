/*
 * Folds the state of a battle into one number, by which two runs can be compared frame by frame.
 * HashState adds the values of the battle as a whole first and then, through AddUnit, those of
 * each unit in the order in which GetBothSides lists them. It reads the battle and changes nothing
 * in it.
 */
#include "cardbattle/sim/battle/StateHash.h"

#include "base/math/Hash.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

namespace {

void AddUnit(MavoGame::Hash& hash, const LogicCharacter& unit) {
  const RPGBattleCard& card = *unit.m_card;
  hash.Add(card.id, card.m_real_cur_hp, card.m_cur_energy, unit.m_cur_state, unit.m_cur_target_dir, unit.is_paused);
  const Vector3Fix position = unit.GetPosition();
  hash.Add(position.x.m_rawValue, position.y.m_rawValue, position.z.m_rawValue);
  // The target goes in by its card's id, as a pointer would differ from run to run. Without a
  // target, -1 is added.
  hash.Add(unit.m_cur_target ? unit.m_cur_target->m_card->id : -1);
  if (const LogicSkillPlayer* cast = unit.m_displayer.get()) {
    hash.Add(cast->m_skill->skill_index, cast->m_attack_segment, cast->CurrentAction());
  }
  for (const RPGBattleSkill* skill : unit.m_all_passive_skill_list) hash.Add(skill->m_cur_cd_elpase_time);
  for (const BSMBuffBase* buff : card.buff_list) hash.Add(buff->buff_id, buff->effect_id, buff->duration);
}

}  // namespace

uint64_t HashState(const LogicBattleManager& battle) {
  MavoGame::Hash hash;
  hash.Add(battle.CurrentFrame(), battle.m_random_generator.m_seed, battle.m_cur_right_wave, battle.m_wave_end,
           battle.m_battle_end, battle.m_result_type, battle.m_is_auto_battle, battle.NeedToStop);
  for (const LogicCharacter* unit : battle.GetBothSides()) AddUnit(hash, *unit);
  return hash.Result();
}
