#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "net/transport/NetPacket.h"

// The kinds of connections. Only TCP works.
enum class EConnType : int32_t { TCP = 100, UDP = 200, KCP = 300 };

// A connection to one endpoint of a server. Always held by a shared_ptr, because callbacks get it.
class BaseConnection : public std::enable_shared_from_this<BaseConnection> {
 public:
  BaseConnection(EConnType type, int32_t id) : Type(type), Id(id) {}
  virtual ~BaseConnection() = default;

  virtual bool IsConnected() const = 0;
  // Begins to connect. False when the endpoint is invalid, or the one that it leads to already.
  virtual bool Connect(const std::string& host, int32_t port) = 0;
  virtual void Disconnect() = 0;
  // Takes the packet's bytes: what the caller keeps is an empty packet. False when it is not connected, or the packet
  // is empty.
  virtual bool Send(std::shared_ptr<NetPacket> packet) = 0;
  // Delivers what has arrived. NetClient calls it for its own connections; call it in each frame for others.
  virtual void Update() = 0;
  // Whether more has arrived than Update has delivered so far.
  virtual bool HasUnread() const { return false; }

  // Null when it is of another kind.
  template <class Kind>
  std::shared_ptr<Kind> As() {
    return std::dynamic_pointer_cast<Kind>(shared_from_this());
  }

  const EConnType Type;
  const int32_t Id;
  std::string Host;  // empty until it connects
  int32_t Port = 0;
  std::string IPAddr;             // the scripts' own
  int32_t ConnectTimeOut = 5000;  // milliseconds for each address of the host
  int32_t ReceiveBufferSize = 1 << 20;
  int32_t ReceiveTimeout = 0;  // without effect: only what is there is read
  int32_t SendBufferSize = 1 << 20;
  int32_t SendTimeout = 0;  // milliseconds; 0 is the system's own

  static void Describe(Engine::TypeInfo<BaseConnection>& type);
};

// Connection kinds that are declared but not used yet: they do nothing.
template <EConnType Kind>
class IdleConnection : public BaseConnection {
 public:
  explicit IdleConnection(int32_t id) : BaseConnection(Kind, id) {}
  bool IsConnected() const override { return false; }
  bool Connect(const std::string&, int32_t) override { return false; }
  void Disconnect() override {}
  bool Send(std::shared_ptr<NetPacket>) override { return false; }
  void Update() override {}
  std::shared_ptr<NetPacket> NewPacket() { return nullptr; }

  static void Describe(Engine::TypeInfo<IdleConnection>& type);
};
using UDPConnection = IdleConnection<EConnType::UDP>;
using KCPConnection = IdleConnection<EConnType::KCP>;
