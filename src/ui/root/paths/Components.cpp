/*
 * Finds, adds and switches components by class name, sends messages to them, and sets whole
 * subtrees of canvas receivers and bodies. The UiRoot functions take a node that exists; the At
 * and On constants of the header put the lookup of root and path before them.
 * MVUINew::GetComponent and MVUI::SetComponentEnable do that lookup themselves.
 */
#include "ui/root/paths/Components.h"

#include "core/scene/LevelWalk.h"
#include "engine/physics/Collider.h"
#include "engine/pointer/Receivers.h"
#include "engine/scene/Scene.h"
#include "engine/values/Value.h"
#include "ui/root/paths/Subtree.h"

using Engine::Node;

Engine::Object* UiRoot::ComponentByName(Node& node, std::string_view className) {
  return node.GetPart(className);
}

std::optional<std::vector<Engine::Object*>> UiRoot::ComponentsByName(Node& node, std::string_view className) {
  std::vector<Engine::Object*> found;
  WalkByLevels(node, [&](Node& visited) {
    if (Engine::Object* component = visited.GetPart(className)) found.push_back(component);
    // False lets the walk go on, so the nodes below a match are asked as well.
    return false;
  });
  // Without a match this is an empty list, not nullopt.
  return found;
}

Engine::Component* UiRoot::AddComponentByName(Node& node, std::string_view className) {
  const Engine::Ref<Engine::Component> component = node.Add(className);
  if (component) component->SetEnabled(true);
  return component;
}

void UiRoot::EnableComponentByName(Node& node, std::string_view className, bool enable) {
  if (Engine::Component* component = node.Get(className)) component->SetEnabled(enable);
}

void UiRoot::Send(Node& node, std::string_view method) {
  node.Send(method);
}

void UiRoot::SendValue(Node& node, std::string_view method, const Engine::Value& value) {
  node.Send(method, value);
}

void UiRoot::SendVector(Node& node, std::string_view method, float x, float y) {
  node.Send(method, Engine::Vector2{x, y});
}

void UiRoot::SetGroupTakesHits(Engine::CanvasGroup& group, bool takesHits) {
  group.takesHits = takesHits;
  // Scope::All reaches inactive canvases too, so one that is shown later already has the right
  // setting. A receiver added after this call keeps its own until the next call.
  ForEach<Engine::CanvasReceiver>(group.GetNode(), Scope::All, [&](auto& receiver) { receiver.SetEnabled(takesHits); });
}

void UiRoot::SetBodiesKinematic(Node& node, bool isKinematic) {
  ForEach<Engine::RigidBody>(node, Scope::All, [&](auto& body) { body.SetKinematic(isKinematic); });
}

void UiRoot::MakeSolidButton(Node& node) {
  constexpr float kDepth = 10;
  // Width and height stay and only the depth is replaced: a box of 80 by 30 by 0 becomes 80 by 30
  // by 10. A node without a box gets no collider, but still a body.
  if (auto* box = node.Get<Engine::BoxCollider>()) box->SetSize({box->Size().x, box->Size().y, kDepth});
  // A body that is already there keeps its settings, and a repeated call adds no second one.
  if (node.Get<Engine::RigidBody>()) return;
  auto* body = node.Add<Engine::RigidBody>();
  body->SetKinematic(true);
  body->SetUsesGravity(false);
}

Engine::Object* MVUINew::GetComponent(std::string_view className, Node* root, std::string_view path) {
  Node* node = Locate(root, path, path.empty() ? "" : "path: {path}");
  return node ? UiRoot::ComponentByName(*node, className) : nullptr;
}

void MVUINew::DestroyComponent(Engine::Component* component) {
  Engine::DestroyNow(component);
}

void MVUI::SetComponentEnable(std::string_view className, bool enable, Node* root, std::string_view path) {
  // GetComponent returns an Engine::Object, which for "Transform" is the node itself. The cast
  // lets only components through to SetEnabled, and a null stays null.
  auto* component = dynamic_cast<Engine::Component*>(GetComponent(className, GetTrans(root, path)));
  if (component) component->SetEnabled(enable);
}
