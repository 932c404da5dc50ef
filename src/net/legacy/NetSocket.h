#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "net/driver/NetSocketHeartbeat.h"
#include "net/legacy/AsynchronousClient.h"

// A connection to the game server for scripts that handle whole packages themselves. It connects again by itself, at
// most every three seconds, to the endpoint whose turn it is in NetSelectionMgr, or else to the last one. Each
// failure ends a turn.
//
// The scripts call OnUpdate every frame; all else happens there.
class NetSocket {
 public:
  NetSocket(const std::string& tag, std::shared_ptr<NetSocketHeartbeat> heartbeat);

  // Begins without a connection.
  void Init();
  // Ends the connection.
  void UnInit();
  // Connects to the endpoint, or to the last one when `host` is empty and `port` is 0. Packages that wait are dropped.
  void Connect(bool with_heartbeat, const std::string& host, int32_t port);
  // Connects to the last endpoint again.
  void Reconnect();
  // Ends the connection, which doesn't come back by itself.
  void Disconnect();
  // The scripts call it every frame: sends what waits, and delivers what has arrived.
  void OnUpdate();
  bool IsConnected() const { return m_socket_status == SocketStatus::Connected; }

  // Sends the package with the next OnUpdate; it is lost while no connection stands or begins. Throws an error when one
  // of that number waits already.
  void AddPackage(int32_t seq, std::shared_ptr<Package> package);
  // Takes a package back that waits.
  void RemovePackage(int32_t seq) { m_send_dic.Remove(seq); }

  // Hears of each change of the connection, as a number of SocketStatus.
  void SetNetStatusEventCallback(Engine::Callback<void(int32_t)> callback) { m_net_callback = std::move(callback); }
  // Called each time before it connects, the first time, too.
  void SetNetConnectEventCallback(Engine::Callback<void()> callback) { m_connect_event = std::move(callback); }
  // Gets each package that arrives, with its number.
  void SetPackageReceiveCallback(Engine::Callback<void(int32_t, std::shared_ptr<Package>)> callback) {
    m_receive_call_back = std::move(callback);
  }

  // The endpoint is shared by all instances.
  static void SetConnectHostAndPort(const std::string& host, int32_t port);
  static const std::string& Host() { return m_host; }
  static int32_t Port() { return m_port; }

  static void Describe(Engine::TypeInfo<NetSocket>& type);

 private:
  void Start(const char* what);
  void ChangeStatus(SocketStatus status);
  void HandOverPackages();
  void Receive(const std::shared_ptr<Package>& package) const;

  const std::string m_tag;
  SocketStatus m_socket_status = SocketStatus::Closed;
  Engine::Callback<void(int32_t, std::shared_ptr<Package>)> m_receive_call_back;
  AsynchronousClient m_async_client;
  Engine::Dictionary<int32_t, std::shared_ptr<Package>> m_send_dic;
  bool m_need_reconnect = false;
  bool m_auto_reconnect = false;
  bool m_can_update = false;
  Engine::Callback<void(int32_t)> m_net_callback;
  Engine::Callback<void()> m_connect_event;
  double m_last_reconnect_time = 0;  // in awake time
  const std::shared_ptr<NetSocketHeartbeat> m_heartbeat;

  static inline std::string m_host;
  static inline int32_t m_port = 9090;
};
