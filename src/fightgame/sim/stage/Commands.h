#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/math/Vector2d.h"
#include "fightgame/sim/stage/Enumerations.h"

// The command records. A thing hands view records to its view's DoCmd; messages hand the logic records, which have
// "Logic" in their name, to a creature's PushCommand. View vectors are in scene units, Vector2d in map units.
//
// The simulation knows no entities, so it leaves every handle 0: a view fills them in from the views in the record.
namespace MavoGame {

class CCreature;
class ThingView;

// What creatures and their views are told to do.
enum class CmdFspEnum {
  eFspIdle,
  eFspMove,
  eFspStopMove,
  eFspRotation,
  eFspSendSkill,
  FspSendChargeSkill,
  eFspCancelSkill,
  eFspTaunt,
  eFspTeleport,
  eBuff,
  eState,
  eMtBaseDestory,
  eDynamicEffect,
  eHit,
  eSkillAnimaPriority,
  eSkillHookBind,
  eTimeline,
  eLife,
  eUIHead,
  eSceneCamera,
  eDataCloud
};

// The states that a creature's view is told. Only AlphaToHalf, AlphaToHide, Show and Faint change what is seen.
enum class eMTShowState { None, AlphaToHalf, AlphaToHide, LimitMove, Silence, Show, SealFlag, InCombat, OnHit, Faint };

// What a text over a creature says, and so how it looks. The words for a stun, silence and a head shot aren't shown.
enum class eHUDType {
  NONE,
  FIGHT_ADDBLOOD,
  FIGHT_HARM,
  HERO_ONHIT,
  ENEMY_ONHIT,
  ENEMY_ONCRIT,
  ENEMY_DIZZY,
  ENEMY_SLIENT,
  ENEMY_HEADSHOOT,
  HERO_EXP,
  HERO_GET_ITEM,
  HERO_LEVEL_UP,
  Max
};

// Base of what creatures and their views are told to do.
struct IFspCmdType {
  virtual ~IFspCmdType() = default;
  virtual CmdFspEnum GetCmdType() const = 0;

  static void Describe(Engine::TypeInfo<IFspCmdType>& type);
};

template <CmdFspEnum Kind>
struct CommandOfKind : IFspCmdType {
  CmdFspEnum GetCmdType() const override { return cmdenum; }

  CmdFspEnum cmdenum = Kind;
};

// Shows that a creature walks.
struct CmdFspMove : CommandOfKind<CmdFspEnum::eFspMove> {
  CmdFspMove() = default;
  explicit CmdFspMove(Engine::Vector3 dir) : m_dir(dir) {}

  Engine::Vector3 m_dir;
  MoveEnum m_moveEnum = MoveEnum::eFront;
  bool m_isInCombat = false;
  bool m_moveAni = true;
  bool m_isSprint = false;
  bool m_isShadowMove = false;

  static void Describe(Engine::TypeInfo<CmdFspMove>& type);
};

// A direction of zero stops the creature.
struct CmdFspLogicMove : CommandOfKind<CmdFspEnum::eFspMove> {
  CmdFspLogicMove() = default;
  // `angle` only chooses the run animation: the degrees of `dir` from the facing, clockwise, 0 to 360.
  CmdFspLogicMove(Engine::Vector3 dir, float angle);
  CmdFspLogicMove(Vector2d dir, MoveEnum moveDir) : m_dir(dir), m_moveDir(moveDir) {}

  Vector2d m_dir;
  // With both coordinates above 0 it is the destination, and replaces m_dir. SendMoveMessage doesn't send it.
  Vector2d m_pos;
  MoveEnum m_moveDir = MoveEnum::eFront;

  static void Describe(Engine::TypeInfo<CmdFspLogicMove>& type);
};

// Shows that a creature stands still.
struct CmdFspStopMove : CommandOfKind<CmdFspEnum::eFspStopMove> {
  static void Describe(Engine::TypeInfo<CmdFspStopMove>& type);
};

// Turns a creature's model.
struct CmdFspRotation : CommandOfKind<CmdFspEnum::eFspRotation> {
  Engine::Vector3 m_ratation;  // the direction to face
  bool m_directRat = false;    // at once

  static void Describe(Engine::TypeInfo<CmdFspRotation>& type);
};

// Turns a creature.
struct CmdFspLogicRotation : CommandOfKind<CmdFspEnum::eFspRotation> {
  CmdFspLogicRotation() = default;
  CmdFspLogicRotation(Vector2d dir, bool isMove, bool direct) : m_dir(dir), m_isMove(isMove), m_direct(direct) {}

  Vector2d m_dir;
  bool m_isMove = false;
  bool m_direct = false;
  // m_dir is (cosine, sine) of a turn from the current facing. Only SendRotationMessage heeds it.
  bool m_needRato = false;

  static void Describe(Engine::TypeInfo<CmdFspLogicRotation>& type);
};

// What the records of a cast and of its charge effect share.
template <CmdFspEnum Kind>
struct CastCommand : CommandOfKind<Kind> {
  std::shared_ptr<ThingView> m_casterMt;
  int32_t skillId = 0;
  EThingType targetType = THINGCLASS_NONE;
  int64_t targetId = 0;
  Engine::Vector3 m_startPos, m_endPos, m_dirPos;
  int32_t m_casterHid = 0;
  float m_m_protectAnimaTime = 0;  // nothing reads it
  int32_t m_targetHid = 0;
};

// skillId is the skill's ShowId.
struct CmdFspSendSkill : CastCommand<CmdFspEnum::eFspSendSkill> {
  CmdFspSendSkill() = default;
  CmdFspSendSkill(int32_t id, const CCreature* target, Engine::Vector3 startPos, Engine::Vector3 dir);

  int32_t m_realSkillId = 0;     // the key of the skill table
  int32_t m_accelerateTime = 0;  // per mille; 0 leaves the times of the steps as they are

  static void Describe(Engine::TypeInfo<CmdFspSendSkill>& type);
};

// Shows the effect that a skill's row names in ChargeShowId.
struct CmdFspSendChargeSkill : CastCommand<CmdFspEnum::FspSendChargeSkill> {
  CmdFspSendChargeSkill() = default;
  CmdFspSendChargeSkill(int32_t id, const CCreature* /*target*/, float x, float y, float z, float dirX, float dirY,
                        float dirZ);

  static void Describe(Engine::TypeInfo<CmdFspSendChargeSkill>& type);
};

// Has a creature use a skill.
struct CmdFspLogicSendSkill : CommandOfKind<CmdFspEnum::eFspSendSkill> {
  CmdFspLogicSendSkill() = default;
  CmdFspLogicSendSkill(int32_t id, const CCreature* target, Vector2d pos, Vector2d dir);
  CmdFspLogicSendSkill(int32_t id, const CCreature* target, Engine::Vector3 pos, Engine::Vector3 dir)
      : CmdFspLogicSendSkill(id, target, Vector2d(pos), Vector2d(dir)) {}

  int32_t skillId = 0;
  EThingType targetType = THINGCLASS_NONE;
  int64_t targetId = 0;
  Vector2d m_startPos;  // zero is at the creature; SendUseSkillMessage doesn't send it
  Vector2d m_targetPos, m_dirPos;
  bool needsMeans = false;  // another player's computer may have sent it: see CPlayer::HasMeansFor

  static void Describe(Engine::TypeInfo<CmdFspLogicSendSkill>& type);
};

// Has no effect: a creature goes on with its skill.
struct CmdFspLogicCancelSkill : CommandOfKind<CmdFspEnum::eFspCancelSkill> {
  CmdFspLogicCancelSkill() = default;
  CmdFspLogicCancelSkill(int32_t id, const CCreature* owner);

  int32_t skillId = 0;
  EThingType ownerType = THINGCLASS_NONE;
  int64_t ownerId = 0;

  static void Describe(Engine::TypeInfo<CmdFspLogicCancelSkill>& type);
};

// Shows or hides the effect of an impact on a creature.
struct CmdFspBuff : CommandOfKind<CmdFspEnum::eBuff> {
  bool bAdd = false;
  int32_t effectId = 0;
  int32_t bindType = 0;
  float effectScale = 1;

  static void Describe(Engine::TypeInfo<CmdFspBuff>& type);
};

// Shows that a creature's state has changed.
struct CmdFspState : CommandOfKind<CmdFspEnum::eState> {
  bool bAdd = false;
  eMTShowState type = eMTShowState::None;
  std::vector<int32_t> param;  // for Silence: the skills that it concerns, which has no effect

  static void Describe(Engine::TypeInfo<CmdFspState>& type);
};

// Ends a view.
struct CmdFspMtBaseDestory : CommandOfKind<CmdFspEnum::eMtBaseDestory> {
  static void Describe(Engine::TypeInfo<CmdFspMtBaseDestory>& type);
};

// Shows or hides a part of a skill's view.
struct CmdFspDynamicEffect : CommandOfKind<CmdFspEnum::eDynamicEffect> {
  bool bCreate = true;
  int32_t index = 0;
  int32_t team = 0;
  Engine::Vector3 pos;

  static void Describe(Engine::TypeInfo<CmdFspDynamicEffect>& type);
};

// Shows that something was hit.
struct CmdFspHit : CommandOfKind<CmdFspEnum::eHit> {
  bool bPlayer = false;  // it lands on a creature, not on the ground at pos
  bool bPlayerAni = true;
  int32_t nCreatureType = 0;  // 2 for a hero, 1 for a boss
  int32_t hid = 0;
  std::shared_ptr<ThingView> hitMt;
  Engine::Vector3 pos;
  eMonsterType monsterType = eMonsterType::MONSTER_TYPE_NONE;

  static void Describe(Engine::TypeInfo<CmdFspHit>& type);
};

// Plays the timeline of a view's model.
struct CmdFspTimeline : IFspCmdType {
  CmdFspEnum GetCmdType() const override { return CmdFspEnum::eTimeline; }

  static void Describe(Engine::TypeInfo<CmdFspTimeline>& type);
};

// Shows that a creature has died or was revived.
struct CmdFspLife : CommandOfKind<CmdFspEnum::eLife> {
  bool state = false;  // alive
  int32_t realCampId = 0;
  eMonsterType monsterType = eMonsterType::MONSTER_TYPE_NONE;
  int32_t coinFlyTargetEntId = 0;
  bool initDie = false;

  static void Describe(Engine::TypeInfo<CmdFspLife>& type);
};

// An update of the head bar, by its type: 3 the HP, 4 a text that rises, 5 whether it is shown, 6 its lock button,
// 9 speech (the text in name, the seconds in damagePercent), 10 speech that stays, 11 an effect, 13 the exclamation
// mark; on the heads of camps also 2 the level (in name), 12 the icon, 15 the icon mirrored, 16 the stars.
struct CmdFspUIHead : CommandOfKind<CmdFspEnum::eUIHead> {
  enum Type : int32_t {
    kName = 1,          // name
    kLevel = 2,         // lv, name
    kHitPoints = 3,     // curHp, maxHp
    kFloatingText = 4,  // hudText, hudType, damagePercent, isSkillDamage
    kVisible = 5,       // bShow
    kLockButton = 6,    // bShow
    kTeam = 8,          // bTeam
    kChatBubble = 9,    // bShow, name (the text), damagePercent (the seconds)
    kChatLine = 10,     // like kChatBubble
    kEffect = 11,       // effectId, effectBindPos
    kCampIcon = 12,     // camp
    kExclamation = 13,  // exclamationActive
    kRevertCampIcon = 15,
    kStars = 16  // starNum, stageNum
  };

  CmdFspUIHead() = default;
  explicit CmdFspUIHead(Type headType) : type(headType) {}

  int32_t type = 0;
  std::string name;
  int32_t lv = 0, camp = 0, curHp = 0, maxHp = 0;
  eHUDType hudType = eHUDType::NONE;
  std::string hudText;
  float damagePercent = 0;
  bool isSkillDamage = false;
  bool bShow = false;
  int32_t curExp = 0, maxExp = 0, starNum = 0, stageNum = 0;
  bool bTeam = false;
  int32_t effectId = 0, effectBindPos = 0;
  bool exclamationActive = false;

  static void Describe(Engine::TypeInfo<CmdFspUIHead>& type);
};

struct CmdFspSceneCamera : CommandOfKind<CmdFspEnum::eSceneCamera> {
  int32_t GetMethodType() const { return nMethodId; }

  int32_t nMethodId = 0;
  std::shared_ptr<ThingView> mtCreature;
  Engine::Vector3 vPos;
  bool bValue = false;
  int32_t nValue = 0;
  float fValue = 0, fHeightOffset = 0, fZOffset = 0;
};

}  // namespace MavoGame
