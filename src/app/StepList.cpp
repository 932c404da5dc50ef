#include "app/StepList.h"

#include <string>

#include "engine/device/Log.h"

void StepList::Run() const {
  std::string names;
  for (const Step& step : steps) {
    names += (names.empty() ? ": " : ", ") + std::string(step.name) + (step.run ? "" : " (missing)");
  }
  Engine::Log::Info(name + names);
  for (const Step& step : steps) {
    if (step.run) step.run();
  }
}
