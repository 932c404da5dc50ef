#include "net/driver/ServerProcesses.h"

#include <gtest/gtest.h>

#include "data/servertables/Database.h"
#include "support/GameWorld.h"

namespace {

// Who sends a version of a table, and whether it is the one that the scripts read from then on.
struct Sending {
  const char *address, *key;
  int64_t starts, number;
  bool isNewest;
  const char* why;
};

TEST(ServerProcesses, BeginACountWhereNumbersCantBeCompared) {
  constexpr Sending sendings[] = {
      {"a:1", "game", 7, 900, true, "the first"},
      {"a:1", "game", 7, 899, false, "late"},
      {"a:1", "game", 7, 901, true, "the next"},
      {"a:1", "game", 8, 5, true, "restarted"},
      {"a:1", "game", 8, 4, false, "late after a restart"},
      {"a:1", "second", 1, 3, true, "a process that was never heard"},
      {"a:1", "game", 8, 6, true, "two that number it together"},
      {"a:1", "second", 1, 2, false, "late for both"},
      {"b:1", "game", 8, 1, true, "the same name at another address"},
      {"b:1", "", 0, 1, true, "one without a name"},
      {"", "", 0, 1, true, "another machine answers at that address"},
      {"", "", 0, 0, true, "counted by the game"},
  };
  const GameWorld world;
  ServerProcesses processes;
  std::string connected;
  std::string read;
  for (const Sending& each : sendings) {
    if (connected != each.address) processes.Connect(connected = each.address[0] == 0 ? "b:1" : each.address);
    const std::string text = each.why;
    const int32_t count = processes.Hear(each.key, each.starts).count;
    BinDatabase::Store(BinDatabase::Receive("hero", 0, {text.begin(), text.end()}, each.number, 1, count));
    const TableBytes newest = Database::GetTable("hero", true)->m_data;
    if (each.isNewest) read = text;
    EXPECT_EQ(std::string(newest->begin(), newest->end()), read) << each.why;
  }
}

TEST(ServerProcesses, TellOfARestartOnlyAtTheSameAddress) {
  ServerProcesses processes;
  const auto before = [&](const char* key, int64_t starts) { return processes.Hear(key, starts).startsBefore; };
  processes.Connect("a:1");
  EXPECT_EQ(before("game", 1), std::nullopt);
  EXPECT_EQ(before("game", 2), 1);
  processes.Connect("a:1");
  EXPECT_EQ(before("game", 2), std::nullopt);
  EXPECT_EQ(before("game", 3), 2);
  processes.Connect("b:1");
  EXPECT_EQ(before("game", 4), std::nullopt);
}

}  // namespace
