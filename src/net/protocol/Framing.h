#pragma once

#include <cstdint>
#include <span>
#include <vector>

// How the bytes of a message become a packet to the server.
//
//   0  length of the packet     17  0
//   4  "SOSO"                   18  how many bytes follow
//   8  0                        22  "Mavo"
//   9  a random number          26  version: 1
//  13  checksum of 4 to 12      27  MD5 of the message
//                               43  the message
//
// Everything from 27 on is enciphered, with the cipher restarted for each packet. The checksum takes the random number
// from its lowest byte on; the packet carries it from its highest. Answers begin with a header of the same length, of
// which only the packet's length counts for the game.

constexpr int32_t kHeaderLength = 17;  // of the outer header, which requests and answers have
constexpr int32_t kCipherStart = 27;
constexpr int32_t kMessageStart = 43;

std::vector<uint8_t> FramePacket(std::span<const uint8_t> message, uint32_t random);

// Enciphers or deciphers a packet in place.
void EncipherPacket(std::span<uint8_t> packet);
// What a packet's checksum has to be.
uint32_t HeaderChecksum(std::span<const uint8_t> packet);
