#include "engine/scene/Destruction.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/device/ApplicationControl.h"
#include "engine/device/Clock.h"
#include "engine/scene/HookRunner.h"
#include "engine/scene/Moment.h"
#include "engine/scene/ObjectMemory.h"
#include "engine/scene/ReusableList.h"
#include "engine/scene/RoutineRunner.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

struct Request {
  Ref<Object> object;
  double time;
};
std::vector<Request> timed;
std::vector<Ref<Object>> doomed;
bool hasArrival = false;

void CollectNodes(Node& node, std::vector<Node*>& nodes) {
  nodes.push_back(&node);
  for (Node* child : node.Children()) CollectNodes(*child, nodes);
}

}  // namespace

void Destroy(Object* object, double seconds) {
  if (object && !object->IsDestroyed()) Destruction::Ask(*object, seconds);
}
void DestroyNow(Object* object) {
  if (object && !object->IsDestroyed()) Destruction::EndNow(*object);
}
bool IsDoomed(const Object& object) {
  return Destruction::IsAsked(object);
}

void Destruction::Ask(Object& object, double seconds) {
  if (seconds > 0) {
    timed.push_back({&object, Clock::PreciseTime() + seconds});
  } else if (!std::exchange(object.m_doomed, true)) {
    doomed.push_back(&object);
  }
}

bool Destruction::IsAsked(const Object& object) {
  if (object.m_doomed) return true;
  const Node* node = dynamic_cast<const Node*>(&object);
  if (const auto* component = dynamic_cast<const Component*>(&object)) node = component->m_node;
  while (node && !node->m_doomed) node = node->Parent();
  return node != nullptr;
}

void Destruction::NoteArrival() {
  hasArrival = true;
}

// By index, because the hooks of what is hidden may ask for more.
void Destruction::HideReplaced() {
  if (!hasArrival || ApplicationControl::HasQuit()) return;  // in the last frame all ends, and nothing replaces it
  for (size_t i = 0; i < doomed.size(); ++i) Hide(doomed[i]);
  const double now = Clock::PreciseTime();
  for (size_t i = 0; i < timed.size(); ++i) {
    if (HasCome(timed[i].time, now)) Hide(timed[i].object);
  }
}

void Destruction::Hide(Object* object) {
  Node* node = dynamic_cast<Node*>(object);
  if (!node) return;
  node->m_isAsleep = true;
  node->RefreshActivity();
}

void Destruction::Run() {
  hasArrival = false;
  std::vector<Ref<Object>> due = std::exchange(doomed, {});
  const double now = Clock::PreciseTime();
  const auto isLater = [&](const Request& request) { return !HasCome(request.time, now); };
  const auto firstDue = std::stable_partition(timed.begin(), timed.end(), isLater);
  for (auto request = firstDue; request != timed.end(); ++request) due.push_back(request->object);
  timed.erase(firstDue, timed.end());

  for (const Ref<Object>& object : due) DestroyNow(object);
  FreeMemory();
}

void Destruction::FreeMemory() {
  // Destructors may destroy what their object owned.
  while (ObjectMemory::HasEnded()) {
    RoutineRunner::EndOrphans();
    HookRunner::ForgetEnded();
    ObjectMemory::FreeEnded();
  }
}

void Destruction::Reset() {
  timed.clear();
  doomed.clear();
  hasArrival = false;
  FreeMemory();
}

void Destruction::EndNow(Object& object) {
  if (Node* node = dynamic_cast<Node*>(&object)) {
    EndNode(*node);
  } else if (Component* component = dynamic_cast<Component*>(&object)) {
    EndComponent(*component);
  } else {
    ObjectMemory::End(object);
  }
}

void Destruction::EndComponent(Component& component) {
  if (component.Has(Component::Ended)) return;  // destroyed again from inside its own last hook
  HookRunner::Finish(component);
  Remove(component);
}

void Destruction::Remove(Component& component) {
  if (component.m_node) std::erase(component.m_node->m_components, &component);
  ObjectMemory::End(component);
}

// First the hooks of the whole subtree run, which may still change it: what they move out in time survives, what they
// move in is destroyed too. Then the objects are destroyed.
void Destruction::EndNode(Node& node) {
  if (std::exchange(node.m_isEnding, true)) return;
  node.m_isAsleep = true;
  node.RefreshActivity();

  ReusableList<Node> nodes;
  ReusableList<Component> components, finished;
  for (bool isNew = true; isNew;) {
    isNew = false;
    nodes->clear();
    CollectNodes(node, *nodes);
    components->clear();
    for (Node* each : nodes) each->GetAll(*components);
    for (Component* component : components) {
      if (component->Has(Component::Ended) || !component->m_node->IsBelow(node)) continue;
      HookRunner::Finish(*component);
      finished->push_back(component);
      isNew = true;
    }
  }
  for (Component* component : finished) {
    if (!component->m_node->IsBelow(node)) Remove(*component);  // its node went too late for it
  }

  node.Detach();
  for (Node* each : nodes) each->m_isEnding = true;
  for (Node* each : nodes) {
    // By index, because an object may still add a component while it is destroyed.
    for (size_t i = 0; i < each->m_components.size(); ++i) ObjectMemory::End(*each->m_components[i]);
    ObjectMemory::End(*each);
  }
}

}  // namespace Engine
