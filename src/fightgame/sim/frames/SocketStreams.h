#pragma once

#include <memory>
#include <optional>
#include <span>

#include "base/containers/JGameStream.h"
#include "fightgame/sim/frames/NetMessage.h"

// Messages to bytes and back, for both ends of the battle connection. They know no socket and no thread.
namespace MavoGame {

// Collects received bytes, in pieces of any size, and parses the messages that are complete. A message that is unknown,
// refused, too short or too long is logged and skipped whole; each body is read from its own bytes only.
class SocketInputStream {
 public:
  static constexpr int32_t DEFAULTSOCKETMAXBUFFER = 8192;  // what a client takes from its socket in one fixed step

  // `route` is the way that the bytes have come.
  explicit SocketInputStream(Route route = Route::ToClient, bool needCrypter = false)
      : m_route(route), m_IsNeedCrypter(needCrypter) {}

  void Fill(std::span<const uint8_t> bytes);
  void GenMsg(NetMessages& list);  // appends them in the order of arrival
  // Takes the next message, which is null when it is one of those that GenMsg skips. Nothing when none is complete.
  std::optional<std::shared_ptr<NetMessage>> Next();
  int32_t Length() const { return static_cast<int32_t>(m_buffer.size() - m_Head); }  // not parsed yet
  // With it, 20 bytes follow each length: a key, two unchecked bytes and the length of the rest, which is enciphered.
  void SetIsNeedCrypter(bool need) { m_IsNeedCrypter = need; }

 private:
  std::shared_ptr<NetMessage> Parse(Engine::Bytes data) const;

  Route m_route;
  bool m_IsNeedCrypter;
  Engine::Bytes m_buffer;
  size_t m_Head = 0;
};

// Writes batches of messages into one buffer, which it reuses.
class SocketOutputStream {
 public:
  static constexpr int32_t kBufferSize = 65535;

  explicit SocketOutputStream(Route route = Route::ToServer) : m_route(route) {}

  // Takes messages from the front of the list as far as they fit; the others wait in it for the next batch. The bytes
  // are good until the next call.
  std::span<const uint8_t> MakeBuffer(NetMessages& list);

 private:
  Route m_route;
  JGameStream m_steam{kBufferSize};
};

// XXTEA (Corrected Block TEA) in place, over little-endian words. Fewer than two words, and the bytes behind the last
// whole one, stay as they are.
class MEncrypter {
 public:
  using Key = std::array<uint32_t, 4>;
  static void Encrypt(std::span<uint8_t> bytes, const Key& key, bool encrypt);
};

}  // namespace MavoGame
