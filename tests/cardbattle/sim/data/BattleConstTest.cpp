/*
 * Checks how battle constants are derived from the raw table rows, which hold ten-thousandths that
 * become binary fixed-point numbers. Each test plugs in its own tables, changes single entries and
 * asks the static getters again. The expected values include the loss of that conversion, and one
 * getter is expected to keep its first answer.
 */
#include "cardbattle/sim/data/BattleConst.h"

#include <gtest/gtest.h>

#include "Tables.h"

TEST(BattleConst, TheTimeLimitLosesWhatTheDivisionLoses) {
  TestTables tables;
  const struct {
    int32_t limit, speed, seconds;
  } cases[] = {{90, 10000, 89}, {120, 10000, 119}, {625, 10000, 625}, {90, 15000, 59}};
  for (const auto& [limit, speed, seconds] : cases) {
    tables.basic[14] = limit;
    tables.basic[48] = speed;
    EXPECT_EQ(RPGBattleConst::CountdownTime(), seconds) << limit << " at " << speed;
  }
}

TEST(BattleConst, ForcesFallIntoTheFirstBracketThatHasThem) {
  TestTables tables;
  // A force of 1000 is in both rows, and the first one wins. Its 9000 becomes 0.9 * 65536 =
  // 58982.4, cut to 58982; 2000.5 is beyond the last row and gets no ratio.
  tables.constants.a15 = {{0, 1000, 9000, 11000}, {1000, 2000, 8000, 12000}};
  const auto ratio = RPGBattleConst::GetBattleForceRatio(fp(1000));
  ASSERT_TRUE(ratio);
  EXPECT_EQ(ratio->first.RawLong(), 58982);
  EXPECT_EQ(ratio->second.RawLong(), 72089);
  EXPECT_FALSE(RPGBattleConst::GetBattleForceRatio(fp(2000) + fp::half));
}

TEST(BattleConst, NewTablesCountAtOnceButForTheInterruptsPause) {
  TestTables tables;
  tables.basic[21] = 1000;
  tables.basic[191] = 5000;
  const int32_t pause = RPGBattleConst::InterruptCdFrame();
  tables.basic[21] = 2000;
  tables.basic[191] = 20000;
  EXPECT_EQ(RPGBattleConst::EnergyUpperLimit(), 2000);
  // Compared with its earlier answer and not with a number, because the value stays as it was
  // first read, possibly by another test in the same process.
  EXPECT_EQ(RPGBattleConst::InterruptCdFrame(), pause);

  EXPECT_EQ(RPGBattleConst::GetFrontLinePosAttackRange().at(4), 35000);
  // A list from the table replaces the whole former list, even if it is shorter.
  tables.constants.a5 = {7};
  EXPECT_EQ(RPGBattleConst::GetFrontLinePosAttackRange(), std::vector<int32_t>{7});
}
