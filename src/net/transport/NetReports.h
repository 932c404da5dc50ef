#pragma once

#include <cstdint>
#include <exception>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/values/PluggedIn.h"
#include "engine/values/Value.h"

// What the connection to the server tells the behaviour log, the monitor log, the collector of short messages, the
// measurements of answers and the crash reports. Main thread only.
class NetReports : public Engine::PluggedIn<NetReports> {
 public:
  enum class Kind : int32_t { NetRspSpd = 100, ConnectErr = 101, ReqTimedOut = 102, NetTrack = 104 };

  virtual ~NetReports() = default;
  // A record of the kind "other", which goes out at once. Those of the device alone name no player.
  virtual void Behaviour(std::string_view /*text*/, bool /*isOfDevice*/ = false) {}
  virtual void Monitor(Kind /*kind*/, std::initializer_list<Engine::Value> /*values*/) {}
  virtual void Message(std::string_view /*text*/, bool /*isOfDevice*/ = false) {}
  virtual void AnswerTime(std::string_view /*command*/, int64_t /*milliseconds*/, bool /*isTimedOut*/) {}
  virtual void Exception(const std::exception& /*error*/, std::string_view /*message*/) {}
};

// An event of the connection, for all who keep a record of them: the log, the behaviour log, and with the name of the
// connection ("all" for those of the whole game) the monitor log.
void TrackNet(const std::string& text);
void TrackNet(const Engine::Value& connection, const std::string& text);
