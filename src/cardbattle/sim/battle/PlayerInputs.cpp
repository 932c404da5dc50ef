#include "cardbattle/sim/battle/PlayerInputs.h"

#include <algorithm>
#include <deque>
#include <map>
#include <ranges>
#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/InputCheck.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// An input between two frames belongs to the later one.
int32_t PlayerInputs::ReplayFrame() const {
  return m_battle.CurrentFrame() - m_battle.m_first_start_wave_time + 1;
}

// An input is recorded before it acts, because it may end the battle, and dropped again when it has changed nothing.
template <class Input, class Act>
void PlayerInputs::Record(RecordedInput kind, std::vector<Input>& list, Input input, const Act& act) {
  if (m_battle.m_battle_end) return;
  list.push_back(std::move(input));
  m_recorded.record_input_order.push_back(static_cast<int32_t>(kind));
  if (act()) return;
  list.pop_back();
  m_recorded.record_input_order.pop_back();
}

// -- Live

void PlayerInputs::action_hero_click(int32_t idx) {
  if (idx >= 0 && static_cast<size_t>(idx) < m_battle.m_heroes.size()) Tap(m_battle.m_heroes[idx]);
}

void PlayerInputs::Tap(LogicCharacter* hero) {
  if (m_battle.m_is_auto_battle || m_battle.NeedToStop) return;
  Record(RecordedInput::UltimateSkill, m_recorded.record_cast_ultimate_skill_list, {hero->m_card->id, ReplayFrame()},
         [&] { return hero->CheckCastActiveSkill(m_battle.CurrentFrame() + 1); });
}

void PlayerInputs::action_set_auto_battle(bool is_auto_battle) {
  Record(RecordedInput::AutoBattle, m_recorded.record_change_auto_battle_list, {ReplayFrame(), is_auto_battle},
         [&] { return m_battle.SetAutoBattle(is_auto_battle); });
}

void PlayerInputs::action_change_priority(const std::vector<EnumCharacterType>& priority) {
  RPGBattleChangePriorityList change;
  for (EnumCharacterType type : priority) change.priority_list.push_back(static_cast<int32_t>(type));
  SetPriorityListCharacter(change);
}

// The first enemy of each type stands for all of that type. No types: no change.
void PlayerInputs::SetPriorityListCharacter(const RPGBattleChangePriorityList& change_data) {
  constexpr size_t kMostTypes = 3;  // that the player can choose at once
  RPGBattleChangePriorityList change{ReplayFrame(), {}};
  CharacterList targets;
  for (const int32_t type : change_data.priority_list | std::views::take(kMostTypes)) {
    // Who is a target twice would be struck twice by each cast.
    if (std::ranges::count(change.priority_list, type)) continue;
    change.priority_list.push_back(type);
    const CharacterList& enemies = *m_battle.m_cur_right_wave_character;
    const auto first = std::ranges::find(enemies, static_cast<EnumCharacterType>(type),
                                         [](const LogicCharacter* enemy) { return enemy->m_card->character_type; });
    if (first != enemies.end()) targets.push_back(*first);
  }
  if (change.priority_list.empty()) return;
  Record(RecordedInput::Priority, m_recorded.record_change_priority_list, std::move(change),
         [&] { return std::exchange(m_battle.m_cur_right_wave_character_priority_with_distance, targets) != targets; });
}

void PlayerInputs::action_spawn_character(const RPGBattleSpawnCharacter& input) {
  RPGBattleJoinedMonster joined;
  joined.frame = ReplayFrame();
  joined.enemy = m_battle.mInput->FindEnemyLike(input.monster);
  if (joined.enemy >= 0) {
    static_cast<RPGBattlePlace&>(joined) = input.monster;
  } else {
    joined.other = std::make_shared<RPGBattleDataStruct>(input.monster);
  }
  Record(RecordedInput::JoinedMonster, m_recorded.record_joined_monster_list, std::move(joined),
         [&] { return m_battle.SpawnCharacter(input); });
}

// -- Repeated

void PlayerInputs::Repeat(const RPGBattleRecordedInputs& recorded) {
  using enum RecordedInput;
  const RPGBattleRecordedInputs& inputs = m_toRepeat.emplace_back(recorded);
  const bool has_order = !inputs.record_input_order.empty();
  std::map<RecordedInput, std::deque<Repetition>> lists;
  for (const RPGBattleChangePriorityList& change : inputs.record_change_priority_list) {
    lists[Priority].push_back({change.frame, [this, &change] { SetPriorityListCharacter(change); }});
  }
  const std::vector<RPGBattleChangeAutoBattle>& switches = inputs.record_change_auto_battle_list;
  for (size_t i = 0; i < switches.size(); ++i) {
    const bool is_on = switches[i].auto_battle == 1;
    // Without an order: a tap in the frame in which the battle becomes automatic must have come before that.
    const bool stays_on = is_on && (i + 1 == switches.size() || switches[i + 1].frame != switches[i].frame);
    lists[AutoBattle].push_back(
        {switches[i].frame, [this, is_on] { action_set_auto_battle(is_on); }, stays_on && !has_order});
  }
  for (const auto& [card_id, frame] : inputs.record_cast_ultimate_skill_list) {
    lists[UltimateSkill].push_back({frame, [this, card = card_id] { RecordCastUltimateSkill(card); }});
  }
  for (const RPGBattleJoinedMonster& joined : inputs.record_joined_monster_list) {
    lists[JoinedMonster].push_back({joined.frame, [this, &joined] { RepeatJoining(joined); }});
  }

  const auto takeNext = [&](RecordedInput kind) {
    const auto list = lists.find(kind);
    if (list == lists.end() || list->second.empty()) return false;
    m_repetitions.push_back(std::move(list->second.front()));
    list->second.pop_front();
    return true;
  };
  for (const int32_t kind : inputs.record_input_order) takeNext(static_cast<RecordedInput>(kind));
  // Records without an order have always been repeated in this one.
  for (const RecordedInput kind : {Priority, AutoBattle, UltimateSkill, JoinedMonster}) {
    while (takeNext(kind)) continue;
  }
  std::ranges::stable_sort(m_repetitions, {}, [](const Repetition& repetition) {
    return std::pair(std::max(repetition.frame, 1), repetition.comes_last);
  });
}

// Live inputs act between two frames, before the count is raised. So do these, or the same click would meet other
// random numbers and other timers. The first step takes what lies before it, too.
void PlayerInputs::ReplayInputs(int32_t frame) {
  for (; m_repeated < m_repetitions.size() && m_repetitions[m_repeated].frame <= frame; ++m_repeated) {
    m_repetitions[m_repeated].act();
  }
}

// Clones and summoned heroes have cards, too, but nobody can tap them.
void PlayerInputs::RecordCastUltimateSkill(int32_t card_id) {
  const CharacterList& heroes = m_battle.m_heroes;
  const auto hero = std::ranges::find(heroes, card_id, [](const LogicCharacter* unit) { return unit->m_card->id; });
  if (hero != heroes.end()) Tap(*hero);
}

// Nobody is recorded who couldn't join, so a record that claims thousands of them shall not fill the log.
void PlayerInputs::RepeatJoining(const RPGBattleJoinedMonster& joined) {
  const auto monster = m_battle.mInput->FindJoined(joined);
  if (!monster || m_battle.CountUnits() >= LogicBattleManager::kMostUnits) return;
  const RPGBattleSpawnCharacter request{false, *monster};
  if (!FindFault(request, m_battle.m_battle_type)) action_spawn_character(request);
}

// A battle of the great arena may have been skipped to its victory.
void PlayerInputs::StartRecordQuitBattle(int32_t time) {
  const auto quit = [this] { m_battle.BattleEnd(m_battle.m_is_win_already, EnumRPGBattleResult::Quit, false); };
  if (time > 0 && !m_end) m_end = {time, quit};
}

void PlayerInputs::RepeatEnd(const RPGBattleEndDataModel& record) {
  if (record.is_challenge_again && !record.is_quit_game) {
    m_end = {record.cost_frame, [this] { m_battle.BattleEnd(false, EnumRPGBattleResult::ChallengeAgain, false); }};
  } else if (record.is_skip_game && !record.is_quit_game) {
    m_end = {record.cost_frame, [this] { m_battle.SkipToKnownEnd(); }};
  } else if (record.is_quit_game || m_battle.IsOnHookBattle()) {
    // Nobody wins an on-hook battle, so it has been left, whatever its record says.
    m_end = {record.cost_frame, [this] { m_battle.action_end_battle(); }};
  }
}

// What the player did between the last frame and the end belongs to a frame that never came.
void PlayerInputs::ReplayEnd(int32_t frame) {
  if (!m_end || frame < m_end->frame) return;
  const Repetition end = *std::exchange(m_end, std::nullopt);
  ReplayInputs(frame + 1);
  end.act();
}
