#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "net/protocol/NetReq.h"

namespace client_netio_protocol {
class ClientRequest;
}

// What lies in one packet: a request on its way out, or the answers that came in.
//
// With each request travel two JSON documents that the server keeps: the common header and the player's extra
// information. The first on a connection of NetSocketProtocol carries them whole; from then on only members that have
// changed are sent, also over a NetSocket. Each has a version, by which the server knows whether a difference fits what
// it has.
class Package {
 public:
  Package() = default;
  explicit Package(NetReq& request) { ParseNetReq(request); }
  // A shared package that the next call overwrites.
  static Package& GetTemporary(NetReq& request);
  void ParseNetReq(NetReq& request);

  // The next request carries it whole.
  static void SetSendFullCommonHeader();
  static void SetSendFullExtraInfo();
  static void ClearRequestCaches();

  bool m_is_invalid_pkg = true;  // true for one that can be used, whatever its name says
  std::shared_ptr<client_netio_protocol::ClientRequest> m_request;
  NetReq::Responses m_response_list;  // nil in one that cannot be used
  int64_t m_receive_time = 0;         // Unix milliseconds; 0 in the packages of a NetSocket
  double m_receivedAt = 0;            // the same moment in real time

  static void Describe(Engine::TypeInfo<Package>& type);

 private:
  void FillExtraInfo(bool isWhole);
  void FillCommonHeader(NetReq& request, bool isWhole);
};
