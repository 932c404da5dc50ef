#pragma once

#include <string_view>
#include <vector>

#include "base/runtime/Debuger.h"
#include "core/scene/NodeWork.h"
#include "engine/scene/Scene.h"
#include "engine/values/ClassInfo.h"

// Components of a class, on hidden nodes, too, unless it says otherwise.
template <class T>
T* GetOneWidget(const Engine::Node* root) {
  if (!root) Debuger::LogError("Get one Widget trans null!!");
  return root ? root->GetBelow<T>(true) : nullptr;
}

// The first of each node, in tree order.
template <class T>
void GetAllWidget(const Engine::Node* root, std::vector<T*>& found) {
  if (!root) return;
  if (T* own = root->Get<T>()) found.push_back(own);
  for (const Engine::Node* child : root->Children()) GetAllWidget(child, found);
}

template <class T>
T* FindInParents(const Engine::Node* node) {  // the node itself included
  return node ? node->GetAbove<T>(true) : nullptr;
}

// On the node, else the first one that can be seen below its parent, then below the parent's parent, and so on.
template <class T>
T* FindInBrother(const Engine::Node* node) {
  if (!node) return nullptr;
  if (T* own = node->Get<T>()) return own;
  while ((node = node->Parent())) {
    if (T* match = node->GetBelow<T>()) return match;
  }
  return nullptr;
}

template <class T>
std::vector<T*> FindActive() {
  return Engine::Scene::FindAll<T>();
}

// "UIPanel" and "Engine.Panel" are both called "Panel".
inline std::string_view NameForChild(std::string_view fullClassName) {
  for (const std::string_view beginning : {"UI", "Engine."}) {
    if (fullClassName.starts_with(beginning)) return fullClassName.substr(beginning.size());
  }
  return fullClassName;
}

template <class T>
T* AddChild(Engine::Node* parent) {
  Engine::Node* child = AddChild(parent);
  child->SetName(NameForChild(Engine::ClassOf<T>().FullName()));
  return child->template Add<T>();
}
