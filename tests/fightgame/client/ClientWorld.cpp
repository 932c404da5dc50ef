/*
 * Builds a running fight client for tests and gives them ways to step it, start a stage and read
 * what it logged or counted. The constructor does the whole start-up, so a test begins with
 * content loaded and the Lua globals Fight and server set.
 */
#include "ClientWorld.h"

#include <chrono>
#include <thread>

#include "core/lua/LuaManager.h"
#include "engine/values/Text.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/sim/stage/FightStage.h"
#include "framework/config/Registry.h"
#include "framework/runtime/bridge/StartGamePara.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "support/StepUntil.h"
#include "support/fight/ShippedFightContent.h"

namespace MavoGame {

// Content comes first because all later steps load from it, and listeners are in place before Init
// runs. The log is cleared last, so a test sees only its own messages.
ClientTest::ClientTest(const FightFiles& files) {
  ShipFightContent(world, files);
  world.Make("ui_root")->MakeRect();
  client = world.Make("FightGame")->Add<Client>();
  client->isTestMode = false;
  client->m_cd = true;
  ClientInit::InitListener();
  client->Init();
  world.Make("Game")->Add<LuaManager>();
  StepsUntil([] { return ShaderMgr::Instance()->GetShader(eShaderRes::eUIMatAnim); });
  world.Run("Fight = require('Fight') Fight.Prepare() server = MavoGame.GameServerManager.Instance");
  world.log.Clear();
}

// The id must be registered, as the search result is used unchecked. The rows have one int column
// under three header lines. If loading fails, the assertion leaves only this function and the old
// table stays.
void ClientTest::SetRows(eAllCSV id, std::string_view rows) {
  const auto table = std::ranges::find(RegisteredTables(), id, &RegisteredTable::id)->create();
  ASSERT_TRUE(table->Load(Engine::BytesOf("key\ncaption\nint\n" + std::string(rows))));
  CsvMgr::Instance()->m_mapCSV.Set(id, table);
}

void ClientTest::Steps(int count) {
  for (int step = 0; step < count; ++step) world.StepFixed();
}

int ClientTest::StepsUntil(const std::function<bool()>& condition) {
  const auto step = [this] {
    // Fixed steps take no real time, so a wait for frames gets a millisecond of it per step.
    if (Server().IsWaitingForFrames()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    world.StepFixed();
  };
  return StepUntil(condition, 1500, world.log, step);
}

void ClientTest::StartSolo() {
  StartGamePara::Dispatch(1);
  StepsUntil([] { return Server().Context()->isBeignControl; });
}

bool ClientTest::Logged(std::string_view part) const {
  return Engine::Join(world.log.Texts(), "\n").find(part) != std::string::npos;
}

// Empties the list, so each call reports only what came since the last. "[NewHandTrack][A]"
// becomes "A".
std::string ClientTest::TakeStatistics() {
  const std::string text = Engine::Join(std::exchange(neighbours.statistics, {}), " ");
  return Engine::Replace(Engine::Replace(text, "[NewHandTrack][", ""), "]", "");
}

}  // namespace MavoGame
