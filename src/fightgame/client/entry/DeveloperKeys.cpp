/*
 * Keyboard shortcuts for development, polled on each call of Client::MyTestUpdate. The keys at the
 * top work without a map: they raise a test timeline, pause or resume, run a script chunk and
 * change the time scale. The rest need a current map, and the last two also a solo stage.
 */
#include "base/runtime/FG_EventSystemMgr.h"
#include "core/lua/LuaManager.h"
#include "core/lua/LuaResourceLoader.h"
#include "engine/device/Clock.h"
#include "engine/device/Input.h"
#include "engine/script/ScriptState.h"
#include "fightgame/client/ClientNeighbours.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/StageStatics.h"
#include "framework/runtime/bridge/FGLua.h"

namespace MavoGame {
namespace {

void RunDeveloperChunk() {
  std::string name = "Game/FightGame/test";
  const LuaResourceLoader::Text chunk = LuaResourceLoader::Instance().ReadFileStr(name);
  // Does nothing if the chunk cannot be read or the game's Lua state does not exist.
  if (!chunk || !LuaManager::GameLua()) return;
  const std::string error = LuaManager::GameLua()->Run(*chunk, name);
  if (!error.empty()) Engine::Log::Error(error);
}

void StepTimeScale(float addend, float factor) {
  const float scale = Engine::Clock::TimeScale();
  // From a scale of 1, ] gives 2 and [ gives 0.5; with Control held they give 1.1 and 0.9. A scale
  // of 0 can only be left with Control, since doubling it stays 0.
  Engine::Clock::SetTimeScale(Engine::Input::IsHeld(Engine::Key::Control) ? scale + addend : scale * factor);
  ClientNeighbours::Current().SetCardBattleTimeScale();
}

}  // namespace

void Client::MyTestUpdate() {
  using Engine::Input, Engine::Key;
  constexpr int32_t kTestTimeline = 1001, kTestSkill = 1000015;
  // When both keys go down in the same call, only T is served.
  if (Input::WentDown(Key('t'))) {
    FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::PlayTimeline, kTestTimeline);
  } else if (Input::WentDown(Key('z'))) {
    FGLua::PauseOrResume(false, false);
  }
  if (Input::WentUp(Key::F3)) RunDeveloperChunk();
  if (Input::WentDown(Key(']'))) StepTimeScale(0.1f, 2);
  if (Input::WentDown(Key('['))) StepTimeScale(-0.1f, 0.5f);

  const CMap* map = CMapMgr::Get();
  if (!map) return;
  // Held for the rest of the function, so the stage outlives whatever the keys set off.
  const std::shared_ptr<FightStage> stage = map->SharedStage();
  CMasterPlayer* master = stage->Players().GetMaster();
  // F1 and F2 act only while TestTempPara reads as an integer, which is the animation they play:
  // F1 on the monsters, F2 on the master.
  if (const std::optional<int32_t> animation = Engine::ReadInt32(TestTempPara)) {
    if (Input::WentDown(Key::F1)) {
      for (const auto& monster : map->GetObjList(THINGCLASS_MONSTER).Values()) {
        monster->TellView(&ThingView::PlayAnima, *animation);
      }
    }
    if (Input::WentDown(Key::F2) && master) master->TellView(&ThingView::PlayAnima, *animation);
  }
  if (!stage->IsSolo()) return;
  if (Input::WentDown(Key::F4) && master) master->PlayerUseSkill(kTestSkill, nullptr);
  if (Input::WentDown(Key::F10)) stage->Events().TriggerGameEventEventStr(-1, -1, TestPara, nullptr);
}

}  // namespace MavoGame
