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
#include "net/protocol/NetReq.h"
#include "net/transport/NetClient.h"

class NetSocketProtocolHelper;
class Package;

// Brings requests to the game server and their answers back, over one connection that reconnects by itself.
//
// A request waits in its lane (NetReqQueue) until it may go. Its answer is found by its number; when it has come, the
// tables in it are stored and announced, and the request's functions are called. All that happens once a frame in
// OnUpdate, in the order of its steps. Tables that nobody asked for come as pushes.
//
// A request without an answer in its time means that the connection is dead: it is reopened, on the next endpoint, and
// all others that have no answer yet fail with it. So does every request when the connection breaks. Nobody waits for
// ever, and nothing is sent twice by itself.
//
// Callbacks may queue, remove, connect, disconnect and tear down. Every step therefore works on a copy of the
// requests, and asks of each whether it still counts.
class NetSocketProtocol {
 public:
  using Request = std::shared_ptr<NetReq>;

  enum REQUEST_STATUS : int32_t { WAIT_SEND, SENT, TIMEOUT, RECEIVED, FINISH };
  enum NetChannel : int32_t { Main, Push };  // the numbers of the connections

  static constexpr int32_t NET_ERR = 10000;  // no answer came
  // Error codes by which the server asks the client to act.
  static constexpr int32_t NEED_RECONNECT_ERROR = 32010;
  static constexpr int32_t NEED_RESEND_HEADER_ERROR = 32011;
  static constexpr int32_t NEED_RESEND_EXTRA_INFO_ERROR = 32012;

  // ---- The connection's life ----

  static void Init();
  static void UnInit();  // requests stay, and fail with the next Init
  // What went over an older connection ends with it; requests that still wait go over the new one.
  static void Connect(const std::string& host, int32_t port) { Connect(true, host, port); }
  static void Connect(bool with_heartbeat, const std::string& host, int32_t port);
  static void HeartBeatStart();
  // Requests whose answer is there end with it, all others fail. Those that are queued meanwhile go out on the new
  // connection.
  static void Reconnect();
  static bool IsConnected();
  static void Disconnect();  // for good, unless a request expires

  // ---- Requests ----

  // One that was sent before starts afresh.
  static void AddRequest(const Request& request);
  // Waiting requests by their command: the first one, or null. Pop takes it out.
  static Request GetWaitRequestByCommand(std::string_view command);
  static Request PopWaitRequestByCommand(std::string_view command);
  static void RemoveRequest(int32_t seq);  // it fails
  static bool HasRequestFinish(int32_t seq);
  static void ClearRequest();  // calls no callbacks
  static void SetAllReqTimeOut();

  static void AddLowPriorityCmd(const std::string& command) { NetReq::m_low_priority_command_set.insert(command); }
  static void RemoveLowPriorityCmd(const std::string& command) { NetReq::m_low_priority_command_set.erase(command); }
  static bool IsLowPriorityCmd(std::string_view command) {
    return NetReq::m_low_priority_command_set.contains(command);
  }

  // ---- Each frame ----

  static void OnUpdate();
  static void SendPkg();
  static void HandleCanProcessReq();
  static void HandleReceivePkg();
  static void ProcessReqTimeOut();
  // 0 for a request that needs an answer, which is kept until it ends; else -1.
  static int32_t SetSession(const Request& request);

  // ---- Events ----

  static inline Engine::Listeners<std::string> onReceivePushData;  // "hero;item;"
  static inline Engine::Listeners<std::vector<std::string>> onDataTableUpdates;
  static inline Engine::Listeners<uint32_t, std::string, int64_t, int64_t> onServerRestart;  // node type, key, old, new
  static void SetOnServerRestart(Engine::Callback<void(uint32_t, std::string, int64_t, int64_t)> callback) {
    onServerRestart.Set(std::move(callback));
  }
  // Gets the content of answers, in development builds that show names.
  static void SetDebugResponseReceiveCallback(Engine::Callback<void(std::string)> callback);

  static inline std::shared_ptr<NetSocketHeartbeat> m_main_heartbeat;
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
  static bool TrySelectBetterHostAndPort(std::string& host, int32_t& port);
  static void ConnectAnew();
  // Drops the connection, and with it the requests that were taken out of the lists.
  static void Reconnect(const Requests& pending);

  static void Send(const Request& request);
  static bool IsHeld(const Request& request);
  static Requests TakeAll();   // the lists are empty then
  static Requests TakeSent();  // those that don't wait any more
  // Ends requests that were taken out of the lists: with their answer if it is there, else they fail.
  static void EndTaken(const Requests& requests);
  static void Forget(const Requests& finished);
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
    Engine::Ref<NetSocketProtocolHelper> helper;
    Engine::Callback<void(std::string)> debugCallback;
  };
  static State& Current();
};
