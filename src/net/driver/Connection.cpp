// How NetSocketProtocol connects, disconnects and reconnects.
#include "core/bus/Manager.h"
#include "core/bus/MsgManager.h"
#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "net/driver/NetReqQueue.h"
#include "net/driver/NetSocketProtocolHelper.h"
#include "net/protocol/Package.h"
#include "net/selection/ChooseEndPoint.h"
#include "net/selection/NetSelectionMgr.h"
#include "net/transport/TrackNet.h"

namespace {

// How often it checks for a network before reconnecting, and when it stops waiting for one.
constexpr float kLookInterval = 0.2f;
constexpr float cAutoReconnectInterval = 3;

// Marks the delayed reconnect, so that a later wait with the same tag takes its place.
constexpr const char* kReconnectTag = "main";

// The connection status codes that scripts get.
constexpr int32_t kIsUp = 2;
constexpr int32_t kIsDown = 3;

// Needed with each new connection, because the other end may not know what earlier packages have
// told.
void SendEverythingWhole() {
  Package::SetSendFullCommonHeader();
  Package::SetSendFullExtraInfo();
}

}  // namespace

void NetSocketProtocol::Init() {
  // The queue is emptied before the held requests fail, so nothing left from an earlier run can
  // still be sent.
  NetReqQueue::ClearAllRequests();
  FailTaken(TakeAll());
  AddLowPriorityCmd("operate_log");
  Current().client.onConnected = &OnConnected;
  Current().client.onDisconnected = &OnDisconnected;
  Current().client.onReceived = &OnReceived;
  Current().client.CreateConnection(EConnType::TCP, Main);
  // The helper is added only if there is none, so calling Init again doesn't add a second one.
  if (Engine::Node* host = Manager::GetManagerObj(); host && !Current().helper) {
    Current().helper = host->Add<NetSocketProtocolHelper>();
  }
  NetReq::Init();
}

void NetSocketProtocol::UnInit() {
  // The listeners go before the client is cleaned up, so whatever that sets off no longer reaches
  // them.
  onReceivePushData.Clear();
  onDataTableUpdates.Clear();
  onServerRestart.Clear();
  Current().debugCallback = {};
  Current().client.Cleanup();
  Current().processes = {};
  Engine::DestroyNow(Current().helper);
  // Lets the next Init add a new helper.
  Current().helper = nullptr;
  Package::ClearRequestCaches();
  NetReq::UnInit();
  RemoveLowPriorityCmd("operate_log");
}

// ---- Connecting ----

void NetSocketProtocol::HeartBeatStart() {
  m_main_heartbeat = std::make_shared<NetSocketHeartbeat>();
}

// The heartbeat is replaced in any case, but requests are touched only if ConnectTo really starts
// a new connection.
void NetSocketProtocol::Connect(bool with_heartbeat, const std::string& host, int32_t port) {
  SendEverythingWhole();
  const bool isNew = ConnectTo(host, port);
  m_main_heartbeat = nullptr;
  if (with_heartbeat) HeartBeatStart();
  if (!isNew) return;
  Current().client.WaitTime(0, {}, kReconnectTag);  // replaces a reconnect that is due, which might lead elsewhere
  // Only requests that were already sent lose their answer with the old connection. Those that
  // still wait can go out on the new one.
  EndTaken(TakeSent());
}

void NetSocketProtocol::Reconnect() {
  Reconnect(TakeAll());
}

// Drops the connections, plans the next attempt and then ends the given requests. Without a known
// address no attempt is planned, but the requests end all the same.
void NetSocketProtocol::Reconnect(const Requests& pending) {
  Current().client.DisconnectAll();
  SendEverythingWhole();
  // Done before the requests end, so that their callbacks can still cancel the reconnect.
  std::string host;
  int32_t port;
  if (Current().client.GetHostAndPort(Main, host, port)) {
    const double begin = Engine::Clock::AwakeTime();
    // True as soon as there is a network, or after 3 seconds without one: begun at 10, it stops
    // waiting at 13 and tries anyway.
    const auto canConnect = [begin] {
      return Engine::Application::current.reachability != Engine::Reachability::None ||
             Engine::Clock::AwakeTime() - begin >= cAutoReconnectInterval;
    };
    Current().client.WaitUntil(kLookInterval, canConnect, &ConnectAnew, kReconnectTag);
  }

  EndTaken(pending);
}

// Requests whose answer has arrived but wasn't processed yet still succeed, without regard to
// their wait time. The pass's wish to reconnect isn't read, as both callers are already changing
// the connection.
void NetSocketProtocol::EndTaken(const Requests& requests) {
  Pass pass;
  for (const Request& request : requests) {
    if (request->m_status == RECEIVED) FinishAnswered(request, pass);
  }
  Announce(pass.tables);
  FailTaken(requests);
}

void NetSocketProtocol::ConnectAnew() {
  std::string host;
  int32_t port;
  // Falls back to the client's own address when the selection offers no better one.
  if (!TrySelectBetterHostAndPort(host, port)) Current().client.GetHostAndPort(Main, host, port);
  ConnectTo(host, port);
}

bool NetSocketProtocol::ConnectTo(const std::string& host, int32_t port) {
  if (!Current().client.Connect(Main, host, port)) return false;
  // Noted only after the client has accepted the address, in the form "host:port".
  Current().processes.Connect(host + ":" + std::to_string(port));
  return true;
}

bool NetSocketProtocol::TrySelectBetterHostAndPort(std::string& host, int32_t& port) {
  return ChooseEndPoint(MV::NetSelection::NetSelectionMgr::GetNextEndPoint, host, port);
}

void NetSocketProtocol::Disconnect() {
  Current().client.DisconnectAll();
  TrackNet("all", "[NET_TRACK]: Call DisconnectAll() without reconnect");
}

// ---- Connection events ----

void NetSocketProtocol::OnConnected(int32_t channel) {
  TellStatus(channel, kIsUp);
}

void NetSocketProtocol::OnDisconnected(int32_t channel) {
  // Told before Reconnect, whose ended requests may run callbacks, so scripts hear of the loss
  // first.
  TellStatus(channel, kIsDown);
  if (Current().client.IsTracked(channel)) {
    TrackNet(channel, Engine::Format("[NET_TRACK]: OnDisconnected({0}), trigger reconnect", channel));
  }
  Reconnect();
}

void NetSocketProtocol::TellStatus(int32_t channel, int32_t status) {
  // Channels other than these two have neither a heartbeat nor an action to broadcast.
  if (channel != Main && channel != Push) return;
  const std::shared_ptr<NetSocketHeartbeat> heartbeat = channel == Main ? m_main_heartbeat : m_push_heartbeat;
  // The next check sends a heartbeat at once.
  if (heartbeat && status == kIsUp) heartbeat->UpdateLastSendTime(NetSocketHeartbeat::kNever);
  const char* action = channel == Main ? "action_net_status_update" : "action_net_push_status_update";
  MsgManager::BroadcastToLua(MsgHelper::Action("net", action), std::to_string(status));
}
