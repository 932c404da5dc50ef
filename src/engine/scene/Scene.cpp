/*
 * Keeps the list of top nodes and answers searches in the tree, by path or by id. Find looks for
 * the first name at any depth, a node before its children, and Follow then walks the rest from
 * child to child. Clear empties the scene but for marked nodes, which it first lifts to the top.
 * Layer lookups use a small fixed table.
 */
#include "engine/scene/Scene.h"

#include <algorithm>
#include <array>

#include "engine/device/ClockControl.h"
#include "engine/scene/Destruction.h"
#include "engine/scene/ObjectMemory.h"
#include "engine/scene/ReusableList.h"
#include "engine/values/Numbers.h"

namespace Engine {
namespace {

struct NamedLayer {
  int number;
  std::string_view name;
};
constexpr std::array kNamedLayers = {
    NamedLayer{5, "UI"},     NamedLayer{6, "UI_HIDE"}, NamedLayer{7, "UI_HIDE_TEMP"}, NamedLayer{9, "StoryGameObject"},
    NamedLayer{19, "UI_19"},
};

bool CanBeFound(const Node& node) {
  return node.IsActiveInHierarchy() && !Destruction::IsAskedItself(node);
}

// The node of that name, then its direct children step by step.
Node* Follow(Node* node, std::string_view path) {
  if (path.empty()) return node;
  const std::string_view step = path.substr(0, path.find('/'));
  for (Node* child : node->Children()) {
    if (child->Name() == step && CanBeFound(*child)) {
      // Skips the step and its slash: "B/C" leaves "C". For the last step, "C", the size 1 limits
      // the 2, since substr throws beyond the end. The first match is final; a later sibling of
      // the same name is not tried.
      return Follow(child, path.substr(std::min(path.size(), step.size() + 1)));
    }
  }
  return nullptr;
}

Node* FindAmong(const std::vector<Node*>& nodes, std::string_view name, std::string_view rest) {
  for (Node* node : nodes) {
    if (!CanBeFound(*node)) continue;
    if (node->Name() == name) {
      // When the rest of the path fails here, the search goes on below this node and beside it.
      if (Node* found = Follow(node, rest)) return found;
    }
    if (Node* found = FindAmong(node->Children(), name, rest)) return found;
  }
  return nullptr;
}

}  // namespace

std::vector<Node*>& Scene::TopNodes() {
  static std::vector<Node*> nodes;
  return nodes;
}

const std::vector<Node*>& Scene::Roots() {
  return TopNodes();
}

Node* Scene::Find(std::string_view path) {
  const std::string_view name = path.substr(0, path.find('/'));
  return FindAmong(Roots(), name, path.substr(std::min(path.size(), name.size() + 1)));
}

Node* Scene::FindById(int32_t id) {
  return dynamic_cast<Node*>(ObjectMemory::FindById(id));
}

void Scene::KeepThroughScenes(Node& node) {
  node.m_survivesScenes = true;
}

void Scene::CollectKept(const std::vector<Node*>& nodes, std::vector<Node*>& kept) {
  for (Node* node : nodes) {
    if (node->m_survivesScenes) {
      kept.push_back(node);
    } else {
      CollectKept(node->m_children, kept);
    }
  }
}

void Scene::Clear() {
  ReusableList<Node> kept;
  CollectKept(Roots(), *kept);
  // Made roots, so that destroying their old parents doesn't take them along. They were collected
  // first because this changes the child lists.
  for (Node* node : kept) node->SetParent(nullptr);
  // Refs, since destroying one root runs hooks that may destroy another, which then reads as null
  // here.
  const std::vector<Ref<Node>> roots(Roots().begin(), Roots().end());
  for (const Ref<Node>& node : roots) {
    if (node && !node->m_survivesScenes) DestroyNow(node);
  }
  ClockControl::SceneLoaded();
}

int Scene::LayerByName(std::string_view name) {
  const auto layer = std::find_if(kNamedLayers.begin(), kNamedLayers.end(), [&](auto& l) { return l.name == name; });
  return layer == kNamedLayers.end() ? -1 : layer->number;
}

std::string Scene::LayerName(int number) {
  const auto layer =
      std::find_if(kNamedLayers.begin(), kNamedLayers.end(), [&](auto& l) { return l.number == number; });
  return layer == kNamedLayers.end() ? std::string() : std::string(layer->name);
}

int Scene::SortingLayerByName(std::string_view name) {
  return ReadInt32(name).value_or(0);
}

std::string Scene::SortingLayerName(int layer) {
  return ToText(layer);
}

}  // namespace Engine
