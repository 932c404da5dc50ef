/*
 * Turns fixed-point values into whole-number text and compares positions along the battle field.
 */
#include "cardbattle/sim/core/LogicBattleUtil.h"

#include "cardbattle/sim/battle/LogicBattleManager.h"

std::string LogicBattleUtil::FloatToIntString(fp value) {
  // Cuts off instead of rounding: fp::_0_01 gives 9, not 10.
  return (value * fp(1000)).ToString();
}

bool LogicBattleUtil::IsAtRight(const Vector3Fix& lPos, const Vector3Fix& rPos, const LogicBattleManager& manager) {
  // A product of 0 means level.
  return Vector3Fix::Cross(rPos - lPos, manager.battleFieldCrossNormal).y <= fp::_0;
}
