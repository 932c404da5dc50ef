/*
 * Checks how received table versions queue under their names until a reader takes them, and how
 * the game clock follows the server's answers. Add puts a version into BinDatabase; PopTable takes
 * the oldest, Database::GetTableRPG looks at the oldest without taking it, and Database::GetTable
 * takes what waits and keeps the newest. Stored numbers are ten times those sent, so 7 reads back
 * as 70. The state is static, which is why the fixture resets it around each test.
 */
#include "data/servertables/BinDatabase.h"

#include <gmock/gmock.h>

#include "core/clocks/TimerManager.h"
#include "core/lua/LuaManager.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "data/servertables/Database.h"
#include "data/servertables/ServerTables.h"
#include "support/GameWorld.h"

namespace {

using testing::ElementsAre;

struct ServerTablesTest : testing::Test {
  ServerTablesTest() {
    BinDatabase::Init();
    Database::Init();
  }
  ~ServerTablesTest() override {
    BinDatabase::UnInit();
    Database::UnInit();
  }

  // Takes the two steps of a push, Receive and then Store. A `number` of 0 lets the device number
  // the version itself; tests change `count` to let a version come from another process of the
  // server.
  static void Add(const std::string& name, int64_t number, std::string_view data = "", uint32_t node = 1,
                  int32_t count = 0) {
    BinDatabase::Store(BinDatabase::Receive(name, 0, {data.begin(), data.end()}, number, node, {count}));
  }
  // The numbers of the versions, which are taken with it.
  static std::vector<int64_t> Take(const std::string& name) {
    std::vector<int64_t> numbers;
    while (const auto version = BinDatabase::PopTable(name)) numbers.push_back(version->m_data_seq);
    return numbers;
  }
  // Keeps missing bytes apart from empty ones: null reads as none, a table of length zero as an
  // empty text.
  static std::string Text(const TableBytes& bytes) {
    return bytes ? std::string(bytes->begin(), bytes->end()) : "none";
  }

  GameWorld world;
};

TEST_F(ServerTablesTest, VersionsAreReadInTheOrderOfTheirNumbers) {
  std::vector<int64_t> heard;
  BinDatabase::SetTableSeqCbk([&](std::string, int64_t number) { heard.push_back(number); });
  for (const int64_t number : {7, 5, 9}) Add("hero", number, std::to_string(number));
  // The 5 comes while 7 is already waiting and isn't announced, though it is queued and read
  // first.
  EXPECT_THAT(heard, ElementsAre(70, 90));

  EXPECT_EQ(BinDatabase::GetSeqNo("hero"), 50);
  EXPECT_EQ(BinDatabase::GetTable("hero")->m_data_seq, 50);
  EXPECT_EQ(BinDatabase::PopTable("hero")->m_data_seq, 50);
  EXPECT_EQ(BinDatabase::GetSeqNo("hero"), 70);

  // 70 and 90 still wait. GetTable takes both and answers the newer; the number 0 then tells that
  // nothing waits.
  const auto item = Database::GetTable("hero", true);
  EXPECT_EQ(item->m_data_seq, 90);
  EXPECT_EQ(Text(item->m_data), "9");
  EXPECT_EQ(BinDatabase::GetSeqNo("hero"), 0);
  EXPECT_EQ(BinDatabase::PopTable("hero"), nullptr);
}

TEST_F(ServerTablesTest, VersionsWithoutNumberOrWithAHeldOneFindTheirPlace) {
  Add("own", 0);
  Add("own", 0);
  EXPECT_THAT(Take("own"), ElementsAre(10, 20));

  int calls = 0;
  BinDatabase::SetTableSeqCbk([&](std::string, int64_t) { ++calls; });
  Add("twice", 4, "first");
  Add("twice", 4, "second");
  EXPECT_EQ(calls, 2);
  // The later of two versions with one number is placed before the earlier, and both are kept.
  EXPECT_EQ(Text(BinDatabase::PopTable("twice")->m_data), "second");
  EXPECT_EQ(Text(BinDatabase::PopTable("twice")->m_data), "first");
}

TEST_F(ServerTablesTest, OldestVersionIsReadWithoutTakingIt) {
  for (const int64_t number : {1, 2, 3}) Add("static", number);
  EXPECT_EQ(Database::GetTableRPG("static")->m_data_seq, 10);
  EXPECT_THAT(Take("static"), ElementsAre(10, 20, 30));
}

TEST_F(ServerTablesTest, ReadTablesComeBackOnlyWithNewerVersions) {
  EXPECT_EQ(Text(Database::GetTable("hero", true)->m_data), "none");
  Add("hero", 1, "");
  const auto item = Database::GetTable("hero", true);
  EXPECT_EQ(Text(item->m_data), "");
  // The kept item stays without bytes, even while version 2 waits, until the next GetTable fills
  // the same object again. Pointers to it therefore see new data after that call.
  item->m_data = nullptr;
  EXPECT_EQ(Text(Database::GetTable("hero", true)->m_data), "none");
  Add("hero", 2, "new");
  EXPECT_EQ(Text(item->m_data), "none");
  EXPECT_EQ(Database::GetTable("hero", true), item);
  EXPECT_EQ(Text(item->m_data), "new");
}

TEST_F(ServerTablesTest, AReaderThatTakesVersionsGetsTheNewestWhateverComesLate) {
  const auto read = [] { return Text(Database::GetTable("hero", true)->m_data); };
  Add("hero", 9, "9");
  EXPECT_EQ(read(), "9");
  // 5 is older than the 9 already read, so it is dropped and the pop finds nothing. Of 12, 13 and
  // 11 the highest is answered, whatever the order in which they came.
  Add("hero", 5, "5");
  EXPECT_EQ(read(), "9");
  EXPECT_EQ(BinDatabase::PopTable("hero"), nullptr);
  for (const int64_t number : {12, 13, 11}) Add("hero", number, std::to_string(number));
  EXPECT_EQ(read(), "13");

  // A process of the server counts anew.
  Add("hero", 14, "unread");
  Add("item", 1, "", 1, 1);
  Add("hero", 10, "late");
  EXPECT_EQ(read(), "unread") << "it hasn't sent this table";
  Add("hero", 15, "unread");
  // Now the process has changed for hero itself, so 1 is newer than 15, and the 2 that follows is
  // newer still.
  Add("hero", 1, "new", 1, 2);
  EXPECT_EQ(read(), "new");
  Add("hero", 2, "newer", 1, 1);
  EXPECT_EQ(read(), "newer") << "processes that send the same table number it together";

  // The numbers begin again after the highest.
  Add("hero", BinDatabase::kNumbers - 1, "last");
  Add("hero", 1, "first");
  EXPECT_EQ(read(), "first");
  Add("hero", 1, "second");
  EXPECT_EQ(read(), "second") << "a server that doesn't count";

  // Tables in JSON have the device's own numbers.
  Add("hero", 0, "json");
  EXPECT_EQ(read(), "json");
  Add("hero", 2, "bjson");
  EXPECT_EQ(read(), "bjson");
}

TEST_F(ServerTablesTest, ARestartedServersVersionsFollowThoseBefore) {
  const auto read = [] { return Text(Database::GetTableRPG("hero")->m_data); };
  std::vector<int64_t> heard;
  BinDatabase::SetTableSeqCbk([&](std::string, int64_t number) { heard.push_back(number); });
  Add("hero", 900, "old");
  EXPECT_EQ(read(), "old");
  Add("hero", 2, "second", 1, 1);
  Add("hero", 1, "first");
  Add("hero", 0, "own");
  EXPECT_THAT(heard, ElementsAre(9000, 20, 10));
  // 900 came under the old count, so it stays first despite its height. 1 goes before 2 although
  // it came later, and the version with the device's own number is last. Reading comes before
  // popping, because GetTableRPG leaves the version in place.
  for (const char* text : {"old", "first", "second", "own"}) {
    EXPECT_EQ(read(), text);
    EXPECT_EQ(Text(BinDatabase::PopTable("hero")->m_data), text);
  }
}

TEST_F(ServerTablesTest, TheNewestVersionCanBeReadWithoutTakingIt) {
  EXPECT_EQ(Text(Database::Newest("conf")), "none");
  Add("conf", 0, "a");
  Add("conf", 0, "b");
  EXPECT_EQ(Text(Database::GetTableRPG("conf")->m_data), "a");
  EXPECT_EQ(Text(Database::Newest("conf")), "b");
  EXPECT_EQ(Text(Database::GetTable("conf", true)->m_data), "b");
  // With nothing waiting, the newest is what GetTable took last; a waiting c then goes before it.
  // Just 30 is left for Take, as GetTable removed 10 and 20.
  EXPECT_EQ(Text(Database::Newest("conf")), "b");
  Add("conf", 0, "c");
  EXPECT_EQ(Text(Database::Newest("conf")), "c");
  EXPECT_THAT(Take("conf"), ElementsAre(30));
}

TEST_F(ServerTablesTest, TablesOfANodeAreForgotten) {
  Add("a", 1, "", 3);
  Add("b", 1, "", 4);
  Add("c", 1, "", 3);
  EXPECT_THAT(BinDatabase::RemoveTableNameListByNodeType(3), ElementsAre("a", "c"));
  EXPECT_EQ(BinDatabase::PopTable("a"), nullptr);
  EXPECT_EQ(BinDatabase::GetSeqNo("b"), 10);
  // Removing the versions leaves their names in the list of updates, so a listed name may have
  // nothing to pop.
  EXPECT_THAT(BinDatabase::GetUpdateTableNameList(), ElementsAre("a", "b", "c"));
}

// The oldest version is older than the number that is known, and stays so when nobody takes it.
TEST_F(ServerTablesTest, TableWithClearedNumberCanBeRead) {
  Add("hero", 1);
  EXPECT_THAT(BinDatabase::ClearTableNameListSeqByNodeType(1), ElementsAre("hero"));
  // A number of 0 doesn't prove the queue empty: version 10 still waits.
  EXPECT_EQ(BinDatabase::GetSeqNo("hero"), 0);
  Add("hero", 5);
  EXPECT_EQ(BinDatabase::GetSeqNo("hero"), 50);
  EXPECT_EQ(Database::GetTableRPG("hero")->m_data_seq, 10);
}

TEST_F(ServerTablesTest, ErrorOfAListenerStaysWithIt) {
  LuaManager::Instance = world.Make("host")->Add<LuaManager>();
  int calls = 0;
  BinDatabase::SetTableSeqCbk([](std::string, int64_t) { throw Engine::RangeError("first"); });
  BinDatabase::AddDataTableUpdate([] { throw Engine::RangeError("second"); });
  BinDatabase::AddDataTableUpdate([&] { ++calls; });
  Add("hero", 1);
  BinDatabase::FinishOneNetProtocol();
  // Neither exception reaches the caller, and the listener behind the failing one still runs.
  EXPECT_EQ(calls, 1);
  EXPECT_THAT(BinDatabase::GetUpdateTableNameList(), ElementsAre("hero"));
}

// ---- The clock ----

struct GameClock : ServerTablesTest {
  // An answer that took so long and says this time, in milliseconds.
  static void Answer(int64_t cost, int64_t serverTime) {
    // The server's time goes in as microseconds, and the request's start is the present time less
    // the cost.
    BinDatabase::SyncGameTime("test", serverTime * 1000, TimerManager::AccUnixTime() - cost);
  }
};

TEST_F(GameClock, FollowsTheQuickestAnswer) {
  std::vector<int64_t> heard;
  BinDatabase::m_sync_precise_game_time_func = [&](int64_t time, int64_t) { heard.push_back(time); };
  TimerManager::SetGameTime(1'000'000);
  // Half the round trip is added to the server's time. Counted from 1,000,000: 500 + 80 / 2 = 540,
  // and 900 + 21 / 2 = 910 in whole milliseconds. The answers between them change nothing: 120 is
  // slower, the second 80 is no quicker and a negative cost is refused.
  Answer(80, 1'000'500);
  Answer(120, 1'000'600);
  Answer(80, 1'000'700);
  Answer(-5000, 1'000'800);
  Answer(21, 1'000'900);
  EXPECT_THAT(heard, ElementsAre(1'000'540, 1'000'910));
  EXPECT_EQ(TimerManager::GameTimeMs(), 1'000'910);

  // So wrong that its round trip cannot explain it.
  Answer(1000, 1'002'410);
  EXPECT_EQ(TimerManager::GameTimeMs(), 1'002'910);
  EXPECT_TRUE(
      world.log.Has(Engine::LogType::Error, "[BinDatabase]SyncGameTime:lost precise:test,1002910, 1000910, 1000"));
}

TEST_F(GameClock, IsCorrectedInBothDirectionsButNotBySlowAnswers) {
  TimerManager::SetGameTime(1'000'000);
  Answer(20, 1'000'000);
  EXPECT_EQ(TimerManager::GameTimeMs(), 1'000'010);
  // This would give 1,005,010, but a difference of 5,000 lies within the trip of 10,000, so the
  // clock stays.
  Answer(10'000, 1'000'010);  // stamped when it was sent
  EXPECT_EQ(TimerManager::GameTimeMs(), 1'000'010);
  Answer(30, 1'300'000);  // from a machine that is fast
  EXPECT_EQ(TimerManager::GameTimeMs(), 1'300'015);
  Answer(40, 1'000'000);
  EXPECT_EQ(TimerManager::GameTimeMs(), 1'000'020);
}

// ---- Who asks ----

TEST_F(ServerTablesTest, DevelopersMayPlayAsSomebodyElseUntilTheLogin) {
  Const::IS_RELEASE = false;
  ConfigUtil::Init();
  ConfigUtil::ModifyField(ConfigType::USE_QUICK_LOGIN, true);
  ConfigUtil::ModifyField(ConfigType::QUICK_LOGIN_KEY, 77);
  BinDatabase::SetUserId(1001);
  ServerTables state;
  EXPECT_EQ(state.UserId(), 77);
  // The same object changes its answer from 77 to 1001, so an id fetched before the login is over
  // must not be kept.
  BinDatabase::SetLoginOver(true);
  EXPECT_EQ(state.UserId(), 1001);
}

TEST_F(ServerTablesTest, ScriptsReachTheTables) {
  // `bytes` is fetched before m_data is cleared and stays usable. The size of 3 shows that the
  // zero byte inside the text passes through. `names` is the live list: its Count is 2 before the
  // clearing and 0 after it, without being fetched again.
  world.Run(R"(
    BinDatabase.AddTable("hero", 3, "a\0b", 5, 1)
    BinDatabase.AddTable("conf", 0, "{}", 0, 1)
    local item = Database.GetTable("hero", false)
    local bytes = item.m_data
    item.m_data = nil
    BinDatabase.UpdateJsonTableName({"conf"})
    BinDatabase.funcParsePb = function(name, data) return {name = name, size = #data} end
    BinDatabase.funcParseJson = function(data) return data end
    local parsed = BinDatabase.ParseTable("hero", bytes)
    local names = BinDatabase.GetUpdateTableNameList()
    local count = names.Count
    BinDatabase.ClearUpdateTableNameList()
    BinDatabase.UserId = 12
    result = table.concat({item.m_data_seq, tostring(item.m_data), parsed.name, parsed.size,
                           BinDatabase.ParseTable("conf", "[]"), count, names.Count, BinDatabase.UserId}, " ")
    BinDatabase.UnInit()
  )");
  EXPECT_EQ(world.Run("return result"), "50 nil hero 3 [] 2 0 12");
}

}  // namespace
