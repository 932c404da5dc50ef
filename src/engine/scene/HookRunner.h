#pragma once

#include <span>
#include <vector>

#include "engine/scene/Component.h"

namespace Engine {

// Calls the hooks of components, each at its time. Stages walk lists that hold only the components whose class has that
// hook, in the order of adding; all others cost nothing. An error that leaves a hook is logged and the next one runs.
class HookRunner {
 public:
  // A component has come to its node. No hook runs yet.
  static void Enter(Component& component);

  // For components whose node has become active, or that were just added: created for all that never had it, then
  // enabled. Whoever is switched off again by an earlier hook is passed by.
  static void SwitchOn(std::span<Component* const> components);
  // Their node is hidden: their routines end, but for those that go on while it is, and the disabled hooks run.
  static void SwitchOff(std::span<Component* const> components);
  // Its enabled flag has changed.
  static void Refresh(Component& component);
  // Switches it off for good; destroyed runs when created did.
  static void Finish(Component& component);

  // Start hooks that are due. What comes on while they run waits for the next call.
  static void RunStarts();
  // One stage of a frame: FixedStep, Frame, LateFrame, Gui, Quitting.
  static void Run(Hook hook);
  static void RunPaused(bool paused);
  static void RunRectangleChanged(Node& node);

  // Before the memory of destroyed components goes.
  static void ForgetEnded();

 private:
  static void TurnOn(Component& component);
  static void TurnOff(Component& component);
  template <class Call>
  static void Walk(const std::vector<Component*>& components, int ready, const Call& call);
};

}  // namespace Engine
