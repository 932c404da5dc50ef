/*
 * Gives the battle its tuning numbers, with each getter picking a fixed entry from the tables.
 * `Basic` is asked by position and `Const` by field, and `Scaled` turns a stored integer into a
 * fixed-point value. Apart from one cached frame count, nothing is kept here, so the getters can
 * be called in whatever order.
 */
#include "cardbattle/sim/data/BattleConst.h"

#include <atomic>

#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/data/TableRows.h"

using TableRows::Basic;
using TableRows::Const;
using TableRows::Scaled;

namespace {

// An empty list counts as not given. Any other list is taken as it is: one with three entries
// stays at three and is not filled up from the defaults.
std::vector<int32_t> OrDefault(const std::vector<int32_t>& list, std::vector<int32_t> defaults) {
  return list.empty() ? std::move(defaults) : list;
}

}  // namespace

int32_t RPGBattleConst::EnergyUpperLimit() {
  return Basic(21);
}
fp RPGBattleConst::CriticalDamage() {
  return Scaled(Basic(16));
}
int32_t RPGBattleConst::ReduceDamageFactor() {
  return Basic(17);
}
// The factor is in ten-thousandths, so 20000 leaves about half of the table's limit. It must not
// be zero, since it is the divisor.
int32_t RPGBattleConst::CountdownTime() {
  // What the division loses costs most limits their last second: 90 gives 89.
  return (fp(Basic(14)) / fp(BasicSpeedUpFactor()) * fp::_10000).AsInt();
}
fp RPGBattleConst::DecreaseHPCauseDizzy() {
  return Scaled(Basic(40));
}
fp RPGBattleConst::DecreaseHPCauseDizzyDuration() {
  return Scaled(Basic(41));
}
int32_t RPGBattleConst::BasicSpeedUpFactor() {
  return Basic(48);
}
fp RPGBattleConst::BeforeLargeDamagePercent() {
  return Scaled(Basic(50));
}
int32_t RPGBattleConst::HalfEnergyCardId() {
  return Basic(51);
}
int32_t RPGBattleConst::BasicAttributeRestraintFactor() {
  return Basic(107);
}

int32_t RPGBattleConst::InterruptCdFrame() {
  // The -1 marks that nothing has been computed yet. Threads that arrive together may each do the
  // conversion, which needs no lock.
  static std::atomic<int32_t> frames = -1;  // atomic, because battles on several threads read it
  int32_t known = frames;
  if (known < 0) frames = known = LogicBattleUtil::TimeToFrame(Scaled(Basic(191)));
  return known;
}

int32_t RPGBattleConst::NumericalBattleVersion() {
  return Basic(192);
}
fp RPGBattleConst::DefenseDecreaseFactor() {
  return Scaled(Const().a0);
}
int32_t RPGBattleConst::CriticalDamageBase() {
  return Const().a1;
}
fp RPGBattleConst::DodgeFactor() {
  return Scaled(Const().a2);
}
fp RPGBattleConst::MinDodgeRate() {
  return Scaled(Const().a3);
}
std::vector<int32_t> RPGBattleConst::GetFrontLinePosAttackRange() {
  return OrDefault(Const().a5, {31000, 32000, 33000, 34000, 35000});
}
std::vector<int32_t> RPGBattleConst::GetBackLinePosAttackRange() {
  return OrDefault(Const().a6, {31000, 43000, 55000, 67000, 79000});
}
int32_t RPGBattleConst::GetSlowDownSpeedLowerLimit() {
  return Const().a7;
}
fp RPGBattleConst::GetExtraAttackRangeX() {
  return Scaled(Const().a8);
}
fp RPGBattleConst::GetExtraAttackRangeY() {
  return Scaled(Const().a9);
}
std::vector<int32_t> RPGBattleConst::GetLevelSurpress() {
  return Const().a12;
}
// Converted anew at each call, unlike InterruptCdFrame, so a changed table takes effect here.
int32_t RPGBattleConst::InterruptStopTime() {
  return LogicBattleUtil::TimeToFrame(Scaled(Const().a13));
}
fp RPGBattleConst::GetBattleForceSuppressAttackRatio() {
  return Scaled(Const().a14.at(0));
}
fp RPGBattleConst::GetBattleForceSuppressDefenseRatio() {
  return Scaled(Const().a14.at(1));
}
fp RPGBattleConst::GetBattleForceSuppressHpRatio() {
  return Scaled(Const().a14.at(2));
}

// The first bracket that holds the force wins, and both ends belong to it: with 0 to 100 followed
// by 100 to 200, a force of 100 takes the first pair. A force outside all brackets gets nullopt.
std::optional<std::pair<fp, fp>> RPGBattleConst::GetBattleForceRatio(fp force) {
  for (const std::vector<int32_t>& bracket : Const().a15) {
    if (force >= fp(bracket.at(0)) && force <= fp(bracket.at(1))) {
      return std::pair(Scaled(bracket.at(2)), Scaled(bracket.at(3)));
    }
  }
  return std::nullopt;
}

fp RPGBattleConst::HardStraightTime(bool after_normal_attack) {
  return Scaled(Basic(after_normal_attack ? 89 : 90));
}
