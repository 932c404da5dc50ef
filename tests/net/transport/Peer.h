#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

// Asks again and again until it is so; false when that takes a minute.
bool Until(const std::function<bool()>& condition);

// The other side of a connection: a plain socket on loopback, driven by the test itself. All that waits gives up after
// a minute, which only a hang reaches.
class Peer {
 public:
  explicit Peer(const char* address = "127.0.0.1", int32_t port = 0, int backlog = 8);
  ~Peer();
  Peer(const Peer&) = delete;
  Peer& operator=(const Peer&) = delete;

  int32_t Port() const { return m_port; }
  bool Accept();  // the next client, in place of the last
  void Write(std::span<const uint8_t> bytes) const;
  // As many as that; fewer when the client ended the connection.
  std::vector<uint8_t> Read(size_t count) const;
  void Hang();  // ends the connection

 private:
  int m_listener;
  int m_client = -1;
  uint16_t m_port;
};

// A packet of that many bytes, the last of which is `mark`.
std::vector<uint8_t> MakePacket(int32_t size, uint8_t mark = 0);
