/*
 * Tests the search for table members that were probably misspelt. A name is reported only if the
 * record does not know it and a similar known name is absent from the same object. The report
 * gives the path to the row and list entry, and loading the game's files is expected to log no
 * such warning.
 */
#include "cardbattle/sim/data/MisspeltMembers.h"

#include <gtest/gtest.h>

#include "cardbattle/sim/data/BattleFiles.h"
#include "data/tables/BattleRecords.h"
#include "engine/values/Conversion.h"
#include "engine/values/Dictionary.h"
#include "support/LogCapture.h"
#include "support/Repository.h"

namespace {

std::vector<std::string> Find(std::string_view text) {
  return FindMisspeltMembers(text, Engine::TypeOf<Engine::Dictionary<int32_t, CardSkillCobra>>());
}

}  // namespace

TEST(MisspeltMembers, AreThoseWithAMissingNeighbour) {
  const struct {
    // nullptr stands for no report. In the last row combos is unknown, but combo is there as well,
    // and the inside of the unknown note is not searched.
    const char *row, *found;
  } cases[] = {
      {R"({"comob": 1})", "7.comob is unknown, and combo is missing"},
      {R"({"Combo": 1})", "7.Combo is unknown, and combo is missing"},
      {R"({"n": [{"t": 1}, {"T": 1}]})", "7.n[1].T is unknown, and t is missing"},
      {R"({"combo": 1, "combos": 2, "b": 3, "note": {"comob": 1}, "name": "x"})", nullptr},
  };
  for (const auto& [row, found] : cases) {
    const std::vector<std::string> expected = found ? std::vector<std::string>{found} : std::vector<std::string>();
    EXPECT_EQ(Find(std::string(R"({"7": )") + row + "}"), expected) << row;
  }
  // The same mistake in several rows is reported once.
  EXPECT_EQ(Find(R"({"7": {"comob": 1}, "8": {"comob": 1}})").size(), 1u);
}

TEST(MisspeltMembers, TheSampleHasNone) {
  // Has to exist before the files are opened, since the warnings come while they load.
  const LogCapture log;
  const BattleFiles files(InRepository("content"));
  EXPECT_TRUE(log.Texts(Engine::LogType::Warning).empty());
}
