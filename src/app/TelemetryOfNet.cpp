/*
 * Passes each kind of report from the connection to one telemetry class, changing little more than
 * the types on the way.
 */
#include "app/TelemetryOfNet.h"

#include "core/files/CrashSink.h"
#include "telemetry/LogManager.h"
#include "telemetry/MonitorLogManager.h"
#include "telemetry/ProfileMgr.h"
#include "telemetry/UDPSender.h"

void TelemetryOfNet::Behaviour(std::string_view text, bool isOfDevice) {
  LogManager::CBLog(CB_LOG_TYPE::OTHER, text, {}, true, isOfDevice);
}

void TelemetryOfNet::Monitor(Kind kind, std::initializer_list<Engine::Value> values) {
  // The cast goes by number, so Kind and MonitorLogType must keep equal values for equal meanings.
  MonitorLogManager::RecordLog(static_cast<MonitorLogType>(kind), values);
}

void TelemetryOfNet::Message(std::string_view text, bool isOfDevice) {
  isOfDevice ? UDPSender::sendMessageOnlyDeviceid(text) : UDPSender::sendMessage(text);
}

void TelemetryOfNet::AnswerTime(std::string_view command, int64_t milliseconds, bool isTimedOut) {
  // A float holds whole milliseconds exactly up to 16,777,216, which is more than four hours.
  ProfileMgr::GetInstance().AddProtoData(command, static_cast<float>(milliseconds), isTimedOut);
}

void TelemetryOfNet::Exception(const std::exception& error, std::string_view message) {
  CrashSink::Current().ReportException(error, message);
}
