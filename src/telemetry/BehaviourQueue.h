#pragma once

#include <cstdint>

#include "engine/scene/Ref.h"
#include "telemetry/BehaviourRecords.h"
#include "telemetry/SpoolFolder.h"
#include "telemetry/WaitingReports.h"

class LogManager;

inline constexpr SpoolFolder kBehaviourFiles("log_new_memory", ".txt_tmp");

// The state that outlives the component that sends behaviour records: after a restart in place the new component goes
// on with it, and with the numbers of the records, by which the collector recognises doubles.
struct BehaviourQueue {
  Engine::Ref<LogManager> sender;
  bool isQuitting = false;
  BehaviourRecords records;
  WaitingReports waiting;  // sealed records that are to go at once
  int32_t batchesOnTheirWay = 0;

  static BehaviourQueue& Get();
};
