/*
 * Describes the network classes to the engine's type registry, so that they can be used by name at
 * run time. Each Describe ties C++ members to quoted names, and DescribeTransport adds the types
 * to the registry. The quoted names are what callers depend on: a C++ member can be renamed
 * without touching them. In these chains AllowsNil applies to the entry just before it, so moving
 * an entry can change which one accepts nil.
 */
#include "net/module.h"

#include "engine/values/Fields.h"
#include "net/transport/NetClient.h"
#include "net/transport/TCPConnection.h"

using Engine::Bytes;
using Engine::Pick;

// A property with a second function, such as writeIndex, can be set as well as read. Recv is
// wrapped so that absent data becomes an empty Bytes instead of an error at the call.
void NetPacket::Describe(Engine::TypeInfo<NetPacket>& type) {
  type.Constructor<>()
      .Property<&NetPacket::DataLength>("DataLength")
      .Property<&NetPacket::DataBuffer>("DataBuffer")
      .Property<&NetPacket::CompleteTime>("CompleteTime")
      .Property<&NetPacket::writeIndex, &NetPacket::SetWriteIndex>("writeIndex")
      .Property<&NetPacket::readIndex, &NetPacket::SetReadIndex>("readIndex")
      .Method<&NetPacket::Reset>("Reset")
      .Method<&NetPacket::IsRecvComplete>("IsRecvComplete")
      // Takes as much of `length` received bytes, from `index` on, as belongs to this packet. False when they are no
      // valid packet.
      .Extension<[](NetPacket& packet, const std::optional<Bytes>& data, int32_t index, int32_t length,
                    int32_t& written) { return packet.Recv(data.value_or(Bytes()), index, length, written); }>("Recv");
  // WriteBytes is registered twice under one name; the two differ in the number of arguments.
  type.Method<&NetPacket::WriteByte>("WriteByte")
      .Method<&NetPacket::WriteInt16>("WriteInt16")
      .Method<&NetPacket::WriteUInt16>("WriteUInt16")
      .Method<&NetPacket::WriteInt32>("WriteInt32")
      .Method<&NetPacket::WriteUInt32>("WriteUInt32")
      .Method<&NetPacket::WriteString>("WriteString")
      // Writes bytes as they are: all, or `length` of them from `index` on, which counts from 0.
      .Extension<[](NetPacket& packet, const Bytes& bytes) { packet.WriteBytes(bytes); }>("WriteBytes")
      .Extension<[](NetPacket& packet, const Bytes& bytes, int32_t index, int32_t length) {
        // For example, index 2 and length 3 write the third, fourth and fifth byte.
        packet.WriteBytes(bytes, index, length);
      }>("WriteBytes");
  // The reading side mirrors the writing methods above. ToString is registered twice: as a method
  // to call by name, and as the text form of the packet.
  type.Method<&NetPacket::ReadByte>("ReadByte")
      .Method<&NetPacket::ReadInt16>("ReadInt16")
      .Method<&NetPacket::ReadUInt16>("ReadUInt16")
      .Method<&NetPacket::ReadInt32>("ReadInt32")
      .Method<&NetPacket::ReadUInt32>("ReadUInt32")
      .Method<&NetPacket::ReadString>("ReadString")
      .Method<&NetPacket::ReadBytes>("ReadBytes")
      .Method<[](const Bytes& bytes, int32_t index, int32_t length) {
        // Works on the given bytes alone and uses no packet, so no read or write index moves.
        return NetPacket::Bytes2HexStr(bytes, index, length);
      }>("Bytes2HexStr")
      .Method<&NetPacket::ToString>("ToString")
      .Text<&NetPacket::ToString>();
}

// Take and Give are not described. Packets are obtained through NewPacket of a connection, and a
// pool made here serves to be passed to the constructors of several connections that share it.
void SparePackets::Describe(Engine::TypeInfo<SparePackets>& type) {
  type.Constructor<>().Property<&SparePackets::Count>("Count");
}

void BaseConnection::Describe(Engine::TypeInfo<BaseConnection>& type) {
  using B = BaseConnection;
  // No constructor is described for this class, only for the connections built on it.
  Engine::DescribeFields<&B::Type, &B::Id, &B::Host, &B::Port, &B::IPAddr, &B::ConnectTimeOut, &B::ReceiveBufferSize,
                         &B::ReceiveTimeout, &B::SendBufferSize, &B::SendTimeout>(type);
  // Nil is let through to Send, which for a TCPConnection logs the failure and returns false.
  type.Method<&B::IsConnected>("IsConnected")
      .Method<&B::Connect>("Connect")
      .Method<&B::Disconnect>("Disconnect")
      .Method<&B::Send>("Send")
      .AllowsNil()
      .Method<&B::Update>("Update");
}

void TCPConnection::Describe(Engine::TypeInfo<TCPConnection>& type) {
  using T = TCPConnection;
  // The pool may be nil, since the constructor then makes its own. Connect, Send, Update and the
  // settings come from the description of the base, so only additions are listed below.
  type.Base<BaseConnection>().Constructor<int32_t>().Constructor<int32_t, std::shared_ptr<SparePackets>>().AllowsNil();
  Engine::DescribeFields<&T::onConnected, &T::onDisconnected, &T::onReceived, &T::onLog>(type);
  type.Method<&T::IsConnecting>("IsConnecting").Method<&T::NewPacket>("NewPacket");
}

// One body serves both idle kinds, and the name is chosen by Kind: UDP gives "UDPConnection", any
// other value "KCPConnection". The type depends on a template parameter, so the word "template" is
// required before each member called with angle brackets; without it the bracket would be read as
// "less than".
template <EConnType Kind>
void IdleConnection<Kind>::Describe(Engine::TypeInfo<IdleConnection>& type) {
  type.Named(Kind == EConnType::UDP ? "UDPConnection" : "KCPConnection")
      .template Base<BaseConnection>()
      .template Constructor<int32_t>()
      .template Method<&IdleConnection::NewPacket>("NewPacket");
}

void NetClient::Describe(Engine::TypeInfo<NetClient>& type) {
  using N = NetClient;
  type.Constructor<>();
  Engine::DescribeFields<&N::onConnected, &N::onDisconnected, &N::onReceived>(type);
  // As with the connections, Send is the one method here that accepts nil.
  type.Method<&N::CreateConnection>("CreateConnection")
      .Method<&N::Connect>("Connect")
      .Method<&N::IsConnected>("IsConnected")
      .Method<&N::Send>("Send")
      .AllowsNil()
      .Method<&N::NewPacket>("NewPacket")
      .Method<&N::GetHostAndPort>("GetHostAndPort")
      .Method<&N::GetPort>("GetPort")
      .Method<&N::DisconnectAll>("DisconnectAll")
      .Method<&N::Cleanup>("Cleanup")
      .Method<&N::WaitTime>("WaitTime")
      .Method<&N::WaitUntil>("WaitUntil")
      .Method<&N::Update>("Update");
}

// BaseConnection is added ahead of the connections that name it as their base.
void DescribeTransport(Engine::ClassRegistry& registry) {
  registry.Add<EConnType>();
  registry.Add<NetPacket>();
  registry.Add<SparePackets>();
  registry.Add<BaseConnection>();
  registry.Add<TCPConnection>();
  registry.Add<UDPConnection>();
  registry.Add<KCPConnection>();
  registry.Add<NetClient>();
}
