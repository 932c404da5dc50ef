#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// Nodes of which one is shown, with its whole subtree. No node, or an empty name, hides them all.
class TabGroup {
 public:
  static void Describe(Engine::TypeInfo<TabGroup>& type);

  // The nodes.
  std::vector<Engine::Ref<Engine::Node>> m_tab;

  // Adds a node to choose from.
  void AddTab(Engine::Node* obj);
  // Takes a node out of the group; it stays as it is.
  void DelTab(Engine::Node* obj);
  // Takes all nodes out of the group; they stay as they are.
  void DelAll() { m_tab.clear(); }
  // Shows this node with all below it and hides the others. Nil hides them all.
  void SetTab(Engine::Node* obj) const;
  // Shows the node of that name with all below it and hides the others. An empty name hides them all.
  void SetTab(std::string_view obj) const;
};

// Nodes of which one is shown at a time. Its template lists them.
class TabGroupGameobject final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<TabGroupGameobject>& type);

  // The nodes.
  std::vector<Engine::Ref<Engine::Node>> m_tab;

  // Shows this node with all below it and hides the others. Nil hides them all.
  void SetTab(Engine::Node* obj) const { TabGroup{m_tab}.SetTab(obj); }
  // Shows the node of that name with all below it and hides the others. An empty name hides them all.
  void SetTab(std::string_view obj) const { TabGroup{m_tab}.SetTab(obj); }
};

// Enables some components and disables others while the toggle beside it is on, and the other way round.
class MVUIToggledComponents final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUIToggledComponents>& type);

  // `activate` is enabled while the toggle is on, `deactivate` while it is off.
  std::vector<Engine::Ref<Engine::Component>> activate, deactivate;

  void OnToggle(bool isOn) const;

  void OnCreated() override;
};
