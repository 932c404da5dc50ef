// What a healthy game reports about itself, as its own server gets it.

#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <memory>
#include <set>
#include <string>
#include <thread>

#include "app/GameProgram.h"
#include "app/Options.h"
#include "core/cipher/CryptCompress.h"
#include "core/cipher/Secrets.h"
#include "core/json/JSONObject.h"
#include "core/lua/LuaManager.h"
#include "engine/script/ScriptState.h"
#include "net/driver/NetSocketProtocol.h"
#include "server/GameServer.h"
#include "startup/loading/LoadingWatch.h"
#include "support/Repository.h"
#include "support/World.h"

namespace {

// "behaviour: systeminfo" for each kind of behaviour record, and one entry for each of the other reports.
std::set<std::string> KindsOfReports(const GameServer& server) {
  std::set<std::string> kinds;
  for (const GameServer::Post& post : server.Posts()) {
    if (post.path == "/reports/exceptions") {
      if (post.body.find("a mistake of the game") != post.body.npos) kinds.insert("exception");
      continue;
    }
    const JSONObject records(post.body);
    for (int32_t i = 0; i < records.list_count(); ++i) {
      std::string record;
      CryptCompress::DecryptUrl(records.GetListAt(i).GetField("body").str(), record);
      kinds.insert("behaviour: " + JSONObject(record).GetField("log_type").TextOr(""));
    }
  }
  for (const GameServer::Request& request : server.Received()) {
    for (const auto& command : request.message.request_list()) {
      if (command.cmd() == "operate_log" && command.request().find("[103]") != std::string::npos)
        kinds.insert("monitor");
    }
  }
  return kinds;
}

TEST(Reports, OfEveryKindReachTheServerOfTheSample) {
  Secrets::Load(InRepository("content"));
  World world;
  Options options;
  options.content = InRepository("content");
  options.data = world.folder / "data";
  const std::unique_ptr<GameServer> server = GameProgram::Start(options);
  server->RecordRequests();

  const std::set<std::string> wanted = {"exception", "monitor", "behaviour: loading", "behaviour: systeminfo",
                                        "behaviour: performancedata"};
  std::set<std::string> found;
  bool hasFailed = false;
  // Usually it takes ten seconds. When the login is over before the first record was written, the game looks for
  // records again only after two minutes of its own time, so its frames are long.
  constexpr double kFrame = 0.1;
  const auto limit = std::chrono::steady_clock::now() + std::chrono::minutes(5);
  while (!std::ranges::includes(found, wanted) && std::chrono::steady_clock::now() < limit) {
    if (!hasFailed && Startup::LoadingWatch::HasEnded()) {
      hasFailed = true;
      LuaManager::GameLua()->Run(
          "table.insert(OnUpdate, function() table.remove(OnUpdate) error('a mistake of the game') end)", "test");
    }
    for (int frame = 0; frame < 50; ++frame) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      world.Step(1, kFrame);
    }
    found = KindsOfReports(*server);
  }
  EXPECT_THAT(found, testing::IsSupersetOf(wanted));
  NetSocketProtocol::UnInit();
  NetSocketProtocol::ClearRequest();
}

}  // namespace
