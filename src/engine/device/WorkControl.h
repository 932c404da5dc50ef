#pragma once

#include "engine/device/Work.h"

namespace Engine {

// Controls Work: how the frame loop runs posted actions, and how the program's end and tests wait for workers.
class WorkControl {
 public:
  // When a frame begins: what is posted from here on belongs to the next one.
  static void BeginFrame();
  // Runs what was posted before this frame began. An error that leaves an action is logged; the next one goes on.
  static void RunPosted();
  static int PostedCount();

  // Returns when no worker has anything to do.
  static void WaitForWorkers();
  // For the program's end: waits for the work that has begun, and forgets the rest.
  static void EndWorkers();
  // RunOnWorker runs the action inside the call, for tests.
  static void SetWorkersInline(bool isInline);
};

}  // namespace Engine
