/*
 * Keeps one AsynchronousSocket at a time and the queue of packages received from it. Init sets the
 * target, Reconnect replaces the socket and starts it, and its listeners then fill the queue and
 * the status, which the owner polls.
 */
#include "net/legacy/AsynchronousClient.h"

#include "base/runtime/Debuger.h"
#include "engine/device/Clock.h"
#include "engine/values/EnumInfo.h"
#include "net/protocol/PackageProtocol.h"

void AsynchronousClient::Init(const std::string& host, int32_t port) {
  // Compared before m_host is overwritten. With the same host the record is kept, so the next
  // connection goes on to another address.
  if (host != m_host) m_tried = std::make_shared<TriedAddresses>();
  m_host = host;
  m_port = port;
  Release();
}

void AsynchronousClient::Reconnect() {
  Debuger::Log(m_tag + "Reconnect!!!");
  Disconnect();
  // The listeners hold a plain `this`. Release silences the old socket through Dispose, which is
  // why the destructor calls it too.
  const AsynchronousSocket::Listeners listeners = {
      [this](std::shared_ptr<Package> package) { ProcessMessage(std::move(package)); },
      [this](SocketStatus status) { NetWorkChanged(status); }};
  m_async_socket = std::make_shared<AsynchronousSocket>(m_type_tag, m_host, m_port, listeners);
  m_connect_b_time = Engine::Clock::AwakeTime();
  m_async_socket->Connect(m_tried);
}

void AsynchronousClient::Disconnect() {
  Release();
  m_receive_pack_list.clear();
}

void AsynchronousClient::Release() {
  // Dropping the pointer alone wouldn't end the connection, as the socket's thread holds one of
  // its own.
  if (m_async_socket) m_async_socket->Dispose();
  m_async_socket = nullptr;
  // Set by hand, because a disposed socket no longer reports its status.
  m_socket_status = SocketStatus::Closed;
}

void AsynchronousClient::AddSendPackage(const Package& package) {
  std::optional<std::vector<uint8_t>> packet = PackageProtocol::encode(package);
  if (!packet) return Debuger::Log(m_tag + "send package thread error: the package has no bytes");
  // Without a connection under way nothing is kept: the next one would drop it.
  if (m_async_socket) m_async_socket->Send(*std::move(packet));
}

std::shared_ptr<Package> AsynchronousClient::PopReceivePackage() {
  if (m_receive_pack_list.empty()) return nullptr;
  std::shared_ptr<Package> package = std::move(m_receive_pack_list.front());
  m_receive_pack_list.pop_front();
  return package;
}

void AsynchronousClient::ProcessMessage(std::shared_ptr<Package> package) {
  if (!package->m_is_invalid_pkg) return Debuger::Log(m_tag + "m_is_invalid_pkg!!!");
  m_receive_pack_list.push_back(std::move(package));
}

void AsynchronousClient::NetWorkChanged(SocketStatus status) {
  Debuger::Log(m_tag + "NetWorkChanged status!" + Engine::NameOf(status));
  m_socket_status = status;
}
