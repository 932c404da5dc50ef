#pragma once

#include <type_traits>

#include "engine/values/PluggedIn.h"

// Plugs an object into a port for a scope, and then what was there before. A fixture may be the port itself:
//
//   ScopedPort<CrashSink> sink{this};
template <class Port>
class ScopedPort {
 public:
  explicit ScopedPort(Port* port) : m_before(Engine::PluggedIn<Port>::PlugIn(port)) {}
  ~ScopedPort() { Engine::PluggedIn<Port>::PlugIn(m_before); }
  ScopedPort(const ScopedPort&) = delete;
  ScopedPort& operator=(const ScopedPort&) = delete;

 private:
  Port* m_before;
};

template <class Port>
Port* PortOf(const Engine::PluggedIn<Port>*);

// An implementation of one port that is plugged in while it lives:
//
//   Plugged<RecordingSink> sink;
template <class Implementation>
class Plugged : public Implementation {
 public:
  using Implementation::Implementation;

 private:
  ScopedPort<std::remove_pointer_t<decltype(PortOf(static_cast<Implementation*>(nullptr)))>> m_plug{this};
};
