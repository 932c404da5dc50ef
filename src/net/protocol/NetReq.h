#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "core/json/JSONObject.h"
#include "engine/values/Callback.h"
#include "engine/values/Listeners.h"
#include "engine/values/Value.h"

namespace client_netio_protocol {
class ClientResponse;
}

// A table that a request carries for the scripts.
struct TableDataNode {
  std::string m_table_name;
  Engine::Bytes m_data;

  static void Describe(Engine::TypeInfo<TableDataNode>& type);
};

// One request to the game server: a command with its parameters, what the connection notes about it on its way, and its
// completion callbacks.
//
//   const auto request = std::make_shared<NetReq>("mail_read", 2003, 0);
//   request->AddJsonParam(R"({"id":5})");
//   request->m_suc_callback = {this, &MailBox::OnRead};
//   NetSocketProtocol::AddRequest(request);
//
// Always held by a shared_ptr: callbacks get it, and may keep it or send it again.
//
// With each request travel facts about the device and the player, the common header. The server keeps it, so only what
// has changed is sent again (Package.h).
class NetReq : public std::enable_shared_from_this<NetReq> {
 public:
  using Callback = Engine::Callback<void(std::shared_ptr<NetReq>)>;
  // For scripts they are nil while there are none.
  struct Responses : std::vector<std::shared_ptr<client_netio_protocol::ClientResponse>> {
    using vector::vector;
  };

  NetReq() = default;  // without a number of its own
  NetReq(std::string command, int32_t service_type, int32_t request_type);
  // The host decides whether the request goes over the socket, and as what service.
  NetReq(std::string host, std::string command, int32_t request_type);

  std::string m_host = "None";
  std::string m_command;  // empty is none
  int32_t m_request_type = 0;
  bool m_is_time_out = false;
  int32_t m_err_code = 0;  // of the server, or 10000 when no answer came
  std::optional<std::string> m_err_msg;
  float m_time_cost = 0;   // seconds until the answer came
  int32_t m_seq_num = 0;   // the answer repeats it
  float m_begin_time = 0;  // when it was queued, in real time
  double m_queuedAt = 0;   // the same in awake time, for all that is counted from then on
  int32_t m_queued = 0;    // how often NetReqQueue holds it
  float m_time_out = 15;   // seconds until it expires
  float m_wait_time = -1;  // seconds before which an answer is not looked at
  bool m_can_process_pkg = true;
  int32_t m_refresh_type = 0;
  bool m_need_response = true;  // otherwise it is dropped once it is sent
  int32_t m_is_login = 0;
  bool m_is_low_priority = false;
  int32_t m_status = 0;     // a REQUEST_STATUS
  int64_t m_add_time = 0;   // Unix milliseconds
  int64_t m_send_time = 0;  // Unix milliseconds
  double m_addedAt = 0;     // the same moments in real time, from which durations are measured
  double m_sentAt = 0;
  int32_t m_service_type = 2003;
  bool m_is_socket = false;
  std::string json_param;
  std::optional<std::string> m_json_header_param;
  std::optional<std::string> m_json_header_extra_param;
  Callback m_suc_callback;
  Callback m_fail_callback;
  Responses m_socket_response_list;  // empty until an answer came

  // The scripts keep these here.
  bool m_can_abandon = false;
  bool m_abandon_other = false;
  bool m_abandon_by_commond = false;
  bool m_sync = false;
  int32_t m_error_attention_type = 0;
  Engine::Value m_err_attention_callback;
  bool m_err_pop = false;
  std::optional<std::string> extra_info;
  std::string str_bids_list;
  Engine::Value m_local_param;
  Engine::List m_table_data_list = nullptr;  // of TableDataNode

  void AddJsonParam(std::string text) { json_param = std::move(text); }
  const std::string& GetJsonParam() const { return json_param; }
  void SetHeaderParam(std::string text) { m_json_header_param = std::move(text); }
  void SetHeaderExtraParam(std::string text) { m_json_header_extra_param = std::move(text); }
  void SetLocalParam(Engine::Value value) { m_local_param = std::move(value); }
  const Engine::Value& GetLocalParam() const { return m_local_param; }

  // Setting it to true calls the request's callbacks. One of them may set it to false, which skips the rest.
  bool isDone() const { return m_isDone; }
  void SetIsDone(bool isDone);
  void Finish();  // calls onFinished
  // Resets the request as if it had never been sent; no callback is called.
  void StartAfresh();

  // The JSON texts that are sent. The common header is one document, reused by every call.
  std::string ToJson();  // header and parameters in one, for HTTP
  JSONObject ToCommonHeaderJson();
  std::string ToHeaderJson();
  std::string ToRequestJson();
  // These add the member unless it was added with that value before.
  void AddCommonHeaderFieldString(const JSONObject& json, const std::string& key, std::optional<std::string> value);
  void AddCommonHeaderFieldInt(const JSONObject& json, const std::string& key, int32_t value);
  void AddCommonHeaderFieldLong(const JSONObject& json, const std::string& key, int64_t value);

  static inline Engine::Listeners<std::shared_ptr<NetReq>> onFinished;
  // Commands of low priority.
  static inline std::set<std::string, std::less<>> m_low_priority_command_set;
  // What the server selection calls the server in use, which it keeps here.
  static inline std::string m_net_name;

  static void Init();
  static void UnInit();
  static void InitStaticParamJson();
  static void InitCommonHeaderCache();
  static void ClearCommonHeaderCache();  // the next common header is sent in full
  static void UpdateStaticParamJson(std::string_view key, std::string_view value);
  static void SetStaticInfo(std::string text);
  static void SetLastNetCost(float seconds);
  static int64_t GetLastNetCost();  // milliseconds

  static void Describe(Engine::TypeInfo<NetReq>& type);

 private:
  bool m_isDone = false;
};
