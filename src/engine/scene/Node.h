#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Component;
class NodeRectangle;
class Value;

// An element of the scene tree with a name, children and components; object and transform in one.
//
// Local values are stored; world values follow from the parents at once. A node is active in the hierarchy when it and
// all above it are active: only then do its components get frames.
class Node final : public Object {
 public:
  // A new node with that name, at the top of the scene or below a parent. Below a node with a rectangle it gets one,
  // too.
  static Node* Make(std::string_view name, Node* parent = nullptr);

  // The node's name. Paths and searches go by it.
  const std::string& Name() const { return m_name; }
  std::string_view DisplayName() const override { return m_name; }
  void SetName(std::string_view name) { m_name = name; }
  // A word that marks nodes for searches, such as "MainCamera".
  const std::string& Tag() const { return m_tag; }
  void SetTag(std::string_view tag) { m_tag = tag; }
  // The engine layer from 0 to 31, by which cameras choose what they draw and rays what they hit.
  int Layer() const { return m_layer; }
  static constexpr int kLastLayer = 31;  // cameras and rays have a bit for each
  void SetLayer(int layer);              // an invalid layer changes nothing and logs an error

  // The node's own flag. It is only shown when all nodes above it are active, too.
  bool IsActive() const { return m_active; }
  // The node and all above it are active, so it is shown and its components run.
  bool IsActiveInHierarchy() const { return m_activeInHierarchy; }
  // Switches the node's own flag; those below it are shown and hidden with it.
  void SetActive(bool active);

  // The node above this one, or nil at the top of the scene.
  Node* Parent() const { return m_parent; }
  // Moves the node below another one, or to the top of the scene for nil. It stays where it is in the world, unless
  // `keepWorldPlacement` is false: then it keeps its place relative to the parent.
  void SetParent(Node* parent, bool keepWorldPlacement = true);
  const std::vector<Node*>& Children() const { return m_children; }
  // How many children the node has.
  int ChildCount() const { return static_cast<int>(m_children.size()); }
  // The child at an index from 0. One outside is an error.
  Node* Child(int index) const;
  // The node's place among its parent's children, from 0. Later ones are drawn over earlier ones; -1 means the last
  // place.
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // -1 is last
  // The node at the top of the scene above this one, or the node itself.
  Node* Root();
  bool IsBelow(const Node& other) const;  // true for the node itself, too
  // Each path segment takes the first direct child of that exact name, active or not. An empty path is this node.
  Node* Find(std::string_view path);

  // The position relative to the parent. Assign a whole vector: `node.localPosition.x = 7` changes only a copy.
  Vector3 LocalPosition() const { return m_position; }
  // The rotation relative to the parent, as a quaternion.
  Quaternion LocalRotation() const { return m_rotation; }
  // The scale relative to the parent.
  Vector3 LocalScale() const { return m_scale; }
  // The rotation relative to the parent, in degrees around x, y and z.
  Vector3 LocalEuler() const { return EulerOf(m_rotation); }
  void SetLocalPosition(Vector3 position);
  void SetLocalRotation(const Quaternion& rotation);
  void SetLocalScale(Vector3 scale);
  void SetLocalEuler(Vector3 degrees);
  // The position in the world. Assign a whole vector: `node.position.x = 7` changes only a copy.
  Vector3 Position() const;
  // The rotation in the world, as a quaternion.
  Quaternion Rotation() const;
  // The scale in the world.
  Vector3 Scale() const;
  // The rotation in the world, in degrees around x, y and z.
  Vector3 Euler() const { return EulerOf(Rotation()); }
  void SetPosition(Vector3 position);
  // Takes over the position, rotation and scale that another node has relative to its parent.
  void PlaceLike(const Node& other);
  void SetRotation(const Quaternion& rotation);
  void SetEuler(Vector3 degrees);
  // The direction in the world to which the node's z axis points. Setting it turns the node.
  Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }
  // The direction in the world to which the node's x axis points. Setting it turns the node.
  Vector3 Right() const { return Rotation() * Vector3(1, 0, 0); }
  // The direction in the world to which the node's y axis points. Setting it turns the node.
  Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }
  void SetForward(Vector3 direction);
  void SetRight(Vector3 direction);
  void SetUp(Vector3 direction);
  // Where a point of the node's own space lies in the world.
  Vector3 ToWorld(Vector3 localPoint) const;
  // Where a point of the world lies in the node's own space; 0 along an axis whose scale is 0.
  Vector3 ToLocal(Vector3 worldPoint) const;
  // A direction of the node's own space in the world; position and scale don't count.
  Vector3 DirectionToWorld(Vector3 local) const;
  // A direction of the world in the node's own space; position and scale don't count.
  Vector3 DirectionToLocal(Vector3 world) const;
  const Matrix4& WorldMatrix() const;
  // Turns the node so that its z axis points at a point of the world.
  void LookAt(Vector3 target, Vector3 up = {0, 1, 0});
  // Moves the node by a distance, along its own axes or, with `local` false, along those of the world.
  void Translate(Vector3 by, bool local = true);
  // Turns the node around an axis through a point of the world.
  void RotateAround(Vector3 point, Vector3 axis, float degrees);
  // Set whenever this node or an ancestor moves; readers clear it.
  bool HasChanged() const { return m_changed; }
  void ClearChanged();
  // A version number that changes whenever this node or an ancestor moves, for readers that cache by it.
  uint32_t PlaceNumber() const;

  // Invalidates what is cached for a whole subtree, such as the bounds of many widgets. A component that contributes
  // calls this when it has changed. From then on each move or reparenting of its node or of an ancestor is noted as
  // well, and the change count of every ancestor grows.
  void NoteChange();
  uint32_t ChangesBelow() const { return m_changesBelow; }  // 0 until a change has been noted

  // Null unless the node has one.
  NodeRectangle* Rect() const { return m_rectangle.get(); }
  NodeRectangle& MakeRect();  // the node stays where it is

  // Hears of every node of a canvas that is about to leave its place in the tree or has come to one, and of those that
  // are shown or hidden. Canvases draw in the tree's order.
  static void (*placeChanged)(Node& node);

  // Components. The created and enabled hooks run before the call returns when the node is active.
  // Null, with an error in the log, when the class allows one per node and the node has one.
  template <std::derived_from<Component> T>
  T* Add() {
    return static_cast<T*>(AddMade(New<T>()));
  }
  // The node's own, or a new one. Null like Add, when the node has another one of the same family, as with graphics.
  template <std::derived_from<Component> T>
  T* GetOrAdd() {
    T* own = Get<T>();
    return own ? own : Add<T>();
  }
  Component* Add(std::string_view className);  // throws ArgumentError for an unknown class
  Component* Add(const ClassInfo& info);
  const std::vector<Component*>& Components() const { return m_components; }

  // Searches match derived classes and interfaces, in tree order.
  template <class T>
  T* Get() const {
    for (Component* component : m_components) {
      if (T* match = dynamic_cast<T*>(component)) return match;
    }
    return nullptr;
  }
  // The overloads that fill a list allocate nothing when it comes from the pool (ReusableList.h).
  template <class T>
  void GetAll(std::vector<T*>& found) const {
    for (Component* component : m_components) {
      if (T* match = dynamic_cast<T*>(component)) found.push_back(match);
    }
  }
  template <class T>
  std::vector<T*> GetAll() const {
    std::vector<T*> found;
    GetAll(found);
    return found;
  }
  template <class T>
  T* GetBelow(bool withInactive = false) const {  // this node included
    if (!withInactive && !m_activeInHierarchy) return nullptr;
    if (T* own = Get<T>()) return own;
    for (Node* child : m_children) {
      if (T* match = child->GetBelow<T>(withInactive)) return match;
    }
    return nullptr;
  }
  template <class T>
  void GetAllBelow(std::vector<T*>& found, bool withInactive = false) const {
    if (!withInactive && !m_activeInHierarchy) return;
    GetAll(found);
    for (Node* child : m_children) child->GetAllBelow(found, withInactive);
  }
  template <class T>
  std::vector<T*> GetAllBelow(bool withInactive = false) const {
    std::vector<T*> found;
    GetAllBelow(found, withInactive);
    return found;
  }
  template <class T>
  T* GetAbove(bool withInactive = false, bool strictly = false) const {
    for (const Node* node = strictly ? m_parent : this; node; node = node->m_parent) {
      if (!withInactive && !node->m_activeInHierarchy) continue;
      if (T* match = node->Get<T>()) return match;
    }
    return nullptr;
  }
  template <class T>
  void GetAllAbove(std::vector<T*>& found, bool withInactive = false, bool strictly = false) const {
    for (const Node* node = strictly ? m_parent : this; node; node = node->m_parent) {
      if (withInactive || node->m_activeInHierarchy) node->GetAll(found);
    }
  }
  // By class name, the exact class first, else the first derived one.
  Component* Get(std::string_view className) const;
  std::vector<Component*> GetAll(std::string_view className) const;
  // The first component of that class, or nil. "Transform" gives the node itself, and so does "RectTransform" for a
  // node with a rectangle.
  Object* GetPart(std::string_view className);

  // Calls the described method on every component of this node that has it, disabled and hidden ones too. All are
  // called; the first error then reaches the caller. Throws ArgumentError when one is required and none has it.
  bool Send(std::string_view method, const Value& argument, bool required = false);
  bool Send(std::string_view method);

 private:
  friend class Scene;
  friend class TreeBuilder;
  friend class Destruction;
  friend class NodeRectangle;
  template <class T, class... Args>
  friend T* New(Args&&... args);
  Node();
  ~Node() override;

  Component* AddMade(Component* component);
  bool Accepts(const ClassInfo& info) const;
  std::vector<Node*>& Siblings() const;
  void Attach(Node* parent);
  void Detach();
  void TellPlace();
  // Updates the active state after a change of the own flag, the parent or m_isAsleep, and runs the resulting hooks.
  void RefreshActivity();
  void SpreadActivity(bool active, std::vector<Component*>& touched);
  void SetScale(Vector3 scale);
  Vector3 EulerOf(const Quaternion& rotation) const;
  void MarkMoved();
  void NoteMove() {
    if (m_changesBelow && m_parent) m_parent->NoteChange();
  }

  std::string m_name, m_tag;
  Node* m_parent = nullptr;
  std::vector<Node*> m_children;
  std::vector<Component*> m_components;
  std::unique_ptr<NodeRectangle> m_rectangle;
  Vector3 m_position;
  Quaternion m_rotation;
  Vector3 m_scale{1, 1, 1};
  Vector3 m_givenEuler;  // the last angles that the node was given, local or in the world
  mutable Matrix4 m_world;
  mutable bool m_worldIsCurrent = false;  // when false, it is false for all descendants
  bool m_active = true;
  bool m_activeInHierarchy = false;
  bool m_isAsleep = false;  // while the node is being built, and once its destruction has begun
  bool m_isAside = false;   // the root of a template, which is not in the scene
  bool m_isEnding = false;
  bool m_changed = true;  // always set while the world matrix is not current
  bool m_survivesScenes = false;
  int m_layer = 0;
  uint32_t m_changesBelow = 0;
  uint32_t m_moves = 1;
};

}  // namespace Engine
