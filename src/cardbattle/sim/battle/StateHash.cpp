#include "cardbattle/sim/battle/StateHash.h"

#include <concepts>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

namespace {

// 64-bit FNV-1a that takes whole numbers in place of bytes. Its upper half is well mixed, so it is folded in at the end.
class Hash {
 public:
  template <class... Numbers>
  void Add(Numbers... numbers) {
    ((m_state = (m_state ^ static_cast<uint64_t>(numbers)) * 0x100000001b3), ...);
  }
  void Add(const Vector3Fix& place) { Add(place.x.m_rawValue, place.y.m_rawValue, place.z.m_rawValue); }
  uint64_t Result() const { return m_state ^ m_state >> 32; }

 private:
  uint64_t m_state = 0xcbf29ce484222325;
};

void AddUnit(Hash& hash, const LogicCharacter& unit) {
  const RPGBattleCard& card = *unit.m_card;
  hash.Add(card.id, card.m_real_cur_hp, card.m_cur_energy, unit.m_cur_state, unit.m_cur_target_dir, unit.is_paused);
  hash.Add(unit.GetPosition());
  hash.Add(unit.m_cur_target ? unit.m_cur_target->m_card->id : -1);
  if (const LogicSkillPlayer* cast = unit.m_displayer.get()) {
    hash.Add(cast->m_skill->skill_index, cast->m_attack_segment, cast->CurrentAction());
  }
  for (const RPGBattleSkill* skill : unit.m_all_passive_skill_list) hash.Add(skill->m_cur_cd_elpase_time);
  for (const BSMBuffBase* buff : card.buff_list) hash.Add(buff->buff_id, buff->effect_id, buff->duration);
}

}  // namespace

uint64_t HashState(const LogicBattleManager& battle) {
  Hash hash;
  hash.Add(battle.CurrentFrame(), battle.m_random_generator.m_seed, battle.m_cur_right_wave, battle.m_wave_end,
           battle.m_battle_end, battle.m_result_type, battle.m_is_auto_battle, battle.NeedToStop);
  for (const LogicCharacter* unit : battle.GetBothSides()) AddUnit(hash, *unit);
  return hash.Result();
}
