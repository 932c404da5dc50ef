#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Listeners.h"
#include "net/driver/NetSocketHeartbeat.h"
#include "net/driver/ServerProcesses.h"
#include "net/protocol/NetReq.h"
#include "net/transport/NetClient.h"

class NetSocketProtocolHelper;
class Package;

// Brings requests to the game server and their answers back, over one connection that reconnects by itself.
//
// A request waits in its lane (NetReqQueue) until it may go. Its answer is found by its number; when it has come, the
// tables in it are stored, the request's functions are called, and then the tables are announced. All that happens once
// a frame in OnUpdate, in the order of its steps. Tables that nobody asked for come as pushes.
//
// A request without an answer in its time means that the connection is dead: it is reopened, on the endpoint whose turn
// it is, and all others that have no answer yet fail with it. So does every request when the connection breaks. Nobody
// waits for ever, and nothing is sent twice by itself.
//
// Callbacks may queue, remove, connect, disconnect and tear down. Every step therefore works on a copy of the
// requests, and asks of each whether it still counts.
class NetSocketProtocol {
 public:
  using Request = std::shared_ptr<NetReq>;

  // How far a request has come.
  enum REQUEST_STATUS : int32_t { WAIT_SEND, SENT, TIMEOUT, RECEIVED, FINISH };
  enum NetChannel : int32_t { Main, Push };  // the numbers of the connections

  static constexpr int32_t NET_ERR = 10000;  // no answer came
  // The server wants a new connection. The program makes it by itself.
  static constexpr int32_t NEED_RECONNECT_ERROR = 32010;
  // The server lacks the common header. The next request has it whole; this one has failed.
  static constexpr int32_t NEED_RESEND_HEADER_ERROR = 32011;
  // The server lacks the extra information. The next request has it whole; this one has failed.
  static constexpr int32_t NEED_RESEND_EXTRA_INFO_ERROR = 32012;

  // ---- The connection's life ----

  // Starts the connection's work. The program calls it.
  static void Init();
  // Ends the connection. Requests stay, and fail with the next Init.
  static void UnInit();
  // Connects to a game server, in place of the connection before, unless that leads there already. Requests that still
  // wait go over the new one, and those that were sent fail. `with_heartbeat` is true by default, and makes a new
  // `m_main_heartbeat`: after the login it begins only when you set its `CanSend`.
  static void Connect(const std::string& host, int32_t port) { Connect(true, host, port); }
  static void Connect(bool with_heartbeat, const std::string& host, int32_t port);
  // Makes a new `m_main_heartbeat`, by which a dead connection is noticed while nobody asks anything. After the login
  // it begins only when you set its `CanSend`.
  static void HeartBeatStart();
  // Makes the connection anew. Requests without an answer fail; those that you add meanwhile go out on the new one.
  static void Reconnect();
  // Whether the game server can be reached now.
  static bool IsConnected();
  // Ends the connection until Connect is called or a request times out.
  static void Disconnect();

  // ---- Requests ----

  // Sends a request as soon as the connection takes it. One that was sent before starts afresh.
  static void AddRequest(const Request& request);
  // A request of that command that is not sent yet, not always the oldest, or nil.
  static Request GetWaitRequestByCommand(std::string_view command);
  // Takes what GetWaitRequestByCommand gives out of the queue, and returns it or nil.
  static Request PopWaitRequestByCommand(std::string_view command);
  // Calls off a request by its `m_seq_num`; it fails.
  static void RemoveRequest(int32_t seq);
  // Forgets a request, whether it waits or is sent. Its callbacks don't run. C++ uses it through Ask.
  static void Withdraw(const Request& request);
  // Whether the request of that `m_seq_num` is finished or unknown.
  static bool HasRequestFinish(int32_t seq);
  // Drops all requests without calling their callbacks.
  static void ClearRequest();
  // Lets all requests time out now, also those that still wait.
  static void SetAllReqTimeOut();

  // Requests of this command that are made from now on let all others go first, as logs should, but for those that are
  // made with a host.
  static void AddLowPriorityCmd(const std::string& command) { NetReq::m_low_priority_command_set.insert(command); }
  // Requests of this command that are made from now on wait their turn like others again.
  static void RemoveLowPriorityCmd(const std::string& command) { NetReq::m_low_priority_command_set.erase(command); }
  // Whether requests of this command let all others go first.
  static bool IsLowPriorityCmd(std::string_view command) {
    return NetReq::m_low_priority_command_set.contains(command);
  }

  // ---- Each frame ----

  // Does the connection's work of one frame. The program calls it.
  static void OnUpdate();
  // A step of OnUpdate: sends the requests that may go.
  static void SendPkg();
  // A step of OnUpdate: releases answers that `m_wait_time` has held back.
  static void HandleCanProcessReq();
  // A step of OnUpdate: hands out the answers that have arrived, but for those held back.
  static void HandleReceivePkg();
  // A step of OnUpdate: lets requests without an answer time out.
  static void ProcessReqTimeOut();
  // 0 for a request that needs an answer, which is kept until it ends; else -1.
  static int32_t SetSession(const Request& request);

  // ---- Events ----

  // Hears of tables that the server sends without being asked, with their names: "hero;item;". They are stored by then.
  static inline Engine::Listeners<std::string> onReceivePushData;
  // Hears of the tables that answers have brought, with a list of their names; of pushed ones only onReceivePushData.
  static inline Engine::Listeners<std::vector<std::string>> onDataTableUpdates;
  // Hears that a process of the server has restarted: its type, its key, and its old and new number. Its tables count
  // anew.
  static inline Engine::Listeners<uint32_t, std::string, int64_t, int64_t> onServerRestart;
  // Makes this the only listener of `onServerRestart`.
  static void SetOnServerRestart(Engine::Callback<void(uint32_t, std::string, int64_t, int64_t)> callback) {
    onServerRestart.Set(std::move(callback));
  }
  // Gets lines about pushes and successful answers: the server's module, the code and the names of the tables. Only in
  // development builds while `Const::ShowDocId` is on.
  static void SetDebugResponseReceiveCallback(Engine::Callback<void(std::string)> callback);

  // Watches the connection. Nil before Connect, and after one without a heartbeat.
  static inline std::shared_ptr<NetSocketHeartbeat> m_main_heartbeat;
  // Nil: the program has no second connection.
  static inline std::shared_ptr<NetSocketPushHeartbeat> m_push_heartbeat;

  static void Describe(Engine::TypeInfo<NetSocketProtocol>& type);

 private:
  using Requests = std::vector<Request>;
  // The outcome of one pass over the answers.
  struct Pass {
    Requests finished;
    std::vector<std::string> tables;
    bool needsReconnect = false;
  };

  static void OnConnected(int32_t channel);
  static void OnDisconnected(int32_t channel);
  static void OnReceived(int32_t channel, const std::shared_ptr<NetPacket>& packet);
  static void TellStatus(int32_t channel, int32_t status);
  // Begins a connection. False when there is one to that address already, or the address is invalid.
  static bool ConnectTo(const std::string& host, int32_t port);
  static bool TrySelectBetterHostAndPort(std::string& host, int32_t& port);
  static void ConnectAnew();
  // Drops the connection, and with it the requests that were taken out of the lists.
  static void Reconnect(const Requests& pending);

  static void Send(const Request& request);
  static bool IsHeld(const Request& request);
  static Requests TakeAll();   // leaves those in the queue that need no response
  static Requests TakeSent();  // those that don't wait any more
  // Ends requests that were taken out of the lists: with their answer if it is there, else they fail.
  static void EndTaken(const Requests& requests);
  static void Forget(const Requests& finished);
  static Request FindExpired();  // or null
  static void SetReqTimeOut(const Request& request);
  static void ForceTimeOut(const Request& request);
  static void FailTaken(const Requests& requests);

  using Answer = client_netio_protocol::ClientResponse;
  static void ReceivePkgCallback(const Package& package);
  static void TakePush(const Answer& answer);
  static void TakeAnswer(const std::shared_ptr<Answer>& answer, double receivedAt);
  static void TellDebugText(const std::string& text);
  static void FinishAnswered(const Request& request, Pass& pass);
  static void Announce(const std::vector<std::string>& tables);

  struct State {
    Engine::Dictionary<int32_t, Request> requests;  // by their numbers, until they end
    NetClient client;
    ServerProcesses processes;
    float lateness = 0;          // seconds for which a request has been open beyond its time
    bool hasStoodStill = false;  // the game, in a frame of that
    Engine::Ref<NetSocketProtocolHelper> helper;
    Engine::Callback<void(std::string)> debugCallback;
  };
  static State& Current();
};
