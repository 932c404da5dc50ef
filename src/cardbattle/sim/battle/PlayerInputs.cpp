#include "cardbattle/sim/battle/PlayerInputs.h"

#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// -- Live

// An input between two frames belongs to the later one.
int32_t PlayerInputs::ReplayFrame() const {
  return m_battle.CurrentFrame() - m_battle.m_first_start_wave_time + 1;
}

void PlayerInputs::action_hero_click(int32_t idx) {
  const CharacterList& heroes = m_battle.m_cur_left_wave_character;
  if (idx < 0 || static_cast<size_t>(idx) >= heroes.size()) return;
  const int32_t card_id = heroes[idx]->m_card->id;
  if (heroes[idx]->CheckCastActiveSkill()) m_cast_ultimate_skill_list.push_back({card_id, ReplayFrame()});
}

void PlayerInputs::RecordChangeAutoBattle(bool is_auto_battle) {
  m_change_auto_battle_list.push_back({ReplayFrame(), is_auto_battle});
}

void PlayerInputs::action_change_priority(const std::vector<EnumCharacterType>& priority) {
  RPGBattleChangePriorityList change{ReplayFrame(), {}};
  for (EnumCharacterType type : priority) change.priority_list.push_back(static_cast<int32_t>(type));
  SetPriorityListCharacter(change);
}

// The first enemy of each type stands for all of that type. No types: no change.
void PlayerInputs::SetPriorityListCharacter(const RPGBattleChangePriorityList& change_data) {
  if (change_data.priority_list.empty()) return;
  CharacterList& targets = m_battle.m_cur_right_wave_character_priority_with_distance;
  targets.clear();
  for (int32_t type : change_data.priority_list) {
    const CharacterList& enemies = *m_battle.m_cur_right_wave_character;
    const auto first = std::ranges::find_if(enemies, [type](const LogicCharacter* enemy) {
      return enemy->m_card->character_type == static_cast<EnumCharacterType>(type);
    });
    if (first != enemies.end()) targets.push_back(*first);
  }
  m_change_priority_list.push_back(change_data);
}

// -- Repeated

// Live inputs act between two frames, before the count is raised. So do these, or the same click would meet other random
// numbers and other timers. The first step takes what lies before it, too.
void PlayerInputs::ReplayInputs(int32_t frame) {
  const RPGBattleInput& input = *m_battle.mInput;
  const auto isDue = [frame](int32_t recorded) { return std::max(recorded, 1) == frame; };
  for (const auto& change : input.record_change_priority_list) {
    if (isDue(change.frame)) SetPriorityListCharacter(change);
  }
  for (const auto& change : input.record_change_auto_battle_list) {
    if (isDue(change.frame)) m_battle.SetAutoBattle(change.auto_battle == 1);
  }
  for (const auto& cast : input.record_cast_ultimate_skill_list) {
    if (isDue(cast.cast_frame)) RecordCastUltimateSkill(cast.card_id);
  }
}

void PlayerInputs::RecordCastUltimateSkill(int32_t card_id) {
  const CharacterList& heroes = m_battle.m_cur_left_wave_character;
  const auto hero =
      std::ranges::find_if(heroes, [card_id](const LogicCharacter* unit) { return unit->m_card->id == card_id; });
  if (hero != heroes.end()) (*hero)->CheckCastActiveSkill();
}

// What the player did between the last frame and the end belongs to a frame that never came.
void PlayerInputs::ReplayQuit(int32_t frame) {
  if (frame != m_quitFrame) return;
  ReplayInputs(frame + 1);
  m_battle.action_end_battle();
}
