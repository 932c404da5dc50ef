#pragma once

#include <cmath>
#include <cstdint>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// Where something is shown between two logic frames.
namespace MavoGame {

// What the logic last reported of one moving part of a view, in scene units.
struct MtBaseMoveInfo {
  bool m_teleport = false;  // it is to jump to m_pos
  Engine::Vector3 m_pos, m_dir;
  float m_speed = 0;
  bool m_isBarrier = false;        // only the scripts read it
  int32_t RepairFramesMin = 1;     // the error that the next prediction tolerates, in logic frames of travel
  int32_t FrameBlockIndex = 0;     // the logic frame of the last prediction
  Engine::Vector3 m_posLastFrame;  // the position in the logic frame before the latest report
  int32_t m_LastFrame = 0;         // the number of that frame

  static void Describe(Engine::TypeInfo<MtBaseMoveInfo>& type);
};

inline bool IsFinite(Engine::Vector3 vector) {
  return std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z);
}

// Whether a look rotation can be made of it.
inline bool IsDirection(Engine::Vector3 vector) {
  return IsFinite(vector) && vector.SquaredLength() >= 1e-10f;
}

// Between the last two reports, by the seconds since the current logic frame was stepped. It lags by one frame.
Engine::Vector3 InterpolatedPosition(const MtBaseMoveInfo& move, int32_t logicFrame, float secondsSinceStep);

// One step on from `shown` along the reported direction. A small error against the reported position is tolerated, a
// larger one steered away, and one of five logic frames of travel ends in a jump.
Engine::Vector3 PredictedPosition(MtBaseMoveInfo& move, int32_t logicFrame, Engine::Vector3 shown, float deltaTime);

}  // namespace MavoGame
