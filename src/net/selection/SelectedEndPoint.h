#pragma once

#include "net/driver/NextEndPoint.h"
#include "net/selection/NetSelectionMgr.h"

// Each reconnect takes the next endpoint of the ranking.
class SelectedEndPoint : public NextEndPoint {
 public:
  void Find(std::string& host, int32_t& port) override {
    MV::NetSelection::NetSelectionMgr::GetNextEndPoint(host, port);
  }
};
