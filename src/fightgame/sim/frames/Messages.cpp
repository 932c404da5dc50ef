/*
 * Lays out the frame-sync messages as bytes and carries out what they ask. The same Fields method
 * serves reading, writing and counting, so the order of its calls is the format, and both ends
 * must share it. On arrival a manager creates the message by its id, Fields fills it and OnRecv
 * acts: most commands are pushed to a creature of the stage, while room messages go to the
 * StageHost. Frames wrap the commands, and a replay stores them with wider numbers and a length
 * each.
 */
#include "fightgame/sim/frames/Messages.h"

#include <algorithm>
#include <cstdlib>

#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

template <class... Messages>
NetManager FactoriesOf() {
  NetManager manager;
  (manager.RegNetMessage(Messages::kId, []() -> std::shared_ptr<NetMessage> { return Messages::CreateMessage(); }),
   ...);
  return manager;
}

// Null without a stage or before control has begun, so a command that comes too early does
// nothing.
CCreature* ControlledCreature(FightStage* stage, EThingType type, int64_t uid) {
  return stage && stage->Context().isBeignControl ? stage->GetCreature(type, uid) : nullptr;
}

// The length of a direction would multiply the speed of what moves along it, so one that is clearly longer than 1
// counts as 1 long. Honest ones stay as they are, also when rounding has made them a little longer.
Vector2d DirectionOf(Vector2d sent) {
  constexpr int64_t kLongest = FixedMath::One + FixedMath::One / 64;
  const int64_t larger = std::max(std::abs(sent.x), std::abs(sent.y));
  // The larger component is tested first, so that the squares are only taken of small numbers.
  // Zero passes unchanged and still means stop.
  if (larger <= kLongest && sent.FastMagnitude() <= kLongest * kLongest) return sent;
  sent = sent / larger;  // the squares of the longest ones would overflow
  sent.Normalize();
  return sent;
}

void ShortIdFields(Wire& wire, EThingType& type, int64_t& uid) {
  wire.As<uint8_t>(type);
  wire.As<int32_t>(uid);
}

// A message of fixed size is refused when more or less is left.
void RequireRest(Wire& wire, int64_t bytes) {
  if (wire.IsReading() && wire.Rest() != bytes) wire.Reject();
}

// Reads the body of a command, and keeps the command unless it is short or has a bad number.
void ReadCommandBody(Wire& wire, std::shared_ptr<NetMessage> command, NetMessages& commands) {
  command->Fields(wire);
  // A bad number costs just this command, and the next one is read from where it ends. A short
  // body leaves the wire bad, which ends the callers' loops.
  if (!wire.TakeBadNumber() && wire.IsGood()) commands.push_back(std::move(command));
}

}  // namespace

// Both managers are built once, on the first call. A client gets commands inside an
// FspPlayerFrame, so toClient leaves them out, except for FspGameEnd. Any route but ToServer is
// answered with toClient.
const NetManager& MessagesOf(Route route) {
  static const NetManager toClient = FactoriesOf<FspPlayerData, FspPlayerFrame, FspGameEnd, FspGameCreateRoom,
                                                 FspGameJoinRoom, FspPlayerSelect, FspPlayerReady>();
  static const NetManager toServer =
      FactoriesOf<FspPlayerMove, FspPlayerSkill, FspPlayerCanelSkill, FspPlayerLoadingProcess, FspControlStart,
                  FspGameEnd, FspGameCreateRoom, FspGameJoinRoom, FspPlayerSelect, FspPlayerReady, FspPlayerReConnect,
                  FspPlayerRotation>();
  return route == Route::ToServer ? toServer : toClient;
}

std::shared_ptr<NetMessage> FspPlayerFrame::CreateFspNetMessage(uint32_t id) {
  static const NetManager commands =
      FactoriesOf<FspPlayerMove, FspPlayerSkill, FspPlayerCanelSkill, FspPlayerLoadingProcess, FspControlStart,
                  FspGameEnd, FspPlayerRotation>();
  // Asking Knows first keeps CreateNetMessage from logging an error; the readers of frames log an
  // unknown id themselves.
  return commands.Knows(id) ? commands.CreateNetMessage(id) : nullptr;
}

void FspPlayerMove::Fields(Wire& wire) {
  ShortIdFields(wire, m_thingType, m_thingId);
  wire(m_dir);
}

bool FspPlayerMove::OnRecv(StageHost&, FightStage* stage) {
  if (CCreature* mover = ControlledCreature(stage, m_thingType, m_thingId))
    mover->PushCommand(CmdFspLogicMove(DirectionOf(m_dir), m_moveEnum));
  return true;
}

void FspPlayerRotation::Fields(Wire& wire) {
  ShortIdFields(wire, m_thingType, m_thingId);
  wire(m_dir, m_isMove, m_isDirect, m_needRota);
}

bool FspPlayerRotation::OnRecv(StageHost&, FightStage* stage) {
  if (CCreature* turner = ControlledCreature(stage, m_thingType, m_thingId)) {
    // With m_needRota the turn starts from the facing that the creature has when the command runs;
    // otherwise m_dir is the new facing itself.
    const Vector2d dir = DirectionOf(m_dir);
    // Turns would add up what each of them is too long.
    const Vector2d facing = m_needRota ? DirectionOf(turner->GetDir().Rotated(dir)) : dir;
    turner->PushCommand(CmdFspLogicRotation(facing, m_isMove, m_isDirect));
  }
  return true;
}

void FspPlayerSkill::Fields(Wire& wire) {
  ShortIdFields(wire, m_senderType, m_senderId);
  wire(m_skillId);
  ShortIdFields(wire, m_targetType, m_targetId);
  wire(m_targetPos, m_dirPos);
}

bool FspPlayerSkill::OnRecv(StageHost&, FightStage* stage) {
  CCreature* sender = ControlledCreature(stage, m_senderType, m_senderId);
  if (!sender) return true;
  // An unknown skill is logged as a mistake of the tables, and a changed client would fill everybody's log with them.
  if (!stage->IsSolo() && !stage->Tables().Skill(m_skillId)) return true;
  // The target is handed on as type and id, without a look here whether it exists.
  CmdFspLogicSendSkill command(m_skillId, nullptr, m_targetPos, DirectionOf(m_dirPos));
  command.targetType = m_targetType;
  command.targetId = m_targetId;
  command.needsMeans = !stage->IsSolo();
  sender->PushCommand(command);
  return true;
}

void FspPlayerCanelSkill::Fields(Wire& wire) {
  wire.As<uint8_t>(m_ownerType);
  wire(m_ownerId, m_skillId);
}

bool FspPlayerCanelSkill::OnRecv(StageHost&, FightStage* stage) {
  if (CCreature* owner = ControlledCreature(stage, m_ownerType, m_ownerId)) {
    owner->PushCommand(CmdFspLogicCancelSkill(m_skillId, owner));
  }
  return true;
}

void FspPlayerLoadingProcess::InitMasterMsg(FightStage& stage, float progress) {
  // Set before the hero is looked up, so without one the message still tells the progress, and its
  // type and id stay as they were.
  m_Process = progress;
  const CMasterPlayer* master = stage.Players().GetMaster();
  if (!master) return;
  m_thingType = master->GetClassId();
  m_thingId = master->GetUid();
}

void FspPlayerLoadingProcess::Fields(Wire& wire) {
  wire.As<uint8_t>(m_thingType);
  wire(m_thingId, m_Process);
}

bool FspPlayerLoadingProcess::OnRecv(StageHost& host, FightStage*) {
  host.OnLoadingProgress(m_Process);
  return true;
}

bool FspControlStart::OnRecv(StageHost&, FightStage* stage) {
  if (stage) stage->BeginControl();
  return true;
}

void FspGameEnd::Fields(Wire& wire) {
  // On the other routes the message has no body, and m_bResultError keeps its default.
  if (wire.GetRoute() == Route::ToServer) wire(m_bResultError);
}

bool FspGameEnd::OnRecv(StageHost& host, FightStage*) {
  host.OnGameEnd();
  return true;
}

// Holds class names but no field values. IsEquals compares this text, so two frames with the same
// number and one move each are equal whatever the directions.
std::string FSPFrame::ToString() const {
  std::vector<std::string> names;
  for (const std::shared_ptr<NetMessage>& command : vkeys) names.emplace_back(command->ClassName());
  return "{frameId:" + Engine::ToText(frameId) + ", vkeys:[" + Engine::Join(names, ",") + "]}";
}

void FSPFrame::Fields(Wire& wire) {
  // Reading replaces count with the number sent. Writing leaves out what is beyond the limit: of
  // 300 commands, the first 255 go out.
  auto count = static_cast<uint8_t>(std::min<size_t>(vkeys.size(), UINT8_MAX));
  wire.As<uint16_t>(frameId);
  wire(count);
  for (size_t index = 0; index < count && wire.IsGood(); ++index) {
    auto id = static_cast<uint16_t>(wire.IsReading() ? 0 : vkeys[index]->GetMsgId());
    wire(id);
    if (!wire.IsReading()) {
      vkeys[index]->Fields(wire);
    } else if (const auto command = FspPlayerFrame::CreateFspNetMessage(id)) {
      // A frame carries no length per command, so the lengths are counted here from the fields.
      command->MakeMessage();
      ReadCommandBody(wire, command, vkeys);
    } else if (wire.IsGood()) {
      Engine::Log::Warning(Engine::Format("未知的消息:{0}", id));
      // Without a length the unknown body can't be skipped, so nothing after it could be read.
      wire.Reject();
    }
  }
}

void FSPFrame::WriteForReplay(JGameStream& stream) {
  Wire wire = Wire::Writing(stream, Route::Replay);
  auto count = static_cast<int32_t>(vkeys.size());
  wire(frameId, count);
  for (const std::shared_ptr<NetMessage>& command : vkeys) {
    uint32_t id = command->GetMsgId();
    // Counts m_uDataLenght for this route, so it has to come before the length is written.
    command->MakeMessage(Route::Replay);
    wire(id, command->m_uDataLenght);
    command->Fields(wire);
  }
}

bool FSPFrame::ReadForReplay(JGameStream& stream) {
  Wire wire = Wire::Reading(stream, Route::Replay);
  int32_t count = 0;
  wire(frameId, count);
  vkeys.clear();
  for (int32_t index = 0; index < count && wire.IsGood(); ++index) {
    int32_t id = 0;
    uint16_t length = 0;
    wire(id, length);
    if (const auto command = FspPlayerFrame::CreateFspNetMessage(id)) {
      // The length is only kept, not used for skipping: an unknown id ends the reading although
      // its length is on record.
      command->m_uDataLenght = length;
      ReadCommandBody(wire, command, vkeys);
    } else if (wire.IsGood()) {
      Engine::Log::Error(Engine::Format("回放数据读取出错 nMsgId:{0}", id));
      wire.Reject();
    }
  }
  return wire.IsGood();
}

void FspPlayerFrame::Fields(Wire& wire) {
  auto count = static_cast<uint16_t>(m_listframe.size());
  wire(count);
  if (wire.IsReading()) m_listframe.clear();
  // Frames are added as they are read, so a large count with few bytes behind it stops at the
  // first frame that fails.
  for (size_t index = 0; index < count && wire.IsGood(); ++index) {
    (wire.IsReading() ? m_listframe.emplace_back() : m_listframe[index]).Fields(wire);
  }
}

void FspPlayerData::Fields(Wire& wire) {
  startParam.gameParam.Fields(wire);
  wire(nGameState, nControlFrameID);
  startParam.PlayerFields(wire);
  // Asked after the fields, so that any byte left over refuses the record; the room messages
  // compare their exact size before they read.
  RequireRest(wire, 0);
}

bool FspPlayerData::OnRecv(StageHost& host, FightStage*) {
  host.OnStartRecord(*this);
  return true;
}

void FspGameCreateRoom::Fields(Wire& wire) {
  RequireRest(wire, sizeof(m_roomId));
  wire(m_roomId);
}

bool FspGameCreateRoom::OnRecv(StageHost& host, FightStage*) {
  host.OnRoomCreated(m_roomId);
  return true;
}

void FspGameJoinRoom::Fields(Wire& wire) {
  RequireRest(wire, sizeof(m_roomId) + sizeof(m_userId));
  wire(m_roomId, m_userId);
}

bool FspGameJoinRoom::OnRecv(StageHost& host, FightStage*) {
  // With the local id -5, an answer of -5 or of any positive id joins, while 0 and -7 don't. A
  // refusal returns true like a success.
  if (!IsJoined(host.GetLocalActorId())) {
    Engine::Log::Info("加入房间失败!");
    return true;
  }
  const auto select = FspPlayerSelect::CreateMessage();
  select->m_ActorDBID = host.GetLocalActorId();
  select->m_OccuptionId = 1;
  host.SendMessage(select);
  return true;
}

void FspPlayerSelect::Fields(Wire& wire) {
  wire(m_ActorDBID, m_OccuptionId);
  if (wire.GetRoute() == Route::ToClient) wire(m_szName.szName);
}

void FspPlayerReConnect::Fields(Wire& wire) {
  if (wire.GetRoute() == Route::ToServer) wire(m_nActorID, m_nCurFrameID, m_PveBattleing);
}

bool FspGameResult::OnRecv(StageHost& host, FightStage* stage) {
  // The stage is paused before the host hears of the result.
  if (stage) stage->PauseOrResume(true, false);
  host.OnGameResult();
  return true;
}

}  // namespace MavoGame
