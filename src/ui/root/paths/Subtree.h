#pragma once

#include <functional>

#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"

// Walks over children and components. Each goes over a copy, because hooks and callbacks add and destroy nodes
// meanwhile; what was destroyed before its turn is passed over.
namespace UiRoot {

enum class Scope {
  Own,       // the first such component of the node itself
  Active,    // on the node and below it, on active nodes
  Measured,  // on the node and below it, on those that are active once the node is shown
  All,       // the same with inactive ones
};

// For whoever measures or lays out: a window that is filled while it is hidden must come out as if it had been in view.
template <class T>
void CollectMeasured(const Engine::Node& node, std::vector<T*>& found) {
  node.GetAll(found);
  for (const Engine::Node* child : node.Children()) {
    if (child->IsActive()) CollectMeasured(*child, found);
  }
}

template <class T>
void Collect(const Engine::Node& node, Scope scope, std::vector<T*>& found) {
  if (scope == Scope::Measured) {
    CollectMeasured(node, found);
  } else if (scope != Scope::Own) {
    node.GetAllBelow(found, scope == Scope::All);
  } else if (T* own = node.Get<T>()) {
    found.push_back(own);
  }
}

template <class T, class Action>
void ForEach(const Engine::Node& node, Scope scope, const Action& act) {
  Engine::ReusableList<T> found;
  Collect(node, scope, *found);
  for (T* component : found) {
    if (!component->IsDestroyed()) std::invoke(act, *component);
  }
}

template <class Action>
void ForEachChild(const Engine::Node& parent, const Action& act) {
  Engine::ReusableList<Engine::Node> children;
  *children = parent.Children();
  for (Engine::Node* child : children) {
    if (!child->IsDestroyed() && child->Parent() == &parent) act(*child);
  }
}

}  // namespace UiRoot
