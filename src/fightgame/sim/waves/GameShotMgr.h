#pragma once

#include <optional>
#include <vector>

#include "base/math/Hash.h"
#include "engine/values/Callback.h"
#include "fightgame/sim/stage/StagePart.h"
#include "fightgame/sim/waves/Conditions.h"

namespace MavoGame {

// Plays the shots (waves) of a stage in the order of their ids. A shot fires its start events, waits until they have
// completed and its condition holds, fires its end events and hands over to the next. Each of its states takes one
// frame, so a shot lasts six at least.
class GameShotMgr : public StagePart {
 public:
  using Shots = std::vector<std::shared_ptr<GameShotCSV>>;
  enum class GameShotState { None, StartEventBegin, GameShotTransition, GameShotCheck, EndEventCheck, Idle };

  using StagePart::StagePart;

  // Begins with a stage that has no shots yet.
  void Init(int32_t stageId);
  // Forgets the shots and how far they are.
  void InitData();
  void SetDefaultShots();  // the stage's rows
  // Replaces the shots of the stage's rows.
  void SetShots(Shots shots);
  // Replaces the function that ends the stage. It gets the id of the last shot, or -1 from JumpToEnd.
  void SetAllShotOverHandler(Engine::Callback<void(int32_t)> handler) { allShotOVer = std::move(handler); }
  void Destroy();

  // Solo the scripts begin the first shot. A room begins it with the control start, and this does nothing.
  void BeginShot();
  // Starts the shot in that place, from 0. False when there is none.
  bool PlayShotWithIndex(int32_t index);
  // Starts the shot with that id. False when there is none.
  bool PlayShot(int32_t shotId);
  // Starts the next shot. False when this was the last one, which ends the stage.
  bool PlayNext();
  // Drops the shots that are left and ends the stage.
  void JumpToEnd();
  // Drops that shot if it is the present one.
  void ClearShot(int32_t shotId);
  // Drops the present shot. None follows.
  void ClearAllShot() { curShot.reset(); }
  void Tick();

  // Lets the shots go on after Stop.
  void Play() { m_isPlaying = true; }
  // Holds the shots up. The time of a timed condition runs on.
  void Stop() { m_isPlaying = false; }
  // Whether a shot can end by its condition.
  void SetIsCheckCondition(bool flag) { m_isCheckCondition = flag; }
  // With false, a shot ends that waits for a script (condition 100). In a room all games have to call it in the same
  // logic frame.
  void SetWaitTrigger(bool flag) { m_waitTrigger = flag; }

  bool IsPlaying() const { return m_isPlaying; }
  bool IsCheckCondition() const { return m_isCheckCondition; }
  bool WaitTrigger() const { return m_waitTrigger; }
  // No shot is being played.
  bool CurShotsOver() const { return !curShot; }
  // Milliseconds since the stage began, without pauses.
  int32_t DurationTime() const { return m_durationTime; }
  // The present shot; -1 when there is none.
  int32_t GetCurShotID() const;
  // The shot before the present one; -1 when there was none.
  int32_t GetPreShotID() const { return m_preShotId; }
  // The shot in the place that the stage has reached, which is the first again after the last; -1 without shots.
  int32_t GetShotIdByIndex() const;

  void AddTo(Hash& hash) const;

  static void Describe(Engine::TypeInfo<GameShotMgr>& type);

 private:
  struct GameShot {
    std::shared_ptr<GameShotCSV> drGameShot;
    ShotCondition CompleteComdition;
    GameShotState State = GameShotState::None;
    bool IsStartTriggered = false;  // its start events have completed
  };
  // The start events of one firing that are still out. Some complete before it is known how many were sent.
  struct EventCompleteInfo {
    std::optional<int32_t> ShotId;
    int32_t Count = 0;
  };

  void UpdateShot(GameShot& shot);
  void OnGameShotStart(const GameShotCSV& row);
  void OnGameShotComplete(const GameShotCSV& row);
  void CountCompletions(int32_t serial, int32_t change);
  void TellAllShotOver(int32_t shotId);

  Shots CurGameShots;
  std::optional<GameShot> curShot;
  int32_t m_CurShotIndex = 0, m_preShotId = -1, curStageId = -1;
  int32_t m_durationTime = 0;
  bool m_isPlaying = false, m_isCheckCondition = false, m_waitTrigger = false;
  Engine::Callback<void(int32_t)> allShotOVer;
  Engine::Dictionary<int32_t, EventCompleteInfo> waitCompleteDic;  // by the firing's serial number
};

}  // namespace MavoGame
