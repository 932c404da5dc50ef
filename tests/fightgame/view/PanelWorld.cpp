/*
 * Builds the world in which panel tests run: it ships the sample files, loads the first scene's UI
 * root, starts the client and Lua, and offers helpers that touch nodes and step frames. The
 * content comes first because the scene and scripts are loaded after it, and the constructor
 * returns only when the first loading is done.
 */
#include "fightgame/view/PanelWorld.h"

#include "core/lua/LuaManager.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/device/InputControl.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/sim/stage/FightStage.h"
#include "framework/runtime/bridge/StartGamePara.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "support/StepUntil.h"
#include "support/fight/ShippedFightContent.h"

namespace MavoGame {

Engine::Node* BuildNodes(const std::string& text, Engine::Node* parent) {
  const auto find = [](std::string_view path, const Engine::ClassInfo& wanted) {
    return Engine::Resources::Load(path, wanted);
  };
  const Engine::Template* content = Engine::ReadTemplate(text, "test", find);
  Engine::Node* node = Engine::Instantiate(*content, parent);
  // Gives the instance the template root's own name, whatever Instantiate() called it.
  node->SetName(content->Root().Name());
  return node;
}

void TouchNode(World& world, Engine::TouchPhase phase, const Engine::Node& node, Engine::Vector2 point,
               int32_t finger) {
  // The point is local to the node. The touch is set before the step so that this frame reads it.
  Engine::InputControl::SetTouch(finger, phase, Engine::Vector2(node.ToWorld(point)));
  world.Step();
}

void TapNode(World& world, const Engine::Node& node, Engine::Vector2 point) {
  world.Step();  // what has just been shown is laid out
  TouchNode(world, Engine::TouchPhase::Began, node, point);
  TouchNode(world, Engine::TouchPhase::Ended, node, point);
}

PanelTest::PanelTest(const FightFiles& files) {
  ShipFightContent(world, files);
  const auto* scene = Engine::Resources::Load<Engine::Template>("FirstScene");
  for (const Engine::Node* node : scene->Root().Children()) {
    if (node->Name() == "ui_root") Engine::Instantiate(*node)->SetName("ui_root");
  }
  client = world.Make("FightGame")->Add<Client>();
  client->isTestMode = false;
  ClientInit::InitListener();
  client->Init();
  world.Make("Game")->Add<LuaManager>();
  StepUntil([] { return !ClientInit::isFirstLoading && ShaderMgr::Instance()->GetShader(eShaderRes::eUIMatAnim); });
  world.Run(
      "Fight = require('Fight') Fight.Prepare() layout, Panel = MavoGame.LayoutMgr.Instance, "
      "MavoGame.LogicModuleIndex");
  // Drops what loading logged, so Errors() and the check in TearDown() see just the test's own
  // messages.
  world.log.Clear();
}

// Passes a limit of 300 and the world's log to the free function, which advances by StepFixed().
void PanelTest::StepUntil(const std::function<bool()>& condition) {
  ::StepUntil(condition, 300, world.log, [this] { world.StepFixed(); });
}

void PanelTest::StartStage() {
  StartGamePara::Dispatch(1);
  StepUntil([] { return GameServerManager::Instance()->Context()->isBeignControl; });
}

}  // namespace MavoGame
