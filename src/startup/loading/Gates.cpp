#include "startup/loading/Gates.h"

#include "core/clocks/TimerManager.h"
#include "core/device/Program.h"
#include "core/json/JSONObject.h"
#include "data/servertables/Database.h"

namespace Startup {
namespace {

bool HasNumber(const JSONObject& object, std::string_view name, double number) {
  const JSONObject member = object.GetField(name);
  return member.IsNumber() && member.AsDouble() == number;
}

bool IsUnderMaintenance(const JSONObject& state) {
  return HasNumber(state, "status", 3);
}

// The server's time, which the answer to "init" has brought. The device's clock may be wrong, and only counts when the
// server doesn't tell the time.
int64_t Now() {
  return BinDatabase::m_sync_precise_time != 0 ? TimerManager::GameTime() : TimerManager::UnixTime();
}

bool IsUpdateDue(const JSONObject& state) {
  const JSONObject begin = state.GetField("btime");
  return HasNumber(state, "status", 1) && HasNumber(state, "type", 1) && begin.IsNumber() &&
         begin.AsDouble() <= static_cast<double>(Now());
}

// What the server has said at this start. `DataOp` keeps what it has read first, and a gate would never open again.
JSONObject ReadGateTable(std::string_view name) {
  const TableBytes bytes = Database::Newest(name);
  return bytes ? JSONObject(*bytes, false) : nullptr;
}

struct GateRule {
  const char* table;
  const char* stateMember;  // has the status and the URL; null for the table itself
  bool (*holds)(const JSONObject& state);
  const char* textMember;
  const char* callback;

  JSONObject State() const {
    const JSONObject whole = ReadGateTable(table);
    return stateMember ? whole.GetField(stateMember) : whole;
  }
};

// In the order of Gate.
constexpr GateRule kGateRules[] = {
    {"op_new_maintain", "global", IsUnderMaintenance, "base", "Loading:action_force_update_call_back"},
    {"op_force_update", nullptr, IsUpdateDue, "doc", "Loading:action_force_update_new_call_back"},
    {"op_sub_force_update", nullptr, IsUpdateDue, "doc", "Loading:action_sub_force_update_call_back"},
};

}  // namespace

std::optional<GateDialog> FindClosedGate() {
  for (const GateRule& rule : kGateRules) {
    if (!rule.holds(rule.State())) continue;
    const std::string text = ReadGateTable(rule.table).GetField(rule.textMember).GetField("update_info").TextOr("");
    return GateDialog{text.empty() ? "Need Update!" : text, rule.callback};
  }
  return std::nullopt;
}

void OpenUpdatePage(Gate gate) {
  const JSONObject url = kGateRules[static_cast<int>(gate)].State().GetField("url");
  if (url.IsString()) OpenURL(url.str());
}

bool IsWhiteListUser() {
  return HasNumber(ReadGateTable("op_white_info").GetField("maintain"), "is_white", 1);
}

}  // namespace Startup
