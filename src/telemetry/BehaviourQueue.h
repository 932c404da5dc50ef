#pragma once

#include <deque>
#include <string>

#include "engine/scene/Ref.h"
#include "telemetry/SpoolFolder.h"

class LogManager;

inline constexpr SpoolFolder kBehaviourFiles("log_new_memory", ".txt_tmp");

// The state that outlives the component that sends behaviour records: after a restart in place the new component goes
// on with it.
struct BehaviourQueue {
  Engine::Ref<LogManager> sender;
  bool isQuitting = false;
  std::deque<std::string> waiting;  // sealed records that are to go at once
  int32_t batchesOnTheirWay = 0;

  static BehaviourQueue& Get();
};
