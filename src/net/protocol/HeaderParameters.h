#pragma once

#include "core/device/RequestParameters.h"
#include "net/protocol/NetReq.h"

// Facts about the device that change while the game runs reach the next request by this.
class HeaderParameters : public RequestParameters {
 public:
  void UpdateStaticParamJson(std::string_view key, std::string_view value) override {
    NetReq::UpdateStaticParamJson(key, value);
  }
};
