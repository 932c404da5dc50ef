#pragma once

#include <string_view>

#include "base/runtime/PluggedIn.h"

// What the static data tell those who follow how players fare, beside the log.
class LoadingReports : public PluggedIn<LoadingReports> {
 public:
  virtual ~LoadingReports() = default;
  // A behaviour record of the kind "other". It goes out at once, or with the next ones.
  virtual void Behaviour(std::string_view /*text*/, bool /*isAtOnce*/) {}
  virtual void Track(std::string_view /*text*/) {}  // a datagram
};
