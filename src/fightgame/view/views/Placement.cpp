/*
 * Works out where to draw something between two logic frames. One way blends the last two reports
 * and only reads them. The other steps on from the shown place and steers towards the reported
 * one; it also writes to the record, so its result depends on earlier calls in the same logic
 * frame.
 */
#include "fightgame/view/views/Placement.h"

#include <algorithm>

#include "fightgame/sim/stage/Enumerations.h"

namespace MavoGame {
namespace {

constexpr float kFramesUntilJump = 5;
constexpr float kCosineOfAhead = 0.707f;

}  // namespace

Engine::Vector3 InterpolatedPosition(const MtBaseMoveInfo& move, int32_t logicFrame, float secondsSinceStep) {
  const float part = secondsSinceStep / EGameFSP::clientFrameScTime;
  // With m_LastFrame at 9, logic frame 10 blends and frame 11 shows m_pos.
  if (logicFrame - move.m_LastFrame > 1 || move.m_teleport || part >= 1) return move.m_pos;
  return move.m_posLastFrame + (move.m_pos - move.m_posLastFrame) * part;
}

Engine::Vector3 PredictedPosition(MtBaseMoveInfo& move, int32_t logicFrame, Engine::Vector3 shown, float deltaTime) {
  const float step = move.m_speed * deltaTime;
  const Engine::Vector3 predicted = shown + move.m_dir * step;
  const float error = Engine::Vector3::Distance(predicted, move.m_pos);
  const float travel = move.m_speed * EGameFSP::clientFrameScTime, reach = travel * kFramesUntilJump;
  const bool isTolerated = error < travel * static_cast<float>(move.RepairFramesMin);

  // Zero speed makes reach 0 and ends in this branch, before the division by it.
  if (!isTolerated && !(error < reach)) {
    // After an accepted prediction in this logic frame, the jump waits for a later one.
    if (move.FrameBlockIndex == logicFrame) return shown;
    move.RepairFramesMin = 1;
    return move.m_pos;
  }
  move.RepairFramesMin = 1;
  move.FrameBlockIndex = logicFrame;
  if (isTolerated) return predicted;

  const Engine::Vector3 heading = (move.m_pos + move.m_dir * reach - shown).Normalized();
  // An error of one frame's travel gives 1 / 5 = 0.2; two frames give 0.4, cut to 0.3.
  const float correction = std::clamp(error / reach, 0.05f, 0.3f);
  const bool isAhead = Engine::Vector3::Dot(move.m_dir, predicted - move.m_pos) > kCosineOfAhead * error;
  return shown + heading * step * (isAhead ? 1 - correction : 1 + correction);
}

}  // namespace MavoGame
