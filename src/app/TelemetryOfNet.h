#pragma once

#include "net/transport/NetReports.h"

// Forwards the connection's reports to the telemetry that records them.
class TelemetryOfNet : public NetReports {
 public:
  void Behaviour(std::string_view text, bool isOfDevice) override;
  void Monitor(Kind kind, std::initializer_list<Engine::Value> values) override;
  void Message(std::string_view text, bool isOfDevice) override;
  void AnswerTime(std::string_view command, int64_t milliseconds, bool isTimedOut) override;
  void Exception(const std::exception& error, std::string_view message) override;
};
