#include "cardbattle/sim/battle/PlayerInputs.h"

#include <algorithm>
#include <deque>
#include <map>
#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// -- Live

// An input between two frames belongs to the later one.
int32_t PlayerInputs::ReplayFrame() const {
  return m_battle.CurrentFrame() - m_battle.m_first_start_wave_time + 1;
}

bool PlayerInputs::CanTap() const {
  return !m_battle.m_is_auto_battle && !m_battle.m_battle_end && !m_battle.NeedToStop;
}

void PlayerInputs::action_hero_click(int32_t idx) {
  const CharacterList& heroes = m_battle.m_cur_left_wave_character;
  if (!CanTap() || idx < 0 || static_cast<size_t>(idx) >= heroes.size()) return;
  const int32_t card_id = heroes[idx]->m_card->id;
  if (!heroes[idx]->CheckCastActiveSkill()) return;
  m_recorded.record_cast_ultimate_skill_list.push_back({card_id, ReplayFrame()});
  NoteOrder(RecordedInput::UltimateSkill);
}

void PlayerInputs::RecordChangeAutoBattle(bool is_auto_battle) {
  m_recorded.record_change_auto_battle_list.push_back({ReplayFrame(), is_auto_battle});
  NoteOrder(RecordedInput::AutoBattle);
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
  m_recorded.record_change_priority_list.push_back(change_data);
  NoteOrder(RecordedInput::Priority);
}

void PlayerInputs::action_spawn_character(const RPGBattleSpawnCharacter& input) {
  if (!m_battle.SpawnCharacter(input)) return;
  m_recorded.record_joined_monster_list.push_back({ReplayFrame(), input.monster});
  NoteOrder(RecordedInput::JoinedMonster);
}

// -- Repeated

void PlayerInputs::Repeat(const RPGBattleRecordedInputs& inputs) {
  using enum RecordedInput;
  std::map<RecordedInput, std::deque<Repetition>> lists;
  for (const RPGBattleChangePriorityList& change : inputs.record_change_priority_list) {
    lists[Priority].push_back({change.frame, [this, change] { SetPriorityListCharacter(change); }});
  }
  for (const auto& [frame, auto_battle] : inputs.record_change_auto_battle_list) {
    lists[AutoBattle].push_back({frame, [this, is_on = auto_battle == 1] { m_battle.SetAutoBattle(is_on); }});
  }
  for (const auto& [card_id, frame] : inputs.record_cast_ultimate_skill_list) {
    lists[UltimateSkill].push_back({frame, [this, card = card_id] { RecordCastUltimateSkill(card); }});
  }
  for (const auto& [frame, monster] : inputs.record_joined_monster_list) {
    const RPGBattleSpawnCharacter request{false, monster};
    lists[JoinedMonster].push_back({frame, [this, request] { m_battle.SpawnCharacter(request); }});
  }

  const auto takeNext = [&](RecordedInput kind) {
    std::deque<Repetition>& list = lists[kind];
    if (list.empty()) return false;
    m_repetitions.push_back(std::move(list.front()));
    list.pop_front();
    return true;
  };
  for (const int32_t kind : inputs.record_input_order) takeNext(static_cast<RecordedInput>(kind));
  // Records without an order have always been repeated in this one.
  for (const RecordedInput kind : {Priority, AutoBattle, UltimateSkill, JoinedMonster}) {
    while (takeNext(kind)) continue;
  }
  std::ranges::stable_sort(m_repetitions, {},
                           [](const Repetition& repetition) { return std::max(repetition.frame, 1); });
}

// Live inputs act between two frames, before the count is raised. So do these, or the same click would meet other
// random numbers and other timers. The first step takes what lies before it, too.
void PlayerInputs::ReplayInputs(int32_t frame) {
  m_could_tap = CanTap();
  for (; m_repeated < m_repetitions.size() && m_repetitions[m_repeated].frame <= frame; ++m_repeated) {
    m_repetitions[m_repeated].act();
  }
}

// Without an order, a tap comes after the switch to automatic play that followed it.
void PlayerInputs::RecordCastUltimateSkill(int32_t card_id) {
  if (!m_could_tap && !CanTap()) return;
  const CharacterList& heroes = m_battle.m_cur_left_wave_character;
  const auto hero =
      std::ranges::find_if(heroes, [card_id](const LogicCharacter* unit) { return unit->m_card->id == card_id; });
  if (hero != heroes.end()) (*hero)->CheckCastActiveSkill();
}

void PlayerInputs::StartRecordQuitBattle(int32_t time) {
  if (time > 0 && !m_end) m_end = {time, [this] { m_battle.action_end_battle(); }};
}

void PlayerInputs::RepeatEnd(const RPGBattleEndDataModel& record) {
  if (record.is_quit_game) {
    m_end = {record.cost_frame, [this] { m_battle.action_end_battle(); }};
  } else if (record.is_challenge_again) {
    m_end = {record.cost_frame, [this] { m_battle.BattleEnd(false, EnumRPGBattleResult::ChallengeAgain, false); }};
  } else if (record.is_skip_game) {
    m_end = {record.cost_frame, [this] { m_battle.SkipToKnownEnd(); }};
  } else if (m_battle.IsOnHookBattle()) {
    // Nothing else ends one. When it was skipped, its time was over at once if it had gone on for long.
    m_end = {record.cost_frame, [this] { m_battle.action_time_out(); }};
  }
}

// What the player did between the last frame and the end belongs to a frame that never came.
void PlayerInputs::ReplayEnd(int32_t frame) {
  if (!m_end || frame < m_end->frame) return;
  const Repetition end = *std::exchange(m_end, std::nullopt);
  ReplayInputs(frame + 1);
  end.act();
}
