/*
 * Sorts measured endpoints by speed, and reads from a JSON text the endpoint groups, the groups of
 * each region and the pace of measuring for one environment.
 */
#include "net/selection/NetSelectionRecords.h"

#include <algorithm>
#include <utility>

#include "core/json/JSONObject.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace MV::NetSelection {

void NetSelectionResultObj::Rank() {
  // The first number puts available endpoints in front, the second sorts them by time. The others
  // have equal keys and keep their order, as the sort is stable: 80 ms, unavailable, 50 ms becomes
  // 50 ms, 80 ms, unavailable.
  std::ranges::stable_sort(result_list, {}, [](const NetSelectionResult& result) {
    return result.is_available() ? std::pair(0, result.total_time()) : std::pair(1, 0.0f);
  });
}

NetSelectionConfig NetSelectionConfig::Read(const std::string& text, const std::string& environment) {
  const JSONObject environments(text);
  if (!JSONObject::IsObject(environments))
    throw Engine::FormatError("the servers to choose from are not a JSON object");
  const JSONObject section = environments.GetField(environment);
  NetSelectionConfig config;
  if (const JSONObject groups = section.GetField("net_group")) {
    for (const std::string& name : groups.keys()) {
      const JSONObject group = groups.GetField(name);
      const NetDomainInfo place = {group.GetField("domain").str(), group.GetField("port").str()};
      // One unreadable port rejects the whole configuration, not just its group.
      if (!Engine::ReadInt32(place.port)) throw Engine::FormatError("the port of " + name + " is not a number");
      config.net_group_dic.Set(name, place);
    }
  }
  if (const JSONObject regions = section.GetField("country_conf")) {
    for (const std::string& name : regions.keys()) {
      std::vector<std::string> groups;
      for (const TinyJSON::Node& group : regions.GetField(name).AsArray()) groups.push_back(group.AsString());
      config.country_code_dic.Set(name, std::move(groups));
    }
  }
  // Without this section the interval and the number of attempts keep the defaults of the record.
  if (const JSONObject refresh = section.GetField("net_refresh")) {
    config.m_interval = refresh.GetField("interval").AsInt();
    config.m_req_count = refresh.GetField("req_count").AsInt();
  }
  return config;
}

}  // namespace MV::NetSelection
