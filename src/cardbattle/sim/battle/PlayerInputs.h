#pragma once

#include <functional>
#include <list>
#include <optional>

#include "cardbattle/sim/data/BattleInput.h"

struct RPGBattleEndDataModel;

// What is done to a battle from outside: the player's inputs, and enemies whom the scripts let join. Each is recorded
// with the frame that it belongs to, goes out with the result and can come back with a later battle's input, which then
// repeats it: at the start of the step that raises the battle to that frame, before anybody moves. The inputs of one
// frame are repeated in their order, as they acted in a pause.
//
// A repeated input goes the way of a live one: what the player couldn't do doesn't act, and what has acted is recorded
// again. So a record that somebody wrote by hand gains nothing, and the one of the repetition has all that counted.
class PlayerInputs {
 public:
  explicit PlayerInputs(LogicBattleManager& battle) : m_battle(battle) {}

  // What changes nothing is not recorded. Heroes are counted as in the battle's input, by slot, and can't be tapped
  // while the battle is automatic or halted, or after its end.
  void action_hero_click(int32_t idx);
  void action_set_auto_battle(bool is_auto_battle);
  void action_change_priority(const std::vector<EnumCharacterType>& priority);
  void action_spawn_character(const RPGBattleSpawnCharacter& request);

  const RPGBattleRecordedInputs& Recorded() const { return m_recorded; }  // so far

  // -- Repeating. Frames count from the first start.
  void Repeat(const RPGBattleRecordedInputs& inputs);
  void RepeatEnd(const RPGBattleEndDataModel& record);  // when the player has ended the battle
  void StartRecordQuitBattle(int32_t time);             // 0: the recorded battle was not quit
  void StopRecordQuitBattle() { m_end.reset(); }
  bool HasEndToCome() const { return m_end.has_value(); }
  void ReplayInputs(int32_t frame);
  void ReplayEnd(int32_t frame);  // at the end of the step

 private:
  struct Repetition {
    int32_t frame;
    std::function<void()> act;
    bool comes_last = false;  // of its frame
  };

  int32_t ReplayFrame() const;
  template <class Input, class Act>
  void Record(RecordedInput kind, std::vector<Input>& list, Input input, const Act& act);
  void Tap(LogicCharacter* hero);
  void RecordCastUltimateSkill(int32_t card_id);
  void SetPriorityListCharacter(const RPGBattleChangePriorityList& change_data);
  void RepeatJoining(const RPGBattleJoinedMonster& joined);

  LogicBattleManager& m_battle;
  RPGBattleRecordedInputs m_recorded;
  std::list<RPGBattleRecordedInputs> m_toRepeat;  // what the repetitions refer to
  std::vector<Repetition> m_repetitions;          // by frame
  size_t m_repeated = 0;
  std::optional<Repetition> m_end;
};
