#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"

// Searches for components that allocate nothing: they fill a list from the shared pool, and the caller recycles it when
// done. Where the list lives no longer than a scope, ReusableList does that by itself.
class MVUIExtention {
 public:
  template <class T, class Part>
  static std::vector<T*> GetComponentsInChildrenWithPool(const Part& comp, bool includeInactive) {
    std::vector<T*> list = Engine::ListPool<T*>::Take();
    NodeOf(comp).GetAllBelow(list, includeInactive);
    return list;
  }
  template <class T, class Part>
  static std::vector<T*> GetComponentsInParentWithPool(const Part& comp, bool includeInactive) {
    std::vector<T*> list = Engine::ListPool<T*>::Take();
    NodeOf(comp).GetAllAbove(list, includeInactive);
    return list;
  }
  template <class T, class Part>
  static std::vector<T*> GetComponentsWithPool(const Part& comp) {
    std::vector<T*> list = Engine::ListPool<T*>::Take();
    NodeOf(comp).GetAll(list);
    return list;
  }
  // Also for lists of anything else from the pool, as the vertices of a mesh.
  template <class Item>
  static void Recycle(std::vector<Item>& list) {
    Engine::ListPool<Item>::GiveBack(std::move(list));
  }

 private:
  static const Engine::Node& NodeOf(const Engine::Node& node) { return node; }
  static const Engine::Node& NodeOf(const Engine::Component& component) { return component.GetNode(); }
};
