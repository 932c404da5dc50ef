#pragma once

#include <string>

#include "engine/scene/Routine.h"
#include "engine/values/TypeInfoFwd.h"

// Where the debug menu would drive a service for automated test runs. This build has none, so no test ever runs.
class AutoTest {
 public:
  static void Describe(Engine::TypeInfo<AutoTest>& type);

  // Has no effect.
  static void StartTest(const std::string& /*testId*/, const std::string& /*version*/) {}
  // Has no effect.
  static void StopTest() {}
  // Always "".
  static std::string GetTestId() { return {}; }
  // Has no effect.
  static Engine::Routine RequestRecordUpload() { co_return; }
  // Has no effect.
  static Engine::Routine RequestExecuteUpload() { co_return; }
};
