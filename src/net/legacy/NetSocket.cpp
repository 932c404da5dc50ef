/*
 * Turns what the asynchronous client reports into callbacks for scripts and decides when to try
 * again. OnUpdate compares the client's status with m_socket_status and passes a difference to
 * ChangeStatus, which chooses the endpoint and sets m_need_reconnect; OnUpdate acts on that flag
 * later in the same call. Connect and Reconnect both end in Start, which alone sets m_can_update,
 * so OnUpdate does nothing before the first of them or after UnInit. Host and port are static: a
 * new endpoint chosen by one instance is where the others go with their next attempt.
 */
#include "net/legacy/NetSocket.h"

#include "base/runtime/Debuger.h"
#include "core/account/UtilUserData.h"
#include "core/clocks/TimerManager.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Numbers.h"
#include "net/protocol/client_netio_protocol.pb.h"
#include "net/selection/ChooseEndPoint.h"
#include "net/selection/NetSelectionMgr.h"
#include "telemetry/LogManager.h"
#include "telemetry/MonitorLogManager.h"
#include "telemetry/UDPSender.h"

using MV::NetSelection::NetSelectionMgr;

namespace {

constexpr float kHeartbeatInterval = 40;  // seconds
constexpr float kReconnectInterval = 3;

}  // namespace

NetSocket::NetSocket(const std::string& tag, std::shared_ptr<NetSocketHeartbeat> heartbeat)
    : m_tag(tag + "[NetSocket]"), m_async_client(tag), m_heartbeat(std::move(heartbeat)) {
  if (!m_heartbeat) throw Engine::NullReference("no heartbeat");
}

void NetSocket::Init() {
  m_auto_reconnect = true;
  m_heartbeat->Init(kHeartbeatInterval);
  // With 0 here, the first automatic attempt is not held back by an earlier one: at an awake time
  // of 100, 100 - 0 is more than 3.
  m_last_reconnect_time = 0;
  m_async_client.Disconnect();
  m_async_client.Init(m_host, m_port);
  m_socket_status = SocketStatus::Closed;
  m_can_update = false;
}

void NetSocket::UnInit() {
  m_async_client.Disconnect();
  m_socket_status = SocketStatus::Closed;
  m_need_reconnect = false;
  m_can_update = false;
}

// ---- Connecting ----

void NetSocket::Connect(bool with_heartbeat, const std::string& host, int32_t port) {
  // Only a repeated request for the endpoint that is being connected to is refused. While
  // connected, the same call starts over.
  if (host == m_host && port == m_port && m_socket_status == SocketStatus::Connecting) {
    return Debuger::LogError(m_tag + "No need connect, cur state is: " + Engine::NameOf(m_socket_status));
  }
  // Runs before the endpoint is stored, so Host and Port still give the former one to the
  // callback.
  Engine::Guarded([&] { m_connect_event(); });
  if (port != 0 || !host.empty()) {
    m_host = host;
    m_port = port;
  }
  m_heartbeat->CanSend = with_heartbeat;
  m_auto_reconnect = true;
  Start("start connect: ");
}

// Leaves m_auto_reconnect as it is: after Disconnect, this connects without automatic attempts to
// follow.
void NetSocket::Reconnect() {
  Engine::Guarded([&] { m_connect_event(); });
  Start("start reconnect: ");
}

void NetSocket::Start(const char* what) {
  m_can_update = true;
  m_async_client.Init(m_host, m_port);
  const std::string text = m_tag + what + m_host + ":" + std::to_string(m_port);
  Debuger::Log(text);
  LogManager::CBLog(CB_LOG_TYPE::OTHER, text, {}, true);
  UDPSender::sendMessage(text);
  // Comes after the connect callback, so packages added in that callback are dropped as well.
  m_send_dic.Clear();
  // Set directly, so scripts aren't told. It also lets a second failure in a row count as a
  // change: Error differs from Closed, but not from an earlier Error.
  m_socket_status = SocketStatus::Closed;
  m_async_client.Reconnect();
}

void NetSocket::Disconnect() {
  // Has to be cleared before ChangeStatus, which would otherwise ask for a reconnect on Closed.
  m_auto_reconnect = false;
  m_async_client.Disconnect();
  ChangeStatus(SocketStatus::Closed);
}

void NetSocket::SetConnectHostAndPort(const std::string& host, int32_t port) {
  if (host.empty() || port == 0) return;
  m_host = host;
  m_port = port;
}

void NetSocket::ChangeStatus(SocketStatus status) {
  Debuger::LogError(m_tag + "State change:" + Engine::NameOf(status) + ", " + Engine::ToText(m_auto_reconnect));
  m_socket_status = status;
  const bool hasFailed = status == SocketStatus::Error;
  if (hasFailed) {
    const double seconds = Engine::Clock::AwakeTime() - m_async_client.ConnectBeginTime();
    const std::string endPoint = UtilUserData::SoctetIp.value_or("") + ":" + std::to_string(m_port);
    const Engine::Value values[] = {TimerManager::UnixTime(), Engine::ToInteger<int64_t>(seconds * 1000), endPoint};
    MonitorLogManager::RecordLog(MonitorLogType::ConnectErr, values);
  }
  // Connecting and Connected clear the flag, which ends the retries. While it stays set, OnUpdate
  // tries again after each interval.
  m_need_reconnect = m_auto_reconnect && (hasFailed || status == SocketStatus::Closed);
  if (m_need_reconnect) {
    std::string host;
    int32_t port = 0;
    // A failure moves on to the next endpoint; a mere close asks for the current one. If none is
    // found, the last endpoint stays.
    const auto find = hasFailed ? &NetSelectionMgr::GetNextEndPoint : &NetSelectionMgr::GetServerEndPoint;
    if (ChooseEndPoint(find, host, port)) SetConnectHostAndPort(host, port);
  }
  if (status == SocketStatus::Connected) m_heartbeat->UpdateLastSendTime(NetSocketHeartbeat::kNever);
  // Comes last, so that a Disconnect from within the callback isn't overwritten here. Such a call
  // runs the callback again, with Closed.
  Engine::Guarded([&] { m_net_callback(static_cast<int32_t>(status)); });
}

// ---- Each frame ----

void NetSocket::AddPackage(int32_t seq, std::shared_ptr<Package> package) {
  // Refused here because HandOverPackages dereferences each package unchecked.
  if (!package) throw Engine::NullReference("no package");
  if (m_send_dic.Find(seq)) throw Engine::DuplicateKey("package " + std::to_string(seq) + " is already queued");
  m_send_dic.Set(seq, std::move(package));
}

void NetSocket::OnUpdate() {
  if (!m_can_update) return;
  if (const SocketStatus status = m_async_client.Status(); status != m_socket_status) ChangeStatus(status);
  // Has to precede the reconnect below, as Start empties the queue.
  HandOverPackages();
  while (const std::shared_ptr<Package> package = m_async_client.PopReceivePackage()) Receive(package);
  m_heartbeat->CheckSendHeartBeat(Engine::Clock::RealTime());
  const double now = Engine::Clock::AwakeTime();
  // After an attempt at 100, the next one begins only once the time is past 103.
  if (m_need_reconnect && now - m_last_reconnect_time > kReconnectInterval) {
    Debuger::Log(m_tag + "reconnect!!");
    m_last_reconnect_time = now;
    Reconnect();
  }
}

void NetSocket::HandOverPackages() {
  // From here on RemovePackage can't take a package back, even if the client still holds it.
  for (const auto& [seq, package] : m_send_dic) m_async_client.AddSendPackage(*package);
  m_send_dic.Clear();
}

void NetSocket::Receive(const std::shared_ptr<Package>& package) const {
  if (package->m_response_list.empty()) return Debuger::LogError(m_tag + "Receive Empty Package");
  // The first response alone gives the number under which scripts get the whole package.
  const auto seq = static_cast<int32_t>(package->m_response_list.front()->seq());
  Engine::Guarded([&] { m_receive_call_back(seq, package); });
}
