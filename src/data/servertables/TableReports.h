#pragma once

#include <cstddef>
#include <string_view>

#include "base/runtime/PluggedIn.h"

// What the measurements hear of the tables that come from the server.
class TableReports : public PluggedIn<TableReports> {
 public:
  virtual ~TableReports() = default;
  virtual void Received(std::string_view /*name*/, size_t /*bytes*/) {}
};
