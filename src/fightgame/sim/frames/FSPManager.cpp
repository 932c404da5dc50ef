/*
 * Decides in each fixed step how many logic frames the stage may run, and hands each one its
 * commands. Frames of a room come in through AddServerFrameMsg, are stored by logic number and
 * raise m_ClientLockedFrame; SendFSPLocal puts a command straight into the next frame. FixedUpdate
 * asks the frame controller for a speed, except solo, and runs frames as long as MayAdvance
 * agrees. Start has to come first: before it, no step runs and no command is taken.
 */
#include "fightgame/sim/frames/FSPManager.h"

#include <algorithm>

#include "engine/values/Format.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

constexpr int32_t kMultiple = EGameFSP::clientFrameRateMultiple;

}  // namespace

int32_t FSPFrameController::GetFrameSpeed(int32_t curFrameId) {
  const int32_t inHand = m_NewestFrameId - curFrameId - EGameFSP::frameBufferSize;
  // Waiting ends once at least one frame is in hand beyond frameBufferSize, but the step that
  // finds this out still runs nothing.
  if (m_IsInBuffing) {
    m_IsInBuffing = inHand < 1;
    return 0;
  }
  if (m_NewestFrameId == curFrameId) {
    m_IsInBuffing = true;
    m_AutoBuffCnt = m_AutoBuffInterval;
    return 0;
  }
  const int32_t behind = inHand - EGameFSP::defaultSpeed;
  m_IsInSpeedUp = behind >= kMultiple;
  if (m_IsInSpeedUp) return behind > 100 ? 32 : 2;
  // Only steps at normal speed count down. When the count runs out, the step rests if behind is
  // below 1, and the count starts anew either way.
  if (--m_AutoBuffCnt > 0) return EGameFSP::defaultSpeed;
  m_AutoBuffCnt = m_AutoBuffInterval;
  return behind < kMultiple - 1 ? 0 : EGameFSP::defaultSpeed;
}

void FSPManager::Start(bool pve) {
  m_isSolo = pve;
  m_ClientLockedFrame = pve ? 0 : kMultiple - 1;
  m_IsRunning = true;
}

void FSPManager::Stop() {
  m_FrameCtrl = {};
  m_FrameBuffer.Clear();
  m_earlyCommands.clear();
  m_IsRunning = m_isPause = false;
  m_ClientLockedFrame = 0;
}

void FSPManager::FixedUpdate() {
  if (!m_IsRunning || m_isPause) return;
  // The speed is asked once per step, but MayAdvance before every frame, because a frame may stop
  // or pause the stage.
  for (int32_t attempts = m_isSolo ? 1 : m_FrameCtrl.GetFrameSpeed(m_CurrentFrameIndex); attempts > 0 && MayAdvance();
       --attempts) {
    const FSPFrame* frame = m_FrameBuffer.Find(++m_CurrentFrameIndex);
    // A copy, because the frame's listeners may stop the stage or replace the buffer.
    const NetMessages commands = frame ? frame->vkeys : NetMessages();
    m_stage.RunFrame(m_CurrentFrameIndex, commands);
  }
}

bool FSPManager::MayAdvance() const {
  if (!m_IsRunning || m_isPause) return false;
  const bool isUnlocked = m_CurrentFrameIndex < m_ClientLockedFrame;
  if (m_isSolo) return m_stage.Context().isBeignControl && (isUnlocked || m_ClientLockedFrame == 0);
  if (!isUnlocked || m_stage.IsLoaded()) return isUnlocked;
  // While the scene still loads, only a frame with FspControlStart is held back; unlocked ones
  // before it run.
  const FSPFrame* next = m_FrameBuffer.Find(m_CurrentFrameIndex + 1);
  return !next || std::ranges::count(next->vkeys, FspControlStart::kId, &NetMessage::GetMsgId) == 0;
}

bool FSPManager::HasFrameToRun() const {
  // The odd frame after the newest is unlocked but doesn't count here: with newest 10 and limit
  // 11, a room at 10 has nothing to run.
  return MayAdvance() && (m_isSolo || m_CurrentFrameIndex < m_FrameCtrl.GetNewestFrameId());
}

int32_t FSPManager::GetServerFrameID() const {
  // After server frame 3 the limit is 7, and (7 - 2 + 1) / 2 gives 3 again.
  return (m_ClientLockedFrame - kMultiple + 1) / kMultiple;
}

void FSPManager::SetReplayLockedFrame(int32_t frameId) {
  m_ClientLockedFrame = frameId;
  m_FrameCtrl.AddNewFrameId(frameId);
}

void FSPManager::AddServerFrameMsg(const NetMessage& message) {
  if (message.GetMsgId() != FspPlayerFrame::kId) return Engine::Log::Info("错误的消息进入桢消息");
  if (m_isSolo) return;
  const auto stage = SharedStage();
  for (const FSPFrame& frame : static_cast<const FspPlayerFrame&>(message).m_listframe) {
    if (m_IsRunning) AddServerFrameUnit(frame);
  }
}

void FSPManager::AddServerFrameUnit(FSPFrame frame) {
  // Such a frame comes at another moment on each peer, so nothing of it may touch the state now.
  if (frame.frameId < 1) {
    for (const std::shared_ptr<NetMessage>& command : frame.vkeys) {
      if (command->GetMsgId() == FspPlayerLoadingProcess::kId) {
        m_stage.Tell(&StageHost::OnLoadingProgress, static_cast<FspPlayerLoadingProcess&>(*command).m_Process);
      } else {
        m_earlyCommands.push_back(command);
      }
    }
    return;
  }
  const int32_t frameId = frame.frameId *= kMultiple;
  // A frame that others have overtaken still counts, as long as its turn hasn't come: the other peers have it, too.
  if (frameId <= m_CurrentFrameIndex || m_FrameBuffer.Find(frameId)) {
    return Engine::Log::Error(Engine::Format("m_FrameBuffer.ContainsKey AddServerFrameUnit frameId={0}", frameId));
  }
  frame.vkeys.insert(frame.vkeys.begin(), m_earlyCommands.begin(), m_earlyCommands.end());
  m_earlyCommands.clear();
  m_FrameBuffer.Set(frameId, std::move(frame));
  // A late frame is stored but must not lower the limit: once 12 has set it to 13, a late 10
  // leaves it there.
  if (frameId < m_FrameCtrl.GetNewestFrameId()) return;
  m_ClientLockedFrame = frameId + kMultiple - 1;
  m_FrameCtrl.AddNewFrameId(frameId);
}

void FSPManager::SendFSPLocal(std::shared_ptr<NetMessage> message) {
  if (!m_IsRunning || (message->NeedsControl() && !m_stage.Context().isBeignControl) || message->HasBadNumber()) return;
  // The index is raised before a frame runs, so a command sent during that frame lands in the
  // following one.
  FSPFrame& next = m_FrameBuffer[m_CurrentFrameIndex + 1];
  next.frameId = m_CurrentFrameIndex + 1;
  next.vkeys.push_back(std::move(message));
}

}  // namespace MavoGame
