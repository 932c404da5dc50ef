#pragma once

// A port of the battle's library: the program plugs in its own form before the first battle starts. Until then, and
// after PlugIn(nullptr), the port's plain form answers, whose operations do nothing.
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
