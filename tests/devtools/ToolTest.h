/*
 * Drives the tools the way a tester's hands would and reads back what they show. The input helpers
 * change the simulated device and then step the world, so a tool meets the change in a frame of
 * its own. The fixture owns that world and fails a test at its end if an exception was logged;
 * errors are merely collected for the test to inspect.
 */
#pragma once

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/InputControl.h"
#include "engine/render/GuiControl.h"
#include "engine/text/Text.h"
#include "support/GameWorld.h"

// What a tester does with the tools, for any World.

inline void PressKey(World& world, Engine::Key key) {
  // One frame with the key held and one with it released, so no key stays down for the next call.
  for (const bool isHeld : {true, false}) {
    Engine::InputControl::SetKey(key, isHeld);
    world.Step();
  }
}

// A finger on a node of a canvas without a camera, whose world is in pixels.
inline void TapNode(World& world, const Engine::Node* node) {
  // A failed ASSERT leaves this helper alone; the calling test goes on.
  ASSERT_NE(node, nullptr);
  for (const Engine::TouchPhase phase : {Engine::TouchPhase::Began, Engine::TouchPhase::Ended}) {
    Engine::InputControl::SetTouch(0, phase, Engine::Vector2(node->Position()));
    world.Step();
  }
}

inline void ClickGui(World& world, const std::string& text) {
  ASSERT_TRUE(Engine::GuiControl::Click(text)) << text;
  world.Step();
}

inline std::vector<std::string> GuiTexts() {
  std::vector<std::string> texts;
  for (const Engine::GuiControl::Item& item : Engine::GuiControl::Items()) texts.push_back(item.text);
  return texts;
}

// An empty path reads the root itself. A missing node yields a text such as "(no a/b)" that shows
// up in the failed comparison, but a node that is found must carry a Text.
inline std::string LabelText(Engine::Node* root, const std::string& path) {
  const Engine::Node* label = root->Find(path);
  return label ? label->Get<Engine::Text>()->GetText() : "(no " + path + ")";
}

inline Engine::Node* OpenTemplate(const std::string& path) {
  return Engine::Instantiate(*Engine::Ref(Engine::Resources::Load<Engine::Template>(path)));
}

struct ToolTest : testing::Test {
  template <class Tool>
  Tool* AddTool() {
    return world.Make("tool")->Add<Tool>();
  }
  Engine::Node* Build(const std::string& xml) {
    world.Write("resources/fixture.template", xml);
    return OpenTemplate("fixture");
  }
  std::vector<std::string> Errors() const { return world.log.Texts(Engine::LogType::Error); }
  void TearDown() override { EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty()); }

  GameWorld world;
};
