#pragma once

#include <string>
#include <vector>

#include "core/json/JSONObject.h"
#include "engine/values/Text.h"
#include "telemetry/BehaviourQueue.h"
#include "telemetry/Recorded.h"

// The steps that the loading has recorded since the last call: "0 100 200". A step is queued a frame after its call.
inline std::string TakeLoadingSteps() {
  std::vector<std::string> steps;
  for (const std::string& held : HeldBehaviourRecords()) {
    const std::string record = Engine::Replace(held, "\\", "");
    const size_t begin = record.find("{\"process_id\":7,");
    if (begin == record.npos) continue;
    steps.push_back(JSONObject(record.substr(begin, record.find('}', begin) + 1 - begin)).GetField("step_id").print());
  }
  BehaviourQueue::Get().waiting.clear();
  return Engine::Join(steps, " ");
}
