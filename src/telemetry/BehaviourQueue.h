#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "telemetry/BehaviourRecords.h"
#include "telemetry/SpoolFolder.h"
#include "telemetry/WaitingReports.h"

class LogManager;

inline constexpr SpoolFolder kBehaviourFiles("log_new_memory", ".txt_tmp");

// Records that are sent together.
struct BehaviourBatch {
  std::vector<std::string> records;
  int32_t failures = 0;  // of the collector, at this batch
};

// The state that outlives the component that sends behaviour records: after a restart in place the new component goes
// on with it, and with the numbers of the records, by which the collector recognises doubles.
struct BehaviourQueue {
  Engine::Ref<LogManager> sender;
  bool isQuitting = false;
  BehaviourRecords records;
  WaitingReports waiting;              // sealed records that are to go at once
  std::vector<BehaviourBatch> failed;  // to be sent again before the others
  int32_t batchesOnTheirWay = 0;

  static BehaviourQueue& Get();
};
