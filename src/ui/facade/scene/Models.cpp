/*
 * Fits sketches and models to the distance between two marker nodes, and lets a touch area turn a
 * model. The width between the markers becomes a scale factor; for models, FitModel then also sets
 * the depth, the drawing order and the particle scale. The MVUI functions report missing nodes
 * before they start, and their models go to the opposite side along z from those of MVUINew. Touch
 * areas of both kinds are set up through ControlModel.
 */
#include "ui/facade/scene/Models.h"

#include <cmath>

#include "base/runtime/Debuger.h"
#include "engine/media/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "engine/values/Format.h"
#include "ui/root/paths/Effects.h"
#include "ui/root/paths/Searches.h"
#include "ui/root/paths/Subtree.h"

using Engine::Collider;
using Engine::Node;
using Engine::Ref;

namespace {

// Compares local positions, so the markers should have the same parent. Their order doesn't
// matter: x at -100 and 156 gives 256 either way.
float MarkedWidth(const Node& topLeft, const Node& bottomRight) {
  return std::abs(bottomRight.LocalPosition().x - topLeft.LocalPosition().x);
}

// Reports once, even when both markers are missing.
bool RequireMarkers(const Node* topLeft, const Node* bottomRight, const std::string& operation) {
  if (!topLeft || !bottomRight) MVUI::ReportError(operation + " marker null");
  return topLeft && bottomRight;
}

void DrawInFront(Node* node) {
  if (auto* renderer = MVUINew::Locate<Engine::Renderer>(node, {})) renderer->SetSortingOrder(1000);
}

// `direction` is 1 or -1 along z.
void FitModel(Node& model, float width, const std::vector<Ref<Node>>& moved, float direction) {
  constexpr float kModelWidth = 1.47f, kDepthStep = 500;
  // Multiplies the present scale: a width of 2.94 doubles it, and a second call with that width
  // doubles it again.
  model.SetLocalScale(model.LocalScale() * (width / kModelWidth));
  // Must follow the scaling, since the depth is the next multiple of 500 beyond the new x scale:
  // 730 gives 1000, or -1000 with the direction -1. A scale of exactly 500 also gives 1000.
  const float depth = direction * kDepthStep * (std::trunc(model.LocalScale().x / kDepthStep) + 1);
  model.SetLocalPosition({0, 0, depth});

  UiRoot::ForEach<Engine::ParticleSystem>(model, UiRoot::Scope::Active,
                                          [](const auto& particles) { DrawInFront(&particles.GetNode()); });
  DrawInFront(MVUINew::FindTrans(&model, "Plane_model"));
  UiRoot::ScaleActiveParticles(model, model.Scale().x);
  for (Node* node : moved) {
    // These nodes go twice as far along z as the model and keep their x and y. Null entries are
    // allowed.
    if (node) node->SetLocalPosition({node->LocalPosition().x, node->LocalPosition().y, 2 * depth});
  }
}

ModelController& ControlModel(Node& touchArea, Node* model, ModelController::RotationCallback onRotated) {
  ModelController& controller = *touchArea.GetOrAdd<ModelController>();
  // The controller may be left from an earlier call, so it is reset before it gets the new model.
  controller.Reset();
  controller.SetModel(model, false, std::move(onRotated));
  return controller;
}

}  // namespace

void MVUINew::AdjustSketch(Node* sketch, Node* topLeft, Node* bottomRight) {
  constexpr float kSketchWidth = 256;
  if (!sketch || !topLeft || !bottomRight) return;
  // A width of 512 doubles the present scale. Calls add up, as the factor isn't taken from the
  // original size.
  sketch->SetLocalScale(sketch->LocalScale() * (MarkedWidth(*topLeft, *bottomRight) / kSketchWidth));
}

void MVUI::AdjustSketch(Node* sketch, Node* topLeft, Node* bottomRight) {
  if (!Require(sketch, "AdjustSketch trans null") || !RequireMarkers(topLeft, bottomRight, "AdjustSketch")) return;
  MVUINew::AdjustSketch(sketch, topLeft, bottomRight);
}

void MVUINew::AdjustModel(Node* model, Node* topLeft, Node* bottomRight, const std::vector<Ref<Node>>& moved) {
  if (!Locate<Collider>(model, {}) || !topLeft || !bottomRight) return;
  const Engine::Vector3 low = bottomRight->LocalPosition(), high = topLeft->LocalPosition();
  const float width = MarkedWidth(*topLeft, *bottomRight);
  Debuger::LogError(Engine::Format("bottom_right: {0}  top_left: {1}", low, high));
  // The height is only logged; the width alone decides the scale.
  Debuger::LogError(Engine::Format("width: {0} height: {1}", width, std::abs(low.y - high.y)));
  FitModel(*model, width, moved, 1);
}

void MVUI::AdjustModel(Node* model, Node* topLeft, Node* bottomRight, const std::vector<Ref<Node>>& moved) {
  if (!Require<Collider>(model, "AdjustModel trans null", "GetComponent Collider null")) return;
  if (RequireMarkers(topLeft, bottomRight, "AdjustModel"))
    FitModel(*model, MarkedWidth(*topLeft, *bottomRight), moved, -1);
}

void MVUINew::SetCanRotate(Node* touchArea, Node* model) {
  if (!touchArea) return;
  ModelController& controller = ControlModel(*touchArea, model, {});
  // Click zoom is set only for a touch area with a rect; the MVUI function doesn't set it.
  if (touchArea->Rect()) controller.SetClickZoom(touchArea);
}

void MVUI::SetCanRotate(Node* touchArea, Node* model, ModelController::RotationCallback onRotated) {
  // Here the touch area itself needs the collider, while AdjustModel asks for one on the model.
  if (!Require<Collider>(touchArea, "GetTrans Trans null", "GetComponent Collider null")) return;
  ControlModel(*touchArea, model, std::move(onRotated));
}
