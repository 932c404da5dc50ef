#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

#include "base/containers/SafeQueue.h"
#include "net/protocol/Package.h"
#include "net/transport/Socket.h"

// How a connection stands.
enum class SocketStatus : int32_t { Closed, Connecting, Connected, Error };

// The addresses of a host that were tried. Attempts share it and run on threads of their own.
class TriedAddresses {
 public:
  // The first one that was not tried yet; after the last one it starts over. Throws when the host has none.
  HostAddress ChooseFrom(const std::vector<HostAddress>& addresses, const std::string& host);

 private:
  std::mutex m_mutex;
  std::vector<std::string> m_last_address_list;
};

// One attempt of the older client to connect, and the connection that comes of it. A thread of its own does the
// waiting; its results are delivered on the main thread, and no longer once the attempt was given up.
class AsynchronousSocket : public std::enable_shared_from_this<AsynchronousSocket> {
 public:
  struct Listeners {
    std::function<void(std::shared_ptr<Package>)> message;
    std::function<void(SocketStatus)> network;
  };

  AsynchronousSocket(const std::string& tag, std::string host, int32_t port, Listeners listeners);

  void Connect(std::shared_ptr<TriedAddresses> tried);
  // Packets wait until it is connected. One leaves every 10 ms at most.
  void Send(std::vector<uint8_t> packet);
  void Dispose();

 private:
  using Clock = std::chrono::steady_clock;

  // Called by the thread: runs the work on the main thread, unless the attempt was given up by then.
  void Post(std::function<void()> work);
  void Log(const std::string& text);
  void Track(const std::string& text);
  void Report(SocketStatus status);
  void NetWorkChanged(SocketStatus status);

  void Run(TriedAddresses& tried);
  bool ConnectInTime();
  void Communicate();
  int32_t TimeToNextPacket() const;
  void SendBytes();
  void ReceiveBytes(std::span<uint8_t> buffer);
  void TakeBytes(std::span<const uint8_t> bytes);
  void TakePacket();

  const std::string m_tag;
  const std::string m_host;
  const int32_t m_port;
  const Listeners m_listeners;
  Socket m_socket;
  SafeQueue<std::vector<uint8_t>> m_packets;
  SocketStatus m_socket_status = SocketStatus::Closed;  // the main thread's
  std::atomic<int32_t> m_unread = 0;                    // packages that the main thread hasn't taken yet

  // Owned by the thread: partly received and partly sent data.
  std::vector<uint8_t> m_incoming;
  std::vector<uint8_t> m_outgoing;
  size_t m_written = 0;
  Clock::time_point m_nextPacket;
};
