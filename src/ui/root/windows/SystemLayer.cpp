/*
 * Keeps one canvas node, made at its first use, that stands apart from the UI root and survives
 * scene changes. The functions share it through a state that holds only a reference, so a
 * destroyed node reads as null. GetOrMake copies the engine layer and scaler settings from the
 * root, which must therefore exist before the first call.
 */
#include "ui/root/windows/SystemLayer.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasScaler.h"
#include "engine/pointer/Receivers.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "ui/root/windows/MVUIManager.h"

using Engine::Node;

namespace {

struct SystemLayerState {
  Engine::Ref<Node> node;
};

Engine::Ref<Node>& Layer() {
  return Engine::FreshState<SystemLayerState>().node;
}

}  // namespace

Node& SystemLayer::GetOrMake() {
  // Destroy(false) leaves the node in place for a while. One that is already doomed is replaced
  // here, or a new window would perish with it.
  if (Layer() && !Engine::IsDoomed(*Layer())) return *Layer();
  const Node& root = MVUIManager::Instance()->GetNode();
  Node* node = Layer() = Node::Make("MVUIManager_system");
  node->MakeRect();
  node->SetLayer(root.Layer());
  Engine::Scene::KeepThroughScenes(*node);

  auto* canvas = node->Add<Engine::Canvas>();
  canvas->SetMode(Engine::CanvasMode::BeforeCamera);
  canvas->SetSortingLayer(kIndex);
  auto* scaler = node->Add<Engine::CanvasScaler>();
  if (const auto* rootScaler = root.Get<Engine::CanvasScaler>()) {
    scaler->SetReferenceSize(rootScaler->ReferenceSize());
    scaler->SetMatch(rootScaler->Match());
    scaler->SetNarrowAspect(rootScaler->NarrowAspect());
  }
  node->Add<Engine::CanvasReceiver>()->ignoresReversed = true;
  canvas->FollowCamera();
  return *node;
}

Node* SystemLayer::Find() {
  return Layer();
}

void SystemLayer::Destroy(bool atOnce) {
  atOnce ? Engine::DestroyNow(Layer()) : Engine::Destroy(Layer());
}

bool SystemLayer::Contains(const Node& node) {
  return Layer() && node.IsBelow(*Layer());
}

Engine::Camera* SystemLayer::CameraOf(const Node& node) {
  return Contains(node) ? nullptr : MVUIManager::uiCamera();
}
