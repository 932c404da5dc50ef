#pragma once

#include <functional>
#include <memory>

#include "base/runtime/Singleton.h"
#include "engine/values/Listeners.h"
#include "fightgame/sim/frames/FSPManager.h"

namespace MavoGame {

struct GameServerContext;

// Drives the program's one stage (FightStage.h), and is the registry of the shared frame timer, the time scale and the
// battle connection. Scripts and views reach into its stage (StageStatics.h).
//
// A stage runs from Start to Stop(true). Its map and things stay on view after that, until CMapMgr::Destroy or the next
// Start. A start or stop that is asked for during a logic frame happens when that frame has ended.
class GameServerManager : public SingletonManager<GameServerManager> {
 public:
  // The program calls it at the start.
  void InitServerLogic();
  // Steps the fight, by as many logic frames as are due. The program calls it.
  void FixedUpdate() override;

  // Starts a fight. One that runs is ended first.
  void Start(const PVPStartParam& param);
  void StartSLG();           // a solo fight without map and heroes, unless one runs
  void Stop(bool isRelase);  // ends the fight. False does nothing: the stage goes on behind its result screen
  // From now on no fight counts as running. It is a part of Stop.
  void ReleaseGame();
  void DestroyMap();                    // stops it too, ends its pause and clears the screen of its story
  void EndSession();                    // stage and connection, for a reload
  void EnterFrame(int32_t frameIndex);  // one logic frame without commands; below 0 the next one

  // With isForce the engine's time stands still too.
  void PauseOrResume(bool isPause, bool isForce = false);
  // Whether the fight is paused.
  bool IsPause() const;
  bool HasMap() const;  // a stage's map is on view, running or not
  // A fight runs. Its result screen belongs to it.
  bool IsRunning() const { return m_isRunning; }

  // The frame server has ended the fight, which is a victory: its screen is shown, or follows within seconds.
  bool IsEndedByServer() const;

  // Applies a message as if it had come from the frame server.
  bool Receive(NetMessage& message);
  // Frames that come before their start record are dropped.
  void AddServerFrameMsg(const NetMessage& msg);
  // Solo into the next logic frame; nothing in a room, where BattleNetRunTime sends.
  void SendMessage(std::shared_ptr<NetMessage> msg);
  // True while the game is in a room or its lobby and has no frame to run.
  bool IsWaitingForFrames() const;

  // The newest stage, running or not; null before the first.
  FightStage* Stage() const { return m_stage.get(); }
  // What the latest fight was started with, and which frame it has reached; nil before the first one.
  std::shared_ptr<GameServerContext> Context() const;
  // A number for the whole state of the fight: peers that agree have the same one.
  uint64_t StateHash() const;
  // The room at the battle server; 0 for a solo fight.
  int32_t GetBattleRoomID() const;
  int32_t GetRand(int32_t nMin, int32_t nMax, int32_t from = 0);  // nMin without a stage
  // The seed of the fight's random numbers. All peers need the same.
  void SetRandSeed(int32_t nRandSeed);

  void SetGameInitState(uint16_t state);  // a GameServerState
  uint16_t GetGameInitState() const { return m_InitGameState; }
  // Only kept, for scripts.
  void SetControlFrameID(int32_t frameId) { m_nControlFrameID = frameId; }
  // The frame at which the fight was started, as the server says.
  int32_t GetControlFrameID() const { return m_nControlFrameID; }
  // Only kept, for scripts.
  void SetSycOk(bool isOk) { m_IsSycOk = isOk; }
  // What SetSycOk has set; true again after each fight.
  bool IsSycOk() const { return m_IsSycOk; }
  // Only kept, for scripts.
  void SetTestScenceID(int32_t id) { m_TestScenceID = id; }
  // What SetTestScenceID has set; 0 again after each fight.
  int32_t GetTestScenID() const { return m_TestScenceID; }

  // The frames of the fight so far, for a replay. They are gone when it has stopped.
  FSPManager::FrameBuffer GetReplayFrames() const;
  // Plays these frames in the fight that runs. Solo, what the player does joins them.
  void SetReplayFrames(FSPManager::FrameBuffer buffer);
  // A replay goes on up to that frame.
  void SetReplayLockedFrame(int32_t frameId);

  static void Describe(Engine::TypeInfo<GameServerManager>& type);

  Engine::Listeners<int32_t> OnFrameDone;  // after each logic frame, with its number
  bool m_bPve = false;                     // a solo stage runs
  // The fight had begun before this player came. Only kept, for scripts.
  bool m_speedUpInLoading = false;

 private:
  friend class ClientStageHost;

  void AfterFrame(std::function<void()> work);
  void StartByRecord(const FspPlayerData& message);
  void StartNow(const PVPStartParam& param);
  void StopNow();
  std::shared_ptr<FightStage> ReplaceStage();
  bool StepsSharedTimer() const;

  std::shared_ptr<FightStage> m_stage;
  bool m_isRunning = false, m_IsSycOk = true;
  uint16_t m_InitGameState = 0;
  int32_t m_nControlFrameID = 0, m_TestScenceID = 0;
};

}  // namespace MavoGame
