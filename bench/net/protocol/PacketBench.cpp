/*
 * Measures what the protocol layer adds to the libraries under it, for one request packed and one
 * answer unpacked. MakeRequest and MakeAnswer build both messages once, before the measurement.
 * One side then runs them through PackageProtocol, the other through PackPlain and UnpackPlain,
 * which call the digest, cipher, checksum, inflation and message parsing directly.
 */
#include <nettle/arcfour.h>
#include <nettle/md5.h>
#include <zlib.h>

#include <string>

#include "core/cipher/Deflate.h"
#include "core/cipher/Secrets.h"
#include "net/protocol/BigEndian.h"
#include "net/protocol/Framing.h"
#include "net/protocol/Messages.h"
#include "net/protocol/PackageProtocol.h"
#include "support/Compare.h"

namespace {

using client_netio_protocol::ClientRequest;
using client_netio_protocol::ClientResponse;
using Bytes = std::vector<uint8_t>;

// One packet is over too quickly to time well, so each measurement takes this many.
constexpr int kPackets = 200;

// A command with parameters and changed facts, 1 KB in all.
std::shared_ptr<ClientRequest> MakeRequest() {
  const auto request = std::make_shared<ClientRequest>();
  request->set_seq(1234);
  request->set_time(1700000000);
  request->set_uid(1001);
  request->set_common_header(R"({"ip":"127.0.0.1","net_name":"sample"})");
  client_netio_protocol::RequestData& data = *request->add_request_list();
  data.set_service_type(client_netio_protocol::CLIENT__COMMAND_REQ);
  data.set_cmd("mail_read");
  // Each id follows from the length so far: "1000," is 5 long, so the next is 1000 + 5 * 7 = 1035.
  // The list ends with a comma, which the closing 0 below makes valid JSON.
  std::string ids;
  while (request->ByteSizeLong() + ids.size() < 1000) ids += std::to_string(1000 + ids.size() * 7) + ",";
  data.set_request(R"({"cmd":"mail_read","param":{"ids":[)" + ids + "0]}}");
  return request;
}

// An answer with a table of 10 KB, compressed as the server does it.
Bytes MakeAnswer() {
  std::string table = "[";
  for (int id = 1; table.size() < 10'000; ++id) {
    table += R"({"id":)" + std::to_string(id * 37) + R"(,"level":)" + std::to_string(id % 60) + R"(,"name":"hero_)" +
             std::to_string(id) + R"("},)";
  }
  ClientResponse response;
  response.set_service_type(client_netio_protocol::CLIENT__COMMAND_RSP);
  client_netio_protocol::TableDomData& data = *response.add_table_dom_data();
  data.set_table_name("hero");
  // Every row ends with a comma, so an empty object closes the array.
  data.set_dom_data(table + "{}]");
  const std::string message = WriteMessage(response);
  const Bytes body =
      Core::Pack({reinterpret_cast<const uint8_t*>(message.data()), message.size()}, Core::Packing::Zlib);

  // After the header come one byte and the body's length in four, hence the 5. The vector starts
  // as zeros, so header bytes not written below stay 0.
  Bytes packet(kHeaderLength + 5);
  packet[kHeaderLength] = 1;
  WriteBigEndian(&packet[kHeaderLength + 1], static_cast<int32_t>(body.size()));
  packet.insert(packet.end(), body.begin(), body.end());
  // The length at the front counts the whole packet, header included, so it can be written only
  // once the body is in.
  WriteBigEndian(&packet[0], static_cast<int32_t>(packet.size()));
  return packet;
}

void PackPlain(const ClientRequest& request, const std::string& key) {
  std::string message = request.SerializeAsString();
  md5_ctx digest;
  uint8_t result[MD5_DIGEST_SIZE];
  md5_init(&digest);
  // The digest is taken of the plain message, so it must come before the encryption, which
  // overwrites the message in place.
  md5_update(&digest, message.size(), reinterpret_cast<const uint8_t*>(message.data()));
  md5_digest(&digest, sizeof result, result);
  arcfour_ctx cipher;
  arcfour_set_key(&cipher, key.size(), reinterpret_cast<const uint8_t*>(key.data()));
  // The message below goes on with the same key stream where the digest left it, so the two calls
  // cannot change places.
  arcfour_crypt(&cipher, sizeof result, result, result);
  auto* bytes = reinterpret_cast<uint8_t*>(message.data());
  arcfour_crypt(&cipher, message.size(), bytes, bytes);
  benchmark::DoNotOptimize(crc32(1, result, 9));
  benchmark::DoNotOptimize(message);
}

void UnpackPlain(const Bytes& packet, Bytes& buffer) {
  // Goes in as the room in the buffer and comes out as the length of the unpacked message, which
  // the parser needs.
  uLongf size = buffer.size();
  uncompress(buffer.data(), &size, &packet[kHeaderLength + 5], packet.size() - kHeaderLength - 5);
  ClientResponse response;
  benchmark::DoNotOptimize(response.ParseFromArray(buffer.data(), static_cast<int>(size)));
}

// One request out and one answer in, beside the libraries' digest, cipher, unpacking and messages.
void Packet_RequestAndAnswer(benchmark::State& state) {
  // Loaded before the key is asked for, and outside the measurement.
  Secrets::Load("content");
  const std::string key = Secrets::Get("ciphers.staticFiles");
  Package package;
  package.m_request = MakeRequest();
  const Bytes answer = MakeAnswer();
  // One buffer for all answers, far larger than the 10 KB table, so that this side does not
  // allocate room for each packet.
  Bytes buffer(512'000);
  Compare(
      state, "times_libraries",
      [&] {
        for (int i = 0; i < kPackets; ++i) {
          benchmark::DoNotOptimize(PackageProtocol::encode(package));
          benchmark::DoNotOptimize(PackageProtocol::decode(answer));
        }
      },
      [&] {
        for (int i = 0; i < kPackets; ++i) {
          PackPlain(*package.m_request, key);
          UnpackPlain(answer, buffer);
        }
      });
}
BENCHMARK(Packet_RequestAndAnswer)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
