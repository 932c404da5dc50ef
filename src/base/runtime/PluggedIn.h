#pragma once

// A port: a small class in which a lower folder says what it asks of an upper one. Its operations do nothing, or give
// the plainest answer; the upper folder derives from it and the program plugs that in at its start. Until then, and
// after PlugIn(nullptr), the plain form answers, so the lower folder runs alone.
//
//   class CrashSink : public PluggedIn<CrashSink> { ... };
//   CrashSink::Current().AddException(error);
template <class Port>
class PluggedIn {
 public:
  static Port& Current() { return s_current ? *s_current : None(); }
  static void PlugIn(Port* port) { s_current = port; }
  static Port& None() {
    static Port none;
    return none;
  }

 private:
  static inline Port* s_current = nullptr;
};
