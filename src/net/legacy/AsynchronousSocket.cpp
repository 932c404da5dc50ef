/*
 * Runs one connection to the server on a detached thread, which resolves the host, connects, and
 * then reads and writes until the end. The owner calls Connect once, queues packets with Send and
 * ends it with Dispose. Packages, status changes and log lines come back through Post, which drops
 * them after Dispose. The two sides share the packet queue, the count of unread packages and the
 * socket, whose Wake interrupts the thread's wait.
 */
#include "net/legacy/AsynchronousSocket.h"

#include <algorithm>
#include <thread>

#include "base/runtime/Debuger.h"
#include "core/account/UtilUserData.h"
#include "core/device/GameUtil.h"
#include "engine/device/Work.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "net/protocol/BigEndian.h"
#include "net/protocol/Framing.h"
#include "net/protocol/PackageProtocol.h"
#include "telemetry/UDPSender.h"

namespace {

constexpr int32_t kConnectTimeOut = 5000;  // milliseconds
constexpr auto kSendInterval = std::chrono::milliseconds(10);
constexpr size_t kBufferSize = 102400;
constexpr int32_t kMostUnread = 100;  // packages, above which the thread doesn't read

}  // namespace

// Picks the first address not yet tried. When all were tried it forgets them and begins again: for
// A and B the calls give A, B, A. The lock is needed because threads of successive sockets can
// share one record.
HostAddress TriedAddresses::ChooseFrom(const std::vector<HostAddress>& addresses, const std::string& host) {
  if (addresses.empty()) throw Engine::InputOutputError("can not parse host : " + host);
  const std::scoped_lock lock(m_mutex);
  auto chosen = std::ranges::find_if(addresses, [&](const HostAddress& address) {
    return std::ranges::find(m_last_address_list, address.text) == m_last_address_list.end();
  });
  if (chosen == addresses.end()) {
    m_last_address_list.clear();
    chosen = addresses.begin();
  }
  m_last_address_list.push_back(chosen->text);
  return *chosen;
}

AsynchronousSocket::AsynchronousSocket(const std::string& tag, std::string host, int32_t port, Listeners listeners)
    : m_tag(tag + "[AsynchronousSocket]"), m_host(std::move(host)), m_port(port), m_listeners(std::move(listeners)) {}

void AsynchronousSocket::Connect(std::shared_ptr<TriedAddresses> tried) {
  // Reported before the thread starts, so that it precedes whatever the thread posts.
  NetWorkChanged(SocketStatus::Connecting);
  try {
    // The thread's own pointer keeps the socket alive until Run returns, even when the owner has
    // let go. It requires that a shared_ptr already owns the object.
    std::thread([self = shared_from_this(), tried = std::move(tried)] { self->Run(*tried); }).detach();
  } catch (const std::exception& error) {
    const std::string text = m_tag + "connect exception!" + error.what();
    Debuger::Log(text);
    UDPSender::sendMessageOnlyDeviceid(text);
    NetWorkChanged(SocketStatus::Error);
  }
}

void AsynchronousSocket::Send(std::vector<uint8_t> packet) {
  m_packets.Push(std::move(packet));
  // Before that the thread waits for other things, in which it must not be disturbed.
  if (m_socket_status == SocketStatus::Connected) m_socket.Wake();
}

void AsynchronousSocket::Dispose() {
  // A second call does nothing. The thread isn't waited for; it notices the end by itself.
  if (m_socket.IsEnded()) return;
  m_socket.End();
  Debuger::Log(m_tag + "Disconnect!" + m_host + ":" + std::to_string(m_port));
}

// ---- Results from the thread ----

void AsynchronousSocket::Post(std::function<void()> work) {
  // Checked here to save the posting, and again when the work runs, as Dispose may have come in
  // between. The captured pointer also keeps the object alive for work that holds only `this`.
  if (m_socket.IsEnded()) return;
  Engine::Post([self = shared_from_this(), work = std::move(work)] {
    if (!self->m_socket.IsEnded()) work();
  });
}

void AsynchronousSocket::Log(const std::string& text) {
  Post([line = m_tag + text] { Debuger::Log(line); });
}

void AsynchronousSocket::Track(const std::string& text) {
  Post([line = m_tag + text] { UDPSender::sendMessageOnlyDeviceid(line); });
}

void AsynchronousSocket::Report(SocketStatus status) {
  Post([this, status] { NetWorkChanged(status); });
}

void AsynchronousSocket::NetWorkChanged(SocketStatus status) {
  Debuger::Log(m_tag + "NetWorkChanged status!" + Engine::NameOf(status) + ", " + Engine::NameOf(m_socket_status));
  // Listeners hear of changes only, not of a status repeated.
  if (status == m_socket_status) return;
  m_socket_status = status;
  if (status == SocketStatus::Connected) m_socket.Wake();  // for what was queued by now
  m_listeners.network(status);
}

// ---- The thread ----

void AsynchronousSocket::Run(TriedAddresses& tried) {
  // Declared outside the try block because it is still needed after the connection is made.
  HostAddress address;
  try {
    const std::vector<HostAddress> addresses = ResolveHost(m_host);
    // After a Dispose during the lookup no address is marked as tried.
    if (m_socket.IsEnded()) return;
    address = tried.ChooseFrom(addresses, m_host);
    Post([ip = address.text] { UtilUserData::SoctetIp = ip; });
    Track("parse address suc, ip:" + address.text);
    m_socket.Open(address, {});
    Log("BeginConnect:" + address.text);
  } catch (const Engine::Error& error) {
    Log("dns exception!" + error.Message());
    Track("dns exception!" + error.Message());
    return Report(SocketStatus::Error);
  }
  if (!ConnectInTime()) return Report(SocketStatus::Error);
  Log("connect success!");
  Track("connect suc, is_ipv4:" + Engine::ToText(address.isIPv4));
  Report(SocketStatus::Connected);
  // Returns after Dispose, at the end of play and after an error alike; in each case the status
  // reported is Closed, not Error.
  Communicate();
  m_socket.Close();
  Report(SocketStatus::Closed);
}

bool AsynchronousSocket::ConnectInTime() {
  try {
    return m_socket.Connect(m_port, kConnectTimeOut);
  } catch (const Engine::Error&) {
    // A refused connection is treated like one that took too long.
    return false;
  }
}

void AsynchronousSocket::Communicate() {
  Log("thread running!");
  std::vector<uint8_t> buffer(kBufferSize);
  const char* step = "";
  try {
    while (!m_socket.IsEnded() && GameUtil::IsPlaying()) {
      // A new packet is taken only when the last one is fully written and the interval has passed.
      // Zero also implies that a packet waits, since an empty queue gives -1.
      if (m_outgoing.empty() && TimeToNextPacket() == 0) {
        m_outgoing = m_packets.Pop();
        m_written = 0;
      }
      const bool isSending = !m_outgoing.empty();
      // With too many unread packages the thread doesn't ask to read, which leaves the data with
      // the system. While it sends, no time is needed, as being able to write ends the wait.
      const Socket::Ready ready =
          m_socket.Wait(Socket::WishTo(m_unread < kMostUnread, isSending), isSending ? -1 : TimeToNextPacket());
      // Names the step for the log line below, should it throw.
      step = "receive callback Exception!";
      if (ready.canRead) ReceiveBytes(buffer);
      step = "send callback Exception!";
      if (ready.canWrite && isSending) SendBytes();
    }
  } catch (const Engine::Error& error) {
    Log(step + error.Message());
  }
  Log("sending thread stop!!!");
}

// In milliseconds; -1 when none waits.
int32_t AsynchronousSocket::TimeToNextPacket() const {
  if (m_packets.Count() == 0) return -1;
  // Rounded up, because 0.4 ms rounded down would be 0 and send the packet early. An overdue time
  // is raised to 0, so that it isn't taken for the -1 of an empty queue.
  const auto left = std::chrono::ceil<std::chrono::milliseconds>(m_nextPacket - Clock::now());
  return static_cast<int32_t>(std::max<int64_t>(left.count(), 0));
}

void AsynchronousSocket::SendBytes() {
  // A write may take only a part. If 200 of 300 bytes went out, the next call goes on at 200.
  m_written += m_socket.Write(std::span(m_outgoing).subspan(m_written));
  if (m_written < m_outgoing.size()) return;
  m_outgoing.clear();
  m_nextPacket = Clock::now() + kSendInterval;
}

void AsynchronousSocket::ReceiveBytes(std::span<uint8_t> buffer) {
  // An empty optional means that nothing can be read now; it doesn't compare equal to 0, which
  // stands for the end of the connection.
  const std::optional<size_t> count = m_socket.Read(buffer);
  if (count == 0) throw Engine::InputOutputError("the server ended the connection");
  if (count) TakeBytes(buffer.first(*count));
}

// Collects first the header and then the rest of the packet, whose length counts the header too.
// If reads of 30 bytes bring a packet of 50, the first is kept, 20 bytes of the second complete
// it, and the other 10 begin the next packet.
void AsynchronousSocket::TakeBytes(std::span<const uint8_t> bytes) {
  while (!bytes.empty()) {
    const bool isHeader = m_incoming.size() < kHeaderLength;
    const size_t wanted = isHeader ? kHeaderLength : ReadBigEndian<int32_t>(m_incoming.data());
    const size_t count = std::min(bytes.size(), wanted - m_incoming.size());
    m_incoming.insert(m_incoming.end(), bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(count));
    bytes = bytes.subspan(count);
    if (m_incoming.size() < wanted) return;
    if (!isHeader) {
      // The length is checked as soon as the header is complete, before the next pass subtracts
      // from it; one smaller than the bytes held would wrap around.
      TakePacket();
    } else if (const auto length = ReadBigEndian<int32_t>(m_incoming.data());
               !PackageProtocol::CheckDataLengthLawful(length)) {
      throw Engine::FormatError("a packet of " + std::to_string(length) + " bytes");
    }
  }
}

void AsynchronousSocket::TakePacket() {
  std::shared_ptr<Package> package = PackageProtocol::decode(m_incoming);
  m_incoming.clear();
  if (!package) throw Engine::FormatError("a damaged packet");
  // Counts the packages posted but not yet handled. One read can hold several, so it may pass the
  // limit, say to 104.
  ++m_unread;
  Post([this, package = std::move(package)] {
    // Wakes the thread just once on the way down, from 100 to 99, because its current wait may
    // have begun without the wish to read.
    if (--m_unread == kMostUnread - 1) m_socket.Wake();  // it may read again
    m_listeners.message(package);
  });
}
