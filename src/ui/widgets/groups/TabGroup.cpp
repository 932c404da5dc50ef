/*
 * Shows one node out of a list, chosen by pointer or by name, and switches two lists of components
 * with a toggle. Both walk over copies of their lists and skip entries that are gone.
 */
#include "ui/widgets/groups/TabGroup.h"

#include <algorithm>

#include "core/scene/NodeWork.h"
#include "engine/controls/Toggle.h"
#include "engine/scene/Node.h"

using Engine::Node;

namespace {

// Over a copy: showing a node runs hooks, which may change the group.
template <class Test>
void ShowTabsWhere(std::vector<Engine::Ref<Node>> tabs, const Test& isShown) {
  for (Node* tab : tabs) {
    if (tab) SetActive(tab, isShown(*tab));
  }
}

// Takes a copy, so hooks that run on enabling may change the owner's list.
void EnableEach(std::vector<Engine::Ref<Engine::Component>> components, bool isEnabled) {
  for (Engine::Component* component : components) {
    if (component) component->SetEnabled(isEnabled);
  }
}

}  // namespace

void TabGroup::AddTab(Node* obj) {
  m_tab.emplace_back(obj);
}

void TabGroup::DelTab(Node* obj) {
  // Removes the first match only; a node added twice stays in the group once.
  const auto found = std::ranges::find(m_tab, obj, &Engine::Ref<Node>::Get);
  if (found != m_tab.end()) m_tab.erase(found);
}

void TabGroup::SetTab(Node* obj) const {
  ShowTabsWhere(m_tab, [&](const Node& tab) { return &tab == obj; });
}

void TabGroup::SetTab(std::string_view obj) const {
  // Without the check for an empty name, a node whose own name is empty would be shown.
  ShowTabsWhere(m_tab, [&](const Node& tab) { return !obj.empty() && tab.Name() == obj; });
}

void MVUIToggledComponents::OnCreated() {
  auto* toggle = GetNode().Get<Engine::Toggle>();
  if (!toggle) return;
  // Applied once by hand, since the listener hears only of later changes. Without a toggle the
  // components stay as they are.
  OnToggle(toggle->IsOn());
  toggle->changed.Add(this, &MVUIToggledComponents::OnToggle);
}

void MVUIToggledComponents::OnToggle(bool isOn) const {
  EnableEach(activate, isOn);
  // Runs second, so a component in both lists ends up as this line sets it.
  EnableEach(deactivate, !isOn);
}
