#pragma once

namespace MavoGame {

// The points of a creature to which effects are bound.
enum class eBindType {
  Attack = 1,
  Blood,
  Hit,
  Shadow,
  Shoot,
  CreaturePos,
  CreatureHeadPos,
  Head,
  Chest,
  Origin,
  LRHand,
  ATTACK02_R
};

}  // namespace MavoGame
