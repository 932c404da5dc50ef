#pragma once

#include <cstdint>

#include "telemetry/LogManager.h"

// The behaviour records that tell how far the start of a service or a purchase has come.
namespace Services {

inline void RecordStep(SDK_LOG_PROCESS process, int32_t step) {
  LogManager::CBLogProcess(static_cast<int32_t>(process), 1, step);
}
inline void RecordFailure(SDK_LOG_PROCESS process, int32_t reason) {
  LogManager::CBLogProcess(static_cast<int32_t>(process), 0, reason);
}

}  // namespace Services
