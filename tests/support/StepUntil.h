#pragma once

#include <functional>

#include "support/LogCapture.h"

// Takes steps until the condition holds, and returns how many that took. Loads and servers work on other threads, so
// after `fastSteps` each further step leaves them a millisecond. Throws, with what the log says, after a minute: only
// something that hangs takes that long.
int StepUntil(const std::function<bool()>& condition, int fastSteps, const LogCapture& log,
              const std::function<void()>& step);
