/*
 * Logs the names of the steps before the first one runs, so the line is there even when a step
 * throws.
 */
#include "app/StepList.h"

#include <string>

#include "engine/device/Log.h"

void StepList::Run() const {
  std::string names;
  for (const Step& step : steps) names += (names.empty() ? ": " : ", ") + std::string(step.name);
  Engine::Log::Info(name + names);
  for (const Step& step : steps) step.run();
}
