#pragma once

#include "cardbattle/sim/battle/BattlePart.h"
#include "cardbattle/sim/core/FixedVectors.h"

// The rectangle that the sides fight on, turned about the vertical axis by the angle of the input.
// Its forward direction leads from the left side's edge to the right side's.
class BattleField : public BattlePart {
 public:
  using BattlePart::BattlePart;

  static constexpr fp battleFieldLength{5};  // half of it, forward
  static constexpr fp battleFieldWide{10};   // half of it, side to side

  void CalcBattleFieldRect(const Vector3Fix& centerPos, int32_t rotateAngle);
  Vector3Fix GetBattleField3D(const LogicCharacter* Card) const;  // forward, as the unit sees it
  // Only the left and right edges hold a point back.
  Vector3Fix RestrictToBattleFieldRect(const Vector3Fix& pos) const;
  static Vector3Fix CalcShadowPos(const Vector3Fix& p1, const Vector3Fix& p2, const Vector3Fix& p3);
  Vector3Fix GetRandomPointInHalfBattleField(EnumTarget target_dir);  // draws two random numbers

  Vector3Fix leftTopPos, leftBottomPos, rightTopPos, rightBottomPos;
  Vector3Fix battleFieldNormal;  // forward
  QuaternionFix BattleFieldNormalQuaternion;
  Vector3Fix battleFieldCrossNormal;  // from side to side
  Vector3Fix battleCenterPos;
};
