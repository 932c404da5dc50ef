#pragma once

#include <cstdint>

namespace Engine {

// Where other folders take part in a frame. Functions of one stage run in the order of adding.
enum class FrameStage : uint8_t {
  Input,       // pointer and key events
  Motion,      // after frame hooks, calls by name and routines: tweens, animators, timelines, trigger overlaps
  LateMotion,  // after the late frame hooks
  Layout,      // of the canvases, and their meshes
  Drawing
};

// Runs frames. Each goes through the same stages: clocks; input; posted work; fixed steps; start and frame hooks; calls
// by name and routines; motion; late frame hooks; layout and drawing; waits for the frame's end; destruction.
// An error in one of them is logged, and the frame goes on.
class FrameLoop {
 public:
  // Adding a function twice changes nothing.
  static void Add(FrameStage stage, void (*function)());

  // A frame as long as the last one took, or one of these lengths, taken as given.
  static void Run();
  static void Run(double delta, double unscaledDelta);

  // Components hear it when the next frame begins.
  static void SetPaused(bool paused);
  // Once Application::Quit was called and a whole frame has run in which components heard of it.
  static bool HasEnded();

  // As at the start of the program, but for the functions that were added.
  static void Reset();
};

}  // namespace Engine
