#include "engine/scene/FreshState.h"

#include <mutex>
#include <vector>

namespace Engine {
namespace {

struct StateResets {
  std::mutex mutex;
  std::vector<void (*)()> functions;
};

StateResets& TheStateResets() {
  static StateResets resets;
  return resets;
}

}  // namespace

void FreshStates::Add(void (*reset)()) {
  StateResets& resets = TheStateResets();
  const std::scoped_lock lock(resets.mutex);
  resets.functions.push_back(reset);
}

void FreshStates::ResetAll() {
  // Over a copy: what a state lets go of may be the first user of another state.
  const std::vector<void (*)()> functions = [] {
    StateResets& resets = TheStateResets();
    const std::scoped_lock lock(resets.mutex);
    return resets.functions;
  }();
  for (void (*reset)() : functions) reset();
}

}  // namespace Engine
