#pragma once

#include <exception>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// The inbox for exceptions that worker threads have caught. So that a burst of them floods neither the service nor a
// frame, it holds six at most, takes one of a type in 30 s, and passes one on in 30 frames.
class CrashReportManager {
 public:
  // Empties the inbox. The program calls it.
  static void Init();
  // Has no effect.
  static void UnInit() {}

  // Puts an exception into the inbox. It may be called on any thread.
  static void AddException(const std::exception& error);
  // Whether an exception is worth a report. Broken connections aren't.
  static bool NeedReportException(const std::exception& error);
  static void ReportException();  // the oldest one, if there is any

  static void Describe(Engine::TypeInfo<CrashReportManager>& type);
};

// Gives the inbox its frames.
class CrashReportHelper : public Engine::Component {
 public:
  void OnFrame() override;

  static void Describe(Engine::TypeInfo<CrashReportHelper>& type);
};
