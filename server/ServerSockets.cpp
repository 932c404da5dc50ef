/*
 * Runs the TCP connections of this machine's clients from one poll loop. Each Wait removes ended
 * connections, polls, then sends, receives and accepts; bytes pass through the toSend and received
 * buffers of a connection. Ending one only marks it, and its socket stays open until the next
 * Wait, so a pointer from Find must not be kept beyond that.
 */
#include "server/ServerSockets.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "engine/values/Error.h"

Descriptor::~Descriptor() {
  // Failed calls such as socket or accept4 give -1, which is nothing to close.
  if (m_number >= 0) close(m_number);
}

ServerSockets::ServerSockets() : m_waker(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {}

int32_t ServerSockets::Listen(int32_t port) {
  Descriptor listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
  const int yes = 1;
  setsockopt(listener.Number(), SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  sockaddr_in address = {};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  auto* const plain = reinterpret_cast<sockaddr*>(&address);
  // For port 0 the system picks a free one at bind, and getsockname writes it into the address,
  // from which it is returned.
  if (bind(listener.Number(), plain, size) != 0 || listen(listener.Number(), SOMAXCONN) != 0 ||
      getsockname(listener.Number(), plain, &size) != 0) {
    throw Engine::InputOutputError("port " + std::to_string(port) + ": " + std::strerror(errno));
  }
  m_listeners.push_back(std::move(listener));
  return ntohs(address.sin_port);
}

void ServerSockets::Wait(int32_t milliseconds) {
  m_connections.remove_if([](const ServerConnection& connection) {
    return connection.isEnded || (connection.endsWhenSent && connection.toSend.empty());
  });
  std::vector<pollfd> watched = {{m_waker.Number(), POLLIN, 0}};
  for (const Descriptor& listener : m_listeners) watched.push_back({listener.Number(), POLLIN, 0});
  for (const ServerConnection& connection : m_connections) {
    // A client that does not fetch its answers is not read from either, so its unsent bytes stop
    // growing through new requests.
    const bool canRead = !connection.endsWhenSent && connection.toSend.size() < kMostUnsentBytes;
    const int wish = (canRead ? POLLIN : 0) | (connection.toSend.empty() ? 0 : POLLOUT);
    watched.push_back({connection.socket.Number(), static_cast<short>(wish), 0});
  }
  // A negative time waits without limit. If poll fails, as when a signal interrupts it, the
  // revents stay 0 and nothing below acts.
  poll(watched.data(), watched.size(), milliseconds);

  uint64_t calls;
  // Reading sets the counter back to 0, so several calls of Wake may end just one wait. Left
  // unread, it would end every later poll at once.
  if (watched[0].revents) static_cast<void>(!read(m_waker.Number(), &calls, sizeof calls));
  // The watched entries are the waker, the listeners and then the connections in list order.
  // Accepting comes last because a new connection has no entry here.
  size_t place = 1 + m_listeners.size();
  for (ServerConnection& connection : m_connections) {
    const short events = watched[place++].revents;
    if (events & POLLOUT) Send(connection);
    // Hang-ups and errors are reported without being asked for; recv then finds the cause and
    // marks the connection as ended.
    if (events & ~POLLOUT) Receive(connection);
  }
  for (size_t listener = 0; listener < m_listeners.size(); ++listener) {
    // Those that make room for others are closed with the next wait.
    constexpr int kMostAtOnce = 64;
    // The limit keeps a rush of clients from holding up the others; those still queued make the
    // next poll return at once.
    for (int count = 0; count < kMostAtOnce && watched[1 + listener].revents && Accept(listener);) ++count;
  }
}

void ServerSockets::Wake() {
  const uint64_t call = 1;
  static_cast<void>(!write(m_waker.Number(), &call, sizeof call));
}

ServerConnection* ServerSockets::Find(int32_t id) {
  const auto found = std::ranges::find(m_connections, id, &ServerConnection::id);
  return found == m_connections.end() ? nullptr : &*found;
}

bool ServerSockets::Accept(size_t listener) {
  Descriptor client(accept4(m_listeners[listener].Number(), nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK));
  if (client.Number() < 0) {
    // Without free descriptors the client stays in the queue until the next Wait has closed the
    // connection marked here.
    if (errno == EMFILE || errno == ENFILE) EndMostSilent();
    return false;
  }
  if (std::ranges::count(m_connections, false, &ServerConnection::isEnded) >= kMostConnections) EndMostSilent();
  const int yes = 1;
  setsockopt(client.Number(), IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
  m_connections.push_back({++m_lastId, listener, std::move(client), {}, {}});
  return true;
}

void ServerSockets::EndMostSilent() {
  const auto silent = std::ranges::min_element(m_connections, {}, [](const ServerConnection& connection) {
    // False sorts before true, so a live connection is chosen before one that is already marked,
    // and among the live ones the one heard longest ago.
    return std::pair(connection.isEnded, connection.lastHeard);
  });
  if (silent != m_connections.end()) silent->isEnded = true;
}

void ServerSockets::Receive(ServerConnection& connection) {
  // One call takes at most 65536 bytes, so a busy client cannot hold up the rest; what remains is
  // reported by the next poll.
  uint8_t piece[1 << 16];
  const ssize_t count = recv(connection.socket.Number(), piece, sizeof piece, 0);
  if (count > 0) {
    connection.received.insert(connection.received.end(), piece, piece + count);
    connection.lastHeard = std::chrono::steady_clock::now();
  } else if (count == 0 || errno != EAGAIN) {
    connection.isEnded = true;
  }
}

void ServerSockets::Send(ServerConnection& connection) {
  std::vector<uint8_t>& bytes = connection.toSend;
  // Without MSG_NOSIGNAL, a client that has gone could end the whole process by SIGPIPE. The
  // system may take only part of the bytes, and the rest waits for the next POLLOUT.
  const ssize_t count = send(connection.socket.Number(), bytes.data(), bytes.size(), MSG_NOSIGNAL);
  if (count >= 0) {
    bytes.erase(bytes.begin(), bytes.begin() + count);
  } else if (errno != EAGAIN) {
    connection.isEnded = true;
  }
}
