#pragma once

namespace Engine {

struct Keystroke;

// What a component derives from to hear what the player types while its node is selected, except return and escape,
// which are submit and cancel.
struct KeystrokeHandler {
  virtual void OnKeystroke(const Keystroke& keystroke) = 0;
};

}  // namespace Engine
