#pragma once

#include <gtest/gtest.h>

#include "engine/device/InputControl.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitPicture.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Node.h"
#include "support/World.h"

// A screen of 1280 × 720 pixels whose middle is the world's, with a unit for each pixel, seen by an event camera.
class KitScreen : public testing::Test {
 protected:
  KitScreen() { camera = AddCamera(0); }

  static Engine::Camera* AddCamera(float depth) {
    Engine::Node* node = World::Make("camera");
    node->SetPosition({0, 0, -100});
    auto* camera = node->Add<Engine::Camera>();
    camera->isOrthographic = true;
    camera->orthographicSize = 360;
    camera->depth = depth;
    camera->clear = Engine::CameraClear::Depth;
    node->Add<Engine::KitEventCamera>();
    return camera;
  }

  // With a collider, and a widget of the same size when it has a depth.
  static Engine::Node* MakeArea(std::string_view name, Engine::Rectangle area, int depth = -1,
                                Engine::Node* parent = nullptr) {
    Engine::Node* node = World::Make(name, parent);
    node->SetPosition(area.Centre());
    node->Add<Engine::BoxCollider>()->SetSize({area.width, area.height, 1});
    if (depth < 0) return node;
    auto* picture = node->Add<Engine::KitTexture>();
    picture->SetSize(static_cast<int>(area.width), static_cast<int>(area.height));
    picture->SetDepth(depth);
    return node;
  }

  // From the screen's middle.
  void Move(Engine::Vector2 point) {
    Engine::InputControl::MoveMouse(point + Engine::Vector2(640, 360));
    world.Step();
  }
  void Press(Engine::Vector2 point) {
    Engine::InputControl::MoveMouse(point + Engine::Vector2(640, 360));
    Engine::InputControl::SetButton(0, true);
    world.Step();
  }
  void Release() {
    Engine::InputControl::SetButton(0, false);
    world.Step();
  }
  void Click(Engine::Vector2 point) {
    Press(point);
    Release();
  }

  World world;
  Engine::Camera* camera = nullptr;
};
