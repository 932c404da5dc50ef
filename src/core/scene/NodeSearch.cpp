/*
 * Finds, counts and tests nodes of a tree. Several of the functions share one breadth-first walk,
 * whose callback ends it by returning true, so nodes near the root are met first. The list of
 * nodes with one exact name is gathered depth-first instead, which gives tree order and lets a
 * match close off its own branch. The tests for gone objects take null as gone.
 */
#include "core/scene/NodeSearch.h"

#include <algorithm>
#include <unordered_set>

#include "base/runtime/Debuger.h"
#include "core/scene/LevelWalk.h"
#include "core/settings/Const.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"

using Engine::Node;

namespace {

bool HasRoot(const Node* root, std::string_view wanted) {
  if (!root) Debuger::LogError("[GetTrans error.]: " + std::string(wanted));
  return root != nullptr;
}

void AddBelow(const Node& root, std::string_view name, std::vector<Node*>& found) {
  for (Node* child : root.Children()) {
    if (child->Name() == name) {
      found.push_back(child);
    } else {
      AddBelow(*child, name, found);
    }
  }
}

}  // namespace

Node* GetTrans(Node* root, std::string_view name) {
  if (!HasRoot(root, name)) return nullptr;
  Node* found = nullptr;
  WalkByLevels(*root, [&](Node& node) {
    if (node.Name() == name) found = &node;
    return found != nullptr;
  });
  return found;
}

std::vector<Node*> GetAllTransContains(Node* root, std::string_view part) {
  std::vector<Node*> found;
  if (!HasRoot(root, part)) return found;
  WalkByLevels(*root, [&](Node& node) {
    if (node.Name().find(part) != std::string::npos) found.push_back(&node);
    return false;
  });
  return found;
}

void GetAllTrans(Node* root, const std::vector<std::string>& names, Engine::Dictionary<std::string, Node*>& found) {
  // The set holds views into names, which outlives the walk; a name given twice becomes one entry.
  std::unordered_set<std::string_view> wanted(names.begin(), names.end());
  if (!root || wanted.empty()) return;
  WalkByLevels(*root, [&](Node& node) {
    // Erasing lets the first node win: of two nodes called A, the second finds nothing left to
    // erase and is passed over. An empty set ends the walk early.
    if (wanted.erase(node.Name())) found.Set(node.Name(), &node);
    return wanted.empty();
  });
}

std::vector<Node*> GetAllTrans(Node* root, std::string_view name) {
  std::vector<Node*> found;
  if (root) AddBelow(*root, name, found);
  return found;
}

bool IsInExcludeList(const std::vector<std::string>& names, Node* root) {
  // Each name costs a walk of its own until one is found, and with a null root each one logs an
  // error.
  return std::ranges::any_of(names, [root](const std::string& name) { return GetTrans(root, name) != nullptr; });
}

bool IsChild(Node* parent, Node* child) {
  return parent && child && child->IsBelow(*parent);
}

std::string GetHierarchy(Node* node) {
  std::string path;
  // Climbs to the root and puts each name in front: Title, Window/Title, Root/Window/Title. Null
  // leaves just the quotes.
  for (; node; node = node->Parent()) path = path.empty() ? node->Name() : node->Name() + "/" + path;
  return '"' + path + '"';
}

int32_t GetChildCount(Node* root) {
  int32_t count = 0;
  if (root) {
    WalkByLevels(*root, [&count](Node&) {
      ++count;
      return false;
    });
  }
  return count;
}

Node* UI_root() {
  static Engine::Ref<Node> root;
  // A search that finds nothing is repeated at the next call.
  if (!root) root = Engine::Scene::Find("UI_root");
  return root;
}

bool IsTransNull(Node* node) {
  // The tag may be read only after null and destroyed nodes are ruled out.
  return IsSceneObjectNull(node) || node->Tag() == Const::TagToDestroyed;
}

bool IsSceneObjectNull(Node* node) {
  return !node || node->IsDestroyed();
}

bool IsComponentNull(Engine::Component* component) {
  return !component || component->IsDestroyed();
}
