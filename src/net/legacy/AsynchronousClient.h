#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>

#include "net/legacy/AsynchronousSocket.h"

// The older client of the game server: it carries the same packets as NetSocketProtocol, and knows of no requests. Each
// time that it connects it takes the next address of the host.
class AsynchronousClient {
 public:
  explicit AsynchronousClient(const std::string& tag) : m_tag(tag + "[AsynchronousClient]"), m_type_tag(tag) {}
  ~AsynchronousClient() { Release(); }
  AsynchronousClient(const AsynchronousClient&) = delete;
  AsynchronousClient& operator=(const AsynchronousClient&) = delete;

  void Init(const std::string& host, int32_t port);  // ends the connection
  void Reconnect();                                  // drops all packages
  void Disconnect();                                 // drops all packages

  void AddSendPackage(const Package& package);
  std::shared_ptr<Package> PopReceivePackage();  // or null

  SocketStatus Status() const { return m_socket_status; }
  double ConnectBeginTime() const { return m_connect_b_time; }  // awake time

 private:
  void Release();
  void ProcessMessage(std::shared_ptr<Package> package);
  void NetWorkChanged(SocketStatus status);

  const std::string m_tag;
  const std::string m_type_tag;
  std::string m_host;
  int32_t m_port = 0;
  double m_connect_b_time = 0;
  SocketStatus m_socket_status = SocketStatus::Closed;
  std::shared_ptr<AsynchronousSocket> m_async_socket;  // holds what is to be sent
  std::shared_ptr<TriedAddresses> m_tried = std::make_shared<TriedAddresses>();
  std::deque<std::shared_ptr<Package>> m_receive_pack_list;
};
