#pragma once

#include <exception>

#include "base/runtime/PluggedIn.h"

// The crash reports, as far as the core needs them.
class CrashSink : public PluggedIn<CrashSink> {
 public:
  virtual ~CrashSink() = default;
  virtual void AddException(const std::exception&) {}  // of any thread
  virtual void UnregisterExceptionHandler() {}         // before the program quits
};
