#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// Nodes of which one is shown, with its whole subtree. No node, or an empty name, hides them all.
class TabGroup {
 public:
  static void Describe(Engine::TypeInfo<TabGroup>& type);

  std::vector<Engine::Ref<Engine::Node>> m_tab;

  void AddTab(Engine::Node* obj);
  void DelTab(Engine::Node* obj);
  void DelAll() { m_tab.clear(); }
  void SetTab(Engine::Node* obj) const;
  void SetTab(std::string_view obj) const;
};

// The same as a component, whose template lists the nodes.
class TabGroupGameobject final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<TabGroupGameobject>& type);

  std::vector<Engine::Ref<Engine::Node>> m_tab;

  void SetTab(Engine::Node* obj) const { TabGroup{m_tab}.SetTab(obj); }
  void SetTab(std::string_view obj) const { TabGroup{m_tab}.SetTab(obj); }
};

// Enables some components and disables others while the toggle beside it is on, and the other way round.
class MVUIToggledComponents final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUIToggledComponents>& type);

  std::vector<Engine::Ref<Engine::Component>> activate, deactivate;

  void OnToggle(bool isOn) const;

  void OnCreated() override;
};
