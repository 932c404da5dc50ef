/*
 * Gives messages their byte form. Fields runs over a Wire that counts, writes or reads, so the
 * size and the bytes come from one description, and NetManager makes the empty messages by id.
 */
#include "fightgame/sim/frames/NetMessage.h"

#include "engine/device/Log.h"
#include "engine/values/Format.h"

namespace MavoGame {

void NetMessage::MakeMessage(Route route) {
  Wire wire = Wire::Counting(route);
  Fields(wire);
  // This length covers the ids and the body; the one below adds the length field itself.
  m_uDataLenght = static_cast<uint16_t>(kIdBytes + wire.Count());
  m_uMsgLenght = static_cast<int32_t>(kLengthBytes + kIdBytes + wire.Count());
}

int32_t NetMessage::ToByte(JGameStream& stream, Route route) {
  MakeMessage(route);
  Wire wire = Wire::Writing(stream, route);
  uint16_t root = kFspRoot;
  if (!m_NeedCrypter) wire(m_uDataLenght);
  wire(root);
  wire.As<uint16_t>(m_uID);
  Fields(wire);
  return m_uMsgLenght;
}

// Reads the body only; length, root and id must have been taken from the stream already.
bool NetMessage::FromByte(JGameStream& stream, Route route) {
  Wire wire = Wire::Reading(stream, route);
  Fields(wire);
  return wire.IsGood();
}

bool NetMessage::HasBadNumber() {
  // A counting pass visits the fields without a stream, which is enough to notice a bad number.
  Wire wire = Wire::Counting(Route::ToServer);
  Fields(wire);
  return wire.TakeBadNumber();
}

std::string NetMessage::DebugMessage() const {
  return Engine::Format("id={0} dataLength={1} messageLength={2}", m_uID, m_uDataLenght, m_uMsgLenght);
}

bool NetManager::RegNetMessage(uint32_t id, CreateMessageEvent factory) {
  if (Knows(id)) {
    Engine::Log::Error(Engine::Format("重复注册消息ID{0}", id));
    return false;
  }
  m_MsgMgr.Add(id, factory);
  return true;
}

std::shared_ptr<NetMessage> NetManager::CreateNetMessage(uint32_t id) const {
  if (Knows(id)) return m_MsgMgr.At(id)();
  Engine::Log::Error(Engine::Format("无效消息ID{0}", id));
  return nullptr;
}

}  // namespace MavoGame
