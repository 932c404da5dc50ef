#pragma once

namespace MavoGame {

// The seconds that a manager's Update may count: scripts can pass NaN and negative steps, which count as 0.
inline float UsableStep(float fDTime) {
  return fDTime > 0 ? fDTime : 0;
}

}  // namespace MavoGame
