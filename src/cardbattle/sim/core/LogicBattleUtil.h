#pragma once

#include <string>

#include "cardbattle/sim/core/FixedVectors.h"

class LogicBattleManager;

// Frames, texts and sides. A simulated second has 60 frames.
namespace LogicBattleUtil {

// Whole frames, toward zero. Times of the tables come as fp(time) / fp(10000): 1.2 s is 71 frames then, not 72.
constexpr int32_t TimeToFrame(fp seconds) {
  return (seconds * fp(60)).AsInt();
}
constexpr fp FrameToTime(int32_t frames) {
  return fp(frames) / fp(60);
}
std::string FloatToIntString(fp value);  // in thousandths

// Whether the second position lies to the right of the first as the field lies, or level with it.
bool IsAtRight(const Vector3Fix& lPos, const Vector3Fix& rPos, const LogicBattleManager& manager);

}  // namespace LogicBattleUtil
