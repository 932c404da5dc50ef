#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Callback.h"
#include "fightgame/sim/stage/StagePart.h"

namespace MavoGame {

struct GameEventCSV;

// With the parameters of each.
enum class GameEventType {
  TestEvent,             // a text for the log
  SpawnMonster,          // a spawner
  PlayTimeline,          // a timeline
  PatrolSpawnMonster,    // does nothing
  ShowMapAreaObj,        // an area; "false" to hide it
  MonsterAiActive = 30,  // "true" to pause the AIs, "false" to resume them; the shot of the monsters
  SceneEvent = 40,       // abolished
  ShowTips = 50,         // a text
  ShowCaption = 51       // a text
};

// Carries out the rows of the event table. Each event reports its completion with the serial number of its firing: a
// spawner group when its last monster is out, all others at once. An event with a table error completes too.
class GameEventMgr : public StagePart {
 public:
  using OnComplete = Engine::Callback<void(int32_t serialId)>;

  using StagePart::StagePart;

  int32_t GenerateEventIndex() { return s_EventIndex++; }

  // False for an id that the stage lacks, which is logged, and for 0, which completes at once.
  bool TriggerGameEventByEventId(int32_t serialId, int32_t shotId, int32_t eventId, OnComplete onComplete);
  // Tells how many completions there will be: 0 is skipped, and an empty list counts as one event.
  int32_t TriggerGameEventsByEventIds(int32_t serialId, int32_t shotId, std::vector<int32_t> eventIds,
                                      OnComplete onComplete);

  // TriggerGameEventByEventId with the id as a text. One that is no number counts as 0.
  bool TriggerGameEventEventStr(int32_t serialId, int32_t shotId, std::string_view eventPara, OnComplete onComplete);
  // TriggerGameEventsByEventIds with the ids in one text, between ";". For "" nothing completes, and 0 comes back.
  int32_t TriggerGameEventsByEventStr(int32_t serialId, int32_t shotId, std::string_view eventsString,
                                      OnComplete onComplete);
  // TriggerGameEventsByEventIds with the ids as texts.
  int32_t TriggerGameEventsByEventStrs(int32_t serialId, int32_t shotId, const std::vector<std::string>& eventArray,
                                       OnComplete onComplete);
  static int32_t GameEventConvert(std::string_view input);

  static void Describe(Engine::TypeInfo<GameEventMgr>& type);

 private:
  void SendEvent(int32_t serialId, int32_t shotId, const GameEventCSV& event, const OnComplete& onComplete);
  void CarryOut(const GameEventCSV& event);
  // True when it has started a group, which then reports the completion.
  bool Spawn(int32_t serialId, int32_t shotId, const GameEventCSV& event, const OnComplete& onComplete);
  void ShowArea(const GameEventCSV& event);
  void PauseMonsters(const GameEventCSV& event);

  int32_t s_EventIndex = 0;
};

}  // namespace MavoGame
