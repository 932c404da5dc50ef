/*
 * Alternates between checking a condition and stepping, with a limit in real time, as the world's
 * own clocks are set by hand.
 */
#include "support/StepUntil.h"

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/values/Text.h"

int StepUntil(const std::function<bool()>& condition, int fastSteps, const LogCapture& log,
              const std::function<void()>& step) {
  const auto limit = std::chrono::steady_clock::now() + std::chrono::minutes(1);
  int steps = 0;
  // The condition is checked before the first step, so the result is 0 when it holds already.
  for (; !condition(); ++steps) {
    if (std::chrono::steady_clock::now() > limit) {
      throw std::runtime_error("the condition never held; the log says: " +
                               Engine::Join(log.Texts(), "\n").substr(0, 1000));
    }
    if (steps > fastSteps) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    step();
  }
  return steps;
}
