/*
 * Lays out the battle field as a rotated rectangle and answers questions about positions on it.
 * CalcBattleFieldRect must run first, because the directions and corners it stores are what the
 * other methods work from.
 */
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

void LogicBattleManager::CalcBattleFieldRect(const Vector3Fix& centerPos, int32_t rotateAngle) {
  battleCenterPos = centerPos;
  BattleFieldNormalQuaternion = QuaternionFix::AngleAxis(fp(rotateAngle), Vector3Fix::up);
  battleFieldNormal = (BattleFieldNormalQuaternion * Vector3Fix::forward).normalized();
  battleFieldCrossNormal = (QuaternionFix::AngleAxis(fp(-90), Vector3Fix::up) * battleFieldNormal).normalized();

  // Length and width are measured from the centre. With centre 0, length 10, width 5 and the
  // normal along x, the left top corner is (-10, 0, 5) and the right bottom one (10, 0, -5).
  const Vector3Fix left = centerPos - battleFieldNormal * battleFieldLength;
  const Vector3Fix right = centerPos + battleFieldNormal * battleFieldLength;
  const Vector3Fix across = battleFieldCrossNormal * battleFieldWide;
  leftTopPos = left + across;
  leftBottomPos = left - across;
  rightTopPos = right + across;
  rightBottomPos = right - across;
}

Vector3Fix LogicBattleManager::GetBattleField3D(const LogicCharacter* Card) const {
  return Card->m_cur_target_dir == EnumTarget::TargetLeft ? -battleFieldNormal : battleFieldNormal;
}

// Drops a perpendicular from p1 onto the line through p2 and p3, which must differ in x or z, or
// the divisor is zero. For (3, 0, 4) and a line from (0, 0, 0) to (10, 0, 0) the factor is -30 /
// 100, giving (3, 0, 0).
Vector3Fix LogicBattleManager::CalcShadowPos(const Vector3Fix& p1, const Vector3Fix& p2, const Vector3Fix& p3) {
  const Vector3Fix line = p3 - p2;
  const fp x = p2.x - p3.x, z = p2.z - p3.z;
  return p2 - line * (Vector3Fix::Dot(line, p2 - p1) / (x * x + z * z));
}

Vector3Fix LogicBattleManager::RestrictToBattleFieldRect(const Vector3Fix& pos) const {
  // Only the left and right edges limit the position, and the test compares x, so it relies on the
  // normal pointing towards greater x.
  const Vector3Fix onLeftEdge = CalcShadowPos(pos, leftBottomPos, leftTopPos);
  if (pos.x < onLeftEdge.x) return onLeftEdge;
  const Vector3Fix onRightEdge = CalcShadowPos(pos, rightBottomPos, rightTopPos);
  return pos.x > onRightEdge.x ? onRightEdge : pos;
}

Vector3Fix LogicBattleManager::GetRandomPointInHalfBattleField(EnumTarget target_dir) {
  // The order of the two draws matters: swapped, the same seed would give other points.
  const fp across(m_random_generator.RandRangeInt(4, 15));
  const fp forward(m_random_generator.RandRangeInt(1, 5));
  if (target_dir == EnumTarget::TargetRight) {
    return (leftBottomPos + rightBottomPos) / fp::_2 + battleFieldCrossNormal * across + battleFieldNormal * forward;
  }
  return (leftTopPos + rightTopPos) / fp::_2 - battleFieldCrossNormal * across - battleFieldNormal * forward;
}
