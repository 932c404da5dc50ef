/*
 * Sets up the world that the canvas tests share: a root canvas with a scaler, an orthographic
 * camera below it and a screen of 1280 × 720. Make and Show put rectangles and graphics into it.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasScaler.h"
#include "engine/canvas/Graphic.h"
#include "engine/device/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/NodeRectangle.h"
#include "support/World.h"

namespace Engine {

// A canvas as the game has one: its camera hangs below it, and windows are made for 1334 × 750.
class CanvasWorld : public testing::Test {
 protected:
  CanvasWorld() {
    SetScreen(1280, 720);
    m_camera->isOrthographic = true;
    m_camera->orthographicSize = 1;
    // Camera and canvas are both at the origin, so the range has to begin behind the camera for
    // the canvas to be seen.
    m_camera->nearPlane = -1.5f;
    m_canvas->SetMode(CanvasMode::BeforeCamera);
    m_canvas->SetCamera(m_camera);
    m_scaler->SetReferenceSize({1334, 750});
    m_scaler->SetMatch(1);
  }
  // The screen is static and would otherwise carry its size over into the next test.
  ~CanvasWorld() override { Screen::current = {}; }

  static void SetScreen(int32_t width, int32_t height) {
    Screen::current.width = width;
    Screen::current.height = height;
  }
  // Without a parent the node goes below the root. The size is set first, then the place relative
  // to the anchors.
  Node* Make(std::string_view name, Vector2 size, Vector2 place = {}, Node* parent = nullptr) {
    Node* node = World::Make(name, parent ? parent : m_root);
    node->Rect()->SetSize(size);
    node->Rect()->SetAnchoredPosition(place);
    return node;
  }
  template <class T = Graphic>
  T* Show(std::string_view name, Vector2 size, Vector2 place = {}, Node* parent = nullptr) {
    return Make(name, size, place, parent)->template Add<T>();
  }

  // The order of these members matters: each initialiser uses those above it, and the world, being
  // first, is destroyed last.
  World world;
  Node* m_root = World::Make("root");
  Canvas* m_canvas = m_root->Add<Canvas>();
  CanvasScaler* m_scaler = m_root->Add<CanvasScaler>();
  Camera* m_camera = World::Make("camera", m_root)->Add<Camera>();
};

}  // namespace Engine
