#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/containers/SafeQueue.h"
#include "engine/device/Application.h"
#include "engine/device/Guarded.h"
#include "engine/values/Callback.h"
#include "net/transport/BaseConnection.h"
#include "net/transport/ConnectAttempt.h"

// Carries whole packets between the game and its server. A thread of its own does the work (ConnectAttempt); its
// results are delivered in Update, once a frame on the main thread, which is the only one to use this class.
//
// A connection that fails or ends is reported once, when all packets that came before have been delivered. It doesn't
// connect again by itself. Disconnect calls no callback.
class TCPConnection : public BaseConnection {
 public:
  // Without a shared packet pool it makes its own.
  explicit TCPConnection(int32_t id, std::shared_ptr<SparePackets> freeQueue = nullptr);
  ~TCPConnection() override { Disconnect(); }

  Engine::Callback<void(std::shared_ptr<TCPConnection>)> onConnected;
  Engine::Callback<void(std::shared_ptr<TCPConnection>)> onDisconnected;  // also when it never connected
  // The packet is used again when nobody keeps it.
  Engine::Callback<void(std::shared_ptr<TCPConnection>, std::shared_ptr<NetPacket>)> onReceived;
  Engine::Callback<void(std::shared_ptr<TCPConnection>, std::string)> onLog;

  // False when the endpoint is invalid, or the one that it is connected to already.
  bool Connect(const std::string& host, int32_t port) override;
  void Disconnect() override;
  bool IsConnected() const override { return m_attempt && m_attempt->IsConnected(); }
  bool IsConnecting() const;
  bool Send(std::shared_ptr<NetPacket> packet) override;
  std::shared_ptr<NetPacket> NewPacket() { return m_freeQueue->Take(); }
  void Update() override;
  bool HasUnread() const override { return m_attempt && m_attempt->HasUnread(); }

  static void Describe(Engine::TypeInfo<TCPConnection>& type);

 private:
  using StatusCode = ConnectAttempt::StatusCode;
  static constexpr int kMostPackets = 5;  // per frame

  StatusCode Status() const { return m_attempt ? m_attempt->Status() : StatusCode::none; }
  bool Deliver();
  void CheckNetwork();
  void TellEnd(const std::string& reason);
  void Log(std::string text) { m_logQueue->Push("[NET_TRACK]: " + std::move(text)); }
  // An error in a callback doesn't stop the rest of the update.
  template <class Event, class... Args>
  void Tell(const Event& event, const Args&... args) {
    Engine::Guarded([&] { event(As<TCPConnection>(), args...); });
  }

  const std::shared_ptr<SparePackets> m_freeQueue;
  const std::shared_ptr<ConnectAttempt::LogQueue> m_logQueue = std::make_shared<ConnectAttempt::LogQueue>();
  std::shared_ptr<ConnectAttempt> m_attempt;  // null before the first one and after Disconnect
  Engine::Reachability m_netReachability = Engine::Reachability::None;
};
