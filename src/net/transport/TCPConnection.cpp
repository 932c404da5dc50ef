/*
 * Turns the state of a ConnectAttempt into callbacks on the thread that calls Update. Connect
 * replaces any earlier attempt with a new one, and Send hands it packets. Update reads the status,
 * passes on log lines and packets, and only then reports the status, provided it is still the
 * same. The attempt is dropped before onDisconnected runs, so its end is told once.
 */
#include "net/transport/TCPConnection.h"

#include "engine/values/EnumInfo.h"
#include "engine/values/Format.h"

using Engine::Format;
using Engine::Reachability;

TCPConnection::TCPConnection(int32_t id, std::shared_ptr<SparePackets> freeQueue)
    : BaseConnection(EConnType::TCP, id),
      m_freeQueue(freeQueue ? std::move(freeQueue) : std::make_shared<SparePackets>()) {}

bool TCPConnection::IsConnecting() const {
  const StatusCode status = Status();
  return status == StatusCode::connecting || status == StatusCode::connectSuccess;
}

bool TCPConnection::Connect(const std::string& host, int32_t port) {
  if (port < 1 || host.empty()) {
    Log(Format("can not connect Host=[{0}], Port=[{1}]", host, port));
    return false;
  }
  const std::string target =
      Format("Id=[{0}], Type=[{1}], Host=[{2}], Port=[{3}]", Id, Engine::NameOf(Type), host, port);
  // Only a repeat of the same endpoint is refused; another host or port ends the current attempt
  // and starts anew.
  if (host == Host && port == Port && (IsConnecting() || IsConnected())) {
    Log("Do not repeat connect， " + target);
    return false;
  }
  Host = host;
  Port = port;
  Disconnect();
  Log("Connecting to the network... " + target);
  const Socket::Options options{ReceiveBufferSize, SendBufferSize, SendTimeout};
  m_attempt = std::make_shared<ConnectAttempt>(ConnectAttempt::Target{Id, host, port, ConnectTimeOut, options},
                                               m_freeQueue, m_logQueue);
  m_attempt->Start();
  return true;
}

void TCPConnection::Disconnect() {
  // Packets of this attempt that Update hasn't delivered yet are no longer delivered.
  if (m_attempt) m_attempt->End();
  m_attempt = nullptr;
}

bool TCPConnection::Send(std::shared_ptr<NetPacket> packet) {
  if (!IsConnected()) {
    Log(Format("Send failed, network not connected, Id=[{0}]", Id));
    return false;
  }
  if (!packet || packet->DataLength() == 0) {
    Log(Format("Send failed, data is null, Id=[{0}]", Id));
    return false;
  }
  // Somebody else still holds this packet and could change it during sending. Its content moves
  // into a packet from the pool, and the holder's object gets that one's content in exchange.
  if (packet.use_count() > 1) {
    const std::shared_ptr<NetPacket> own = NewPacket();
    std::swap(*own, *packet);
    packet = own;
  }
  m_attempt->Send(std::move(packet));
  return true;
}

// ---- Each frame ----

void TCPConnection::Update() {
  // Read before the log lines and packets are taken, so that those which led to this status are included.
  const StatusCode status = Status();
  // A log listener may cause more lines: those come with the next frame.
  for (int32_t lines = m_logQueue->Count(); lines > 0; --lines) Tell(onLog, m_logQueue->Pop());
  const bool hasDelivered = Deliver();
  if (status != Status()) return;  // it has just changed, or a callback has changed it
  switch (status) {
    case StatusCode::disconnected:
      // The end waits for a frame without packets. With 12 packets left, three frames deliver 5, 5
      // and 2, and the fourth reports the end.
      if (hasDelivered) return;
      [[fallthrough]];
    case StatusCode::connectFailed:
      return TellEnd("m_statusCode=[" + Engine::NameOf(status) + "]");
    case StatusCode::connectSuccess:
      if (m_attempt->TakeSuccess()) Tell(onConnected);
      return;
    case StatusCode::none:
      if (!hasDelivered) CheckNetwork();
      return;
    case StatusCode::connecting:
      return;
  }
}

bool TCPConnection::Deliver() {
  bool hasDelivered = false;
  // The attempt is tested in each round because onReceived may call Disconnect, which sets it to
  // null.
  for (int i = 0; i < kMostPackets && m_attempt; ++i) {
    std::shared_ptr<NetPacket> packet = m_attempt->Receive();
    if (!packet) break;
    hasDelivered = true;
    Tell(onReceived, packet);
    m_freeQueue->Give(std::move(packet));
  }
  return hasDelivered;
}

// After a network change the old connection is dead.
void TCPConnection::CheckNetwork() {
  const Reachability current = Engine::Application::current.reachability;
  if (current == m_netReachability) return;
  // The new value is kept even when nothing is connected. Leaving None doesn't end a connection,
  // so the first value seen after the start is harmless; a change from any other value ends it.
  const Reachability old = std::exchange(m_netReachability, current);
  if (old != Reachability::None && IsConnected()) TellEnd("oldNetReachability=[" + Engine::NameOf(old) + "]");
}

void TCPConnection::TellEnd(const std::string& reason) {
  // Dropping the attempt first lets a listener call Connect at once without its new attempt being
  // ended here. The log line below is only queued, and reaches onLog with the next Update, after
  // onDisconnected.
  Disconnect();
  Log(Format("onDisconnected, Id=[{0}] ", Id) + reason);
  Tell(onDisconnected);
}
