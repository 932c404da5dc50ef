/*
 * Writes a connection event to the error log and the behaviour log; given a connection, it then
 * adds a monitor record with Unix time and game time.
 */
#include "net/transport/TrackNet.h"

#include "base/runtime/Debuger.h"
#include "core/clocks/TimerManager.h"
#include "telemetry/LogManager.h"
#include "telemetry/MonitorLogManager.h"

void TrackNet(const std::string& text) {
  Debuger::LogError(text);
  LogManager::CBLog(CB_LOG_TYPE::OTHER, text, {}, true);
}

void TrackNet(const Engine::Value& connection, const std::string& text) {
  TrackNet(text);
  const Engine::Value values[] = {TimerManager::UnixTime(), TimerManager::GameTime(), connection, text};
  MonitorLogManager::RecordLog(MonitorLogType::NetTrack, values);
}
