#pragma once

#include <functional>
#include <optional>

#include "cardbattle/sim/data/BattleInput.h"

struct RPGBattleEndDataModel;

// What is done to a battle from outside: the player's inputs, and enemies whom the scripts let join. Each is recorded
// with the frame that it belongs to, goes out with the result and can come back with a later battle's input, which then
// repeats it: at the start of the step that raises the battle to that frame, before anybody moves. The inputs of one
// frame are repeated in their order, as they acted in a pause.
class PlayerInputs {
 public:
  explicit PlayerInputs(LogicBattleManager& battle) : m_battle(battle) {}

  // Heroes can't be tapped while the battle is automatic or halted, or after its end. A tap that changes nothing is not
  // recorded.
  void action_hero_click(int32_t idx);
  void RecordChangeAutoBattle(bool is_auto_battle);
  void action_change_priority(const std::vector<EnumCharacterType>& priority);
  void action_spawn_character(const RPGBattleSpawnCharacter& input);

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
  };

  bool CanTap() const;
  void RecordCastUltimateSkill(int32_t card_id);
  void SetPriorityListCharacter(const RPGBattleChangePriorityList& change_data);
  void NoteOrder(RecordedInput input) { m_recorded.record_input_order.push_back(static_cast<int32_t>(input)); }
  int32_t ReplayFrame() const;

  LogicBattleManager& m_battle;
  RPGBattleRecordedInputs m_recorded;
  std::vector<Repetition> m_repetitions;  // by frame
  size_t m_repeated = 0;
  bool m_could_tap = false;  // before the inputs of this frame
  std::optional<Repetition> m_end;
};
