/*
 * Tests whether a position lies in a shape around a centre, and measures distances, with ranges
 * given in map units. CheckInRange picks the test by shape type, and the half-ellipse builds on
 * the full one. Nothing is stored: the unit length and the directions of the field come from the
 * manager on each call.
 */
#include "cardbattle/sim/core/ShapeUtil.h"

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"

namespace {

fp UnitLength(const LogicBattleManager& manager) {
  return manager.m_map_model.m_unit_length;
}

}  // namespace

// The orientation matters only to the half-ellipse; the other shapes ignore it.
bool ShapeUtil::CheckInRange(ShapeType type, const Vector3Fix& center, const Vector3Fix& check, fp range_x, fp range_y,
                             EnumTarget orientation, const LogicBattleManager& manager) {
  switch (type) {
    case ShapeType::Rectangle:
      return IsInRectangle(center, check, range_x, range_y, manager);
    case ShapeType::Ellipse:
      return IsInEllipse(center, check, range_x, range_y, manager);
    case ShapeType::SemiEllipse:
      return IsInSemiEllipse(center, check, range_x, range_y, orientation, manager);
  }
  return false;  // a number that the tables should not have
}

// Measures along the field's two directions, not along x and z. The ranges reach to both sides of
// the centre and the edge counts: a range of 2 with a unit length of 0.5 accepts projections from
// -1 to 1.
bool ShapeUtil::IsInRectangle(const Vector3Fix& center, const Vector3Fix& judge, fp range_x, fp range_y,
                              const LogicBattleManager& manager) {
  const Vector3Fix way = judge - center;
  return fixmath::Abs(Vector3Fix::Dot(way, manager.battleFieldNormal)) <= range_x * UnitLength(manager) &&
         fixmath::Abs(Vector3Fix::Dot(way, manager.battleFieldCrossNormal)) <= range_y * UnitLength(manager);
}

bool ShapeUtil::IsInEllipse(const Vector3Fix& center, const Vector3Fix& judge, fp range_x, fp range_y,
                            const LogicBattleManager& manager) {
  // A range of 0 would make a divisor below 0.
  if (range_x == fp::_0 || range_y == fp::_0) return false;
  const fp x = judge.x - center.x, z = judge.z - center.z;
  const fp radiusX = range_x * UnitLength(manager), radiusZ = range_y * UnitLength(manager);
  // With radii 4 and 2, an offset of (2, 1) gives 0.25 + 0.25 and is inside; (4, 0) gives exactly
  // 1 and is outside.
  return (x * x / (radiusX * radiusX) + z * z / (radiusZ * radiusZ)).AsInt() < 1;
}

// The side of the judged position must match the orientation, so a value other than left or right
// holds nothing.
bool ShapeUtil::IsInSemiEllipse(const Vector3Fix& center, const Vector3Fix& judge, fp range_x, fp range_y,
                                EnumTarget orientation, const LogicBattleManager& manager) {
  const bool isAtRight = LogicBattleUtil::IsAtRight(center, judge, manager);
  return orientation == (isAtRight ? EnumTarget::TargetRight : EnumTarget::TargetLeft) &&
         IsInEllipse(center, judge, range_x, range_y, manager);
}

fp ShapeUtil::Distance(const Vector3Fix& start, const Vector3Fix& end, const LogicBattleManager& manager) {
  return Vector3Fix::Distance(start, end) / UnitLength(manager);
}

fp ShapeUtil::Distance(const Vector2Fix& start, const Vector2Fix& end, const LogicBattleManager& manager) {
  return Vector2Fix::Distance(start, end) / UnitLength(manager);
}

// A distance of 1.25 map units gives 125.
int32_t ShapeUtil::DimDistance(const Vector3Fix& start, const Vector3Fix& end, const LogicBattleManager& manager) {
  return (Distance(start, end, manager) * fp::_100).AsInt();
}

// Not divided by the unit length, so a limit in map units must be multiplied by that length and
// then squared before the two are compared.
fp ShapeUtil::SqrDistance(const Vector3Fix& start, const Vector3Fix& end) {
  return Vector3Fix::SqrDistance(start, end);
}
