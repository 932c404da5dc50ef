/*
 * Cuts a stream of received bytes into messages, and packs queued messages into batches of bytes.
 * On the way in, Fill appends bytes, and GenMsg calls Next until no complete message is left. Next
 * cuts one message off by its length field, deciphers its copy when asked to, and has Parse choose
 * the class by the two ids and read the fields. On the way out, MakeBuffer measures each message
 * before it writes it into the reused stream.
 */
#include "fightgame/sim/frames/SocketStreams.h"

#include <cstring>

#include "engine/device/Log.h"
#include "engine/values/Format.h"
#include "fightgame/sim/frames/Messages.h"

namespace MavoGame {
namespace {

constexpr std::string_view kBadBytes = "消息的字节处理出现了问题";

struct STREAM_KEY_XXTEA {
  static constexpr int32_t GetSize() { return 20; }

  MEncrypter::Key key{};
  uint8_t byCrc = 0, byFlag = 0;
  uint16_t wLen = 0;
};

// What follows the header, deciphered; nothing when the header's length is not that of the rest.
std::optional<Engine::Bytes> Deciphered(const Engine::Bytes& data) {
  JGameStream stream(data);
  Wire wire = Wire::Reading(stream);
  STREAM_KEY_XXTEA header;
  wire(header.key[0], header.key[1], header.key[2], header.key[3], header.byCrc, header.byFlag, header.wLen);
  // The header takes 16 + 1 + 1 + 2 = 20 bytes, so 60 bytes of data need a wLen of 40. Data
  // shorter than the header fails IsGood here, before the iterator arithmetic below could run past
  // the end.
  if (!wire.IsGood() || header.wLen != wire.Rest()) {
    Engine::Log::Warning(Engine::Format("{0}STREAM_KEY_XXTEA应读取{1}byte，实际读取{2}byte", kBadBytes, data.size(),
                                        header.wLen + STREAM_KEY_XXTEA::GetSize()));
    return std::nullopt;
  }
  Engine::Bytes rest(data.begin() + STREAM_KEY_XXTEA::GetSize(), data.end());
  MEncrypter::Encrypt(rest, header.key, false);
  return rest;
}

// Reads the two ids.
std::shared_ptr<NetMessage> ByteToNetMessage(Wire& wire) {
  uint16_t root = 0, id = 0;
  wire(root, id);
  if (root != NetMessage::kFspRoot && root != NetMessage::kManagerRoot) {
    Engine::Log::Error(Engine::Format("找不到root{0}对应的解析消息", root));
    return nullptr;
  }
  // Only root 19 has factories here. Root 1 passes the check above, but ends in the warning and
  // null like an unknown id.
  if (root == NetMessage::kFspRoot) {
    const NetManager& messages = MessagesOf(wire.GetRoute());
    if (messages.Knows(id)) return messages.CreateNetMessage(id);
    Engine::Log::Info(Engine::Format("CMD_ROOT_Fsp ByteToNetMessage subkey{0}", id));
  }
  Engine::Log::Warning(Engine::Format("未知的消息:{0}", root));
  return nullptr;
}

}  // namespace

void SocketInputStream::Fill(std::span<const uint8_t> bytes) {
  // Parsed bytes are dropped only here, so that taking many messages moves the remaining bytes
  // once.
  m_buffer.erase(m_buffer.begin(), m_buffer.begin() + std::exchange(m_Head, 0));
  m_buffer.insert(m_buffer.end(), bytes.begin(), bytes.end());
}

void SocketInputStream::GenMsg(NetMessages& list) {
  // An empty optional ends the loop; a null message inside a filled one is merely passed over.
  while (auto message = Next()) {
    if (*message) list.push_back(std::move(*message));
  }
}

std::optional<std::shared_ptr<NetMessage>> SocketInputStream::Next() {
  if (Length() < NetMessage::kLengthBytes) return std::nullopt;
  // Low byte first: the bytes 4 and 1 give 4 + 256 = 260.
  const int32_t length = m_buffer[m_Head] | m_buffer[m_Head + 1] << 8;
  if (Length() < NetMessage::kLengthBytes + length) return std::nullopt;
  const auto start = m_buffer.begin() + m_Head + NetMessage::kLengthBytes;
  // Moves on before deciphering and parsing, so that a message that fails is not met again.
  m_Head += NetMessage::kLengthBytes + length;

  std::optional<Engine::Bytes> data = Engine::Bytes(start, start + length);
  if (m_IsNeedCrypter) data = Deciphered(*data);
  // This null becomes a filled optional, which means a skipped message and not the end of the
  // data.
  return data ? Parse(std::move(*data)) : nullptr;
}

std::shared_ptr<NetMessage> SocketInputStream::Parse(Engine::Bytes data) const {
  const auto length = static_cast<uint16_t>(data.size());
  JGameStream stream(std::move(data));
  Wire wire = Wire::Reading(stream, m_route);
  const std::shared_ptr<NetMessage> message = ByteToNetMessage(wire);
  if (!message) return nullptr;
  message->m_uDataLenght = length;
  message->Fields(wire);
  if (wire.IsRejected()) {
    Engine::Log::Warning(Engine::Format("{0}{1}", kBadBytes, message->ClassName()));
    return nullptr;
  }
  // The count includes the 4 bytes of the ids and also bytes that were missing. With a length of
  // 12, fields of 10 bytes give 14, and fields of 6 give 10; both are dropped.
  if (wire.Count() != length) {
    Engine::Log::Warning(
        Engine::Format("{0}{1}应读取{2}byte，实际读取{3}byte", kBadBytes, message->ClassName(), length, wire.Count()));
    return nullptr;
  }
  return wire.TakeBadNumber() ? nullptr : message;
}

std::span<const uint8_t> SocketOutputStream::MakeBuffer(NetMessages& list) {
  m_steam.Seek(0);
  auto next = list.begin();
  for (; next != list.end(); ++next) {
    NetMessage& message = **next;
    message.MakeMessage(m_route);
    // Such a message would not fit an empty buffer either. Left in the list, it would hold up all
    // those behind it, so the erase below removes it with the written ones.
    if (message.m_uMsgLenght >= kBufferSize) {
      Engine::Log::Error(
          Engine::Format("{0} is not sent: its {1} bytes fit no batch.", message.ClassName(), message.m_uMsgLenght));
      continue;
    }
    const int32_t start = m_steam.GetOffset();
    // The batch stays below kBufferSize: after 65000 bytes a message of 534 still goes, one of 535
    // waits.
    if (start + message.m_uMsgLenght >= kBufferSize) break;
    const int32_t length = message.ToByte(m_steam, m_route), written = m_steam.GetOffset() - start;
    if (written != length) {
      Engine::Log::Error(
          Engine::Format("{0}消息时 消息长度为{1} 实际发送的消息长度却是{2}", message.GetMsgId(), length, written));
    }
  }
  list.erase(list.begin(), next);
  return std::span(*m_steam.GetBuffer()).first(m_steam.GetOffset());
}

void MEncrypter::Encrypt(std::span<uint8_t> bytes, const Key& key, bool encrypt) {
  constexpr uint32_t kDelta = 0x9E3779B9;
  const size_t count = bytes.size() / sizeof(uint32_t);
  if (count < 2) return;
  std::vector<uint32_t> words(count);
  // The words are copied out and back because the bytes need not be aligned for uint32_t.
  std::memcpy(words.data(), bytes.data(), count * sizeof(uint32_t));

  const auto mix = [&](size_t place, uint32_t sum) {
    const uint32_t before = words[(place + count - 1) % count], after = words[(place + 1) % count];
    return ((before >> 5 ^ after << 2) + (after >> 3 ^ before << 4)) ^
           ((sum ^ after) + (key[(place ^ sum >> 2) & 3] ^ before));
  };
  // Short data gets more cycles: 2 words take 32, 52 words take 7, and longer data 6.
  const auto cycles = static_cast<uint32_t>(6 + 52 / count);
  for (uint32_t cycle = 0; cycle < cycles; ++cycle) {
    if (encrypt) {
      for (size_t place = 0; place < count; ++place) words[place] += mix(place, (cycle + 1) * kDelta);
    } else {
      // Undoes the encryption in exactly the reverse order, from the last word and the last sum,
      // so that mix sees the same neighbours as it did then.
      for (size_t place = count; place-- > 0;) words[place] -= mix(place, (cycles - cycle) * kDelta);
    }
  }
  std::memcpy(bytes.data(), words.data(), count * sizeof(uint32_t));
}

}  // namespace MavoGame
