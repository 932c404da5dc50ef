#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/values/PluggedIn.h"

// Where to connect on a reconnect. Without an answer the same endpoint is used again.
class NextEndPoint : public Engine::PluggedIn<NextEndPoint> {
 public:
  virtual ~NextEndPoint() = default;
  virtual void Find(std::string& /*host*/, int32_t& /*port*/) {}
};

// Takes the endpoint that `find` gives. False when there is none, or when the game keeps to its fixed one.
bool ChooseEndPoint(const std::function<void(std::string&, int32_t&)>& find, std::string& host, int32_t& port);
