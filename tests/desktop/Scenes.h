#pragma once

#include <gmock/gmock.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"

// A canvas over the whole screen, without a camera: its units are pixels.
inline Engine::Node* MakeScreenCanvas() {
  Engine::Node* node = Engine::Node::Make("canvas", nullptr);
  node->Add<Engine::Canvas>()->SetMode(Engine::CanvasMode::BeforeCamera);
  node->Get<Engine::Canvas>()->FollowCamera();
  return node;
}

// A component on a new node that covers this rectangle, counted from the bottom left of its parent.
template <class T>
T* AddAt(Engine::Node* parent, const Engine::Rectangle& box) {
  Engine::Node* node = Engine::Node::Make("part", parent);
  node->MakeRect().SetSize(box.Size());
  node->SetLocalPosition(parent->Rect()->Rect().Min() + box.Centre());
  return node->Add<T>();
}

inline Engine::Image* AddImage(Engine::Node* parent, const Engine::Rectangle& box, const Engine::Colour& colour) {
  auto* image = AddAt<Engine::Image>(parent, box);
  image->SetColour(colour);
  return image;
}
