#pragma once

#include <string>

#include "engine/scene/Routine.h"
#include "engine/values/TypeInfoFwd.h"

// Where the debug menu would drive a service for automated test runs. This build has none, so no test ever runs.
class AutoTest {
 public:
  static void Describe(Engine::TypeInfo<AutoTest>& type);

  static void StartTest(const std::string& /*testId*/, const std::string& /*version*/) {}
  static void StopTest() {}
  static std::string GetTestId() { return {}; }
  static Engine::Routine RequestRecordUpload() { co_return; }
  static Engine::Routine RequestExecuteUpload() { co_return; }
};
