/*
 * Gives animation tests a world, a node named "hero" and a component whose methods clips can call
 * by name. The listener writes what it hears to the world's trace, which a test takes and
 * compares. Content is written into the world's folder and loaded from there.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/module.h"
#include "engine/content/Resources.h"
#include "engine/content/module.h"
#include "engine/device/Files.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

// Notes what clips and timelines call.
class Listener : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<Listener>& type) {
    type.Base<Component>()
        .Method<&Listener::Hear>("Hear")
        .Method<&Listener::Count>("Count")
        .Method<&Listener::Weigh>("Weigh")
        .Method<&Listener::Wink>("Wink")
        .Method<&Listener::Vanish>("Vanish");
  }
  void Hear(const std::string& text) { World::Note(text); }
  void Count(int32_t number) { World::Note("count " + std::to_string(number)); }
  // Writes hundredths cut to a whole number, so 0.5 becomes "weigh 50" and no float formatting
  // enters the trace.
  void Weigh(float number) { World::Note("weigh " + std::to_string(static_cast<int>(number * 100))); }
  void Wink() { World::Note("wink"); }
  // Destroys the node at once, in the middle of the event, so whoever called must not go on using
  // it.
  void Vanish() { Engine::DestroyNow(&GetNode()); }
};

// Content written by the test, and a node that listens.
class AnimationTest : public testing::Test {
 protected:
  AnimationTest() {
    // The types are registered before a node gets the listener or content is loaded.
    Engine::ClassRegistry& registry = Engine::ClassRegistry::Instance();
    Engine::DescribeContent(registry);
    Engine::DescribeAnimation(registry);
    registry.Add<Listener>();
    node = World::Make("hero");
    node->Add<Listener>();
  }

  void Write(const std::string& file, const std::string& text) { Engine::Files::Write(world.folder / file, text); }
  template <class T>
  T* Load(const std::string& path) {
    // The resource folder is shared state, so every load points it at this test's folder first.
    Engine::Resources::SetFolder(world.folder.Path());
    return Engine::Resources::Load<T>(path);
  }

  World world;
  Engine::Node* node;
};
