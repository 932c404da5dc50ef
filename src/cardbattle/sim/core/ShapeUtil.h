#pragma once

#include "cardbattle/sim/BattleTypes.h"
#include "cardbattle/sim/core/FixedVectors.h"

// Ranges and distances on the field, measured in the map's unit length on both axes. Shapes have no height.
namespace ShapeUtil {

// Whether a position lies in a shape around another one. An ellipse does not hold its own edge, and a range of 0 on
// either axis holds nothing; a half-ellipse is the half in front of somebody who looks that way.
bool CheckInRange(ShapeType type, const Vector3Fix& center, const Vector3Fix& check, fp range_x, fp range_y,
                  EnumTarget orientation, const LogicBattleManager& manager);
bool IsInRectangle(const Vector3Fix& center, const Vector3Fix& judge, fp range_x, fp range_y,
                   const LogicBattleManager& manager);
bool IsInEllipse(const Vector3Fix& center, const Vector3Fix& judge, fp range_x, fp range_y,
                 const LogicBattleManager& manager);
bool IsInSemiEllipse(const Vector3Fix& center, const Vector3Fix& judge, fp range_x, fp range_y, EnumTarget orientation,
                     const LogicBattleManager& manager);

fp Distance(const Vector3Fix& start, const Vector3Fix& end, const LogicBattleManager& manager);
fp Distance(const Vector2Fix& start, const Vector2Fix& end, const LogicBattleManager& manager);
int32_t DimDistance(const Vector3Fix& start, const Vector3Fix& end, const LogicBattleManager& manager);  // hundredths
fp SqrDistance(const Vector3Fix& start, const Vector3Fix& end);  // in the field's own measure

}  // namespace ShapeUtil
