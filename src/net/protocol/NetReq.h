#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "core/json/JSONObject.h"
#include "data/servertables/BinDatabase.h"
#include "engine/values/Callback.h"
#include "engine/values/Listeners.h"
#include "engine/values/Value.h"

namespace client_netio_protocol {
class ClientResponse;
}

// A table that a request carries for the scripts.
struct TableDataNode {
  // The table's name and its bytes.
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

  // "None", or the address that the request was made with, which has decided how it travels.
  std::string m_host = "None";
  // The command that the server runs.
  std::string m_command;
  // Only kept for the scripts; the server doesn't get it.
  int32_t m_request_type = 0;
  // No answer came in time.
  bool m_is_time_out = false;
  // What the server answered: 0 is a success. 10000 says that no answer came.
  int32_t m_err_code = 0;
  // The server's text to that code, or "" when it sent none; nil without an answer.
  std::optional<std::string> m_err_msg;
  float m_time_cost = 0;   // seconds until the answer came
  int32_t m_seq_num = 0;   // the answer repeats it
  float m_begin_time = 0;  // when it was queued, in real time
  double m_queuedAt = 0;   // the same in awake time, for all that is counted from then on
  int32_t m_queued = 0;    // how often NetReqQueue holds it
  // After so many seconds without an answer the request fails, and the connection is made anew.
  float m_time_out = 15;
  // An answer is held back until so many seconds after the request was queued, so that an animation can end first.
  float m_wait_time = -1;
  // Whether an answer may be handed out now; `m_wait_time` holds it back.
  bool m_can_process_pkg = true;
  // Only the program writes it: 1 asks the server to send its tables in full.
  int32_t m_refresh_type = 0;
  // False forgets the request once it is sent; its callbacks don't run.
  bool m_need_response = true;
  // 1 marks a login for the server.
  int32_t m_is_login = 0;
  // The request lets all others go first.
  bool m_is_low_priority = false;
  // How far the request is: 0 waits, 1 is sent, 3 has its answer, 4 is finished, also by a time-out.
  int32_t m_status = 0;
  int64_t m_add_time = 0;   // Unix milliseconds
  int64_t m_send_time = 0;  // Unix milliseconds
  double m_addedAt = 0;     // the same moments in real time, from which durations are measured
  double m_sentAt = 0;
  // The kind of request, as docs/server.md lists them. 2003 is a command of the game.
  int32_t m_service_type = 2003;
  // The request is meant for the connection to the game server, and not for HTTP. The scripts send it accordingly.
  bool m_is_socket = false;
  // The command's parameters as a JSON text.
  std::string json_param;
  // More members of the request's header, as a JSON text. On the connection to the game server later requests have
  // them, too; over HTTP only this one has them.
  std::optional<std::string> m_json_header_param;
  // More members of the request's header, as a JSON text. On the connection to the game server later requests have
  // them, too; over HTTP only this one has them.
  std::optional<std::string> m_json_header_extra_param;
  // Called with the request when it has succeeded. The tables of the answer are stored by then.
  Callback m_suc_callback;
  // Called with the request when the server refuses it or no answer came; `m_err_code` says which.
  Callback m_fail_callback;
  // The parts of the answer; nil until it came.
  Responses m_socket_response_list;
  std::vector<ReceivedTable> m_received_tables;  // of the answer, until the request ends

  // Kept for the scripts; the program reads none of these: whether the request may be dropped.
  bool m_can_abandon = false;
  // Kept for the scripts.
  bool m_abandon_other = false;
  // Kept for the scripts.
  bool m_abandon_by_commond = false;
  // Kept for the scripts.
  bool m_sync = false;
  // Kept for the scripts.
  int32_t m_error_attention_type = 0;
  // Kept for the scripts.
  Engine::Value m_err_attention_callback;
  // Kept for the scripts.
  bool m_err_pop = false;
  // Kept for the scripts.
  std::optional<std::string> extra_info;
  // Kept for the scripts.
  std::string str_bids_list;
  // A value of your own that travels with the request, but not to the server. SetLocalParam sets it.
  Engine::Value m_local_param;
  // Tables of your own, as a list of TableDataNode.
  Engine::List m_table_data_list = nullptr;

  // Sets the command's parameters as a JSON text, in place of those before.
  void AddJsonParam(std::string text) { json_param = std::move(text); }
  // The command's parameters as a JSON text.
  const std::string& GetJsonParam() const { return json_param; }
  // More members of the request's header, as a JSON text. On the connection to the game server later requests have
  // them, too; over HTTP only this one has them.
  void SetHeaderParam(std::string text) { m_json_header_param = std::move(text); }
  // More members of the request's header, as a JSON text. On the connection to the game server later requests have
  // them, too; over HTTP only this one has them.
  void SetHeaderExtraParam(std::string text) { m_json_header_extra_param = std::move(text); }
  // Keeps a value of your own with the request, for its callbacks. The server doesn't get it.
  void SetLocalParam(Engine::Value value) { m_local_param = std::move(value); }
  // The value that SetLocalParam has kept, or nil.
  const Engine::Value& GetLocalParam() const { return m_local_param; }

  // The request is finished. Setting it to true calls its callbacks; one of them may set it to false, which skips the
  // rest.
  bool isDone() const { return m_isDone; }
  void SetIsDone(bool isDone);
  // Tells the listeners of `onFinished`.
  void Finish();
  // Resets the request as if it had never been sent; no callback is called.
  void StartAfresh();

  // Header and parameters in one JSON text, as HTTP takes them.
  std::string ToJson();
  // What is known of the device and the player, as a document. All calls share it.
  JSONObject ToCommonHeaderJson();
  // The request's own header as a JSON text.
  std::string ToHeaderJson();
  // The command with its parameters as a JSON text.
  std::string ToRequestJson();
  // Adds a member to the document, such as the common header, unless it was last added with that value to any.
  void AddCommonHeaderFieldString(const JSONObject& json, const std::string& key, std::optional<std::string> value);
  // Adds a member to the document, such as the common header, unless it was last added with that value to any.
  void AddCommonHeaderFieldInt(const JSONObject& json, const std::string& key, int32_t value);
  // Adds a member to the document, such as the common header, unless it was last added with that value to any.
  void AddCommonHeaderFieldLong(const JSONObject& json, const std::string& key, int64_t value);

  // Hears of every request that is finished, after its own callbacks.
  static inline Engine::Listeners<std::shared_ptr<NetReq>> onFinished;
  // Commands of low priority.
  static inline std::set<std::string, std::less<>> m_low_priority_command_set;
  // What the server selection calls the server in use, which it keeps here.
  static inline std::string m_net_name;

  // Prepares the common header. The program calls it.
  static void Init();
  // Forgets the common header. The program calls it.
  static void UnInit();
  // Reads what of the common header never changes, such as the device's model, anew.
  static void InitStaticParamJson();
  // Builds the common header anew with the next request. Of the members that scripts have added, only those of
  // SetStaticInfo and UpdateStaticParamJson stay.
  static void InitCommonHeaderCache();
  // The same as InitCommonHeaderCache.
  static void ClearCommonHeaderCache();
  // Replaces one of the members of the common header that never change by themselves.
  static void UpdateStaticParamJson(std::string_view key, std::string_view value);
  // More members for every common header, as a JSON text.
  static void SetStaticInfo(std::string text);
  // Notes how long the last request took, for the header of the next one.
  static void SetLastNetCost(float seconds);
  // How long the last request took, in milliseconds.
  static int64_t GetLastNetCost();

  static void Describe(Engine::TypeInfo<NetReq>& type);

 private:
  bool m_isDone = false;
};
