/*
 * Checks and opens the packets of the game, and packs answers into one packet for the way back.
 * Reading goes from the plain headers to the enciphered part and stops at the first fault, whose
 * text it returns; the request is filled only after the digest fits.
 */
#include "server/Packets.h"

#include <algorithm>

#include "base/containers/StringHelper.h"
#include "core/cipher/Deflate.h"
#include "net/protocol/BigEndian.h"
#include "net/protocol/Framing.h"
#include "net/protocol/Messages.h"

namespace {

std::string_view TextIn(std::span<const uint8_t> packet, size_t begin, size_t length) {
  return {reinterpret_cast<const char*>(packet.data()) + begin, length};
}

std::span<const uint8_t> BytesOf(const std::string& text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

}  // namespace

std::string ReadRequest(std::span<const uint8_t> sent, client_netio_protocol::ClientRequest& request) {
  std::vector<uint8_t> packet(sent.begin(), sent.end());
  const auto length = static_cast<int32_t>(packet.size());
  // The checks below read fixed offsets without testing bounds, so this one has to come first.
  if (length < kMessageStart) return "too short";
  if (ReadBigEndian<int32_t>(&packet[0]) != length) return "wrong length";
  if (TextIn(packet, 4, 4) != "SOSO" || packet[8] != 0) return "wrong outer tag";
  if (ReadBigEndian<uint32_t>(&packet[13]) != HeaderChecksum(packet)) return "wrong checksum";
  if (packet[17] != 0 || TextIn(packet, 22, 4) != "Mavo") return "wrong inner tag";
  if (packet[26] != 1) return "unknown version";
  // The inner length leaves out the first 22 bytes: a packet of 100 bytes must say 78 here.
  if (ReadBigEndian<int32_t>(&packet[18]) != length - 22) return "wrong inner length";

  // This changes the bytes in place, hence the copy above. The digest is that of the plain
  // message, so it can be compared only afterwards.
  EncipherPacket(packet);
  const std::span<const uint8_t> message = std::span(packet).subspan(kMessageStart);
  const auto digest = packet.begin() + kCipherStart;
  if (!std::ranges::equal(MavoGame::StringHelper::GetMD5(message), std::span(digest, packet.begin() + kMessageStart))) {
    return "wrong digest";
  }
  const bool isMessage = request.ParseFromArray(message.data(), static_cast<int>(message.size()));
  return isMessage ? "" : "no request";
}

std::vector<uint8_t> WriteAnswers(std::span<PackedAnswer> answers) {
  std::vector<uint8_t> packet(kHeaderLength);
  for (PackedAnswer& answer : answers) {
    const std::string message = WriteMessage(answer.message);
    const std::span<const uint8_t> plain = BytesOf(message);
    std::vector<uint8_t> body(plain.begin(), plain.end());
    if (answer.isCompressed) body = Core::Pack(plain, Core::Packing::Zlib);

    // Each answer takes a flag byte, four bytes of length and its body, so a body of 10 bytes adds
    // 15. The length is that of the body as sent, after any compression.
    packet.push_back(answer.isCompressed);
    packet.resize(packet.size() + sizeof(int32_t));
    WriteBigEndian(&packet[packet.size() - sizeof(int32_t)], static_cast<int32_t>(body.size()));
    packet.insert(packet.end(), body.begin(), body.end());
  }
  // The total includes the header and is known only now, so it goes into the space kept at the
  // front.
  WriteBigEndian(packet.data(), static_cast<int32_t>(packet.size()));
  return packet;
}
