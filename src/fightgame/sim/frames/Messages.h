#pragma once

#include "fightgame/sim/frames/NetMessage.h"
#include "fightgame/sim/stage/Enumerations.h"
#include "fightgame/sim/stage/PVPStartParam.h"

// The frame-sync messages. Commands go to the server one by one and come back inside frames; one that names no creature
// of the stage does nothing. Moves, turns and skills carry only 32 bits of an id.
namespace MavoGame {

// A player wants to move his hero.
class FspPlayerMove : public MessageOf<FspPlayerMove, FspGameKey::FspPlayerMove, true> {
 public:
  bool NeedsControl() const override { return true; }
  void Fields(Wire& wire) override;
  bool OnRecv(StageHost& host, FightStage* stage) override;

  EThingType m_thingType = THINGCLASS_NONE;
  int64_t m_thingId = 0;
  Vector2d m_dir;                          // zero stops
  MoveEnum m_moveEnum = MoveEnum::eFront;  // not on the wire

  static void Describe(Engine::TypeInfo<FspPlayerMove>& type);
};

// A player wants to turn his hero.
class FspPlayerRotation : public MessageOf<FspPlayerRotation, FspGameKey::FspPlayerRotation, true> {
 public:
  bool NeedsControl() const override { return true; }
  void Fields(Wire& wire) override;
  bool OnRecv(StageHost& host, FightStage* stage) override;

  EThingType m_thingType = THINGCLASS_NONE;
  int64_t m_thingId = 0;
  Vector2d m_dir;
  bool m_isMove = false, m_isDirect = false;
  bool m_needRota = false;  // m_dir is (cosine, sine) of a turn

  static void Describe(Engine::TypeInfo<FspPlayerRotation>& type);
};

// A player wants to use a skill.
class FspPlayerSkill : public MessageOf<FspPlayerSkill, FspGameKey::FspPlayerSkill, true> {
 public:
  bool NeedsControl() const override { return true; }
  void Fields(Wire& wire) override;
  bool OnRecv(StageHost& host, FightStage* stage) override;

  EThingType m_senderType = THINGCLASS_NONE, m_targetType = THINGCLASS_NONE;
  int64_t m_senderId = 0, m_targetId = 0;
  int32_t m_skillId = 0;
  Vector2d m_targetPos, m_dirPos;

  static void Describe(Engine::TypeInfo<FspPlayerSkill>& type);
};

class FspPlayerCanelSkill : public MessageOf<FspPlayerCanelSkill, FspGameKey::FspPlayerCanelSkill, true> {
 public:
  void Fields(Wire& wire) override;
  bool OnRecv(StageHost& host, FightStage* stage) override;

  EThingType m_ownerType = THINGCLASS_NONE;
  int64_t m_ownerId = 0;
  int32_t m_skillId = 0;
};

// How far a player has loaded the fight.
class FspPlayerLoadingProcess : public MessageOf<FspPlayerLoadingProcess, FspGameKey::FspLoadProgress, true> {
 public:
  void InitMasterMsg(FightStage& stage, float progress);  // names the local hero
  void Fields(Wire& wire) override;
  bool OnRecv(StageHost& host, FightStage* stage) override;

  EThingType m_thingType = THINGCLASS_NONE;
  int64_t m_thingId = 0;
  float m_Process = 0;

  static void Describe(Engine::TypeInfo<FspPlayerLoadingProcess>& type);
};

// From a client: its scene has loaded. In a frame: all have, and control begins.
class FspControlStart : public MessageOf<FspControlStart, FspGameKey::FspControlStart, true> {
 public:
  bool OnRecv(StageHost& host, FightStage* stage) override;

  static void Describe(Engine::TypeInfo<FspControlStart>& type);
};

class FspGameEnd : public MessageOf<FspGameEnd, FspGameKey::FspGameEnd, true> {
 public:
  void Fields(Wire& wire) override;
  bool OnRecv(StageHost& host, FightStage* stage) override;

  bool m_bResultError = false;  // only on the way to the server
};

// The commands of one frame, in the order in which they run.
struct FSPFrame {
  bool IsEmpty() const { return vkeys.empty(); }
  std::string ToString() const;
  bool IsEquals(const FSPFrame* other) const { return other && ToString() == other->ToString(); }

  // Reading leaves out each command with a number that is not finite or beyond ±32768.
  void Fields(Wire& wire);
  // The record of a replay. Reading stops, and answers false, at an unknown command and at the end of the bytes.
  void WriteForReplay(JGameStream& stream);
  bool ReadForReplay(JGameStream& stream);

  int32_t frameId = 0;  // the server's number; the executor stores it under its logic frame's
  NetMessages vkeys;    // at most 255 on the wire
};

class FspPlayerFrame : public MessageOf<FspPlayerFrame, FspGameKey::FspPlayerFrame, true> {
 public:
  // A command of a frame, or null.
  static std::shared_ptr<NetMessage> CreateFspNetMessage(uint32_t id);
  void Fields(Wire& wire) override;

  std::vector<FSPFrame> m_listframe;
};

// The start record.
class FspPlayerData : public MessageOf<FspPlayerData, FspGameKey::FspPlayerData, false> {
 public:
  void Fields(Wire& wire) override;
  bool OnRecv(StageHost& host, FightStage* stage) override;

  PVPStartParam startParam;
  uint16_t nGameState = 0;  // a GameServerState
  int32_t nControlFrameID = 0;

  static void Describe(Engine::TypeInfo<FspPlayerData>& type);
};

// A player wants a room of his own; the answer has its number.
class FspGameCreateRoom : public MessageOf<FspGameCreateRoom, FspGameKey::FspGameCreateRoom, false> {
 public:
  void Fields(Wire& wire) override;
  bool OnRecv(StageHost& host, FightStage* stage) override;

  int32_t m_roomId = 0;  // 0 in the request, and when no more rooms can be had

  static void Describe(Engine::TypeInfo<FspGameCreateRoom>& type);
};

// A player wants to enter a room.
class FspGameJoinRoom : public MessageOf<FspGameJoinRoom, FspGameKey::FspGameJoinRoom, false> {
 public:
  void Fields(Wire& wire) override;
  bool OnRecv(StageHost& host, FightStage* stage) override;

  // Whether the answer lets that player in. A server refuses with 0 or any other player below it.
  bool IsJoined(int64_t player) const { return m_userId > 0 || (m_userId < 0 && m_userId == player); }

  int32_t m_roomId = 0;
  int64_t m_userId = 0;  // 0 in a refusal

  static void Describe(Engine::TypeInfo<FspGameJoinRoom>& type);
};

// A player has chosen his hero.
class FspPlayerSelect : public MessageOf<FspPlayerSelect, FspGameKey::FspPlayerSelect, false> {
 public:
  void Fields(Wire& wire) override;
  std::string GetName() const { return m_szName.GetName(); }

  int32_t m_ActorDBID = 0, m_OccuptionId = 0;
  PlayerName m_szName;  // only on the way to the client

  static void Describe(Engine::TypeInfo<FspPlayerSelect>& type);
};

// A player is ready for the fight.
class FspPlayerReady : public MessageOf<FspPlayerReady, FspGameKey::FspPlayerReady, false> {
 public:
  void Fields(Wire& wire) override { wire(nActorDBID, nError); }

  int32_t nActorDBID = 0, nError = 0;

  static void Describe(Engine::TypeInfo<FspPlayerReady>& type);
};

class FspPlayerReConnect : public MessageOf<FspPlayerReConnect, FspGameKey::FspPlayerReConnect, false> {
 public:
  void Fields(Wire& wire) override;

  uint32_t m_nActorID = 0;
  int32_t m_nCurFrameID = 0;  // the newest server frame that the client has
  bool m_PveBattleing = false;
};

// It has no bytes at all, not even a length.
class FspGameResult : public MessageOf<FspGameResult, FspGameKey::FspGameResult, false> {
 public:
  void Fields(Wire& wire) override { wire.Reject(); }
  void MakeMessage(Route) override {}
  int32_t ToByte(JGameStream&, Route) override { return 0; }
  bool OnRecv(StageHost& host, FightStage* stage) override;

  static void Describe(Engine::TypeInfo<FspGameResult>& type);
};

// The messages that can stand on their own on that route.
const NetManager& MessagesOf(Route route);

}  // namespace MavoGame
