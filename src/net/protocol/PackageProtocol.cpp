#include "net/protocol/PackageProtocol.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/wire_format_lite.h>

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "core/cipher/Deflate.h"
#include "engine/values/Numbers.h"
#include "net/protocol/BigEndian.h"
#include "net/protocol/Framing.h"
#include "net/protocol/Messages.h"

namespace {

// What all answers of a packet may have together: a few packed bytes can stand for any number of them, and two bytes
// for a field that takes a hundred in memory.
constexpr size_t kMostBytes = 64 << 20;
constexpr int32_t kMostFields = 200'000;
constexpr int32_t kAnswerHeader = 5;

// Takes the fields of an answer, and of the messages in it, off the number that is left. False when there are more, or
// they are damaged.
bool TakeFields(std::span<const uint8_t> answer, int32_t& left) {
  using google::protobuf::internal::WireFormatLite;
  using Answer = client_netio_protocol::ClientResponse;
  google::protobuf::io::CodedInputStream input(answer.data(), static_cast<int>(answer.size()));
  while (const uint32_t tag = input.ReadTag()) {
    if (--left < 0) return false;
    const int number = WireFormatLite::GetTagFieldNumber(tag);
    const bool isMessage = WireFormatLite::GetTagWireType(tag) == WireFormatLite::WIRETYPE_LENGTH_DELIMITED &&
                           (number == Answer::kTableDomDataFieldNumber || number == Answer::kInfoFieldNumber);
    // After its length, the fields of a message follow like those around it.
    uint32_t length;
    if (!(isMessage ? input.ReadVarint32(&length) : WireFormatLite::SkipField(&input, tag))) return false;
  }
  return true;
}

void LogFailure(const char* what, const std::exception& error) {
  const auto* own = dynamic_cast<const Engine::Error*>(&error);
  Debuger::Log(std::string("[Socket]") + what + " data error:" + error.what() + ", " +
               (own ? own->MadeAt().Text() : ""));
}

// Walks the answers of a packet. The package loses them all when one is damaged.
class AnswerReader {
 public:
  AnswerReader(std::span<const uint8_t> data, Package& package) : m_data(data), m_package(package) {}

  void Read() {
    for (size_t offset = kHeaderLength; offset < m_data.size();) {
      const size_t left = m_data.size() - offset;
      const int32_t length = left < kAnswerHeader ? 0 : ReadBigEndian<int32_t>(&m_data[offset + 1]);
      if (left < kAnswerHeader || length < 0 || static_cast<size_t>(length) > left - kAnswerHeader) {
        Debuger::Log("response pacakge lenght error, datalen:" + std::to_string(length) +
                     ", total len:" + std::to_string(m_data.size()));
        return Refuse();
      }
      const bool isCompressed = m_data[offset] & 1;
      offset += kAnswerHeader;
      if (!ReadAnswer(m_data.subspan(offset, length), isCompressed)) return Refuse();
      offset += length;
    }
    if (!m_package.m_is_invalid_pkg) Refuse();
  }

 private:
  void Refuse() {
    m_package.m_is_invalid_pkg = false;
    m_package.m_response_list.clear();
  }

  // False when the remaining answers need not be read.
  bool ReadAnswer(std::span<const uint8_t> body, bool isCompressed) {
    if (!isCompressed || body.empty()) {
      Parse(body);
      return true;
    }
    try {
      const std::vector<uint8_t> answer = Core::Unpack(body, Core::Packing::Zlib, m_bytesLeft);
      m_bytesLeft -= answer.size();
      Parse(answer);
      return true;
    } catch (const Core::TooManyBytes&) {
      Debuger::LogError("[uncompress package error], ret code:-1");
      return false;
    }
  }

  void Parse(std::span<const uint8_t> body) {
    const auto response = std::make_shared<client_netio_protocol::ClientResponse>();
    // Missing required fields are tolerated and read as 0.
    if (TakeFields(body, m_fieldsLeft) && response->ParsePartialFromArray(body.data(), static_cast<int>(body.size()))) {
      m_package.m_response_list.push_back(response);
    } else {
      m_package.m_is_invalid_pkg = false;
      Debuger::Log("[decode package error]: deserialize failed,the bytes are no answer");
    }
  }

  const std::span<const uint8_t> m_data;
  Package& m_package;
  size_t m_bytesLeft = kMostBytes;
  int32_t m_fieldsLeft = kMostFields;
};

}  // namespace

std::optional<std::vector<uint8_t>> PackageProtocol::encode(const Package& package) {
  try {
    if (!package.m_request) throw Engine::NullReference("no request");
    const std::string message = WriteMessage(*package.m_request);
    const int32_t random = Engine::Random::Shared().Below(0, INT32_MAX);
    return FramePacket({reinterpret_cast<const uint8_t*>(message.data()), message.size()}, random);
  } catch (const std::exception& error) {
    LogFailure("encode", error);
    return {};
  }
}

std::shared_ptr<Package> PackageProtocol::decode(std::span<const uint8_t> data) {
  try {
    const int32_t total = data.size() < 4 ? 0 : ReadBigEndian<int32_t>(data.data());
    if (data.size() < 4 || (total > 0 && static_cast<size_t>(total) > data.size())) {
      throw Engine::FormatError("the packet ends too early");
    }
    auto package = std::make_shared<Package>();
    AnswerReader(data.first(std::max(total, 0)), *package).Read();
    return package;
  } catch (const std::exception& error) {
    LogFailure("decode", error);
    return nullptr;
  }
}
