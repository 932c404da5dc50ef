#pragma once

namespace Engine {

// A port: a small class in which a folder says what it needs of a later one. Its methods do nothing, or give the
// plainest answer; the later folder derives from it and the program plugs that in at its start. While nothing is
// plugged in the port's own methods answer, so the earlier folder runs alone. Tests plug in for a scope
// (support/ScopedPort.h).
//
//   class CrashSink : public Engine::PluggedIn<CrashSink> { ... };
//   CrashSink::Current().AddException(error);
template <class Port>
class PluggedIn {
 public:
  static Port& Current() { return s_current ? *s_current : None(); }
  // Returns what was plugged in before. Null is the null port.
  static Port* PlugIn(Port* port) {
    Port* const before = s_current;
    s_current = port;
    return before;
  }
  static Port& None() {
    static Port none;
    return none;
  }

 private:
  static inline Port* s_current = nullptr;
};

}  // namespace Engine
