/*
 * Builds the world that the HUD tests share and gives them their tools for finding nodes,
 * replacing tables, touching the screen and passing time. The constructor brings the client up in
 * a fixed order and returns only when the panels can be used. The tools rely on that and reach the
 * screens through the registered modules without checking. No stage runs until StartStage is
 * called.
 */
#include "HudTest.h"

#include <algorithm>
#include <stdexcept>

#include "core/lua/LuaManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/InputControl.h"
#include "engine/render/Camera.h"
#include "engine/text/Text.h"
#include "engine/values/Text.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/view/hud/heads/HeadModule.h"
#include "framework/config/Registry.h"
#include "framework/runtime/bridge/StartGamePara.h"
#include "support/StepUntil.h"
#include "support/fight/ShippedFightContent.h"

namespace MavoGame {

// The content is shipped first because the templates below are loaded from it. The script needs
// the LuaManager and the end of the first loading.
HudTest::HudTest(const FightFiles& files) {
  ShipFightContent(world, files);
  for (const char* name : {"BaseCameraRoot", "FirstScene"}) {
    Engine::Instantiate(*Engine::Resources::Load<Engine::Template>(name))->SetName(name);
  }
  ClientInit::InitListener();
  Client::Required().Init();
  Engine::Scene::Find("Game")->Add<LuaManager>();
  StepUntil([] { return !ClientInit::isFirstLoading; });
  // `notes`, `bus`, `controls` and the others are globals on purpose, so that later Run calls of a
  // test still find them.
  world.Run(R"(
    require("Fight").Prepare()
    notes, Event, bus = {}, MavoGame.FG_GameEvent, MavoGame.FG_EventSystemMgr.Instance
    function Note(name)
      return function(...)
        local words = { name }
        for _, value in ipairs({ ... }) do table.insert(words, tostring(value)) end
        table.insert(notes, table.concat(words, " "))
      end
    end
    layout = MavoGame.LayoutMgr.Instance
    controls, tips = MavoGame.BattleControlModule.CreateLogicModule(), MavoGame.RotateTipModule.CreateLogicModule()
    controls.OnShootEventHandler = function(event, stick) Note("aim")(event, stick:GetMoveAngle()) end
    for _, module in ipairs({ controls, tips }) do layout:Register(module) module:SetVisible(true) end
    layout:OpenPanel(MavoGame.LogicModuleIndex.eLM_PanelHead))");
  // The panels arrive some steps after the script has run, and Controls() and Tips() dereference
  // them.
  StepUntil([] { return BattleControlModule::RegisteredScreen() && RotateTipModule::Registered()->m_ui; });
  world.Step(2);
  // Drops what start-up has logged, so Errors() and TearDown tell of the test alone.
  world.log.Clear();
}

// Exceptions in scripts and callbacks end up in the log, so this is what makes a test fail for
// them.
void HudTest::TearDown() {
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty());
}

UIPanelHead& HudTest::Heads() {
  return *HeadModule::Registered()->m_uiHead;
}

// A null root counts as a missing node, so a head without one gives a readable failure instead of
// a crash.
Engine::Node& HudTest::At(Engine::Node* root, std::string_view path) {
  Engine::Node* node = root ? root->Find(path) : nullptr;
  if (!node) throw std::runtime_error("there is no node " + std::string(path));
  return *node;
}

std::string HudTest::TextOf(const Engine::Node& node) {
  return node.GetBelow<Engine::Text>(true)->GetText();
}

// Keeps the order of the given paths, not that of the tree. A path that isn't there throws instead
// of counting as inactive.
std::string HudTest::ActiveAmong(Engine::Node& root, std::initializer_list<std::string_view> paths) {
  std::vector<std::string> active;
  for (const std::string_view path : paths) {
    if (At(&root, path).IsActive()) active.emplace_back(path);
  }
  return Engine::Join(active, " ");
}

// Puts a new table in place of the old one, so rows that aren't given are gone. The id must be a
// registered one. A failed load leaves the old table, and the calling test runs on, since ASSERT
// returns from this function only.
void HudTest::SetRows(eAllCSV id, std::string_view rows) {
  const auto table = std::ranges::find(RegisteredTables(), id, &RegisteredTable::id)->create();
  ASSERT_TRUE(table->Load(Engine::BytesOf("key\ncaption\nint\n" + std::string(rows))));
  CsvMgr::Instance()->m_mapCSV.Set(id, table);
}

// Each phase gets a step of its own, or the game would see just the last one.
void HudTest::Touch(Engine::TouchPhase phase, Engine::Vector2 pixel) {
  Engine::InputControl::SetTouch(0, phase, pixel);
  world.Step();
}

// Takes three steps in all, which counts in tests that measure time in steps. Without a camera the
// canvas already places its nodes in pixels.
void HudTest::Tap(Engine::Node& node) {
  world.Step();  // lays it out
  const Engine::Camera* camera = Engine::Canvas::Of(node)->GetCamera();
  const Engine::Vector2 pixel(camera ? camera->WorldToScreen(node.Position()) : node.Position());
  Touch(Engine::TouchPhase::Began, pixel);
  Touch(Engine::TouchPhase::Ended, pixel);
}

// The leading colons pick the shared function, as the plain name would find this member.
void HudTest::StepUntil(const std::function<bool()>& condition) {
  ::StepUntil(condition, 1500, world.log, [this] { world.StepFixed(); });
}

void HudTest::StartStage() {
  StartGamePara::Dispatch(1);
  StepUntil([] { return GameServerManager::Instance()->Context()->isBeignControl; });
  world.Step(55);  // a black mask fades out, and takes the taps meanwhile
}

}  // namespace MavoGame
