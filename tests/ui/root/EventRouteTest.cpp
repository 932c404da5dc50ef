/*
 * A small tree of scene, window, panel and button is built for each test, and FindEventRoute is
 * called on the button to see what it gathers on the way up. The tests check where the walk stops,
 * how the plugin name prefixes the keys, which form fields become parameters, and which lines are
 * logged or recorded. Log texts are read from the world's log, while recorded clicks pass through
 * ClickLines into the world's trace.
 */
#include "ui/root/events/EventRoute.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/files/CrashSink.h"
#include "core/settings/Const.h"
#include "engine/text/Text.h"
#include "support/GameWorld.h"
#include "ui/root/events/Form.h"
#include "ui/root/events/UIMsgPlugin.h"

namespace {

using Engine::LogType;
using Engine::Node;
using testing::ElementsAre;
using testing::IsEmpty;
using UiRoot::FindEventRoute;

struct ClickLines : CrashSink {
  void PrintLog(std::string_view line) override { World::Note(std::string(line)); }
};

class EventRoutes : public testing::Test {
 protected:
  // The field is switched off at the end, so a test that finds its value also shows that hidden
  // fields are carried.
  void AddField(Node* parent, std::string_view key, std::string_view value) {
    Node* field = world.Make(key, parent);
    field->Add<FormParam>();
    world.Make("label", field)->Add<Engine::Text>()->SetText(value);
    field->SetActive(false);
  }

  // The world must stay the first member, because the nodes below are made from it as the fixture
  // is initialised.
  GameWorld world;
  Plugged<ClickLines> sink;
  Node* window = world.Make("Bag_uiwindow", world.Make("City_scene"));
  Node* panel = world.Make("panel", window);
  Node* button = world.Make("[3]buy", panel);
};

TEST_F(EventRoutes, EndAtTheNearestWindowSceneOrMarker) {
  const auto route = FindEventRoute(*button);
  EXPECT_EQ(route->stopNode, window);
  EXPECT_EQ(route->Key("action_[3]buy"), "Bag:action_[3]buy");
  EXPECT_EQ(route->StrippedKey("action_[3]buy"), "Bag:action_buy");
  EXPECT_EQ(route->parameters.Get("button").AsObject(), button);
  EXPECT_EQ(FindEventRoute(*window->Parent())->stop, UiRoot::EventRoute::Stop::Scene);

  // The marker on the panel is nearer than the window, but it ends the walk only when the option
  // asks for it.
  MVUINew::SetUIMsgPlugin("Shop", window, "panel");
  EXPECT_EQ(FindEventRoute(*button)->plugin, "Bag");
  EXPECT_EQ(FindEventRoute(*button, {.stopsAtMsgPlugin = true})->plugin, "Shop");

  EXPECT_FALSE(FindEventRoute(*world.Make("alone")));
  EXPECT_THAT(world.log.Texts(LogType::Error), ElementsAre("uiwindow not exist!"));
}

TEST_F(EventRoutes, CarryTheFieldsOfFormsAndKeepSecretsOutOfTheLog) {
  panel->Add<Form>();
  AddField(panel, "password", "hunter2");
  EXPECT_EQ(FindEventRoute(*button)->parameters.Get("password").Text(), "hunter2");
  EXPECT_THAT(world.log.Texts(LogType::Warning), ElementsAre("password, ***"));

  // Both forms now hold the same key, and the value of the outer one wins. The repetition is
  // reported only on request.
  window->Add<Form>();
  AddField(window, "password", "outer");
  EXPECT_EQ(FindEventRoute(*button)->parameters.Get("password").Text(), "outer");
  EXPECT_THAT(world.log.Texts(LogType::Error), IsEmpty());
  FindEventRoute(*button, {.logsRepeatedKey = true});
  EXPECT_THAT(world.log.Texts(LogType::Error), ElementsAre("[FormParam exist].", "[FormParam exist]."));
}

TEST_F(EventRoutes, AreRecordedOnceTheFirstRequestIsOver) {
  // This call comes before the flag is set and the next one opts out, so just the last leaves a
  // line.
  FindEventRoute(*button);
  Const::INIT_REQUEST_OVER = true;
  FindEventRoute(*button, {.writesRecord = false});
  FindEventRoute(*button);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("click_button:Bag_uiwindow/panel/[3]buy"));
}

}  // namespace
