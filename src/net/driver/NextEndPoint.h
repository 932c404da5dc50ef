#pragma once

#include <cstdint>
#include <string>

#include "base/runtime/PluggedIn.h"

// Where to connect when a connection is made anew. Without an answer it is the place where it was.
class NextEndPoint : public PluggedIn<NextEndPoint> {
 public:
  virtual ~NextEndPoint() = default;
  virtual void Find(std::string& /*host*/, int32_t& /*port*/) {}
};
