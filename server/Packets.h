#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "net/protocol/client_netio_protocol.pb.h"

// The server's side of the game's packets (net/protocol/Framing.h).

// Reads a whole packet. The result says what is wrong with it; empty when all is well.
std::string ReadRequest(std::span<const uint8_t> packet, client_netio_protocol::ClientRequest& request);

struct PackedAnswer {
  client_netio_protocol::ClientResponse message;
  bool isCompressed = false;
  size_t bytes = 0;  // how much it takes until it is sent
};
std::vector<uint8_t> WriteAnswers(std::span<PackedAnswer> answers);
