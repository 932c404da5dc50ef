#pragma once

#include "engine/device/Work.h"

namespace Engine {

// Controls Work: how the frame loop runs posted actions, and how the program's end and tests wait for workers.
class WorkControl {
 public:
  // The calling thread is the main thread from here on, and numbers, dates and the order of strings are those of the
  // locale "C" on it. Each frame does this, since a device may run frames on a thread of their own or move them to
  // another; the program's start does it before the first frame.
  static void BecomeMainThread();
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
