/*
 * Builds the type information for the stage's commands, start parameters, random generator and
 * server context. Each Describe fills the TypeInfo it is given with a base, constructors and
 * members, and DescribeStageRecords hands the types to a registry. Nearly all commands go through
 * DescribeCommand, and the two casts reach it by way of DescribeCast. Members are template
 * arguments, so removing a field breaks the build here, while a new field stays out of the type
 * information until it is added to its list.
 */
#include "base/containers/JGameStream.h"
#include "fightgame/sim/Describing.h"
#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

using Engine::Vector3;

// Adds what the commands have in common, so that a caller lists only its own fields. The TypeInfo
// is returned, and further constructors can be chained to it.
template <auto... Fields, class Command>
Engine::TypeInfo<Command>& DescribeCommand(Engine::TypeInfo<Command>& type) {
  // The word `template` is needed because the type of `type` depends on Command; without it the
  // `<` would be read as a comparison.
  type.template Base<IFspCmdType>().template Constructor<>();
  return DescribeMembers<&Command::cmdenum, Fields...>(type);
}

// Holds the one field list of CmdFspSendSkill and CmdFspSendChargeSkill. A T without one of these
// fields doesn't compile, so a field that belongs to one cast only must be described in that
// cast's own Describe.
template <class T>
Engine::TypeInfo<T>& DescribeCast(Engine::TypeInfo<T>& type) {
  return DescribeCommand<&T::m_casterMt, &T::skillId, &T::targetType, &T::targetId, &T::m_startPos, &T::m_endPos,
                         &T::m_dirPos, &T::m_casterHid, &T::m_m_protectAnimaTime, &T::m_targetHid>(type);
}

}  // namespace

// Describes no constructor: through the type information this type serves as the base of the
// commands.
void IFspCmdType::Describe(Engine::TypeInfo<IFspCmdType>& type) {
  DescribeMembers<&IFspCmdType::GetCmdType>(type);
}

void CmdFspMove::Describe(Engine::TypeInfo<CmdFspMove>& type) {
  using T = CmdFspMove;
  // The constructor from a Vector3 comes in addition to the one without arguments, which
  // DescribeCommand has already added.
  DescribeCommand<&T::m_dir, &T::m_moveEnum, &T::m_isInCombat, &T::m_moveAni, &T::m_isSprint, &T::m_isShadowMove>(type)
      .Constructor<Vector3>();
}

void CmdFspLogicMove::Describe(Engine::TypeInfo<CmdFspLogicMove>& type) {
  using T = CmdFspLogicMove;
  // Ends up with three constructors: the plain one and these two, which differ in the types of
  // both arguments.
  DescribeCommand<&T::m_dir, &T::m_pos, &T::m_moveDir>(type)
      .Constructor<Vector3, float>()
      .Constructor<Vector2d, MoveEnum>();
}

void CmdFspStopMove::Describe(Engine::TypeInfo<CmdFspStopMove>& type) {
  // With an empty field list only the base, the plain constructor and cmdenum are described.
  DescribeCommand<>(type);
}

void CmdFspRotation::Describe(Engine::TypeInfo<CmdFspRotation>& type) {
  DescribeCommand<&CmdFspRotation::m_ratation, &CmdFspRotation::m_directRat>(type);
}

void CmdFspLogicRotation::Describe(Engine::TypeInfo<CmdFspLogicRotation>& type) {
  using T = CmdFspLogicRotation;
  DescribeCommand<&T::m_dir, &T::m_isMove, &T::m_direct, &T::m_needRato>(type).Constructor<Vector2d, bool, bool>();
}

void CmdFspSendSkill::Describe(Engine::TypeInfo<CmdFspSendSkill>& type) {
  DescribeCast(type).Constructor<int32_t, const CCreature*, Vector3, Vector3>();
  // A second call on the same TypeInfo adds to what DescribeCast has described. These two fields
  // stand here because the charge skill shares that list and is described without them.
  DescribeMembers<&CmdFspSendSkill::m_realSkillId, &CmdFspSendSkill::m_accelerateTime>(type);
}

void CmdFspSendChargeSkill::Describe(Engine::TypeInfo<CmdFspSendChargeSkill>& type) {
  // After the skill id and the caster come six plain floats. The compiler can't tell them apart,
  // so a change of their order in the constructor goes unnoticed here.
  DescribeCast(type).Constructor<int32_t, const CCreature*, float, float, float, float, float, float>();
}

void CmdFspLogicSendSkill::Describe(Engine::TypeInfo<CmdFspLogicSendSkill>& type) {
  using T = CmdFspLogicSendSkill;
  // The same four arguments are accepted with flat or with spatial vectors, so a caller needn't
  // convert them first.
  DescribeCommand<&T::skillId, &T::targetType, &T::targetId, &T::m_startPos, &T::m_targetPos, &T::m_dirPos>(type)
      .Constructor<int32_t, const CCreature*, Vector2d, Vector2d>()
      .Constructor<int32_t, const CCreature*, Vector3, Vector3>();
}

void CmdFspLogicCancelSkill::Describe(Engine::TypeInfo<CmdFspLogicCancelSkill>& type) {
  using T = CmdFspLogicCancelSkill;
  DescribeCommand<&T::skillId, &T::ownerType, &T::ownerId>(type).Constructor<int32_t, const CCreature*>();
}

void CmdFspBuff::Describe(Engine::TypeInfo<CmdFspBuff>& type) {
  using T = CmdFspBuff;
  DescribeCommand<&T::bAdd, &T::effectId, &T::bindType, &T::effectScale>(type);
}

void CmdFspState::Describe(Engine::TypeInfo<CmdFspState>& info) {
  DescribeCommand<&CmdFspState::bAdd, &CmdFspState::type, &CmdFspState::param>(info);
}

void CmdFspMtBaseDestory::Describe(Engine::TypeInfo<CmdFspMtBaseDestory>& type) {
  DescribeCommand<>(type);
}

void CmdFspDynamicEffect::Describe(Engine::TypeInfo<CmdFspDynamicEffect>& type) {
  using T = CmdFspDynamicEffect;
  DescribeCommand<&T::bCreate, &T::index, &T::team, &T::pos>(type);
}

void CmdFspHit::Describe(Engine::TypeInfo<CmdFspHit>& type) {
  using T = CmdFspHit;
  DescribeCommand<&T::bPlayer, &T::bPlayerAni, &T::nCreatureType, &T::hid, &T::hitMt, &T::pos, &T::monsterType>(type);
}

void CmdFspTimeline::Describe(Engine::TypeInfo<CmdFspTimeline>& type) {
  // Goes past DescribeCommand, so not even cmdenum is listed for this type, only the base and the
  // plain constructor.
  type.Base<IFspCmdType>().Constructor<>();
}

void CmdFspLife::Describe(Engine::TypeInfo<CmdFspLife>& type) {
  using T = CmdFspLife;
  DescribeCommand<&T::state, &T::realCampId, &T::monsterType, &T::coinFlyTargetEntId, &T::initDie>(type);
}

void CmdFspUIHead::Describe(Engine::TypeInfo<CmdFspUIHead>& info) {
  using T = CmdFspUIHead;
  DescribeCommand<&T::type, &T::name, &T::lv, &T::camp, &T::curHp, &T::maxHp, &T::hudType, &T::hudText,
                  &T::damagePercent, &T::isSkillDamage, &T::bShow, &T::curExp, &T::maxExp, &T::starNum, &T::stageNum,
                  &T::bTeam, &T::effectId, &T::effectBindPos, &T::exclamationActive>(info);
}

void MtCreatureInfo::Describe(Engine::TypeInfo<MtCreatureInfo>& type) {
  using T = MtCreatureInfo;
  // No command, hence no base. The list names all the fields of the struct in their order there,
  // which makes it easy to compare the two after a change.
  DescribeMembers<&T::skinId, &T::resId, &T::layer, &T::startPos, &T::startDir, &T::bodyScale, &T::dAnimaId,
                  &T::headType, &T::name, &T::headPos, &T::objId, &T::monsterType, &T::entityType, &T::blockPos,
                  &T::entHid>(type)
      .Constructor<>();
}

void FSPRandom::Describe(Engine::TypeInfo<FSPRandom>& type) {
  using T = FSPRandom;
  // The address of an overloaded function is ambiguous as a template argument, so Pick selects
  // each Range by its signature. All four are described under the one name, and a new overload
  // needs its own line.
  DescribeMembers<&T::Default, &T::Rnd>(type)
      .Constructor<>()
      .Property<&T::GetSeed, &T::SetSeed>("Seed")
      .Method<Engine::Pick<int32_t(int32_t, int32_t)>(&T::Range)>("Range")
      .Method<Engine::Pick<float(float, float)>(&T::Range)>("Range")
      .Method<Engine::Pick<int32_t(int32_t)>(&T::Range)>("Range")
      .Method<Engine::Pick<float(float)>(&T::Range)>("Range");
}

void GameParam::Describe(Engine::TypeInfo<GameParam>& type) {
  using T = GameParam;
  // Fields is left out, as it works on a Wire; callers of the type information get Read and Write,
  // which take a stream.
  DescribeMembers<&T::id, &T::mapId, &T::randSeed, &T::authId, &T::bAidifficult, &T::Read, &T::Write>(type)
      .Constructor<>();
}

void PlayerData::Describe(Engine::TypeInfo<PlayerData>& type) {
  using T = PlayerData;
  // PlayerName isn't described as a base. Its SetName and GetName are therefore listed as members
  // of PlayerData, and the raw szName doesn't appear.
  DescribeMembers<&T::userId, &T::occ, &T::nHeadIconID, &T::bRobot, &T::wCamp, &T::starNum, &T::curLevel, &T::mIndex,
                  &T::skillLv, &T::GetSize, &T::Read, &T::Write, &T::SetName, &T::GetName>(type)
      .Constructor<>()
      .Extension<[](T& player, const Engine::Bytes& name, int32_t nLen) { player.ReadName(name, nLen); }>("ReadName");
}

void PlayerDataSolo::Describe(Engine::TypeInfo<PlayerDataSolo>& type) {
  using T = PlayerDataSolo;
  // This record can only be read, so there is no Write to list, and of the name functions just
  // GetName is offered.
  DescribeMembers<&T::userId, &T::szSkinID, &T::nHeadIconID, &T::bRobot, &T::wCamp, &T::GetSize, &T::Read, &T::GetName>(
      type)
      .Constructor<>();
}

void PVPStartParam::Describe(Engine::TypeInfo<PVPStartParam>& type) {
  using T = PVPStartParam;
  // playerCount and players are separate members, and nothing here ties them together: whoever
  // fills the record through the type information has to set both.
  DescribeMembers<&T::m_isTutorial, &T::m_isReplay, &T::gameParam, &T::playerCount, &T::players, &T::Read, &T::Write>(
      type)
      .Constructor<>();
}

void GameServerContext::Describe(Engine::TypeInfo<GameServerContext>& type) {
  using T = GameServerContext;
  // No constructor is described, so the type information offers the members of an existing context
  // but no way to make one.
  DescribeMembers<&T::param, &T::random, &T::currentFrameIndex, &T::isBeignControl>(type);
}

// A Describe has no effect on the registry until its type is named in one of these lists, so a new
// command needs an entry here too.
void DescribeStageRecords(Engine::ClassRegistry& registry) {
  RegisterAll<IFspCmdType, CmdFspMove, CmdFspLogicMove, CmdFspStopMove, CmdFspRotation, CmdFspLogicRotation,
              CmdFspSendSkill, CmdFspSendChargeSkill, CmdFspLogicSendSkill, CmdFspLogicCancelSkill, CmdFspBuff,
              CmdFspState, CmdFspMtBaseDestory, CmdFspDynamicEffect, CmdFspHit, CmdFspTimeline, CmdFspLife,
              CmdFspUIHead, MtCreatureInfo>(registry);
  RegisterAll<FSPRandom, GameParam, PlayerData, PlayerDataSolo, PVPStartParam, GameServerContext>(registry);
  RegisterAll<GameServerState, CreatureProp, DState, SystemMessageKey, emSkillType, eSelect_Targe, TargetType>(
      registry);
}

}  // namespace MavoGame
