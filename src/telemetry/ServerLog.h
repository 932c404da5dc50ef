#pragma once

#include <cstdint>
#include <string_view>

#include "engine/values/Callback.h"
#include "engine/values/PluggedIn.h"

// Log texts that go to the game server as "operate_log" requests, and what the request queue tells of itself.
class ServerLog : public Engine::PluggedIn<ServerLog> {
 public:
  using Answer = Engine::Callback<void(int32_t)>;  // takes the request's number

  virtual ~ServerLog() = default;
  // While the server is away nothing should be sent: a request that expires ends the attempt to get it back.
  virtual bool IsConnected() { return true; }
  // Returns the request's number. Without callbacks no answer is requested; a timeout of 0 is the connection's default.
  virtual int32_t Send(std::string_view /*content*/, int32_t /*seconds*/, const Answer& /*success*/ = {},
                       const Answer& /*failure*/ = {}) {
    return 0;
  }
  // The longest that the queue has been since the last call.
  virtual int32_t GetAndClearMaxCount() { return 0; }
};
