#pragma once

#include <gmock/gmock.h>

#include <functional>
#include <string>
#include <vector>

#include "engine/device/Input.h"
#include "fightgame/client/ClientNeighbours.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/ClientSession.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "fightgame/view/ports/ViewsOfClient.h"
#include "support/GameWorld.h"

namespace MavoGame {

// Builds nodes from the text of a template.
Engine::Node* BuildNodes(const std::string& text, Engine::Node* parent = nullptr);
// A finger on a point of a node that lies on a canvas without a camera. Each takes one frame.
void TouchNode(World& world, Engine::TouchPhase phase, const Engine::Node& node, Engine::Vector2 point = {},
               int32_t finger = 0);
void TapNode(World& world, const Engine::Node& node, Engine::Vector2 point = {});

// The fight mode with the sample's UI root, panels and scripts, after its first loading.
class PanelTest : public testing::Test {
 protected:
  using Texts = std::vector<std::string>;

  struct StatisticsSink : ClientNeighbours {
    void TrackAdjustCustomEvent(const Engine::Table& parameters) override { all += parameters.Get("GuideLog").Text(); }
    std::string all;
  };

  explicit PanelTest(const std::vector<std::pair<std::string, std::string>>& files = {});
  void TearDown() override { EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty()); }

  static LayoutMgr& Layout() { return LayoutMgr::Required(); }
  // Frames of one fixed step each; throws when the condition never holds.
  void StepUntil(const std::function<bool()>& condition);
  // Opens the panel and waits for its screen.
  template <class Screen = UIBase>
  Screen& Open(LogicModuleIndex index) {
    const std::shared_ptr<Widget> module = Layout().OpenPanel(index);
    StepUntil([&] { return module->IsShow(); });
    return dynamic_cast<Screen&>(*module->m_View);
  }
  static bool IsShown(LogicModuleIndex index) { return Layout().GetLogicModule(index)->IsShow(); }
  void Tap(const Engine::Component* control) { TapNode(world, control->GetNode()); }
  Texts Errors() const { return world.log.Texts(Engine::LogType::Error); }
  void StartStage();  // until control begins

  Plugged<ViewsOfClient> screens;
  Plugged<StatisticsSink> statistics;
  Plugged<ClientSession> session;
  Plugged<ClientCurrentStage> currentStage;
  GameWorld world;
  Client* client;
};

}  // namespace MavoGame
