#pragma once

#include <vector>

#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"

// Searches for components that allocate nothing: they fill a list from the shared pool, and the caller recycles it as
// soon as he is done. Where the list lives no longer than a scope, ReusableList does that by itself.
class MVUIExtention {
 public:
  template <class T, class Part>
  static std::vector<T*> GetComponentsInChildrenWithPool(const Part& comp, bool includeInactive) {
    std::vector<T*> list = Engine::ReusableList<T>::Take();
    NodeOf(comp).GetAllBelow(list, includeInactive);
    return list;
  }
  template <class T, class Part>
  static std::vector<T*> GetComponentsInParentWithPool(const Part& comp, bool includeInactive) {
    std::vector<T*> list = Engine::ReusableList<T>::Take();
    for (const Engine::Node* node = &NodeOf(comp); node; node = node->Parent()) {
      if (includeInactive || node->IsActiveInHierarchy()) AddOwn(*node, list);
    }
    return list;
  }
  template <class T, class Part>
  static std::vector<T*> GetComponentsWithPool(const Part& comp) {
    std::vector<T*> list = Engine::ReusableList<T>::Take();
    AddOwn(NodeOf(comp), list);
    return list;
  }
  template <class T>
  static void Recycle(std::vector<T*>& list) {
    Engine::ReusableList<T>::GiveBack(std::move(list));
  }

 private:
  static const Engine::Node& NodeOf(const Engine::Node& node) { return node; }
  static const Engine::Node& NodeOf(const Engine::Component& component) { return component.GetNode(); }

  template <class T>
  static void AddOwn(const Engine::Node& node, std::vector<T*>& list) {
    for (Engine::Component* component : node.Components()) {
      if (T* match = dynamic_cast<T*>(component)) list.push_back(match);
    }
  }
};
