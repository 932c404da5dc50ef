#pragma once

#include <cstdint>

namespace Engine {

class Component;

// The parts of a frame that other folders supply, in the order in which they run. This list alone decides that order,
// not which of them a program happens to use first.
enum class FrameTask : uint8_t {
  // Input
  LogClock,        // notes the frame's time for exception reports of other threads
  EndOfShakes,     // nodes that were drawn displaced return to their places
  CanvasPointers,  // pointer and key events
  KitPointers,
  Gestures,
  // After frame hooks, calls by name and routines
  Tweens,
  Animators,  // and timelines
  Triggers,   // overlaps, once everything has moved
  // After the late frame hooks
  LateTweens,
  Shakes,
  Layout,  // of the canvases, and their meshes
  Drawing,
  // Before late frame hooks and before drawing: the first picture of motion that began after its own stage
  TweenBeginnings,
  AnimatorBeginnings
};

// Runs frames. Each goes through the same stages: clocks; input; posted work; fixed steps; start and frame hooks; calls
// by name and routines; motion; late frame hooks; layout and drawing; waits for the frame's end; destruction.
// An error in one of them is logged, and the frame goes on.
//
// Nothing is drawn before it is ready: what a stage creates gets its start hook before the next stage, and motion that
// begins late shows its beginning. What comes after the frame hooks has its first one in the next frame.
class FrameLoop {
 public:
  // A task is skipped until its folder has set it, which happens on first use.
  static void Set(FrameTask task, void (*function)());
  // Call when something was made that has to be prepared before it is drawn: a component that waits for its start hook,
  // or motion.
  static void NoteBeginning();
  // Call when a component gets work for its late frame hook. When that stage is over, the hook runs once more before
  // the frame is drawn.
  static void NoteLateWork(Component& component);

  // Runs a frame as long as the last one took, or with exactly the given lengths.
  static void Run();
  static void Run(double delta, double unscaledDelta);

  // A paused game runs one more frame, in which components hear of it, and then none until it is told of its return.
  // Awake time stands still meanwhile. A sleep of the device is noticed afterwards: the next frame begins with a pause
  // and a return. A frame that merely took long is no pause; game time goes on by a third of a second at most.
  static void SetPaused(bool paused);
  // Once Application::Quit was called and a whole frame has run in which components heard of it.
  static bool HasEnded();

  // Resets to the state at program start, but keeps the tasks that were set.
  static void Reset();
};

}  // namespace Engine
