/*
 * Fills the server tables with good and malformed JSON and checks which gate stops the loading.
 * FindClosedGate looks at maintenance first, then at the forced update and then at the one for
 * sub-packages, and the first that holds supplies the text and the callback. Malformed values
 * count as not set, so a broken table leaves its gate open.
 */
#include "startup/loading/Gates.h"

#include <gmock/gmock.h>

#include <string>

#include "data/servertables/BinDatabase.h"
#include "engine/device/ApplicationControl.h"
#include "engine/device/ClockControl.h"
#include "support/GameWorld.h"

namespace {

void AddGateTable(const std::string& name, std::string_view json) {
  // An empty text leaves the table out altogether, which differs from a table with unreadable
  // content.
  if (!json.empty()) BinDatabase::AddTable(name, 0, {json.begin(), json.end()}, 1, 0);
}

TEST(Gates, TheFirstThatHoldsGivesTheDialog) {
  // Due to the second: the clock below stands at 1,000,999 ms, which is second 1000. A btime of
  // 1000 has been reached, while 1001 in a later case has not.
  const char* const due = R"({"status": 1, "type": 1, "btime": 1000, "doc": {"update_info": "Newer"}})";
  // In the cases, a status of "3" or a btime of "0" given as text does not count, nor does a
  // missing btime. An update_info that is empty or missing is replaced by "Need Update!", and the
  // gate still closes.
  const struct {
    const char *maintenance, *update, *subUpdate, *dialog;
  } cases[] = {
      {"", "", "", ""},
      {R"({"global": {"status": 3}, "base": {"update_info": "Later"}})", due, due,
       "Later Loading:action_force_update_call_back"},
      {R"({"global": {"status": 3}, "base": {"update_info": ""}})", "", "",
       "Need Update! Loading:action_force_update_call_back"},
      {R"({"global": {"status": 2}})", due, due, "Newer Loading:action_force_update_new_call_back"},
      {"", R"({"status": 1, "type": 1, "btime": 1001})", due, "Newer Loading:action_sub_force_update_call_back"},
      {"", R"({"status": 1, "type": 1, "btime": 0, "doc": 5})", "",
       "Need Update! Loading:action_force_update_new_call_back"},
      {R"({"global": {"status": "3"}})", R"({"status": 1, "type": 1})", R"({"status": 1, "type": 2, "btime": 0})", ""},
      {"{broken", "[1]", R"("text")", ""},
      {R"({"global": 3})", R"({"status": 1, "type": 1, "btime": "0"})", "7", ""},
  };
  for (const auto& each : cases) {
    // A new world for each case keeps the tables of one from reaching the next.
    GameWorld world;
    Engine::ClockControl::SetUtcMilliseconds(1'000'999);
    AddGateTable("op_new_maintain", each.maintenance);
    AddGateTable("op_force_update", each.update);
    AddGateTable("op_sub_force_update", each.subUpdate);
    const auto gate = Startup::FindClosedGate();
    EXPECT_EQ(gate ? gate->text + " " + gate->callback : "", each.dialog) << each.maintenance << each.update;
  }
}

TEST(Gates, CloseAtTheServersTime) {
  // The device clock is set far before and far after the due time, and neither may decide. With
  // the device at 2,000,000 ms and the server at 999,000 ms, a btime of 1000 seconds is still
  // ahead and the gate stays open.
  for (const int64_t device : {0, 2'000'000}) {
    GameWorld world;
    Engine::ClockControl::SetUtcMilliseconds(device);
    for (const int64_t server : {999'000, 1'000'000}) {
      // TakeServerTime gets microseconds here, hence the factor of 1000 on the milliseconds.
      BinDatabase::TakeServerTime("init", server * 1000, 0);
      BinDatabase::m_sync_precise_time_cost = BinDatabase::kNoSample;
      AddGateTable("op_force_update", R"({"status": 1, "type": 1, "btime": 1000})");
      EXPECT_EQ(Startup::FindClosedGate().has_value(), server == 1'000'000) << device;
    }
  }
}

TEST(Gates, OpenOnlyAUrlThatIsAText) {
  GameWorld world;
  // The url inside "global" is the one that is opened, not the outer one. The forced update has a
  // number as its url, so it opens nothing and adds no entry to the list.
  AddGateTable("op_new_maintain", R"({"url": "outer", "global": {"url": "https://status"}})");
  AddGateTable("op_force_update", R"({"url": 5})");
  AddGateTable("op_sub_force_update", R"({"url": "https://store"})");
  using enum Startup::Gate;
  for (const Startup::Gate gate : {Maintenance, ForceUpdate, SubForceUpdate}) Startup::OpenUpdatePage(gate);
  EXPECT_THAT(Engine::ApplicationControl::OpenedAddresses(), testing::ElementsAre("https://status", "https://store"));
}

TEST(Gates, TheWhiteListNeedsItsFlag) {
  for (const std::string json : {R"({"maintain": {"is_white": 1}})", R"({"maintain": {"is_white": true}})",
                                 R"({"maintain": 1})", "{broken", ""}) {
    GameWorld world;
    AddGateTable("op_white_info", json);
    // Just the first text ends this way. The flag must be the number 1, so `true` is refused, and
    // `{"maintain": 1}` has one closing brace too few to match.
    EXPECT_EQ(Startup::IsWhiteListUser(), json.ends_with(": 1}}")) << json;
  }
}

}  // namespace
