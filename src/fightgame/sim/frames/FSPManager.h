#pragma once

#include "fightgame/sim/frames/Messages.h"
#include "fightgame/sim/stage/StagePart.h"

namespace MavoGame {

// How many logic frames a peer in a room runs in one fixed step: none while it waits for frames, one as a rule, two
// when it is behind and 32 when it is far behind. Close to the newest frame it rests every 15th step, to gain some
// reserve.
class FSPFrameController {
 public:
  void AddNewFrameId(int32_t frameId) { m_NewestFrameId = frameId; }
  int32_t GetNewestFrameId() const { return m_NewestFrameId; }
  int32_t GetFrameSpeed(int32_t curFrameId);
  bool IsInSpeedUp() const { return m_IsInSpeedUp; }

 private:
  static constexpr int32_t m_AutoBuffInterval = 15;

  int32_t m_NewestFrameId = 0;
  int32_t m_AutoBuffCnt = 0;
  bool m_IsInBuffing = false, m_IsInSpeedUp = false;
};

// Turns frames of commands into the logic frames of its stage.
//
// In a room, server frame N carries the commands of logic frame 2N and unlocks 2N + 1 with it. Solo, the player's
// commands go into the next logic frame. No frame is ever removed, so the buffer is also the record of the stage.
class FSPManager : public StagePart {
 public:
  using FrameBuffer = Engine::Dictionary<int32_t, FSPFrame>;  // by logic frame

  using StagePart::StagePart;

  void Start(bool pve);
  void Stop();
  void FixedUpdate();
  void AddServerFrameMsg(const NetMessage& message);
  void SendFSPLocal(std::shared_ptr<NetMessage> message);

  void PauseOrResume(bool isPause) { m_isPause = isPause && m_IsRunning; }
  bool IsPause() const { return m_isPause; }
  bool IsRunning() const { return m_IsRunning; }
  bool IsInSpeedUp() const { return m_FrameCtrl.IsInSpeedUp(); }
  // The frame that runs, or ran last; unlike the stage's, it counts on before the commands.
  int32_t GetCurrentFrameIndex() const { return m_CurrentFrameIndex; }
  int32_t GetClientLockedFrame() const { return m_ClientLockedFrame; }  // the last that may run; solo, 0 is no limit
  int32_t GetFrameBufferCount() const { return m_IsRunning ? m_ClientLockedFrame - m_CurrentFrameIndex : 0; }
  int32_t GetServerFrameID() const;  // the newest that has come
  // False while a room waits: for frames, or for its scene.
  bool HasFrameToRun() const;

  // A replay installs the recorded frames and unlocks them.
  const FrameBuffer& GetReplayFspFrameMap() const { return m_FrameBuffer; }
  void SetReplayFspFrameMap(FrameBuffer buffer) { m_FrameBuffer = std::move(buffer); }
  void SetReplayLockedFrame(int32_t frameId);

 private:
  void AddServerFrameUnit(FSPFrame frame);
  bool MayAdvance() const;

  FSPFrameController m_FrameCtrl;
  FrameBuffer m_FrameBuffer;
  NetMessages m_earlyCommands;  // of frames without a number; they lead the next one that is stored
  int32_t m_CurrentFrameIndex = 0, m_ClientLockedFrame = 0;
  bool m_IsRunning = false, m_isPause = false, m_isSolo = false;
};

}  // namespace MavoGame
