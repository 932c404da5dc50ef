#pragma once

#include <string>
#include <vector>

#include "core/cipher/CryptCompress.h"
#include "core/json/JSONObject.h"
#include "engine/values/Text.h"
#include "telemetry/BehaviourQueue.h"

// From now on the immediate behaviour records stay in their queue.
inline void HoldBehaviourRecords() {
  BehaviourQueue::Get().batchesOnTheirWay = 1000;
}

// The steps that the loading has recorded since the last call: "0 100 200". A step is queued a frame after its call.
inline std::string TakeLoadingSteps() {
  std::vector<std::string> steps;
  for (const std::string& envelope : BehaviourQueue::Get().waiting) {
    std::string record;
    CryptCompress::DecryptUrl(JSONObject(envelope).GetField("body").str(), record);
    record = Engine::Replace(record, "\\", "");
    const size_t begin = record.find("{\"process_id\":7,");
    if (begin == record.npos) continue;
    steps.push_back(JSONObject(record.substr(begin, record.find('}', begin) + 1 - begin)).GetField("step_id").print());
  }
  BehaviourQueue::Get().waiting.clear();
  return Engine::Join(steps, " ");
}
