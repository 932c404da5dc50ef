/*
 * Builds packets for the server and computes their header checksum. FramePacket fills in the outer
 * header, then the inner one with digest and message, and enciphers last, so that lengths, tags
 * and checksum stay readable.
 */
#include "net/protocol/Framing.h"

#include <zlib.h>

#include <algorithm>
#include <array>

#include "base/containers/StringHelper.h"
#include "core/cipher/RC4.h"
#include "core/cipher/Secrets.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "net/protocol/BigEndian.h"

namespace {

constexpr uint8_t kOuterTag[] = {'S', 'O', 'S', 'O'};
constexpr uint8_t kInnerTag[] = {'M', 'a', 'v', 'o'};
constexpr uint8_t kVersion = 1;
constexpr int32_t kInnerStart = 22;

// The number with which each checksum begins; the servers know it, too.
uint32_t ChecksumSeed() {
  const auto seed = Engine::ReadInt64(Secrets::Get("ciphers.packetChecksum"));
  if (!seed) throw Engine::FormatError("ciphers.packetChecksum is not a number");
  // Keeps the lowest 32 bits, so a negative number works, too: -1 becomes 0xFFFFFFFF.
  return static_cast<uint32_t>(*seed);
}

}  // namespace

std::vector<uint8_t> FramePacket(std::span<const uint8_t> message, uint32_t random) {
  // The vector starts out zeroed, which is why bytes 8 and 17 are never written.
  std::vector<uint8_t> packet(kMessageStart + message.size());
  const auto length = static_cast<int32_t>(packet.size());
  WriteBigEndian(&packet[0], length);
  std::ranges::copy(kOuterTag, &packet[4]);
  WriteBigEndian(&packet[9], random);
  // Tag and random number must be in place by now, as the checksum covers them.
  WriteBigEndian(&packet[13], HeaderChecksum(packet));

  // A message of 10 bytes makes a packet of 53, so this is 31: tag 4, version 1, MD5 16, message
  // 10.
  WriteBigEndian(&packet[18], length - kInnerStart);
  std::ranges::copy(kInnerTag, &packet[kInnerStart]);
  packet[26] = kVersion;
  std::ranges::copy(MavoGame::StringHelper::GetMD5(message), &packet[kCipherStart]);
  std::ranges::copy(message, packet.begin() + kMessageStart);
  EncipherPacket(packet);
  return packet;
}

void EncipherPacket(std::span<uint8_t> packet) {
  // The packet must have at least kCipherStart bytes; subspan doesn't check it.
  const std::span<uint8_t> hidden = packet.subspan(kCipherStart);
  std::ranges::copy(Libraries::RC4(Secrets::Get("ciphers.staticFiles")).EncryptByte(hidden), hidden.begin());
}

uint32_t HeaderChecksum(std::span<const uint8_t> packet) {
  std::array<uint8_t, 9> counted;
  std::copy_n(&packet[4], counted.size(), counted.begin());
  // The random number 0x01020304 stands in the packet as 01 02 03 04 and is counted as 04 03 02
  // 01.
  std::reverse(counted.begin() + 5, counted.end());
  // zlib inverts all bits before and after; the servers don't.
  return ~static_cast<uint32_t>(crc32(~ChecksumSeed(), counted.data(), counted.size()));
}
