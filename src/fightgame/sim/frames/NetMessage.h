#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Dictionary.h"
#include "engine/values/EnumInfo.h"
#include "fightgame/sim/frames/Wire.h"

namespace MavoGame {

class FightStage;
class StageHost;

// The message ids under root 19.
enum class FspGameKey : uint32_t {
  FspPlayerMove = 1,
  FspPlayerSkill = 2,
  FspPlayerMoveStop = 3,
  FspPlayerCanelSkill = 5,
  FspPlayerData = 6,
  FspPlayerFrame = 7,
  FspLoadProgress = 9,
  FspControlStart = 10,
  FspGameExit = 11,
  FspRoundEnd = 12,
  FspGameEnd = 13,
  FspGameCreateRoom = 16,
  FspGameJoinRoom = 17,
  FspPlayerSelect = 18,
  FspPlayerReady = 19,
  FspGameResult = 22,
  FspPlayerReConnect = 23,
  FspPlayerRotation = 25
};

enum class NetMessageDefine : uint32_t { CLGS_MAX = 10000 };

// A frame-sync message. On the wire it is a uint16 L, then L bytes: the root id 19, the message id (both uint16) and
// the body. A class lists the fields of its body in Fields and says in OnRecv what the message does.
class NetMessage {
 public:
  static constexpr uint16_t kManagerRoot = 1, kFspRoot = 19;
  static constexpr int32_t kLengthBytes = 2, kIdBytes = 4;

  explicit NetMessage(uint32_t id) : m_uID(id) { ++s_messageId; }
  virtual ~NetMessage() = default;

  uint32_t GetMsgId() const { return m_uID; }
  virtual std::string_view ClassName() const = 0;
  virtual bool IsFspMessage() const { return false; }  // it travels in or as frames
  virtual bool NeedsControl() const { return false; }  // it is dropped until control has begun

  virtual void Fields(Wire& /*wire*/) {}
  // `stage` is null when none runs.
  virtual bool OnRecv(StageHost& /*host*/, FightStage* /*stage*/) { return true; }

  // Sets the two lengths.
  virtual void MakeMessage(Route route = Route::ToServer);
  // Writes the whole message, and tells its length.
  virtual int32_t ToByte(JGameStream& stream, Route route = Route::ToServer);
  // Reads the body; false when it is refused or short.
  bool FromByte(JGameStream& stream, Route route = Route::ToClient);
  bool HasBadNumber();  // one that no peer accepts

  void SetNeedCrypter(bool need) { m_NeedCrypter = need; }  // leaves the length out
  std::string DebugMessage() const;
  static int32_t GetMessageId() { return s_messageId; }  // how many were made

  uint16_t m_uDataLenght = 0;  // L
  int32_t m_uMsgLenght = 0;    // with the length field

  static void Describe(Engine::TypeInfo<NetMessage>& type);

 private:
  static inline std::atomic<int32_t> s_messageId = 0;

  uint32_t m_uID;
  bool m_NeedCrypter = false;
};

using NetMessages = std::vector<std::shared_ptr<NetMessage>>;

// Derive as `class FspPlayerMove : public MessageOf<FspPlayerMove, FspGameKey::FspPlayerMove, true>`.
template <class Message, FspGameKey Key, bool IsFsp>
class MessageOf : public NetMessage {
 public:
  static constexpr auto kId = static_cast<uint32_t>(Key);
  static std::shared_ptr<Message> CreateMessage() { return std::make_shared<Message>(); }

  MessageOf() : NetMessage(kId) {}
  std::string_view ClassName() const override {
    const std::string_view name = Engine::CppName<Message>();
    return name.substr(name.rfind(':') + 1);
  }
  bool IsFspMessage() const override { return IsFsp; }
};

// Factories of messages by id. The battle connection has three fixed ones; see Messages.h.
class NetManager {
 public:
  using CreateMessageEvent = std::shared_ptr<NetMessage> (*)();

  bool RegNetMessage(uint32_t id, CreateMessageEvent factory);      // false, and an error line, when the id is taken
  std::shared_ptr<NetMessage> CreateNetMessage(uint32_t id) const;  // null, and an error line, for an unknown id
  bool Knows(uint32_t id) const { return m_MsgMgr.Contains(id); }

 private:
  Engine::Dictionary<uint32_t, CreateMessageEvent> m_MsgMgr;
};

}  // namespace MavoGame
