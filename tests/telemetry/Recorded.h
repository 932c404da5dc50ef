#pragma once

#include <string>
#include <vector>

#include "core/cipher/CryptCompress.h"
#include "core/json/JSONObject.h"
#include "engine/device/Files.h"
#include "telemetry/BehaviourQueue.h"
#include "telemetry/MonitorLogManager.h"

// From now on the immediate behaviour records stay in their queue.
inline void HoldBehaviourRecords() {
  BehaviourQueue::Get().batchesOnTheirWay = 1000;
}

// The records in that queue, deciphered.
inline std::vector<std::string> HeldBehaviourRecords() {
  std::vector<std::string> records;
  for (const std::string& envelope : BehaviourQueue::Get().waiting) {
    CryptCompress::DecryptUrl(JSONObject(envelope).GetField("body").str(), records.emplace_back());
  }
  return records;
}

// Saves the monitor log, and gives the text of all its files.
inline std::string MonitorLogText() {
  MonitorLogManager::Instance()->SaveLog();
  const SpoolFolder folder("monitor_log", ".tmp");
  std::string text;
  for (const auto& paths : {folder.Finished(), folder.Unfinished()}) {
    for (const std::string& path : paths) text += Engine::Files::ReadText(path);
  }
  return text;
}
