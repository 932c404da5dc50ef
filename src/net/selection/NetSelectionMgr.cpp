/*
 * Keeps the list of endpoints in the order of their speed and hands them out in turn. Init sets
 * the file's path and takes the ranking stored there; CheckAndUpdateNetWorkSelection then brings
 * the configuration, prepares the ping and puts a new helper to work. Passes report back through
 * TakeTimes and TakeRanking, which change the list in place and save it. The state is static and
 * shared with the helper and the passes, so the order of these calls matters.
 */
#include "net/selection/NetSelectionMgr.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "core/account/UrlReplaceModel.h"
#include "core/bus/Manager.h"
#include "core/device/DevicePaths.h"
#include "core/files/GuardedFiles.h"
#include "core/files/MVFileUtil.h"
#include "core/settings/Const.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "engine/values/RecordJson.h"
#include "net/protocol/PackageProtocol.h"
#include "net/protocol/client_netio_protocol.pb.h"
#include "net/selection/MeasuringPass.h"
#include "net/selection/NetSelectionHelper.h"
#include "telemetry/LogManager.h"

namespace MV::NetSelection {

namespace {

using Results = std::vector<NetSelectionResult>;

// The order does not count, because the current list is sorted by speed: a, b, c against c, a, b
// is no difference, while a, b against a, c is one. Comparing in one direction is enough once the
// sizes are equal, as long as no place is listed twice.
bool HasOtherPlaces(const Results& fresh, const Results& current) {
  return fresh.size() != current.size() || std::ranges::any_of(fresh, [&](const NetSelectionResult& result) {
           return std::ranges::none_of(current, [&](const auto& other) { return other.IsSamePlace(result); });
         });
}

}  // namespace

void NetSelectionMgr::Init(const std::string& region_name) {
  has_init = true;
  // Without a configuration there are no fresh endpoints, so the call below can only take the
  // stored ranking. That reads full_path, which has to be set first.
  has_init_config = false;
  const std::string folder = GetPersistentDataPath() + "/NetSelectionResult/" + UrlReplaceModel::GetEnvName();
  MVFileUtil::CreateDirectory(folder);
  full_path = folder + "/net_selection_result.json";
  GeneralNetworkTestList(region_name);
}

void NetSelectionMgr::CheckAndUpdateNetWorkSelection(const std::string& region_name, const std::string& config_str) {
  if (!has_init) return;
  // Throws on a damaged text, so the flag, the ping and the helper stay as they were. It comes
  // before the helper is added, which copies m_config when it starts.
  InitConfig(config_str);
  has_init_config = true;
  InitPingPackage();
  if (Engine::Node* host = Manager::GetManagerObj()) {
    Engine::DestroyNow(selectionHelper);  // or both would measure
    // The old helper ends its pass when it is destroyed. That sets has_finish, so the new helper
    // can begin without waiting for it.
    selectionHelper = host->Add<NetSelectionHelper>();
  }
  GeneralNetworkTestList(region_name);
}

void NetSelectionMgr::InitConfig(const std::string& config_str) {
  // A release build reads the section "online", any other build the one named after its
  // environment.
  m_config = NetSelectionConfig::Read(config_str, Const::IS_RELEASE ? "online" : UrlReplaceModel::GetEnvName());
}

// ---- The ping ----

void NetSelectionMgr::InitPingPackage() {
  // The packet is built once and then reused. If encoding gives nothing it stays empty, and the
  // next call tries again.
  if (!m_send_byte.empty()) return;
  Package package;
  package.m_request = GetPackageRequest();
  m_send_byte = PackageProtocol::encode(package).value_or(std::vector<uint8_t>());
}

std::shared_ptr<client_netio_protocol::ClientRequest> NetSelectionMgr::GetPackageRequest() {
  auto request = std::make_shared<client_netio_protocol::ClientRequest>();
  request->set_common_header("{}");
  request->set_extra_info("{}");
  client_netio_protocol::RequestData& data = *request->add_request_list();
  data.set_service_type(client_netio_protocol::CLIENT__HEARTBEAT_REQ);
  data.set_cmd("ping_network");
  return request;
}

// ---- The ranking ----

void NetSelectionMgr::GeneralNetworkTestList(const std::string& region_name) {
  const ResultObj fresh = GetSvrNetSelectionResultObj(region_name);
  // The file is read as long as no endpoints are known, so a ranking in memory is not replaced by
  // an older one.
  if (!m_result_obj || m_result_obj->result_list.empty()) {
    if (const ResultObj stored = GetResultFromFile()) m_result_obj = stored;
  }
  if (!m_result_obj) {
    // The same places keep the current object, and with it the measured times and their order.
    // Other places replace it as a whole, and its times are lost until the next pass.
    m_result_obj = fresh ? fresh : std::make_shared<NetSelectionResultObj>();
  } else if (fresh && HasOtherPlaces(fresh->result_list, m_result_obj->result_list)) {
    m_result_obj = fresh;
  }
}

NetSelectionMgr::ResultObj NetSelectionMgr::GetSvrNetSelectionResultObj(const std::string& region_name) {
  if (!has_init_config) return nullptr;
  const std::vector<std::string>* groups = m_config.country_code_dic.Find(region_name);
  if (!groups) groups = m_config.country_code_dic.Find("default");
  if (!groups) {
    Debuger::LogError("[Error Config]");
    return nullptr;
  }
  auto fresh = std::make_shared<NetSelectionResultObj>();
  for (const std::string& name : *groups) {
    const NetSelectionConfig::NetDomainInfo* place = m_config.net_group_dic.Find(name);
    // A group that the region names but the configuration does not describe is left out.
    if (place) fresh->result_list.push_back({name, place->domain, Engine::ReadInt32(place->port).value_or(0)});
  }
  return fresh;
}

NetSelectionMgr::ResultObj NetSelectionMgr::GetResultFromFile() {
  const std::optional<std::string> text = GuardedFiles::LoadKept(full_path);
  if (!text) return nullptr;
  try {
    auto stored = std::make_shared<NetSelectionResultObj>(Engine::FromJson<NetSelectionResultObj>(*text));
    // An empty list counts as no ranking, so the caller keeps what it has.
    return stored->result_list.empty() ? nullptr : stored;
  } catch (const Engine::Error&) {
    return nullptr;  // the next pass writes a good one
  }
}

std::string NetSelectionMgr::SaveResultToFile(const NetSelectionResultObj& result_obj) {
  std::string text = Engine::ToJson(result_obj);
  MVFileUtil::SaveString(full_path, text);
  return text;
}

std::vector<NetSelectionResult> NetSelectionMgr::GetNetSelectionResultList() {
  return m_result_obj ? m_result_obj->result_list : Results();
}

NetSelectionResult NetSelectionMgr::GetTopSelectResult() {
  const Results results = GetNetSelectionResultList();
  return results.empty() ? NetSelectionResult() : results.front();
}

void NetSelectionMgr::GetServerEndPoint(std::string& host, int32_t& port) {
  const Results results = GetNetSelectionResultList();
  // The index is not bounded, so the remainder brings it back to the start: with 3 endpoints,
  // index 4 gives 4 % 3 = 1, the second one. The test for an empty list comes first because a
  // remainder by 0 is undefined.
  const NetSelectionResult current = results.empty() ? NetSelectionResult() : results[index % results.size()];
  host = current.m_domain;
  port = current.m_port;
  NetReq::m_net_name = current.m_net_name;
}

void NetSelectionMgr::GetNextEndPoint(std::string& host, int32_t& port) {
  GetServerEndPoint(host, port);
  // From here on GetServerEndPoint gives another endpoint than the one just handed out, while
  // CurNetName still names that one until the next call.
  ++index;
}

// ---- Passes ----

void NetSelectionMgr::CheckNetWorkThread(const ThreadParameter& parameter) {
  // The measuring is done when this returns, but its results are only posted. The list changes
  // when the main thread gets to them, and the posted work keeps the pass alive until then.
  std::make_shared<MeasuringPass>(parameter)->Run();
}

float NetSelectionMgr::CalculateNetTime(int64_t beforDT, int64_t afterDT) {
  constexpr double kMomentsInMillisecond = 10'000;
  // Subtracts as integers first, since a float could not hold large tick counts exactly. A
  // difference of 25,000 ticks gives 2.5 ms.
  return static_cast<float>(static_cast<double>(afterDT - beforDT) / kMomentsInMillisecond);
}

void NetSelectionMgr::TakeTimes(const NetSelectionResult& measured) {
  if (!m_result_obj) return;
  // The list may have been replaced while the pass was running. Times of a place that is no longer
  // in it match nothing and are dropped. The others are overwritten and not added, as they are
  // sums already.
  for (NetSelectionResult& result : m_result_obj->result_list) {
    if (!result.IsSamePlace(measured)) continue;
    result.m_socket_connect_time = measured.m_socket_connect_time;
    result.m_socket_send_time = measured.m_socket_send_time;
  }
}

void NetSelectionMgr::TakeRanking() {
  if (!m_result_obj) return;
  // Sorted before it is saved, so that the next start finds the fastest endpoint in front. The
  // index goes back to 0 because its old position means nothing in the new order.
  m_result_obj->Rank();
  index = 0;
  LogManager::CBLog(CB_LOG_TYPE::OTHER, SaveResultToFile(*m_result_obj), {}, true, true);
}

}  // namespace MV::NetSelection
