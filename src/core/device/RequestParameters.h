#pragma once

#include <string_view>

#include "engine/values/PluggedIn.h"

// The parameters that go out with every request to the game server.
class RequestParameters : public Engine::PluggedIn<RequestParameters> {
 public:
  virtual ~RequestParameters() = default;
  virtual void UpdateStaticParamJson(std::string_view /*key*/, std::string_view /*value*/) {}
};
