#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

namespace MV::NetSelection {

// One endpoint of the game server and how fast it answered. The names stand in the file that keeps the ranking.
struct NetSelectionResult {
  std::string m_net_name;
  std::string m_domain;
  int32_t m_port = 0;
  // Milliseconds, the sum over all attempts of its last complete measurement; 0 before that.
  float m_socket_connect_time = 0;
  float m_socket_send_time = 0;

  float total_time() const { return m_socket_connect_time + m_socket_send_time; }
  bool is_available() const { return m_socket_connect_time > 0 && m_socket_send_time > 0; }
  bool IsSamePlace(const NetSelectionResult& other) const {
    return m_domain == other.m_domain && m_port == other.m_port;
  }

  static void Describe(Engine::TypeInfo<NetSelectionResult>& type);
};

// A ranking: the best one first.
struct NetSelectionResultObj {
  std::vector<NetSelectionResult> result_list;

  void Rank();

  static void Describe(Engine::TypeInfo<NetSelectionResultObj>& type);
};

// Which endpoints there are, which of them serve a region, and how they are measured.
struct NetSelectionConfig {
  // An address of the game server.
  struct NetDomainInfo {
    std::string domain;
    std::string port;

    static void Describe(Engine::TypeInfo<NetDomainInfo>& type);
  };

  Engine::Dictionary<std::string, NetDomainInfo> net_group_dic;
  Engine::Dictionary<std::string, std::vector<std::string>> country_code_dic;  // names of groups, by region
  int32_t m_interval = 600;                                                    // seconds between two passes
  int32_t m_req_count = 10;                                                    // attempts for each endpoint

  // The section of one back end. Without it the configuration is the plain one. Throws for a damaged text.
  static NetSelectionConfig Read(const std::string& text, const std::string& environment);

  static void Describe(Engine::TypeInfo<NetSelectionConfig>& type);
};

// What a pass works on.
struct ThreadParameter {
  NetSelectionConfig config;
  std::vector<NetSelectionResult> result_list;

  static void Describe(Engine::TypeInfo<ThreadParameter>& type);
};

}  // namespace MV::NetSelection
