/*
 * Connects to a host on a thread of its own, then moves bytes between the socket and two packet
 * queues until the connection ends. The owner calls Start, hands over packets with Send, fetches
 * them with Receive and follows the progress through the status code. End only gives the signal;
 * the thread closes the socket itself. Packets circulate: m_freeQueue supplies those that are
 * filled with incoming bytes and gets back those that were sent.
 */
#include "net/transport/ConnectAttempt.h"

#include <system_error>
#include <thread>

#include "engine/values/Error.h"
#include "engine/values/Format.h"

using Engine::Format;

namespace {

// The most that one read takes. A packet of 150000 bytes therefore needs at least three reads, and
// m_incoming keeps its state between them.
constexpr int32_t cMaxBufferSize = 65536;

}  // namespace

ConnectAttempt::ConnectAttempt(Target target, std::shared_ptr<SparePackets> freeQueue,
                               std::shared_ptr<LogQueue> logQueue)
    : m_target(std::move(target)), m_freeQueue(std::move(freeQueue)), m_logQueue(std::move(logQueue)) {}

void ConnectAttempt::Start() {
  try {
    // The captured shared_ptr keeps this object alive for the detached thread after the owner has
    // released it. If no thread can be started, the owner sees the same status as after a failed
    // connection.
    std::thread([self = shared_from_this()] { self->Run(); }).detach();
  } catch (const std::system_error& error) {
    m_statusCode = connectFailed;
    Log(Format("Start thread failed, id=[{0}], error={1}", m_target.id, error.what()));
  }
}

void ConnectAttempt::End() {
  m_running = false;
  m_socket.End();
}

bool ConnectAttempt::TakeSuccess() {
  StatusCode success = connectSuccess;
  // Exchanges only while the status is still connectSuccess. A plain store could overwrite a
  // `disconnected` that the thread has set in the meantime, and the owner would not learn of the
  // end.
  return m_statusCode.compare_exchange_strong(success, none);
}

void ConnectAttempt::Send(std::shared_ptr<NetPacket> packet) {
  m_sendQueue.Push(std::move(packet));
  // Comes after the push, so that the woken thread finds the packet. It may be waiting without the
  // wish to write, because the queue was empty when it began.
  m_socket.Wake();
}

std::shared_ptr<NetPacket> ConnectAttempt::Receive() {
  std::shared_ptr<NetPacket> packet = m_recvQueue.Pop();
  // One read can bring several packets, so the queue may pass the limit, say to 130. The thread
  // reads again once the count has fallen to 99, and only that step needs to wake it.
  if (packet && m_recvQueue.Count() == kMostUnread - 1) m_socket.Wake();  // it may read again
  return packet;
}

bool ConnectAttempt::HasUnread() const {
  // Without the lock, a packet that has left the socket but is not in the queue yet would be
  // missed by both tests.
  const std::scoped_lock lock(m_reading);
  return m_recvQueue.Count() > 0 || (m_running && m_socket.HasData());
}

void ConnectAttempt::Log(std::string text) {
  if (!m_socket.IsEnded()) m_logQueue->Push("[NET_TRACK]: " + std::move(text));
}

void ConnectAttempt::Run() {
  if (!Connect()) {
    m_statusCode = connectFailed;
    return;
  }
  // Set before the status, so that an owner who sees connectSuccess also finds IsConnected true.
  m_running = true;
  m_statusCode = connectSuccess;
  Communicate();
  {
    const std::scoped_lock lock(m_reading);
    m_socket.Close();
    m_running = false;
  }
  // Comes last: whoever sees this status finds the socket closed. Packets still in m_recvQueue can
  // be received afterwards.
  m_statusCode = disconnected;
}

// ---- Connecting ----

bool ConnectAttempt::Connect() {
  std::vector<HostAddress> addresses;
  try {
    addresses = ResolveHost(m_target.host);
  } catch (const Engine::Error& error) {
    Log("parse DNS failed, error=" + error.Message());
    return false;
  }
  Log("parse DNS success, number=" + std::to_string(addresses.size()));
  // The addresses are tried in order until one connects. The time limit holds for each, so three
  // addresses at 5000 ms can take 15 seconds; an End in between is noticed before the next one.
  for (const HostAddress& address : addresses) {
    if (m_socket.IsEnded()) return false;
    if (TryAddress(address)) return true;
    m_socket.Close();
  }
  return false;
}

bool ConnectAttempt::TryAddress(const HostAddress& address) {
  const int32_t id = m_target.id;
  Log(Format("Create socket[{0}] by address={1}, port={2} ", id, address.text, m_target.port));
  try {
    m_socket.Open(address, m_target.options);
  } catch (const Engine::Error& error) {
    Log(Format("Id=[{0}] config socket error : {1}", id, error.Message()));
    return false;
  }
  const auto logWait = [&](bool isDone) { Log(Format("Socket[{0}] WaitOne() return {1}", id, isDone)); };
  try {
    const bool isConnected = m_socket.Connect(m_target.port, m_target.connectTimeOut);
    logWait(isConnected);
    Log(Format("Socket[{0}].Connected={1}", id, isConnected));
    return isConnected;
  } catch (const Engine::Error& error) {
    // An error ends the wait too, so it is logged as true, and the error follows.
    logWait(true);
    Log(Format("Socket[{0}] connect Error : {1}", id, error.Message()));
    return false;
  }
}

// ---- Packets in and out ----

void ConnectAttempt::Communicate() {
  m_buffer.resize(cMaxBufferSize);
  while (!m_socket.IsEnded()) {
    const bool hasPacket = m_outgoing || m_sendQueue.Count() > 0;
    const bool canTakeMore = m_recvQueue.Count() < kMostUnread;
    // With a full receive queue and nothing to send it wishes for neither, and relies on Wake from
    // Receive or Send.
    const Socket::Ready ready = m_socket.Wait(Socket::WishTo(canTakeMore, hasPacket));
    // Reading comes first: what the other side said before it closed must not be lost to a failing write.
    if (ready.canRead) {
      if (!ReceiveBytes()) return;
    } else if (ready.canWrite) {
      if (!SendBytes()) return;
    }
  }
}

bool ConnectAttempt::ReceiveBytes() {
  const std::scoped_lock lock(m_reading);
  try {
    const std::optional<size_t> count = m_socket.Read(m_buffer);
    // No count means that there was nothing to read and the connection goes on, whereas a count of
    // 0 means that the other side has closed it.
    if (!count) return true;
    if (*count > 0) return TakePackets(std::span(m_buffer).first(*count));
    Log(Format("Server disconnected, Id=[{0}]", m_target.id));
  } catch (const Engine::Error& error) {
    Log(Format("Socket[{0}] recv data error : {1}", m_target.id, error.Message()));
  }
  return false;
}

bool ConnectAttempt::TakePackets(std::span<const uint8_t> bytes) {
  const auto size = static_cast<int32_t>(bytes.size());
  // Packets and reads don't coincide. If 100 bytes hold a packet of 60 and the start of one of 80,
  // the first is queued, and the second stays in m_incoming with 40 bytes until the next read.
  for (int32_t index = 0; index < size;) {
    if (!m_incoming) m_incoming = m_freeQueue->Take();
    int32_t taken = 0;
    if (!m_incoming->Recv(bytes, index, size - index, taken)) {
      Log(Format("Recv packet failed, Id=[{0}]", m_target.id));
      return false;
    }
    index += taken;
    if (m_incoming->IsRecvComplete()) m_recvQueue.Push(std::exchange(m_incoming, nullptr));
  }
  return true;
}

bool ConnectAttempt::SendBytes() {
  if (!m_outgoing) {
    m_outgoing = m_sendQueue.Pop();
    m_written = 0;
  }
  try {
    // A write may take only a part. If 600 of 1000 bytes go out, m_outgoing stays and the next
    // round continues at byte 600.
    m_written += m_socket.Write(m_outgoing->Data().subspan(m_written));
  } catch (const Engine::Error& error) {
    Log(Format("Socket[{0}] send data error : {1}", m_target.id, error.Message()));
    return false;
  }
  if (m_written == m_outgoing->Data().size()) m_freeQueue->Give(std::exchange(m_outgoing, nullptr));
  return true;
}
