/*
 * Checks how a table from the server is judged newer or older than the one in use. A sender is
 * described by its connection count, its process key and the moment that process started, and the
 * table brings a number. ServerProcesses follows connections, logins and restarts, and BinDatabase
 * uses this to accept or ignore what it is given. The tests deliver tables late and out of order
 * and read back which one has stayed.
 */
#include "net/driver/ServerProcesses.h"

#include <gtest/gtest.h>

#include <deque>

#include "data/servertables/Database.h"
#include "engine/values/Numbers.h"
#include "support/GameWorld.h"

namespace {

struct ServerTables : testing::Test {
  // The table has come from such a process with that number. Returns what scripts read from then on.
  std::string Take(const std::string& key, int64_t starts, int64_t number, const std::string& text) {
    // Hear comes before Count, so that the sender is described with the restart already taken into
    // account.
    processes.Hear(key, starts);
    const TableSender sender = {processes.Count(), key, starts};
    BinDatabase::Store(BinDatabase::Receive("hero", 0, {text.begin(), text.end()}, number, 1, sender));
    const TableBytes newest = Database::GetTable("hero", true)->m_data;
    return {newest->begin(), newest->end()};
  }

  const GameWorld world;
  ServerProcesses processes;
};

// Each row is delivered in turn, and the text in "why" is also the table's content. After a row
// that isn't newest the text of an earlier row must still be read. For example 899 leaves 900 in
// place, but on a new connection 50 replaces 904, because their numbers can't be compared.
TEST_F(ServerTables, AreComparedWhereTheirNumbersCanBe) {
  const struct {
    int32_t connection, server;
    const char* key;
    int64_t starts, number;
    bool isNewest;
    const char* why;
  } sendings[] = {
      {1, 3, "game", 7, 900, true, "the first"},
      {1, 3, "game", 7, 899, false, "late"},
      {1, 3, "second", 1, 898, false, "late, and the first that is heard of its process"},
      {1, 3, "second", 1, 903, true, "two that number it together"},
      {1, 3, "game", 8, 902, false, "late, and the first since a restart"},
      {1, 3, "game", 8, 904, true, "the next since a restart"},
      {1, 3, "game", 7, 901, false, "late, from before the restart"},
      {2, 3, "game", 8, 50, true, "another machine answers at that address"},
      {2, 3, "game", 9, 5, true, "counted from 1 after a restart"},
      {2, 3, "game", 8, 51, false, "late, with a higher number from before the restart"},
      {2, 3, "game", 9, 4, false, "late after a restart"},
      {2, 3, "game", 9, 60, true, "the next"},
      {2, 4, "game", 9, 2, true, "a login to another server"},
      {2, 4, "", 0, 1, false, "late, from a process without a name"},
      {2, 4, "", 0, 0, true, "counted by the game"},
  };
  int32_t connection = 0;
  std::string read;
  for (const auto& each : sendings) {
    // Connects only when the row's connection differs from the one before, which includes the
    // first row.
    if (std::exchange(connection, each.connection) != each.connection) processes.Connect("a:1");
    // Runs for every row, so a repeated login to the same server must not make old numbers
    // acceptable.
    processes.LogIn(each.server);
    if (each.isNewest) read = each.why;
    EXPECT_EQ(Take(each.key, each.starts, each.number, each.why), read) << each.why;
  }
}

// Processes that share a counter, and in every other run a single one that counts from 1 after each restart.
TEST_F(ServerTables, AreNeverReplacedByOlderOnes) {
  struct Answer {
    std::string key;
    int64_t starts, number;
    int32_t moment;
  };
  // The fixed seed makes a failure repeatable.
  Engine::Random random(1);
  for (int run = 0; run < 200; ++run) {
    const bool isAlone = run % 2 == 0;
    std::vector<int64_t> starts(isAlone ? 1 : 3, 1);
    std::deque<Answer> underWay;
    int64_t counter = 0;
    int32_t newest = 0;
    // Each run counts from 1 again, so this connection must let its first table replace the last
    // one of the run before.
    processes.Connect("a:1");
    for (int32_t moment = 1; moment < 200; ++moment) {
      const int32_t process = random.Below(0, static_cast<int32_t>(starts.size()));
      if (random.Below(0, 20) == 0) {
        ++starts[process];
        // Only a process that is alone loses the counter. Processes that share it go on counting
        // when one of them restarts.
        if (isAlone) counter = 0;
      }
      underWay.push_back({std::to_string(process), starts[process], ++counter, moment});
      // Holds back until five answers are under way, then delivers one of them at random. An
      // answer can so be overtaken by many later ones.
      if (underWay.size() < 5) continue;
      const auto next = underWay.begin() + random.Below(0, 5);
      // The moment of sending is the true order, and it is also the table's text. What is read
      // must therefore be the highest moment delivered so far.
      newest = std::max(newest, next->moment);
      ASSERT_EQ(Take(next->key, next->starts, next->number, std::to_string(next->moment)), std::to_string(newest));
      underWay.erase(next);
    }
  }
}

// Hear returns the earlier start when a process has restarted, and nothing otherwise. Start 2
// after 1 gives 1, and a late 1 gives nothing. The memory outlasts a new connection to the same
// address, where 3 gives 2, but not one to another address.
TEST(ServerProcesses, TellOfARestartOnce) {
  ServerProcesses processes;
  processes.Connect("a:1");
  EXPECT_EQ(processes.Hear("game", 1), std::nullopt);
  EXPECT_EQ(processes.Hear("game", 2), 1);
  EXPECT_EQ(processes.Hear("game", 1), std::nullopt) << "a late answer";
  processes.Connect("a:1");
  EXPECT_EQ(processes.Hear("game", 2), std::nullopt);
  EXPECT_EQ(processes.Hear("game", 3), 2);
  processes.Connect("b:1");
  EXPECT_EQ(processes.Hear("game", 4), std::nullopt);
}

}  // namespace
