/*
 * Runs a shared list of steps in the Motion stage of the frame loop. A std::exception from one
 * step is logged, so the steps after it still run.
 */
#include "engine/media/MediaStage.h"

#include "engine/device/Log.h"
#include "engine/scene/FrameLoop.h"

namespace Engine {
namespace {

Listeners<> steps;

void Run() {
  steps.ForEach([](const Callback<void()>& step) {
    try {
      step();
    } catch (const std::exception& error) {
      Log::Exception(error);
    }
  });
}

}  // namespace

void MediaStage::Join(const Callback<void()>& step) {
  FrameLoop::Add(FrameStage::Motion, Run);
  steps.AddOnce(step);
}

void MediaStage::Leave(const Callback<void()>& step) {
  steps.Remove(step);
}

}  // namespace Engine
