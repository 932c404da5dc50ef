#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <string>

#include "base/containers/SafeQueue.h"
#include "net/transport/Socket.h"
#include "net/transport/SparePackets.h"

// One attempt to connect to a host, and the connection that comes of it. It has a thread of its own, which splits the
// incoming bytes into packets and writes those that are to go out. While many packets wait for the owner it reads no
// more, so the server has to wait as well: a minimised game takes none for hours.
//
// That thread touches nothing but this object, which it keeps: looking up a host may take long and cannot be cancelled,
// so the owner just ends an attempt and releases it.
class ConnectAttempt : public std::enable_shared_from_this<ConnectAttempt> {
 public:
  enum StatusCode : int32_t { none, connecting, connectSuccess, connectFailed, disconnected };
  using LogQueue = SafeQueue<std::string>;

  struct Target {
    int32_t id;
    std::string host;
    int32_t port;
    int32_t connectTimeOut;  // milliseconds for each address of the host
    Socket::Options options;
  };
  ConnectAttempt(Target target, std::shared_ptr<SparePackets> freeQueue, std::shared_ptr<LogQueue> logQueue);

  void Start();
  void End();

  StatusCode Status() const { return m_statusCode; }
  // True once, when the connection has come about: from then on it has no status until it ends.
  bool TakeSuccess();
  bool IsConnected() const { return m_running; }

  void Send(std::shared_ptr<NetPacket> packet);
  std::shared_ptr<NetPacket> Receive();  // or null
  // Whether anything has come that wasn't received yet, also when the thread has had no time to read it.
  bool HasUnread() const;

 private:
  static constexpr int32_t kMostUnread = 100;  // packets

  void Run();
  bool Connect();
  bool TryAddress(const HostAddress& address);
  void Communicate();
  // False when the connection is broken.
  bool ReceiveBytes();
  bool TakePackets(std::span<const uint8_t> bytes);
  bool SendBytes();
  void Log(std::string text);

  const Target m_target;
  const std::shared_ptr<SparePackets> m_freeQueue;
  const std::shared_ptr<LogQueue> m_logQueue;
  Socket m_socket;
  std::atomic<bool> m_running = false;
  std::atomic<StatusCode> m_statusCode = connecting;
  SafeQueue<std::shared_ptr<NetPacket>> m_sendQueue;
  SafeQueue<std::shared_ptr<NetPacket>> m_recvQueue;
  mutable std::mutex m_reading;  // held until what was read is in the queue, and while the socket is closed

  // Owned by the thread: the partly received and the partly sent packet.
  std::shared_ptr<NetPacket> m_incoming;
  std::shared_ptr<NetPacket> m_outgoing;
  size_t m_written = 0;
  std::vector<uint8_t> m_buffer;
};
