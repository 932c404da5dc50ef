#pragma once

#include <optional>
#include <string>

// The server's tables that keep a player out: maintenance, and two kinds of forced update. A table that is missing, or
// has members of another kind, doesn't hold.
namespace Startup {

enum class Gate { Maintenance, ForceUpdate, SubForceUpdate };

struct GateDialog {
  std::string text;
  std::string callback;  // the bus key of its button
};

std::optional<GateDialog> FindClosedGate();  // the first one, in the order above
void OpenUpdatePage(Gate gate);              // nothing without a URL

bool IsWhiteListUser();

}  // namespace Startup
