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
  // Iterates over a copy: a destructor run by one reset may register another state.
  const std::vector<void (*)()> functions = [] {
    StateResets& resets = TheStateResets();
    const std::scoped_lock lock(resets.mutex);
    return resets.functions;
  }();
  for (void (*reset)() : functions) reset();
}

}  // namespace Engine
