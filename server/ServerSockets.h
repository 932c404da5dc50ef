#pragma once

#include <chrono>
#include <cstdint>
#include <list>
#include <span>
#include <utility>
#include <vector>

// A file descriptor that closes itself.
class Descriptor {
 public:
  explicit Descriptor(int number) : m_number(number) {}
  Descriptor(Descriptor&& other) noexcept : m_number(std::exchange(other.m_number, -1)) {}
  ~Descriptor();
  int Number() const { return m_number; }

 private:
  int m_number;
};

struct ServerConnection {
  int32_t id;       // counts from 1
  size_t listener;  // which port it came to
  Descriptor socket;
  std::vector<uint8_t> received;  // the reader removes what it has consumed
  std::vector<uint8_t> toSend;
  bool endsWhenSent = false;
  bool isEnded = false;  // removed by the next Wait
  std::chrono::steady_clock::time_point lastHeard = std::chrono::steady_clock::now();

  void Send(std::span<const uint8_t> bytes) { toSend.insert(toSend.end(), bytes.begin(), bytes.end()); }
};

// Sockets on the loopback address, for one thread, which does all of the server's waiting here.
//
// The server shares a process with the game, whose files and memory it must leave alone. So there are only some
// connections: a further one takes the place of the one that has been silent for longest. One that doesn't take its
// answers isn't read meanwhile.
class ServerSockets {
 public:
  ServerSockets();
  // Port 0 is any free one. Returns the port; throws InputOutputError when it is in use.
  int32_t Listen(int32_t port);

  // Sends, receives and accepts until something has come, the time is over or another thread calls Wake.
  void Wait(int32_t milliseconds);
  void Wake();

  std::list<ServerConnection>& Connections() { return m_connections; }
  ServerConnection* Find(int32_t id);

 private:
  static constexpr ptrdiff_t kMostConnections = 256;
  static constexpr size_t kMostUnsentBytes = 1 << 20;

  bool Accept(size_t listener);  // false when nobody waits
  void EndMostSilent();
  static void Receive(ServerConnection& connection);
  static void Send(ServerConnection& connection);

  Descriptor m_waker;
  std::vector<Descriptor> m_listeners;
  std::list<ServerConnection> m_connections;
  int32_t m_lastId = 0;
};
