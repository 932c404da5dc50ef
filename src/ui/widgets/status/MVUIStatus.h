#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// A node whose look is switched by name: "_" for a selected tab, "!" for the others, or whatever its description calls
// its statuses.
class MVUIStatus : public Engine::Component {
 public:
  static constexpr const char* STATUS_DEFAULT = "_";
  static constexpr const char* STATUS_SELECTED = STATUS_DEFAULT;
  static constexpr const char* STATUS_UNSELECT = "!";
  static constexpr const char* STATUS_OTHER = "*";  // the fallback, for all names that a node doesn't know

  static void Describe(Engine::TypeInfo<MVUIStatus>& type);

  // Gives the node the look of that status, such as "_" for a selected tab and "!" for the others.
  virtual void SetStatus(std::string_view status) = 0;
};

// Switches all statuses of one item together.
class MVUIStatusGroup final : public MVUIStatus {
 public:
  static void Describe(Engine::TypeInfo<MVUIStatusGroup>& type);

  // The statuses that are switched together.
  std::vector<Engine::Ref<MVUIStatus>> statusList;

  // Adds those at and below the node, but not those that belong to a group further down.
  void AddDirectChildStatus();
  void SetStatus(std::string_view status) override;

 private:
  bool m_isSwitching = false;  // a template may make a group its own member
};
