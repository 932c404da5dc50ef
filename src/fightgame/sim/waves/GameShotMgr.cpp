/*
 * Steps the present shot through its states, one per Tick, and moves on along the list sorted by
 * id. Init comes first, then SetDefaultShots or SetShots, then a call that starts a shot.
 * PlayShotWithIndex is where shots begin, whichever method asked for it. Start events are counted
 * per firing in waitCompleteDic, and the shot can't be checked until its count is settled.
 */
#include "fightgame/sim/waves/GameShotMgr.h"

#include <algorithm>

#include "base/runtime/GameMistakes.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {

void GameShotMgr::Init(int32_t stageId) {
  curStageId = stageId;
  InitData();
  m_isPlaying = m_isCheckCondition = true;
}

// Keeps curStageId, so SetDefaultShots can load the same stage again.
void GameShotMgr::InitData() {
  CurGameShots.clear();
  curShot.reset();
  m_CurShotIndex = m_durationTime = 0;
  m_preShotId = -1;
  waitCompleteDic.Clear();
}

void GameShotMgr::SetDefaultShots() {
  const Shots* rows = m_stage.Tables().shots.m_Data.Find(curStageId);
  if (!rows || rows->empty()) return LogMistake("GameShot", "Stage {0} is Not Exist", {curStageId});
  // Passes a copy of the list, so sorting and erasing leave the table as it is.
  SetShots(*rows);
}

void GameShotMgr::SetShots(Shots shots) {
  // Nulls have to go before the sort, which reads WaveId through each pointer. Rows with equal ids
  // keep their order.
  std::erase(shots, nullptr);
  std::ranges::stable_sort(shots, {}, &GameShotCSV::WaveId);
  CurGameShots = std::move(shots);
}

void GameShotMgr::Destroy() {
  ClearAllShot();
  allShotOVer = nullptr;
}

void GameShotMgr::BeginShot() {
  if (m_stage.IsSolo()) PlayShotWithIndex(0);
}

bool GameShotMgr::PlayShotWithIndex(int32_t index) {
  if (index < 0 || index >= std::ssize(CurGameShots)) return false;
  // Must be read before curShot is replaced. The condition's clock starts here too, before the
  // start events are fired.
  m_preShotId = GetCurShotID();
  curShot = GameShot{CurGameShots[index], ShotCondition::Create(m_stage, *CurGameShots[index])};
  m_CurShotIndex = index;
  return true;
}

bool GameShotMgr::PlayShot(int32_t shotId) {
  const auto found = std::ranges::find(CurGameShots, shotId, &GameShotCSV::WaveId);
  // An unknown id gives the index one past the end, which PlayShotWithIndex refuses.
  return PlayShotWithIndex(static_cast<int32_t>(found - CurGameShots.begin()));
}

bool GameShotMgr::PlayNext() {
  if (PlayShotWithIndex(m_CurShotIndex + 1)) return true;
  // The handler runs before the reset, so the last shot is still the present one for it. JumpToEnd
  // resets first.
  TellAllShotOver(GetCurShotID());
  curShot.reset();
  m_CurShotIndex = 0;
  return false;
}

void GameShotMgr::JumpToEnd() {
  curShot.reset();
  m_CurShotIndex = 0;
  TellAllShotOver(-1);
}

void GameShotMgr::TellAllShotOver(int32_t shotId) {
  Engine::Guarded([&] { allShotOVer(shotId); });
}

void GameShotMgr::ClearShot(int32_t shotId) {
  if (GetCurShotID() == shotId) curShot.reset();
}

void GameShotMgr::Tick() {
  if (!m_isPlaying) return;
  m_durationTime += kFrameMs;
  if (curShot) UpdateShot(*curShot);
}

// Events come last in each case: their listeners may drop the shot.
void GameShotMgr::UpdateShot(GameShot& shot) {
  // Holds the row, since a listener may drop the shot while the row is still being read. For the
  // same reason the state is set before the events go out.
  const std::shared_ptr<GameShotCSV> row = shot.drGameShot;
  switch (shot.State) {
    case GameShotState::None:
      shot.State = GameShotState::StartEventBegin;
      return OnGameShotStart(*row);
    case GameShotState::StartEventBegin:
      shot.State = GameShotState::GameShotTransition;
      return;
    case GameShotState::GameShotTransition:
      shot.State = GameShotState::GameShotCheck;
      return;
    case GameShotState::GameShotCheck:
      // The fourth Tick of a shot is the first to get here.
      if (!m_isCheckCondition || !shot.IsStartTriggered || !shot.CompleteComdition.IsMathConditional(m_stage)) return;
      shot.State = GameShotState::EndEventCheck;
      return OnGameShotComplete(*row);
    case GameShotState::EndEventCheck:
      shot.State = GameShotState::Idle;
      return;
    case GameShotState::Idle:
      PlayNext();
      return;
  }
}

void GameShotMgr::OnGameShotStart(const GameShotCSV& row) {
  GameEventMgr& events = m_stage.Events();
  const int32_t serial = events.GenerateEventIndex();
  const int32_t sent =
      events.TriggerGameEventsByEventIds(serial, row.WaveId, row.StartEvents.value_or(Engine::Array<int32_t>()),
                                         [this](int32_t completed) { CountCompletions(completed, -1); });
  // Until ShotId is set, CountCompletions can't settle the entry. With two events, one of them a
  // group, the count goes to -1 during the call, to 1 with the 2 sent, and to 0 when the group is
  // done.
  waitCompleteDic[serial].ShotId = row.WaveId;
  CountCompletions(serial, sent);
}

// Nothing waits for the end events.
void GameShotMgr::OnGameShotComplete(const GameShotCSV& row) {
  GameEventMgr& events = m_stage.Events();
  if (row.EndEvents)
    events.TriggerGameEventsByEventIds(events.GenerateEventIndex(), row.WaveId, *row.EndEvents, nullptr);
}

void GameShotMgr::CountCompletions(int32_t serial, int32_t change) {
  EventCompleteInfo& waiting = waitCompleteDic[serial];
  waiting.Count += change;
  // Settles a firing when its number is known and nothing is out. A list of nothing but zeros
  // sends 0 and is settled at once.
  if (!waiting.ShotId || waiting.Count > 0) return;
  // The shot may have been dropped or replaced while its events were out; their completion must
  // not start the check of another.
  if (curShot && waiting.ShotId == GetCurShotID()) curShot->IsStartTriggered = true;
  waitCompleteDic.Remove(serial);
}

int32_t GameShotMgr::GetCurShotID() const {
  return curShot ? curShot->drGameShot->WaveId : -1;
}

int32_t GameShotMgr::GetShotIdByIndex() const {
  return m_CurShotIndex < std::ssize(CurGameShots) ? CurGameShots[m_CurShotIndex]->WaveId : -1;
}

void GameShotMgr::AddTo(Hash& hash) const {
  hash.Add(m_CurShotIndex, m_isPlaying, m_isCheckCondition, m_waitTrigger);
  if (curShot)
    hash.Add(GetCurShotID(), curShot->State, curShot->IsStartTriggered, curShot->CompleteComdition.startTime);
  for (const auto& [serial, waiting] : waitCompleteDic) hash.Add(waiting.Count);
}

}  // namespace MavoGame
