#pragma once

#include <cstdint>
#include <string>

#include "base/runtime/Debuger.h"
#include "engine/device/Clock.h"
#include "engine/values/Numbers.h"
#include "services/ProcessRecord.h"
#include "telemetry/LogManager.h"

// How the loading reports its milestones. Dashboards and log filters rely on the texts and numbers.
namespace Startup {

inline void MarkProgress(int32_t step) {
  Services::RecordStep(SDK_LOG_PROCESS::LOADING, step);
}

inline void MarkTime(const std::string& name) {
  Debuger::LogError("[LoadingTime]" + name + ":" + Engine::ToText(Engine::Clock::RealTime()));
}

// A record that names only the device, because the player may not be known yet.
inline void MarkForDevice(const std::string& text) {
  LogManager::CBLog(CB_LOG_TYPE::LOADING, text, {}, true, true);
}

inline void MarkTrack(const std::string& text, CB_LOG_TYPE type = CB_LOG_TYPE::LOADING) {
  LogManager::CBLog(type, "[LoadingTrack]" + text, {}, true);
}

inline void MarkForCrashes(const std::string& text) {
  Debuger::Log("[CRASH_TRACK][LoadingCtl] " + text);
}

}  // namespace Startup
