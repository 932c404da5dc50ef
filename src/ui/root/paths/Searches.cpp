/*
 * Finds nodes by name, path or name ending, below a start node or above it. The facade methods
 * turn a missing or destroyed start into null, then hand it to a shared search, mostly with a test
 * that decides which matches count. The system versions report a missing start through Require
 * and, but for the upward search, reuse the script versions.
 */
#include "ui/root/paths/Searches.h"

#include "core/scene/LevelWalk.h"
#include "core/scene/NodeSearch.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/ReusableList.h"
#include "ui/root/paths/Activity.h"

using Engine::Node;

namespace {

using NodeTest = bool (*)(const Node&);

constexpr std::string_view kNoSearchRoot = "FindTrans par_trans null";

NodeTest ActivityTest(bool withInactive, NodeTest isActive = UiRoot::IsActiveInHierarchy) {
  return withInactive ? +[](const Node&) { return true; } : isActive;
}

Node* SearchByName(Node* root, std::string_view name, NodeTest accepts) {
  if (!root) return nullptr;
  if (root->Name() == name && accepts(*root)) return root;
  // An empty name counts as a path too: Find then gives the node that is asked, so the first one
  // that passes the test is the result.
  const bool isPath = name.empty() || name.find('/') != name.npos;
  Engine::ReusableList<Node> queue;
  queue->push_back(root);
  // Goes by index because the queue grows inside the loop, which could invalidate iterators.
  for (size_t next = 0; next < queue->size(); ++next) {
    Node& parent = *(*queue)[next];
    Node* match = isPath ? parent.Find(name) : nullptr;
    // One pass over the children both looks for a plain name and queues those that have children to ask.
    for (Node* child : parent.Children()) {
      // Only the first namesake is kept. With an inactive "bar" before an active "bar" and
      // inactive nodes excluded, the test below refuses the first, and the second is not tried.
      if (child->Name() == name && !match && !isPath) match = child;
      if (!child->Children().empty()) queue->push_back(child);
    }
    if (match && accepts(*match)) return match;
  }
  return nullptr;
}

Node* SearchByEnding(Node* root, std::string_view ending, NodeTest accepts) {
  Node* found = nullptr;
  if (!root) return nullptr;
  WalkByLevels(*root, [&](Node& node) {
    if (node.Name().ends_with(ending) && accepts(node)) found = &node;
    return found != nullptr;
  });
  return found;
}

// The caller decides whether the start matches, since the facades differ: for a node "top_bar" and
// the ending "bar", MVUINew accepts it and MVUI goes on to its parents. Activity is tested for the
// start alone; an inactive ancestor is returned as well.
Node* SearchUpward(Node& start, bool startMatches, std::string_view ending, bool withInactive) {
  if (startMatches && (withInactive || start.IsActiveInHierarchy())) return &start;
  Node* ancestor = start.Parent();
  while (ancestor && !ancestor->Name().ends_with(ending)) ancestor = ancestor->Parent();
  return ancestor;
}

}  // namespace

bool MVUINew::HasTrans(Node* root, std::string_view path) {
  // The empty path is refused first, since GetTrans would give the root for it.
  return !path.empty() && GetTrans(root, path);
}

Node* MVUINew::GetRectTrans(Node* root, std::string_view path) {
  Node* node = GetTrans(root, path);
  // Called for its error alone; the rectangle isn't used.
  if (node) Engine::NodeRectangle::Of(*node);
  return node;
}

Node* MVUINew::FindRectTrans(Node* parent, std::string_view childName) {
  Node* node = GetTrans(parent, childName);
  return node && node->Rect() ? node : nullptr;
}

Node* MVUINew::FindTrans(Node* root, std::string_view name, bool withInactive) {
  return SearchByName(GetTrans(root), name, ActivityTest(withInactive));
}

Node* MVUINew::FindUITrans(Node* root, std::string_view name, bool withInactive) {
  return SearchByName(GetTrans(root), name, ActivityTest(withInactive, UiRoot::IsShownAsUi));
}

Node* MVUINew::FindTransByEndName(Node* root, std::string_view ending, bool withInactive) {
  return SearchByEnding(GetTrans(root), ending, ActivityTest(withInactive));
}

Node* MVUINew::FindParentTransByEndName(Node* node, std::string_view ending, bool withInactive) {
  return GetTrans(node) ? SearchUpward(*node, node->Name().ends_with(ending), ending, withInactive) : nullptr;
}

std::vector<Node*> MVUINew::GetAllTrans(Node* root, std::string_view name) {
  // The leading colons reach the search outside the namespaces; without them this method would
  // call itself.
  return GetTrans(root) ? ::GetAllTrans(root, name) : std::vector<Node*>();
}

Node* MVUI::FindTrans(Node* root, std::string_view name, bool withInactive) {
  return MVUINew::FindTrans(Require(root, kNoSearchRoot), name, withInactive);
}

Node* MVUI::FindTransByEndName(Node* root, std::string_view ending, bool withInactive) {
  return MVUINew::FindTransByEndName(Require(root, kNoSearchRoot), ending, withInactive);
}

Node* MVUI::FindParentTransByEndName(Node* node, std::string_view ending, bool withInactive) {
  return Require(node, kNoSearchRoot) ? SearchUpward(*node, node->Name() == ending, ending, withInactive) : nullptr;
}

std::vector<Node*> MVUI::GetAllTrans(Node* root, std::string_view name) {
  return MVUINew::GetAllTrans(Require(root, "GetAllTrans trans null"), name);
}
