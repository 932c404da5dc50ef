/*
 * Sends a connection event to the error log and the current NetReports; the form with a connection
 * adds a timed monitor record afterwards.
 */
#include "net/transport/NetReports.h"

#include "base/runtime/Debuger.h"
#include "core/clocks/TimerManager.h"

void TrackNet(const std::string& text) {
  Debuger::LogError(text);
  NetReports::Current().Behaviour(text);
}

void TrackNet(const Engine::Value& connection, const std::string& text) {
  TrackNet(text);
  NetReports::Current().Monitor(NetReports::Kind::NetTrack,
                                {TimerManager::UnixTime(), TimerManager::GameTime(), connection, text});
}
