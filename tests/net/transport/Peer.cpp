/*
 * Plays the server with blocking sockets, so a test decides when a client is accepted, written to,
 * read from or dropped. The constructor already listens, which lets clients connect before Accept
 * is called; Write and Read need an accepted client. Until serves the tests that have to poll
 * instead.
 */
#include "net/transport/Peer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <stdexcept>
#include <thread>

#include "net/protocol/BigEndian.h"

bool Until(const std::function<bool()>& condition) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  // The condition is asked before the clock, so it runs at least once.
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) return false;
    std::this_thread::yield();
  }
  return true;
}

Peer::Peer(const char* host, int32_t port, int backlog) : m_listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  const timeval limit{60, 0};
  setsockopt(m_listener, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(port));
  address.sin_addr.s_addr = inet_addr(host);
  socklen_t size = sizeof address;
  auto* plain = reinterpret_cast<sockaddr*>(&address);
  // With port 0 the system picks a free one at bind; getsockname writes it back into address, from
  // which m_port is taken.
  if (bind(m_listener, plain, size) != 0 || getsockname(m_listener, plain, &size) != 0 ||
      listen(m_listener, backlog) != 0) {
    throw std::runtime_error("no free port on loopback");
  }
  m_port = ntohs(address.sin_port);
}

Peer::~Peer() {
  Hang();
  close(m_listener);
}

bool Peer::Accept() {
  Hang();
  m_client = accept4(m_listener, nullptr, nullptr, SOCK_CLOEXEC);
  const timeval limit{60, 0};
  setsockopt(m_client, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
  return m_client >= 0;
}

void Peer::Hang() {
  if (m_client >= 0) close(m_client);
  m_client = -1;
}

void Peer::Write(std::span<const uint8_t> bytes) const {
  while (!bytes.empty()) {
    // MSG_NOSIGNAL turns a write to a closed connection into an error instead of a signal that
    // would end the process. A send may take only part, hence the loop.
    const ssize_t count = send(m_client, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (count <= 0) return;
    bytes = bytes.subspan(count);
  }
}

std::vector<uint8_t> Peer::Read(size_t count) const {
  std::vector<uint8_t> bytes(count);
  // MSG_WAITALL holds out for the full count unless the connection ends or the time limit set in
  // Accept runs out.
  const ssize_t read = recv(m_client, bytes.data(), count, MSG_WAITALL);
  bytes.resize(read > 0 ? read : 0);
  return bytes;
}

std::vector<uint8_t> MakePacket(int32_t size, uint8_t mark) {
  std::vector<uint8_t> bytes(size);
  // The length counts its own four bytes, so size must be at least 4; 18 begins with 00 00 00 12.
  WriteBigEndian(bytes.data(), size);
  bytes.back() = mark;
  return bytes;
}
