/*
 * Makes the older connection and its status available to scripts. DescribeLegacy adds both to the
 * registry, and Describe lists the members of NetSocket.
 */
#include "net/module.h"

#include "engine/values/TypeInfo.h"
#include "net/legacy/NetSocket.h"

void NetSocket::Describe(Engine::TypeInfo<NetSocket>& type) {
  using N = NetSocket;
  // Scripts use the quoted names, so changing one breaks them. Host and Port are bound to getters
  // only; scripts change the endpoint through SetConnectHostAndPort or Connect.
  type.Constructor<const std::string&, std::shared_ptr<NetSocketHeartbeat>>()
      .Property<&N::Host>("Host")
      .Property<&N::Port>("Port")
      .Method<&N::Init>("Init")
      .Method<&N::UnInit>("UnInit")
      .Method<&N::Connect>("Connect")
      .Method<&N::Reconnect>("Reconnect")
      .Method<&N::Disconnect>("Disconnect")
      .Method<&N::OnUpdate>("OnUpdate")
      .Method<&N::IsConnected>("IsConnected")
      .Method<&N::AddPackage>("AddPackage")
      .Method<&N::RemovePackage>("RemovePackage")
      .Method<&N::SetNetStatusEventCallback>("SetNetStatusEventCallback")
      .Method<&N::SetNetConnectEventCallback>("SetNetConnectEventCallback")
      .Method<&N::SetPackageReceiveCallback>("SetPackageReceiveCallback")
      .Method<&N::SetConnectHostAndPort>("SetConnectHostAndPort");
}

void DescribeLegacy(Engine::ClassRegistry& registry) {
  registry.Add<SocketStatus>();
  registry.Add<NetSocket>();
}
