/*
 * Implements the DebugTools interface, so that code holding a DebugTools can work the overlays and
 * the automatic test without including their headers. The overlay switches are given the node that
 * carries the overlay.
 */
#pragma once

#include <string>

#include "startup/menu/DebugTools.h"

namespace DevTools {

// What the boxes and buttons of the debug menu switch.
class MenuTools final : public DebugTools {
 public:
  void SetShowFPS(Engine::Node& game, bool isOn) override;
  void SetShowLuaMemory(Engine::Node& game, bool isOn) override;
  void SetShowNetwork(Engine::Node& game, bool isOn) override;
  void SetShowMemoryDebugger(bool isOn) override;
  void AddShowIDFA(Engine::Node& panel) override;

  void StartTest(const std::string& testId, const std::string& version) override;
  void StopTest() override;
  std::string GetTestId() override;
  Engine::Routine RequestRecordUpload() override;
  Engine::Routine RequestExecuteUpload() override;
};

}  // namespace DevTools
