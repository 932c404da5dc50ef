#pragma once

#include "net/driver/NextEndPoint.h"
#include "net/selection/NetSelectionMgr.h"

// A connection that is made anew walks down the ranking of the endpoints.
class SelectedEndPoint : public NextEndPoint {
 public:
  void Find(std::string& host, int32_t& port) override {
    MV::NetSelection::NetSelectionMgr::GetNextEndPoint(host, port);
  }
};
