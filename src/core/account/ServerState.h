#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/PluggedIn.h"

// What the core wants to know of the connection to the game server and of the tables that came over it.
class ServerState : public Engine::PluggedIn<ServerState> {
 public:
  virtual ~ServerState() = default;
  virtual bool LoginOver() { return false; }
  virtual int32_t UserId() { return 0; }
  // The latest data of a server table, from which its versions are taken. They are given again until newer ones come.
  virtual std::optional<std::vector<uint8_t>> TakeTable(std::string_view) { return {}; }
  virtual std::string MetaVersion() { return {}; }
};
