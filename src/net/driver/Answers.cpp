// What comes from the server: answers to the requests of NetSocketProtocol, and pushes.
#include <algorithm>
#include <cmath>
#include <utility>

#include "base/runtime/Debuger.h"
#include "core/account/UtilUserData.h"
#include "core/bus/MsgManager.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/values/Format.h"
#include "net/driver/NetSocketProtocol.h"
#include "net/protocol/PackageProtocol.h"
#include "net/protocol/client_netio_protocol.pb.h"
#include "telemetry/ProfileMgr.h"

using namespace client_netio_protocol;
using Engine::Format;

namespace {

// Prepares an answer's tables without touching the store. Pushes are stored right afterwards, but
// the tables of an ordinary answer wait in its request until FinishAnswered.
std::vector<ReceivedTable> ReceiveTables(const ClientResponse& answer, int32_t count) {
  const TableSender sender = {count, answer.server_key(), answer.server_seq()};
  std::vector<ReceivedTable> tables;
  for (const TableDomData& table : answer.table_dom_data()) {
    // Only BJSON tables get a number, the remainder of the packet's sequence by kNumbers. All
    // other types get 0.
    const int64_t number = table.data_type() == BJSON ? answer.packet_seq() % BinDatabase::kNumbers : 0;
    const std::string& bytes = table.dom_data();
    tables.push_back(BinDatabase::Receive(table.table_name(), 0, {bytes.begin(), bytes.end()}, number,
                                          answer.service_node_type(), sender));
  }
  return tables;
}

// Puts the tables into the store and appends their names to the list.
void StoreTables(const std::vector<ReceivedTable>& tables, std::vector<std::string>& names) {
  for (const ReceivedTable& table : tables) {
    BinDatabase::Store(table);
    names.push_back(table.name);
  }
}

constexpr const char* kContentMeta = "op_new_meta";

// A table named "bag" is broadcast as the action "action_bag_update", with an empty table as its
// argument.
void AnnounceTable(const std::string& table) {
  MsgManager::Broadcast(MsgHelper::Action("data", "action_" + table + "_update"), Engine::Table());
}

// Lines for developers, who want to know which module of the server an answer comes from.
std::string DebugText(const char* form, const ClientResponse& answer) {
  // An empty text lets callers append the result unchecked, and TellDebugText passes nothing on
  // for it.
  if (Const::IS_RELEASE || !Const::ShowDocId) return {};
  const RspModuleInfo& info = answer.info();
  std::string text =
      Format(form, info.module_name(), info.module_ip(), info.module_seq(), answer.ret_code(), answer.service_type());
  for (const TableDomData& table : answer.table_dom_data()) text += Format("[TableName]:{0}\n", table.table_name());
  return text;
}

// Asks for the player's data, because the server said that they have changed.
std::shared_ptr<NetReq> AskForData(const char* parameters) {
  const auto request = std::make_shared<NetReq>("login_get", CLIENT__COMMAND_REQ, 0);
  request->AddJsonParam(parameters);
  return request;
}

}  // namespace

void NetSocketProtocol::OnReceived(int32_t /*channel*/, const std::shared_ptr<NetPacket>& packet) {
  const std::shared_ptr<Package> package = PackageProtocol::decode(packet->Data());
  // A package that can't be decoded or holds no answers is logged and dropped. The requests it was
  // meant for keep their status.
  if (!package || package->m_response_list.empty()) return Debuger::LogError("解密数据包失败！！！");
  package->m_receive_time = packet->CompleteTime();
  package->m_receivedAt = packet->CompletedAt();
  ReceivePkgCallback(*package);
}

// Handles the answers in their order within the package. Pushes are stored at once, refresh
// notices turn into new requests, and everything else is matched to a waiting request by
// TakeAnswer.
void NetSocketProtocol::ReceivePkgCallback(const Package& package) {
  std::string debugText;
  for (const auto& answer : package.m_response_list) {
    // Asked before the answer is handled, but the listeners for a restart are told only
    // afterwards, when the answer's tables or status are in place.
    const auto startsBefore = Current().processes.Hear(answer->server_key(), answer->server_seq());
    switch (answer->service_type()) {
      case CLIENT__DATA_PUSH_RSP:
        TakePush(*answer);
        debugText += DebugText("NOTE[{0}:{1}:{2}] RET[{3}] TYPE[{4}]\n", *answer);
        break;
      case CLIENT__INC_REFRESH_RSP: {
        const Request request = AskForData(R"({"all":0,"list":[],"login_get_type":"svr_push_2014"})");
        // Set before AddRequest, so the request is already marked when it is queued. The full
        // refresh below does the same with m_refresh_type.
        request->m_can_abandon = true;
        AddRequest(request);
        break;
      }
      case CLIENT__ALL_REFRESH_RSP: {
        const Request request = AskForData(R"({"all":1,"list":[],"login_get_type":"svr_push_2015"})");
        request->m_refresh_type = 1;
        AddRequest(request);
        break;
      }
      default:
        TakeAnswer(answer, package.m_receivedAt);
    }
    if (startsBefore) {
      Engine::TellAll(onServerRestart, answer->service_node_type(), answer->server_key(), *startsBefore,
                      answer->server_seq());
    }
  }
  TellDebugText(debugText);
}

// A push belongs to no request, so its tables skip the wait for HandleReceivePkg and go into the
// store right here.
void NetSocketProtocol::TakePush(const ClientResponse& answer) {
  std::vector<std::string> tables;
  StoreTables(ReceiveTables(answer, Current().processes.Count()), tables);
  std::string names;
  // Each name ends with a semicolon, the last one too: "bag" and "mail" give "bag;mail;".
  for (const std::string& table : tables) names += table + ";";
  BinDatabase::FinishOneNetProtocol();
  // Pushed tables are announced to these listeners alone, but for the content's meta: nobody else waits for it.
  if (std::ranges::find(tables, kContentMeta) != tables.end()) AnnounceTable(kContentMeta);
  Engine::TellAll(onReceivePushData, names);
}

void NetSocketProtocol::TakeAnswer(const std::shared_ptr<ClientResponse>& answer, double receivedAt) {
  const Request* held = Current().requests.Find(static_cast<int32_t>(answer->seq()));
  // An answer whose request is gone or already finished is ignored, tables included.
  if (!held || (*held)->m_status == FINISH) return;
  // A copy of the pointer, so the request stays alive whatever happens to the entry that Find
  // returned.
  const Request request = *held;
  request->m_socket_response_list = {answer};
  if (answer->ret_code() == 0) {
    // Comes before Count() is read, so the tables of a login answer carry the count as it stands
    // after the login.
    if (answer->service_type() == CLIENT__LOGIN_RSP) Current().processes.LogIn(answer->sid());
    request->m_received_tables = ReceiveTables(*answer, Current().processes.Count());
  }
  request->m_err_code = answer->ret_code();
  request->m_err_msg = answer->err_msg();
  // From here on HandleReceivePkg may finish the request. No callback runs in this method itself.
  request->m_status = RECEIVED;
  // Two different spans: this one starts when the request was queued and isn't scaled, while the
  // profile below counts from the sending and multiplies by 1000, so 0.25 becomes 250.
  request->m_time_cost = static_cast<float>(Engine::Clock::AwakeTime() - request->m_queuedAt);
  NetReq::SetLastNetCost(request->m_time_cost);
  ProfileMgr::GetInstance().AddProtoData(request->m_command,
                                         static_cast<float>((receivedAt - request->m_sentAt) * 1000), false);
  // Zero means that the answer brings no server time. The time since sending goes along in rounded
  // thousandths: 0.0426 becomes 43.
  if (answer->game_time_us() != 0) {
    const double seconds = Engine::Clock::PreciseRealTime() - request->m_sentAt;
    BinDatabase::TakeServerTime(request->m_command, answer->game_time_us(), std::llround(seconds * 1000));
  }
  // Only the first login time other than zero is kept. It also allows the main heartbeat to send,
  // if there is one by then.
  if (UtilUserData::LoginTime == 0 && answer->login_time() != 0) {
    UtilUserData::LoginTime = answer->login_time();
    if (m_main_heartbeat) m_main_heartbeat->CanSend = true;
  }
}

void NetSocketProtocol::TellDebugText(const std::string& text) {
  if (!text.empty()) Engine::Guarded([&] { Current().debugCallback(text); });
}

// ---- Requests that have their answer ----

void NetSocketProtocol::HandleCanProcessReq() {
  const double now = Engine::Clock::AwakeTime();
  for (const auto& [seq, request] : Current().requests) {
    // A request queued at 10 with a wait of 2 can be processed from 12 on, even if its answer came
    // earlier. The mark is never taken back here.
    if (now >= request->m_queuedAt + request->m_wait_time) request->m_can_process_pkg = true;
  }
}

// Finishes every request that has its answer and has waited long enough. Tables and finished
// requests are gathered in the pass and dealt with once, after the loop.
void NetSocketProtocol::HandleReceivePkg() {
  Pass pass;
  for (const Request& request : Current().requests.Values()) {
    // IsHeld is asked anew for each request, because finishing an earlier one can run callbacks
    // that withdraw others.
    if (request->m_status == RECEIVED && request->m_can_process_pkg && IsHeld(request)) FinishAnswered(request, pass);
  }
  Announce(pass.tables);
  Forget(pass.finished);
  // Left to the end, since reconnecting ends all requests that are still held. However many
  // answers ask for it, it happens once.
  if (pass.needsReconnect) {
    Reconnect();
    Debuger::LogError("[NET_TRACK]: Receive NEED_RECONNECT_ERROR to reconnect");
  }
}

// Stores the tables first and then ends the request, so its callbacks already find the new data.
// Announcing the tables is left to the caller, through the pass.
void NetSocketProtocol::FinishAnswered(const Request& request, Pass& pass) {
  pass.finished.push_back(request);
  const NetReq::Responses answers = request->m_socket_response_list;
  // Taken out of the request, so they can't be stored a second time.
  const std::vector<ReceivedTable> tables = std::exchange(request->m_received_tables, {});
  const int32_t error = request->m_err_code;
  if (error == NEED_RECONNECT_ERROR) pass.needsReconnect = true;
  if (error == NEED_RESEND_HEADER_ERROR) Package::SetSendFullCommonHeader();
  if (error == NEED_RESEND_EXTRA_INFO_ERROR) Package::SetSendFullExtraInfo();
  if (error == 0) {
    // The first command or login answer names the server and the user. Both ids are set before the
    // tables are stored.
    const auto login = std::ranges::find_if(answers, [](const auto& answer) {
      return answer->service_type() == CLIENT__COMMAND_RSP || answer->service_type() == CLIENT__LOGIN_RSP;
    });
    if (login != answers.end()) {
      BinDatabase::SetServerId((*login)->sid());
      BinDatabase::SetUserId(static_cast<int32_t>((*login)->uid()));
    }
    StoreTables(tables, pass.tables);
  }

  // Set before Finish(), so a late answer with the same sequence number is turned away by
  // TakeAnswer even while callbacks run.
  request->m_status = FINISH;
  request->SetIsDone(true);
  request->Finish();
  if (error != 0) {
    Debuger::LogWarning("[NetSocketProtocol]error, command:" + request->m_command + ", ret code:" +
                        std::to_string(error) + ", refresh code:0, seq:" + std::to_string(request->m_seq_num));
    return;
  }
  std::string debugText;
  for (const auto& answer : answers) debugText += DebugText("NOTE[{0}:{1}:{2}]RET[{3}] TYPE[{4}]\n", *answer);
  TellDebugText(debugText);
}

void NetSocketProtocol::Announce(const std::vector<std::string>& tables) {
  if (tables.empty()) return;
  BinDatabase::FinishOneNetProtocol();
  // These listeners get the whole list in one call, and then each name is broadcast by itself. A
  // table that came with two requests is in the list twice and is broadcast twice.
  Engine::TellAll(onDataTableUpdates, tables);
  for (const std::string& table : tables) AnnounceTable(table);
}
