#pragma once

#include "engine/scene/SceneControl.h"

// The one instance of a state that lives as long as the program, and begins afresh when the scene is reset.
template <class State>
State& FreshState() {
  static State state;
  static const bool isReset = [] {
    Engine::SceneControl::AtReset([] { state = {}; });
    return true;
  }();
  static_cast<void>(isReset);
  return state;
}
