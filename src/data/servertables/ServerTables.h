#pragma once

#include "core/account/ServerState.h"

// What the core wants to know of the server's tables.
class ServerTables : public ServerState {
 public:
  bool LoginOver() override;
  int32_t UserId() override;
  std::optional<std::vector<uint8_t>> TakeTable(std::string_view name) override;
  std::string MetaVersion() override;
};
