// What watching costs. The battles run in the real program, with the sample's content, from the repository's root.

#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>

#include "app/GameProgram.h"
#include "app/Options.h"
#include "cardbattle/view/WatchedBattle.h"
#include "core/bus/Messenger.h"
#include "core/bus/MsgManager.h"
#include "core/lua/LuaManager.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/SceneControl.h"
#include "engine/script/ScriptState.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"
#include "server/GameServer.h"

namespace {

// The scaled length is asked for again in each frame, so a time scale that changes during the
// battle takes effect at once. Sixty frames stand for one second, however fast they run.
void RunShownFrames(int frames) {
  constexpr double kFrame = 1.0 / 60;
  for (int i = 0; i < frames; ++i) Engine::FrameLoop::Run(Engine::ClockControl::ScaledLength(kFrame), kFrame);
}

// An error comes back as text. Throwing it stops the benchmark, where a battle that never started
// would otherwise pass for a very quick one.
void RunBattleScript(const std::string& chunk) {
  const std::string error = LuaManager::GameLua()->Run("local CardBattle = require('CardBattle') " + chunk, "bench");
  if (!error.empty()) throw std::runtime_error(error);
}

// Five against five who cannot fall.
RPGBattleInput StartGameForLongBattle() {
  Options options;
  options.content = "content";
  options.data = std::filesystem::temp_directory_path() / "shown-battle-bench";
  options.offline = true;
  // Clears what an earlier run left in the data folder, so that each start begins from the same
  // state.
  std::filesystem::remove_all(options.data);
  Engine::SceneControl::Reset();
  Engine::Log::SetEnabled(false);
  GameProgram::Start(options);
  // Two seconds of frames give the started program time to run before the first script asks for
  // CardBattle.
  RunShownFrames(120);
  // The level-two long brackets let the JSON into the script without escaping quotes, backslashes
  // or a plain "]]". Only the sequence "]==]" inside the text would end it early.
  RunBattleScript("CardBattle.LoadTables([==[" + Engine::Files::ReadText("content/battle/tables.json") + "]==])");
  auto input = LogicBattleUtil::FromJsonToBattleInput(Engine::Files::ReadText("content/battle/two_waves.json"));
  constexpr int kHealth = 5;
  for (auto& unit : input.players) unit.a[kHealth] = 1'000'000'000;
  // Raising the first wave is enough here: as long as it stands, no later wave has its turn.
  for (auto& unit : input.enemies[0].monster_list) unit.a[kHealth] = 1'000'000'000;
  return input;
}

void ShowBattle(const RPGBattleInput& input) {
  RunBattleScript("CardBattle.Play([==[" + Engine::ToJson(input) + "]==], function() end)");
}

// The extra frame runs after closing and outside both clocks, so the next battle starts after a
// frame without this one.
void CloseBattle() {
  RunBattleScript("CardBattle.Close()");
  RunShownFrames(1);
}

void EndGameOfBattles() {
  Manager::UnInit();
  Engine::SceneControl::Reset();
}

template <class Work>
double SecondsOfWork(const Work& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void SkipOfAShownBattle(benchmark::State& state) {
  const RPGBattleInput input = StartGameForLongBattle();
  double skip = 1e9, hidden = 1e9;
  for (auto _ : state) {
    ShowBattle(input);
    // No frame runs between showing and skipping, so the skip has the whole battle ahead of it,
    // just as the hidden battle does. Showing and closing stay outside the clock.
    skip = std::min(skip, SecondsOfWork([] { MsgManager::Broadcast("RPGBattle:action_skip_battle", {{"str", ""}}); }));
    CloseBattle();
    hidden = std::min(hidden,
                      SecondsOfWork([&] { LogicBattleManager::PlayHidden(std::make_shared<RPGBattleInput>(input)); }));
  }
  EndGameOfBattles();
  state.counters["of a hidden one (at most 1.2)"] = skip / hidden;
}
BENCHMARK(SkipOfAShownBattle)->Iterations(10);

void LateFrameOfAShownBattle(benchmark::State& state) {
  const RPGBattleInput input = StartGameForLongBattle();
  double early = 1e9, late = 1e9;
  for (auto _ : state) {
    ShowBattle(input);
    // Nine seconds pass, the tenth is timed, 69 more pass, and the next one timed is the 80th,
    // since 9 + 1 + 69 = 79. A ratio above 1 means that frames get dearer as the battle goes on.
    RunShownFrames(9 * 60);
    early = std::min(early, SecondsOfWork([] { RunShownFrames(60); }));
    RunShownFrames(69 * 60);
    late = std::min(late, SecondsOfWork([] { RunShownFrames(60); }));
    CloseBattle();
  }
  EndGameOfBattles();
  state.counters["80th of 10th second (at most 1.1)"] = late / early;
}
BENCHMARK(LateFrameOfAShownBattle)->Iterations(5);

}  // namespace
