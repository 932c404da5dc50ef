// Adding, finding and removing a node's components.

#include <string>

#include "engine/device/Log.h"
#include "engine/scene/HookRunner.h"
#include "engine/scene/Node.h"
#include "engine/scene/ObjectMemory.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// Either the full name or the short one matches, so callers may pass both forms.
bool IsCalled(const ClassInfo& info, std::string_view name) {
  return info.FullName() == name || info.Name() == name;
}

// Searches the class itself first and then its bases, depth first, so a class counts as deriving
// from itself.
bool DerivesFrom(const ClassInfo& info, std::string_view name) {
  if (IsCalled(info, name)) return true;
  for (const ClassInfo::Base& base : info.Bases()) {
    if (DerivesFrom(*base.info, name)) return true;
  }
  return false;
}

}  // namespace

Component* Node::Add(std::string_view className) {
  const ClassInfo* info = ClassRegistry::Instance().Find(className);
  if (!info) throw ArgumentError("There is no component class \"" + std::string(className) + "\"");
  return Add(*info);
}

Component* Node::Add(const ClassInfo& info) {
  if (!info.create || !info.Is(ClassOf<Component>())) {
    throw ArgumentError("\"" + std::string(info.FullName()) + "\" is not a component class");
  }
  return AddMade(static_cast<Component*>(info.asObject(info.create())));
}

// Takes over the component: one that the node refuses is ended here and the caller gets null.
// Otherwise the node pointer is set first, because the later steps run the component's own code.
Component* Node::AddMade(Component* component) {
  if (!Accepts(component->Class())) {
    Log::Error("Cannot add \"" + std::string(component->Class().Name()) + "\" to \"" + m_name +
               "\": only one of its kind can be on a node");
    ObjectMemory::End(*component);
    return nullptr;
  }
  component->m_node = this;
  // The caller still gets a non-null pointer, but to an ended component that never enters the list
  // and runs no joining hooks.
  if (IsDestroyed()) {  // it is freed together with the node
    ObjectMemory::End(*component);
    return component;
  }
  // Listed before AtJoining and the hooks run, so that a search of the node from inside them finds
  // the component.
  m_components.push_back(component);
  component->AtJoining();
  HookRunner::Enter(*component);
  // Read after Enter, so a node that is inactive by then doesn't switch the component on.
  if (m_activeInHierarchy) HookRunner::SwitchOn({&component, 1});
  return component;
}

// A one-per-node class excludes all classes that derive from the same base: an Image beside a Text is one Graphic too
// many.
bool Node::Accepts(const ClassInfo& info) const {
  // The flag may sit on a distant base: the recursion below tests each base against the listed
  // components in the same way.
  if (info.onePerNode) {
    for (const Component* component : m_components) {
      if (component->Class().Is(info)) return false;
    }
  }
  for (const ClassInfo::Base& base : info.Bases()) {
    if (!Accepts(*base.info)) return false;
  }
  return true;
}

// An exact match wins over a derived class even when it comes later in the list; without one, the
// first derived component is returned.
Component* Node::Get(std::string_view className) const {
  Component* derived = nullptr;
  for (Component* component : m_components) {
    if (IsCalled(component->Class(), className)) return component;
    if (!derived && DerivesFrom(component->Class(), className)) derived = component;
  }
  return derived;
}

// Keeps the list's order without preferring exact matches, so the first entry can differ from what
// Get returns.
std::vector<Component*> Node::GetAll(std::string_view className) const {
  std::vector<Component*> found;
  for (Component* component : m_components) {
    if (DerivesFrom(component->Class(), className)) found.push_back(component);
  }
  return found;
}

Object* Node::GetPart(std::string_view className) {
  if (className == "Transform" || IsCalled(Class(), className)) return this;
  // Without a rectangle this gives null at once and doesn't search the components.
  if (className == "RectTransform") return m_rectangle ? this : nullptr;
  return Get(className);
}

}  // namespace Engine
