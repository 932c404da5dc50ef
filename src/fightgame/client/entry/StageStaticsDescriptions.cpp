/*
 * Describes the fight's static managers, and the client side of four messages, to a class
 * registry, so that scripts can reach them by name. DescribeStageStatics is the way in: it
 * registers the seven managers, whose Describe methods stand above it, and then extends the
 * message types. Managers that keep things under ids share DescribeRegistry, which hands the same
 * TypeInfo back so that each can chain its own methods. The quoted names are what a member is
 * described under, so they have to stay as they are when a C++ function is renamed.
 */
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/sim/Describing.h"
#include "framework/runtime/stage/SceneMgr.h"

namespace MavoGame {
namespace {

// T must have static members Get, Add, Remove and CleanUp, each without overloads, because each is
// passed as a template argument by its bare name. The result is the TypeInfo that came in, so a
// caller goes on chaining on it.
template <class T>
Engine::TypeInfo<T>& DescribeRegistry(Engine::TypeInfo<T>& type) {
  // The thing of that id; nil when there is none.
  return type
      .template Method<T::Get>("Get")
      // Makes a thing known under an id. One that enters the map is known already, and an id that is taken keeps its
      // thing.
      .template Method<T::Add>("Add")
      // Takes the thing of that id out, and ends its view.
      .template Method<T::Remove>("Remove")
      // Takes all things out, and ends their views.
      .template Method<T::CleanUp>("CleanUp");
}

// Hands the message to the running server manager and passes its answer back to the script. Being
// a template, it settles which Receive is called at compile time, once for each message type.
template <class Message>
bool ReceiveFromScript(Message& message) {
  return GameServerManager::Instance()->Receive(message);
}

// Fills the message from the current stage and the progress of the map load. Without a stage the
// message stays as it was, and SceneMgr is not asked for.
void InitMasterMsgFromScript(FspPlayerLoadingProcess& message) {
  FightStage* stage = GameServerManager::Instance()->Stage();
  if (stage) message.InitMasterMsg(*stage, SceneMgr::Required().GetMapLoadProcess().fPercent);
}

// The messages that scripts apply themselves. That needs the client, so the simulation cannot describe it.
template <class Message>
void DescribeOnRecv(Engine::TypeInfo<Message>& type) {
  // The template argument is a function made for this very message type, so "OnRecv" needs no cast
  // or lookup of the type when a script calls it.
  type.template Extension<&ReceiveFromScript<Message>>("OnRecv");
  // InitMasterMsgFromScript takes a FspPlayerLoadingProcess, so this branch is dropped at compile
  // time for the other three messages.
  if constexpr (std::is_same_v<Message, FspPlayerLoadingProcess>) {
    type.template Extension<&InitMasterMsgFromScript>("InitMasterMsg");
  }
}

}  // namespace

// Members that need nothing special go through DescribeMembers. The chain below holds those with
// default arguments, a given name or a special kind. Keep each Defaults directly behind the Method
// it belongs to.
void GameServerManager::Describe(Engine::TypeInfo<GameServerManager>& type) {
  using T = GameServerManager;
  DescribeMembers<&T::m_bPve, &T::m_speedUpInLoading, &T::InitServerLogic, &T::FixedUpdate, &T::Start, &T::StartSLG,
                  &T::Stop, &T::ReleaseGame, &T::EnterFrame, &T::IsPause, &T::AddServerFrameMsg, &T::SendMessage,
                  &T::StateHash, &T::GetBattleRoomID, &T::SetRandSeed, &T::SetGameInitState, &T::GetGameInitState,
                  &T::SetControlFrameID, &T::GetControlFrameID, &T::SetSycOk, &T::IsSycOk, &T::SetTestScenceID,
                  &T::GetTestScenID, &T::GetReplayFrames, &T::SetReplayFrames, &T::SetReplayLockedFrame>(type)
      .Method<&T::PauseOrResume>("PauseOrResume")
      .Defaults(false)
      .Method<&T::GetRand>("GetRand")
      .Defaults(0)
      // Has no effect.
      .Extension<[](T&) {}>("ClearPreFrameMsg")
      .State<&T::OnFrameDone>("OnFrameDone")
      .Property<&T::IsRunning>("IsRunning")
      .Property<&T::IsEndedByServer>("IsEndedByServer")
      .Property<&T::Context>("Context")
      .Property<&T::Instance>("Instance");
}

// Inside the class an unqualified &Get is valid for a static member alone, so making one of these
// three an instance method breaks the build here.
void CMapMgr::Describe(Engine::TypeInfo<CMapMgr>& type) {
  DescribeMembers<&Get, &EnterFrame, &Destroy>(type);
}

// These are static methods, so &AddExp and plain Create mean the same kind of function pointer;
// the two spellings have no difference in effect.
void CPlayerMgr::Describe(Engine::TypeInfo<CPlayerMgr>& type) {
  DescribeRegistry(type)
      .Method<&AddExp>("AddExp")
      .Method<Create>("Create")
      .Method<CreateMaster>("CreateMaster")
      .Method<GetMaster>("GetMaster")
      .Method<GetAllPlayers>("GetAllPlayers")
      .Method<GetPlayerByIndex>("GetPlayerByIndex")
      .Method<GetMaxTauntPlayer>("GetMaxTauntPlayer")
      .Method<GetAllPlayerCenterPos>("GetAllPlayerCenterPos")
      .Method<ChangeFollow>("ChangeFollow")
      .Method<StopPlayerAction>("StopPlayerAction")
      .Method<PausePlayerAi>("PausePlayerAi")
      .Method<GetFollowVecBySkinId>("GetFollowVecBySkinId")
      .Method<GetToFollowDisBySkinId>("GetToFollowDisBySkinId");
}

// Get, Add, Remove and CleanUp come from DescribeRegistry. What follows is particular to monsters:
// making and selecting them, and asking whether one exists by various keys.
void CMonsterMgr::Describe(Engine::TypeInfo<CMonsterMgr>& type) {
  DescribeRegistry(type)
      .Method<&Create>("Create")
      .Method<&GetSelectedMonster>("GetSelectedMonster")
      .Method<GenerateUid>("GenerateUid")
      .Method<GetMonstersDic>("GetMonstersDic")
      .Method<GetBoss>("GetBoss")
      .Method<GetMonster>("GetMonster")
      .Method<GetMonsters>("GetMonsters")
      .Method<IsExistMonster>("IsExistMonster")
      .Method<IsExistOilDrun>("IsExistOilDrun")
      .Method<IsExistTreasureChest>("IsExistTreasureChest")
      .Method<IsExistMonsterByUId>("IsExistMonsterByUId")
      .Method<IsExistMonsterByCamp>("IsExistMonsterByCamp")
      .Method<IsExistMonsterByGroupId>("IsExistMonsterByGroupId")
      .Method<IsExistMonsterByShotId>("IsExistMonsterByShotId")
      .Method<IsExistMonsterByMonsterId>("IsExistMonsterByMonsterId")
      .Method<PauseMonsterAiByType>("PauseMonsterAiByType")
      .Method<PauseMonsterAiByShot>("PauseMonsterAiByShot")
      .Method<SetBorn>("SetBorn")
      .Method<SetDoorOpen>("SetDoorOpen")
      .Method<SetSelectMonster>("SetSelectMonster");
}

void CMapAreaObjMgr::Describe(Engine::TypeInfo<CMapAreaObjMgr>& type) {
  DescribeRegistry(type)
      .Method<&Create>("Create")
      .Method<GenerateUid>("GenerateUid")
      .Method<GetAreaObjDic>("GetAreaObjDic")
      .Method<GetByDataType>("GetByDataType")
      .Method<IsExistMapAreaObj>("IsExistMapAreaObj")
      .Method<IsExistShowMapAreaObj>("IsExistShowMapAreaObj");
}

void CSkillObjectMgr::Describe(Engine::TypeInfo<CSkillObjectMgr>& type) {
  DescribeRegistry(type).Method<GetSkillObjectList>("GetSkillObjectList").Method<GetEnemySkillObj>("GetEnemySkillObj");
}

// Does not use DescribeRegistry, since its methods are called AddThing, RemoveThing and GetThing.
// GetCreature has two overloads, so Pick names the signature of each. Both go under one name and
// differ in their number of arguments: two for (int32_t, int64_t), one for (int64_t).
void CThingMgr::Describe(Engine::TypeInfo<CThingMgr>& type) {
  type.Method<&AddThing>("AddThing")
      .Method<RemoveThing>("RemoveThing")
      .Method<GetThing>("GetThing")
      .Method<CleanUp>("CleanUp")
      .Method<Engine::Pick<CCreature*(int32_t, int64_t)>(&GetCreature)>("GetCreature")
      .Method<Engine::Pick<CCreature*(int64_t)>(&GetCreature)>("GetCreature");
}

void DescribeStageStatics(Engine::ClassRegistry& registry) {
  RegisterAll<GameServerManager, CMapMgr, CPlayerMgr, CMonsterMgr, CMapAreaObjMgr, CSkillObjectMgr, CThingMgr>(
      registry);
  // DescribeOnRecv is a template without arguments here; the parameter type of Extend for this
  // message selects the right instance.
  registry.Extend<FspPlayerData>(DescribeOnRecv);
  registry.Extend<FspControlStart>(DescribeOnRecv);
  registry.Extend<FspGameResult>(DescribeOnRecv);
  registry.Extend<FspPlayerLoadingProcess>(DescribeOnRecv);
}

}  // namespace MavoGame
