#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "net/protocol/NetReq.h"
#include "net/selection/NetSelectionRecords.h"

namespace client_netio_protocol {
class ClientRequest;
}

namespace MV::NetSelection {

class NetSelectionHelper;

// Chooses the endpoint through which the game reaches its server: the one that answers this device fastest.
//
// A configuration, which the scripts get from the server, names the endpoints of each region. From time to time a pass
// measures those of the player's region on a thread of its own (MeasuringPass) and ranks them. The ranking is kept in a
// file, so the next start begins with the best one. A connection that fails asks for the next endpoint, and so walks
// down the ranking until the next pass restarts it.
//
// Main thread only; passes deliver their results there.
class NetSelectionMgr {
 public:
  using ResultObj = std::shared_ptr<NetSelectionResultObj>;

  // Reads the ranking that the last run has kept. The configuration comes later.
  static void Init(const std::string& region_name);
  // Takes the configuration with the endpoints. From then on they are measured every `m_interval` seconds.
  static void CheckAndUpdateNetWorkSelection(const std::string& region_name, const std::string& config_str);

  // Takes the configuration with the endpoints. A damaged one is an error and changes nothing.
  static void InitConfig(const std::string& config_str);
  // Prepares the packet with which the endpoints are measured.
  static void InitPingPackage();
  // The request with which the endpoints are measured.
  static std::shared_ptr<client_netio_protocol::ClientRequest> GetPackageRequest();
  // Takes the region's endpoints as the ranking. One of the same endpoints stays, with its times.
  static void GeneralNetworkTestList(const std::string& region_name);
  // The region's endpoints, not yet measured, or those of "default" for an unknown region; null without either, and
  // before CheckAndUpdateNetWorkSelection has brought the configuration.
  static ResultObj GetSvrNetSelectionResultObj(const std::string& region_name);
  // The ranking that the file keeps now; null when there is none.
  static ResultObj GetResultFromFile();
  // Keeps the ranking for the next start. Returns it as JSON.
  static std::string SaveResultToFile(const NetSelectionResultObj& result_obj);

  // The endpoint whose turn it is, first the fastest one. An empty host and port 0 when there is nothing to choose
  // from.
  static void GetServerEndPoint(std::string& host, int32_t& port);
  // What GetServerEndPoint gives. From then on it is the next one's turn.
  static void GetNextEndPoint(std::string& host, int32_t& port);
  // The fastest endpoint.
  static NetSelectionResult GetTopSelectResult();
  // The region's endpoints, the fastest one first.
  static std::vector<NetSelectionResult> GetNetSelectionResultList();
  // The file that keeps the ranking.
  static const std::string& GetConfigFullPath() { return full_path; }
  static const std::string& CurNetName() { return NetReq::m_net_name; }  // of the endpoint given last

  // Measures all endpoints on the calling thread. The game stands still for a second and more for each attempt.
  static void CheckNetWorkThread(const ThreadParameter& parameter);
  // Milliseconds between two timestamps in ticks of 100 ns.
  static float CalculateNetTime(int64_t beforDT, int64_t afterDT);

  // What a pass reports: the times of one endpoint, and that all have been measured.
  static void TakeTimes(const NetSelectionResult& measured);
  static void TakeRanking();

  static inline ResultObj m_result_obj;
  static inline NetSelectionConfig m_config;
  static inline std::vector<uint8_t> m_send_byte;  // the ping's packet
  static inline std::string full_path;
  static inline bool has_finish = true;  // no pass is under way
  static inline bool has_init = true;
  static inline bool has_init_config = false;

  static void Describe(Engine::TypeInfo<NetSelectionMgr>& type);

 private:
  static inline uint32_t index = 0;  // keeps counting beyond the ranking's end
  static inline Engine::Ref<NetSelectionHelper> selectionHelper;
};

}  // namespace MV::NetSelection
