/*
 * Turns paths into nodes or components and back, so that FollowPath undoes PathOf when both get
 * the same root and the same wanted class. Going down, FollowNodes takes one segment at a time;
 * going up, PathOfNode puts the steps together from the node to the root. Both directions count
 * from 1, and the number 1 is left out of named steps and components. TakeNumber reads such
 * numbers, Nth uses them and NumberOf finds them.
 */
#include "engine/content/NodePath.h"

#include <algorithm>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Numbers.h"

namespace Engine {
namespace {

constexpr std::string_view kRoot = ".";

// Cuts a delimited number off the end of a text: "item[2]" becomes "item" and 2.
int TakeNumber(std::string_view& text, char open, std::string_view close) {
  // Text without a well-formed number stays whole and counts as 1. For "item[2]" the mark is at 4
  // and the size is 7, so one character from place 5 is read. An empty `close` fits any text.
  const size_t mark = text.rfind(open);
  if (mark == text.npos || !text.ends_with(close)) return 1;
  const auto number = ReadInt32(text.substr(mark + 1, text.size() - mark - 1 - close.size()));
  if (!number) return 1;
  text = text.substr(0, mark);
  return *number;
}

// The n-th matching item, counted from 1.
template <class Items, class Match>
auto Nth(const Items& items, int number, const Match& matches) -> typename Items::value_type {
  for (const auto item : items) {
    // Only matching items count down, so a number of 0 or less never arrives at 0 and gives null.
    if (matches(item) && --number == 0) return item;
  }
  return nullptr;
}

// The number of `wanted` among the matching items, counted from 1.
template <class Items, class Item, class Match>
int NumberOf(const Items& items, const Item* wanted, const Match& matches) {
  return static_cast<int>(std::count_if(items.begin(), std::find(items.begin(), items.end(), wanted), matches)) + 1;
}

Node* FollowNodes(Node& root, std::string_view path) {
  if (path == kRoot) return &root;
  // Tries the plain path first: a name may look like an indexed segment, and most paths have no index.
  if (Node* plain = root.Find(path)) return plain;
  Node* node = &root;
  while (node && !path.empty()) {
    std::string_view name = path.substr(0, path.find('/'));
    // The last segment has no slash behind it, so the cut is held to what is left of the path.
    path.remove_prefix(std::min(path.size(), name.size() + 1));
    const int number = TakeNumber(name, '[', "]");
    // An empty name fits any child: "[3]" is the third child whatever it is called.
    node = Nth(node->Children(), number, [&](const Node* child) { return name.empty() || child->Name() == name; });
  }
  return node;
}

std::string StepTo(const Node& node) {
  const std::string& name = node.Name();
  const std::vector<Node*>& siblings = node.Parent()->Children();
  // Such names would be read as something else in a path, so the node is given by its place among
  // all siblings: a third child named "a/b" becomes "[3]".
  if (name.empty() || name == kRoot || name.find_first_of("/[#") != name.npos) {
    return "[" + std::to_string(NumberOf(siblings, &node, [](const Node*) { return true; })) + "]";
  }
  const int number = NumberOf(siblings, &node, [&](const Node* other) { return other->Name() == name; });
  return number == 1 ? name : name + "[" + std::to_string(number) + "]";
}

std::string PathOfNode(const Node& root, const Node& node) {
  if (&node == &root) return std::string(kRoot);
  std::string path = StepTo(node);
  // The node must be below the root, since the climb ends only there.
  for (const Node* above = node.Parent(); above != &root; above = above->Parent()) path = StepTo(*above) + "/" + path;
  return path;
}

}  // namespace

Object* FollowPath(Node& root, std::string_view path, const ClassInfo& wanted) {
  const bool wantsNode = wanted.Is(ClassOf<Node>());
  // A '#' is cut off only when a component is wanted; for a node it remains part of the path.
  const int number = wantsNode ? 1 : TakeNumber(path, '#', "");
  Node* node = FollowNodes(root, path);
  if (!node || wantsNode) return node;
  return Nth(node->Components(), number, [&](const Component* component) { return component->Class().Is(wanted); });
}

std::string PathOf(const Node& root, Object& object, const ClassInfo& wanted) {
  const auto* component = dynamic_cast<const Component*>(&object);
  const Node* node = component ? &component->GetNode() : dynamic_cast<const Node*>(&object);
  if (!node || !node->IsBelow(root)) return {};
  const std::string path = PathOfNode(root, *node);
  if (!component) return path;
  // Counts by the wanted class, not by the component's own, because FollowPath counts in the same
  // way.
  const int number =
      NumberOf(node->Components(), component, [&](const Component* other) { return other->Class().Is(wanted); });
  return number == 1 ? path : path + "#" + std::to_string(number);
}

}  // namespace Engine
