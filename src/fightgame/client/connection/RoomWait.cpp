/*
 * Adds up the seconds between fixed steps in three counters, which are compared with the limits
 * only when somebody asks. Messages and a change of reason set them back.
 */
#include "fightgame/client/connection/RoomWait.h"

#include <algorithm>
#include <utility>

namespace MavoGame {
namespace {

constexpr double kMostInStep = 1, kInterruption = 2, kSilence = 15;

// The server gives up a room that doesn't begin (FrameServer::Settings), so the third is for one that fails to.
double LimitOf(RoomWait::Reason reason) {
  // Indexed by Reason, so the order must follow the enum: Loading, the third, gets 85 seconds.
  constexpr double kLimits[] = {30, 600, 85, 45};
  return kLimits[static_cast<int>(reason)];
}

}  // namespace

void RoomWait::Step(Reason reason) {
  const auto now = std::chrono::steady_clock::now();
  Pass(reason, std::chrono::duration<double>(now - std::exchange(m_lastStep, now)).count());
}

void RoomWait::Pass(Reason reason, double seconds) {
  // The cap below makes a step after 40 seconds of standstill count as one.
  if (std::exchange(m_reason, reason) != reason) m_waited = m_silence = m_unheard = 0;
  m_waited += std::min(seconds, kMostInStep);
  m_silence += std::min(seconds, kMostInStep);
  m_unheard += std::min(seconds, kMostInStep);
}

void RoomWait::OnMessage() {
  m_silence = m_unheard = 0;
  // While players join or load, messages prove only that the server lives, so the wait goes on.
  if (m_reason == Reason::Frames) m_waited = 0;
}

bool RoomWait::IsSilent() const {
  return m_reason >= Reason::Loading && m_silence > kSilence;
}

bool RoomWait::IsInterrupted() const {
  return m_reason >= Reason::Loading && m_unheard > kInterruption;
}

bool RoomWait::IsTooLong() const {
  return m_waited > LimitOf(m_reason);
}

}  // namespace MavoGame
