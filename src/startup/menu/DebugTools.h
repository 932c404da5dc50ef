#pragma once

#include <string>

#include "engine/scene/Node.h"
#include "engine/scene/Routine.h"
#include "engine/values/PluggedIn.h"

// The developer tools that the debug menu switches. Without them its check boxes only keep their state.
class DebugTools : public Engine::PluggedIn<DebugTools> {
 public:
  virtual ~DebugTools() = default;

  // The overlays are components of the node "Game". On adds a missing one and enables it; off only disables it.
  virtual void SetShowFPS(Engine::Node& /*game*/, bool /*isOn*/) {}
  virtual void SetShowLuaMemory(Engine::Node& /*game*/, bool /*isOn*/) {}
  virtual void SetShowNetwork(Engine::Node& /*game*/, bool /*isOn*/) {}

  // Creates or destroys the memory panel.
  virtual void SetShowMemoryDebugger(bool /*isOn*/) {}

  // Gives the panel the overlay with the advertising id, unless it has one. The menu shows the panel afterwards.
  virtual void AddShowIDFA(Engine::Node& /*panel*/) {}

  // Automated test runs.
  virtual void StartTest(const std::string& /*testId*/, const std::string& /*version*/) {}
  virtual void StopTest() {}
  virtual std::string GetTestId() { return {}; }  // empty while no test runs
  virtual Engine::Routine RequestRecordUpload() { co_return; }
  virtual Engine::Routine RequestExecuteUpload() { co_return; }
};
