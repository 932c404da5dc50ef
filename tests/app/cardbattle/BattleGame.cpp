/*
 * Starts the program, waits until its scripts and shaders can be used, and then lets tests talk to
 * battles through Lua chunks and broadcast messages. Prepare clears what the last battle left and
 * puts a callback in place that fills heard and record; StepUntil then moves the world on until a
 * test's condition holds.
 */
#include "app/cardbattle/BattleGame.h"

#include "app/ProgramRun.h"
#include "core/lua/LuaManager.h"
#include "engine/device/Files.h"
#include "engine/script/ScriptState.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "support/Repository.h"

BattleGame::BattleGame() {
  StartProgram(world);
  WaitForScripts();
}

void BattleGame::WaitForScripts() {
  StepUntil([] {
    auto* shaders = MavoGame::ShaderMgr::Instance();
    return LuaManager::GameLua() && shaders && shaders->GetShader(MavoGame::eShaderRes::eUIMatAnim);
  });
  const std::string tables = Engine::Files::ReadText(InRepository("content/battle/tables.json"));
  // The long brackets [==[ take the JSON as it is, without escapes for its quotes or backslashes.
  Lua("CardBattle = require('CardBattle') CardBattle.LoadTables([==[" + tables + "]==])");
  // Messages of the start are dropped, so that Errors and Exceptions hold only what came later.
  world.log.Clear();
}

void BattleGame::Lua(const std::string& chunk) {
  EXPECT_EQ(LuaManager::GameLua()->Run(chunk, "test"), "");
}

BattleGame::Input BattleGame::Read(const std::string& name) {
  const std::string text = Engine::Files::ReadText(InRepository("content/battle/") + name + ".json");
  return std::make_shared<RPGBattleInput>(LogicBattleUtil::FromJsonToBattleInput(text));
}

void BattleGame::Prepare(const Input& input) {
  heard.clear();
  record.clear();
  Lua("CardBattle.SetUp([==[" + Engine::ToJson(*input) + "]==])");
  MsgManager::SetMsgToLuaCbk([this](std::string key, std::string text) {
    const bool isResult = key == "RPGBattle:action_finish_battle";
    if (isResult) record = text;
    heard.push_back(isResult || text.empty() ? key : key + " " + text);
    // This comes last because the answer may release the battle, and the result has to be written
    // down by then.
    if (answer) answer(key);
  });
}

void BattleGame::Play(const Input& input) {
  Prepare(input);
  Send("start_battle");
}

void BattleGame::Send(const std::string& action, const std::string& text) {
  MsgManager::Broadcast("RPGBattle:action_" + action, {{"str", text}});
}

void BattleGame::StepUntil(const std::function<bool()>& condition, double seconds) {
  for (int frames = 0; !condition(); ++frames) {
    // The condition is tested before each step, so one that already holds costs no frame. At 0.05
    // s a step the limit is 1000 s.
    if (frames > 20000)
      throw std::runtime_error("the condition never held: " + Engine::Join(world.log.Texts(), "\n").substr(0, 999));
    world.Step(1, seconds);
  }
}
