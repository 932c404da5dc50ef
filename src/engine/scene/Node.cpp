/*
 * Keeps the scene tree and each node's cached active state consistent. Moves in the tree go
 * through Detach and Attach, which also notify ancestors and canvases; afterwards RefreshActivity
 * compares the cached state with what the flags and the parent now give. Only when that differs
 * does it spread the new state over the subtree, and component hooks run after that, so they see a
 * finished tree.
 */
#include "engine/scene/Node.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "engine/scene/HookRunner.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/ObjectMemory.h"
#include "engine/scene/ReusableList.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeOrder.h"
#include "engine/values/Error.h"

namespace Engine {

// Does nothing by default, so TellPlace can call it without a check.
void (*Node::placeChanged)(Node& node) = [](Node&) {};

Node::Node() = default;
Node::~Node() = default;

Node* Node::Make(std::string_view name, Node* parent) {
  Node* node = New<Node>();
  node->m_name = name;
  if (parent && parent->IsDestroyed()) {
    // The parent is already destroyed: a node that is added to it is destroyed in the same frame.
    node->m_parent = parent;
    // Attach is skipped, so the parent's child list does not hold this node, and it stays
    // inactive.
    ObjectMemory::End(*node);
    return node;
  }
  node->Attach(parent);
  if (parent && parent->Rect()) node->MakeRect().SetAnchoredPosition({});
  // Set directly, without RefreshActivity: a new node has no components whose hooks would have to
  // run.
  node->m_activeInHierarchy = !parent || parent->m_activeInHierarchy;
  return node;
}

void Node::SetLayer(int layer) {
  if (layer < 0 || layer > kLastLayer) {
    Log::Error("\"" + m_name + "\" cannot go to layer " + std::to_string(layer));
  } else {
    m_layer = layer;
  }
}

void Node::SetActive(bool active) {
  // No hook notes it below a hidden node, which may be measured all the same.
  if (active != m_active && m_parent && !m_parent->m_activeInHierarchy) NoteMove();
  m_active = active;
  RefreshActivity();
}

void Node::RefreshActivity() {
  const bool active = m_active && !m_isAsleep && !IsDestroyed() && (!m_parent || m_parent->m_activeInHierarchy);
  // Without a change no hook runs. Hiding a node below a hidden one, for example, ends here.
  if (active == m_activeInHierarchy) return;
  // The components are gathered before any hook runs, because hooks may change the tree that
  // SpreadActivity walks.
  ReusableList<Component> touched;
  SpreadActivity(active, *touched);
  TellPlace();
  if (active) {
    HookRunner::SwitchOn(*touched);
  } else {
    HookRunner::SwitchOff(*touched);
  }
}

void Node::SpreadActivity(bool active, std::vector<Component*>& touched) {
  m_activeInHierarchy = active;
  for (Component* component : m_components) {
    // Components without hooks or routines have nothing to be told or stopped.
    if (component->m_hooks || component->Has(Component::HasRoutines)) touched.push_back(component);
  }
  for (Node* child : m_children) {
    // Showing stops at children that are switched off or asleep, and hiding at those already
    // inactive. If B below A has its own flag off, showing A leaves B and all below it untouched.
    const bool follows = active ? child->m_active && !child->m_isAsleep : child->m_activeInHierarchy;
    if (follows) child->SpreadActivity(active, touched);
  }
}

// Tree

std::vector<Node*>& Node::Siblings() const {
  static std::vector<Node*> aside;
  if (m_parent) return m_parent->m_children;
  return m_isAside ? aside : Scene::TopNodes();
}

void Node::Attach(Node* parent) {
  m_parent = parent;
  Siblings().push_back(this);
  NoteMove();
  TellPlace();
}

void Node::Detach() {
  // Both notifications come first, while m_parent still leads to the ancestors and the canvas that
  // the node leaves.
  NoteMove();
  TellPlace();
  std::vector<Node*>& siblings = Siblings();
  siblings.erase(std::find(siblings.begin(), siblings.end(), this));
  m_parent = nullptr;
}

void Node::TellPlace() {
  TreeOrder::MarkChanged();
  if (m_rectangle || (m_parent && m_parent->m_rectangle)) placeChanged(*this);
}

void Node::SetParent(Node* parent, bool keepWorldPlacement) {
  if (parent && parent->IsDestroyed()) parent = nullptr;
  if (parent == m_parent || IsDestroyed()) return;
  if (parent && parent->IsBelow(*this)) {
    throw ArgumentError("\"" + m_name + "\" cannot move below itself, to \"" + parent->m_name + "\"");
  }
  // Read before Detach, because world values follow from the old parents.
  const Vector3 position = Position(), scale = Scale();
  const Quaternion rotation = Rotation();
  Detach();
  Attach(parent);
  MarkMoved();
  if (keepWorldPlacement) {
    SetPosition(position);
    SetRotation(rotation);
    SetScale(scale);
  }
  if (m_rectangle) m_rectangle->Refresh();
  // Comes last, so that hooks find the node in its new place.
  RefreshActivity();
}

Node* Node::Child(int index) const {
  if (index < 0 || index >= ChildCount()) {
    throw RangeError("\"" + m_name + "\" has no child " + std::to_string(index) + " of " +
                     std::to_string(ChildCount()));
  }
  return m_children[index];
}

int Node::SiblingIndex() const {
  if (IsDestroyed()) return 0;
  const std::vector<Node*>& siblings = Siblings();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Node::SetSiblingIndex(int index) {
  if (IsDestroyed()) return;
  std::vector<Node*>& siblings = Siblings();
  const int last = static_cast<int>(siblings.size()) - 1;
  const auto from = siblings.begin() + SiblingIndex();
  // Any negative index means the last place, and one past the end is cut to it.
  const auto to = siblings.begin() + (index < 0 ? last : std::min(index, last));
  // The range between both places turns by one, and the others keep their order. In A B C D,
  // moving A to 2 gives B C A D; moving D to 1 gives A D B C.
  if (from < to) {
    std::rotate(from, from + 1, to + 1);
  } else {
    std::rotate(to, from, from + 1);
  }
  TellPlace();
}

Node* Node::Root() {
  Node* node = this;
  while (node->m_parent) node = node->m_parent;
  return node;
}

bool Node::IsBelow(const Node& other) const {
  const Node* node = this;
  while (node && node != &other) node = node->m_parent;
  // Null means that the walk went past the top without meeting `other`.
  return node != nullptr;
}

Node* Node::Find(std::string_view path) {
  Node* node = this;
  while (node && !path.empty()) {
    const std::string_view step = path.substr(0, path.find('/'));
    // Drops the step and its slash. "Arm/Hand" loses 4 characters and leaves "Hand"; the last step
    // has no slash, so the minimum keeps the removal within the path.
    path.remove_prefix(std::min(path.size(), step.size() + 1));
    const auto& children = node->m_children;
    const auto match = std::find_if(children.begin(), children.end(), [&](Node* n) { return n->m_name == step; });
    // A step without a match ends the loop, and the result is null.
    node = match == children.end() ? nullptr : *match;
  }
  return node;
}

NodeRectangle& Node::MakeRect() {
  if (!m_rectangle) {
    m_rectangle = std::make_unique<NodeRectangle>(*this);
    m_rectangle->FollowNode();
    m_rectangle->Refresh();
  }
  return *m_rectangle;
}

}  // namespace Engine
