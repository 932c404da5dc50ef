/*
 * Turns event ids from the tables into actions on the stage and reports when each is done. All the
 * Trigger methods end in TriggerGameEventByEventId, which looks up the row and hands it to
 * SendEvent; that sends spawns to Spawn and the other kinds to CarryOut. Completions mostly arrive
 * before the Trigger call returns, so a caller that counts them must cope with hearing of them
 * before it knows how many to expect. The serial number is passed through untouched and ties a
 * completion to its firing.
 */
#include "fightgame/sim/waves/GameEventMgr.h"

#include "base/runtime/FightDebuger.h"
#include "base/runtime/GameMistakes.h"
#include "engine/values/Text.h"
#include "fightgame/sim/map/CMapAreaObj.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

constexpr int32_t kCaptionMs = 4000;

// Null, and an error line, when the row lacks it.
const std::string* EventParameter(const GameEventCSV& event, size_t index) {
  // The pointer leads into the row, so it is good for as long as the caller holds the event. The
  // log counts parameters from 1, the index from 0.
  if (index < event.EventParas.size()) return &event.EventParas[index];
  LogMistake("GameEvent", "Stage {0}, event {1}: parameter {2} is missing.", {event.StageId, event.Id, index + 1});
  return nullptr;
}

// The callback may be empty: GameShotMgr passes nullptr for end events.
void ReportCompletion(const GameEventMgr::OnComplete& onComplete, int32_t serialId) {
  Engine::Guarded([&] { onComplete(serialId); });
}

}  // namespace

bool GameEventMgr::TriggerGameEventByEventId(int32_t serialId, int32_t shotId, int32_t eventId, OnComplete onComplete) {
  if (eventId == 0) {
    // Reports although the result is false, so a caller that counts results has to keep 0 away
    // from here, as TriggerGameEventsByEventIds does.
    ReportCompletion(onComplete, serialId);
    return false;
  }
  const auto event = m_stage.Tables().events.GetCSVData(m_stage.Map().GetSceneId(), eventId);
  if (!event) {
    // No completion is reported for a missing row, which matches the false that leaves it out of
    // the count.
    LogMistake("GameShot", "EventId {0} is Not Exist", {eventId});
    return false;
  }
  SendEvent(serialId, shotId, *event, onComplete);
  return true;
}

int32_t GameEventMgr::TriggerGameEventsByEventIds(int32_t serialId, int32_t shotId, std::vector<int32_t> eventIds,
                                                  OnComplete onComplete) {
  if (eventIds.empty()) {
    ReportCompletion(onComplete, serialId);
    // The 1 stands for the completion just reported. GameShotMgr subtracts one for that and adds
    // this 1, which leaves 0 to wait for.
    return 1;
  }
  int32_t sent = 0;
  // The test for 0 must come first, as it keeps the call from reporting a completion that isn't
  // counted. With {0, 7, 9} and no row for 9, the sum is 1 and event 7 alone completes.
  for (int32_t eventId : eventIds)
    sent += eventId != 0 && TriggerGameEventByEventId(serialId, shotId, eventId, onComplete);
  return sent;
}

bool GameEventMgr::TriggerGameEventEventStr(int32_t serialId, int32_t shotId, std::string_view eventPara,
                                            OnComplete onComplete) {
  return TriggerGameEventByEventId(serialId, shotId, GameEventConvert(eventPara), std::move(onComplete));
}

int32_t GameEventMgr::TriggerGameEventsByEventStr(int32_t serialId, int32_t shotId, std::string_view eventsString,
                                                  OnComplete onComplete) {
  const std::vector<std::string_view> parts = Engine::Split(eventsString, ";");
  // The parts are views into eventsString and are copied into strings here. "5;x;8" becomes the
  // ids 5, 0 and 8, of which 0 is skipped later.
  return TriggerGameEventsByEventStrs(serialId, shotId, {parts.begin(), parts.end()}, std::move(onComplete));
}

int32_t GameEventMgr::TriggerGameEventsByEventStrs(int32_t serialId, int32_t shotId,
                                                   const std::vector<std::string>& eventArray, OnComplete onComplete) {
  std::vector<int32_t> eventIds;
  for (const std::string& text : eventArray) eventIds.push_back(GameEventConvert(text));
  return TriggerGameEventsByEventIds(serialId, shotId, std::move(eventIds), std::move(onComplete));
}

int32_t GameEventMgr::GameEventConvert(std::string_view input) {
  return Engine::ReadInt32(input).value_or(0);
}

void GameEventMgr::SendEvent(int32_t serialId, int32_t shotId, const GameEventCSV& event,
                             const OnComplete& onComplete) {
  const bool isSpawn = static_cast<GameEventType>(event.GameEventType) == GameEventType::SpawnMonster;
  if (!isSpawn) CarryOut(event);
  // Spawn is false for a single monster and for a faulty row too, and both complete here; without
  // that, a shot would wait for them forever. Completion comes before the stage hears of the event
  // id, so a listener runs ahead of OnEventId and Raise.
  if (!isSpawn || !Spawn(serialId, shotId, event, onComplete)) ReportCompletion(onComplete, serialId);
  m_stage.OnEventId(event.Id);
  m_stage.Raise(FG_GameEvent::EventID, event.Id);
}

// Every known kind returns from inside the switch, so what reaches the end is a number outside the
// enum. It is logged, and SendEvent still completes the event.
void GameEventMgr::CarryOut(const GameEventCSV& event) {
  switch (static_cast<GameEventType>(event.GameEventType)) {
    case GameEventType::TestEvent:
      if (const std::string* text = EventParameter(event, 0)) {
        Debuger::LogError("TestEvent", "触发了测试事件 事件id={0}  {1}", {event.Id, *text});
      }
      return;
    case GameEventType::PlayTimeline:
      if (const std::string* timeline = EventParameter(event, 0)) {
        m_stage.Raise(FG_GameEvent::PlayTimeline, GameEventConvert(*timeline));
        m_stage.Players().StopPlayerAction();
      }
      return;
    case GameEventType::ShowMapAreaObj:
      return ShowArea(event);
    case GameEventType::MonsterAiActive:
      return PauseMonsters(event);
    case GameEventType::SceneEvent:
      return Debuger::LogError(" ", "已经被删除");
    case GameEventType::ShowTips:
      if (const std::string* text = EventParameter(event, 0)) m_stage.Raise(FG_GameEvent::ShowTips, *text);
      return;
    case GameEventType::ShowCaption:
      if (const std::string* text = EventParameter(event, 0)) m_stage.Tell(&StageView::ShowCaption, *text, kCaptionMs);
      return;
    // SendEvent gives SpawnMonster to Spawn, so this label just keeps it out of the error below.
    case GameEventType::SpawnMonster:
    case GameEventType::PatrolSpawnMonster:
      return;
  }
  LogMistake("GameEvent", "Stage {0}, event {1}: the kind {2} is unknown.",
             {event.StageId, event.Id, event.GameEventType});
}

bool GameEventMgr::Spawn(int32_t serialId, int32_t shotId, const GameEventCSV& event, const OnComplete& onComplete) {
  const std::string* text = EventParameter(event, 0);
  if (!text) return false;
  const int32_t stageId = m_stage.Map().GetSceneId();
  const std::optional<int32_t> spawnId = Engine::ReadInt32(*text);
  const auto row = spawnId ? m_stage.Tables().spawners.GetCSVData(stageId, *spawnId) : nullptr;
  if (!row) {
    // Logs the text instead of the id, since the text may be no number at all.
    LogMistake("GameEvent", "Stage {0}, event {1}: there is no spawner {2}.", {stageId, event.Id, *text});
    return false;
  }
  SpawnMgr& spawners = m_stage.Spawners();
  // Any number but 1 needs a group. With 0 the group reports while SpawnGroup is still running, so
  // true is right there as well.
  if (row->MonsterNumber != 1) {
    spawners.SpawnGroup({row->Id, stageId, shotId, serialId}, onComplete);
    return true;
  }
  // A single monster comes at once, without the row's SpawnDelay. The empty position and direction
  // 0 make SpawnMonster take both from the row.
  spawners.SpawnMonsterByType({.SpawnId = row->Id, .StageId = stageId, .ShotId = shotId, .PauseAi = row->IsPauseAi},
                              row->SpawnType, {}, 0);
  return false;
}

void GameEventMgr::ShowArea(const GameEventCSV& event) {
  const std::string* text = EventParameter(event, 0);
  if (!text) return;
  const auto complain = [&event](std::string_view what, const std::string& parameter) {
    LogMistake("GameEvent", "Stage {0}, event {1}: {2}: {3}", {event.StageId, event.Id, what, parameter});
  };
  const std::optional<int32_t> areaId = Engine::ReadInt32(*text);
  if (!areaId) return complain("事件参数错误 不是整数", *text);
  CMapAreaObj* area = m_stage.Areas().GetByDataType(*areaId);
  if (!area) return complain("不存在对应的区域Id", *text);
  // Without a second parameter the area is shown. The optional is empty just when there is a text
  // that can't be read, so EventParas[1] exists in the complaint below.
  const std::optional<bool> show = event.EventParas.size() > 1 ? Engine::ReadBool(event.EventParas[1]) : true;
  if (!show) return complain("展示区域参数错误", event.EventParas[1]);
  // Logged as a mistake in the tables, but the area is shown all the same.
  if (*show && m_stage.Map().IsBeyond(area->GetPos())) complain("no hero can enter an area outside the map", *text);
  // The area changes first, so whoever hears of it below finds it in its new state.
  area->SetShow(*show);
  m_stage.OnMapAreaGuard(*show, area);
  m_stage.Raise(FG_GameEvent::MapAreaGuard, Engine::List{*show, ValueOf(*area)});
}

void GameEventMgr::PauseMonsters(const GameEventCSV& event) {
  const std::string* flag = EventParameter(event, 0);
  // Each step runs if the one before gave a value. A missing parameter is logged by
  // EventParameter; one that can't be read ends the event without a line.
  const std::optional<bool> isPause = flag ? Engine::ReadBool(*flag) : std::nullopt;
  const std::string* shot = isPause ? EventParameter(event, 1) : nullptr;
  if (const auto shotId = shot ? Engine::ReadInt32(*shot) : std::nullopt)
    m_stage.Monsters().PauseMonsterAiByShot(*isPause, *shotId);
}

}  // namespace MavoGame
