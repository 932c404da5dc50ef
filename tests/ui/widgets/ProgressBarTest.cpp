/*
 * Plays a touch on a progress bar over several frames and checks the order of the events it
 * causes. The listeners write into one shared trace, so their order can be compared as a single
 * list.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/Image.h"
#include "engine/device/InputControl.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/bars/MVUIProgressBar.h"

namespace {

TEST(UiProgressBar, TellsPressesReleasesAndThePlayersChanges) {
  GameWorld world;
  MVUIManager::Init();
  Engine::Node& node = MVUIManager::CreateElement<Engine::Image>()->GetNode();
  node.Rect()->SetSize({500, 50});
  auto* bar = node.Add<MVUIProgressBar>();
  bar->SetFill(world.Make("fill", &node));
  bar->SetMost(4);
  bar->SetWhole(true);
  bar->onClick.Add([] { World::Note("click"); });
  bar->onSubmit.Add([](float value) { World::Note("submit " + std::to_string(static_cast<int>(value))); });
  MVUIProgressBar::onUserChangeValue().Add([](Engine::Node*) { World::Note("changed"); });
  // The listeners are in place already, yet this change leaves no trace: only changes by touch are
  // told.
  bar->SetValue(2);

  const auto touch = [&](Engine::TouchPhase phase, float x) {
    Engine::InputControl::SetTouch(0, phase, {x, 360});
    world.Step();
  };
  world.Step();
  // The bar is 500 wide around x = 640, so it starts at 390 and a unit takes 125. 650 gives 2.08,
  // still 2 as a whole number; 760 gives 2.96, which becomes 3.
  touch(Engine::TouchPhase::Began, 640);
  touch(Engine::TouchPhase::Moved, 650);
  touch(Engine::TouchPhase::Moved, 760);
  touch(Engine::TouchPhase::Ended, 760);
  EXPECT_THAT(world.TakeTrace(), testing::ElementsAre("click", "changed", "submit 3"));
}

}  // namespace
