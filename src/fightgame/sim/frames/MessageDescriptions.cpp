/*
 * Tells the engine's type registry about the frame-sync messages. The Describe of a concrete
 * message hands its member list to DescribeMessage, which adds what these classes have in common,
 * and DescribeFrameMessages registers the classes together. The lists are separate from the Fields
 * methods, so a change here leaves the bytes on the wire as they are.
 */
#include "fightgame/sim/Describing.h"
#include "fightgame/sim/frames/Messages.h"

namespace MavoGame {
namespace {

// Gives a message its base, a constructor without arguments and its own CreateMessage, then the
// listed members. Message is deduced from the argument, so callers name only the members, and the
// list may be empty.
template <auto... Members, class Message>
void DescribeMessage(Engine::TypeInfo<Message>& type) {
  type.template Base<NetMessage>().template Constructor<>();
  DescribeMembers<&Message::CreateMessage, Members...>(type);
}

}  // namespace

// The base goes to DescribeMembers directly, since DescribeMessage would make NetMessage its own
// base.
void NetMessage::Describe(Engine::TypeInfo<NetMessage>& type) {
  using T = NetMessage;
  DescribeMembers<&T::GetMsgId, &T::IsFspMessage, &T::DebugMessage, &T::GetMessageId>(type);
}

void FspPlayerMove::Describe(Engine::TypeInfo<FspPlayerMove>& type) {
  using T = FspPlayerMove;
  DescribeMessage<&T::m_thingType, &T::m_thingId, &T::m_dir, &T::m_moveEnum>(type);
}

void FspPlayerRotation::Describe(Engine::TypeInfo<FspPlayerRotation>& type) {
  using T = FspPlayerRotation;
  DescribeMessage<&T::m_thingType, &T::m_thingId, &T::m_dir, &T::m_isMove, &T::m_isDirect, &T::m_needRota>(type);
}

void FspPlayerSkill::Describe(Engine::TypeInfo<FspPlayerSkill>& type) {
  using T = FspPlayerSkill;
  DescribeMessage<&T::m_senderType, &T::m_senderId, &T::m_skillId, &T::m_targetType, &T::m_targetId, &T::m_targetPos,
                  &T::m_dirPos>(type);
}

void FspPlayerLoadingProcess::Describe(Engine::TypeInfo<FspPlayerLoadingProcess>& type) {
  using T = FspPlayerLoadingProcess;
  DescribeMessage<&T::m_thingType, &T::m_thingId, &T::m_Process>(type);
}

void FspControlStart::Describe(Engine::TypeInfo<FspControlStart>& type) {
  DescribeMessage<>(type);
}

void FspPlayerData::Describe(Engine::TypeInfo<FspPlayerData>& type) {
  DescribeMessage<&FspPlayerData::startParam, &FspPlayerData::nGameState, &FspPlayerData::nControlFrameID>(type);
}

void FspGameCreateRoom::Describe(Engine::TypeInfo<FspGameCreateRoom>& type) {
  DescribeMessage<&FspGameCreateRoom::m_roomId>(type);
}

void FspGameJoinRoom::Describe(Engine::TypeInfo<FspGameJoinRoom>& type) {
  DescribeMessage<&FspGameJoinRoom::m_roomId, &FspGameJoinRoom::m_userId>(type);
}

void FspPlayerSelect::Describe(Engine::TypeInfo<FspPlayerSelect>& type) {
  DescribeMessage<&FspPlayerSelect::m_ActorDBID, &FspPlayerSelect::m_OccuptionId, &FspPlayerSelect::GetName>(type);
}

void FspPlayerReady::Describe(Engine::TypeInfo<FspPlayerReady>& type) {
  DescribeMessage<&FspPlayerReady::nActorDBID, &FspPlayerReady::nError>(type);
}

void FspGameResult::Describe(Engine::TypeInfo<FspGameResult>& type) {
  DescribeMessage<>(type);
}

// A message with a Describe needs a place in this list as well. NetMessage, the base of the
// messages, stands first.
void DescribeFrameMessages(Engine::ClassRegistry& registry) {
  RegisterAll<NetMessage, FspPlayerMove, FspPlayerRotation, FspPlayerSkill, FspPlayerLoadingProcess, FspControlStart,
              FspPlayerData, FspGameCreateRoom, FspGameJoinRoom, FspPlayerSelect, FspPlayerReady, FspGameResult,
              FspGameKey>(registry);
}

}  // namespace MavoGame
