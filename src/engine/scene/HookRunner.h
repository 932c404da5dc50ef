#pragma once

#include <span>
#include <vector>

#include "engine/scene/Component.h"

namespace Engine {

// Calls the hooks of components, each at its time. Stages walk lists that hold only the components whose class has that
// hook, in the order of adding; all others cost nothing. An error that leaves a hook is logged and the next one runs.
class HookRunner {
 public:
  // Registers a component that was attached to its node. No hook runs yet.
  static void Enter(Component& component);

  // For components whose node has become active, or that were just added: created for all that never had it, then
  // enabled. One that an earlier hook has disabled again is skipped.
  static void SwitchOn(std::span<Component* const> components);
  // For components whose node has become inactive: their routines end, except those kept while hidden, and the disabled
  // hooks run.
  static void SwitchOff(std::span<Component* const> components);
  // Call when the component's enabled flag has changed.
  static void Refresh(Component& component);
  // Disables the component for good; its destroyed hook runs if its created hook did.
  static void Finish(Component& component);

  // Call before the other stages of a frame.
  static void BeginFrame();
  // Runs the pending start hooks. Components that are enabled meanwhile wait for the next call. One that starts after
  // the frame hooks and has one itself gets no other hook before it, so all of them come in the next frame.
  static void RunStarts();
  // One stage of a frame: FixedStep, Frame, LateFrame, Gui, Quitting.
  static void Run(Hook hook);
  // The late frame hooks of components that were started after that stage and have no frame hook to wait for, or that
  // got work since.
  static void RunMissedLateFrames();
  static void NoteLateWork(Component& component);
  static void RunPaused(bool paused);
  static void RunRectangleChanged(Node& node);

  // Drops destroyed components from the lists, before their memory is freed.
  static void ForgetEnded();

 private:
  static void TurnOn(Component& component);
  static void TurnOff(Component& component);
  static void LetHooksRun(Component& component);
  template <class Call>
  static void Walk(const std::vector<Component*>& components, int ready, const Call& call);
};

}  // namespace Engine
