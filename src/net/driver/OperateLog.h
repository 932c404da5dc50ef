#pragma once

#include "telemetry/ServerLog.h"

// Log texts go to the game server as requests of low priority.
class OperateLog : public ServerLog {
 public:
  bool IsConnected() override;
  int32_t Send(std::string_view content, int32_t seconds, const Answer& success = {},
               const Answer& failure = {}) override;
  int32_t GetAndClearMaxCount() override;
};
