#pragma once

#include <cstdint>

// The constants and enumerations that the whole fight game shares. Their numbers stand in tables and messages.
namespace MavoGame {

// Frame timing.
struct EGameFSP {
  static constexpr float clientFrameScTime = 0.063f;
  static constexpr int32_t clientFrameMsTime = 63;
  static constexpr int64_t clientFrameScLongTime = 4128;  // the seconds in fixed point, truncated
  static constexpr int32_t clientFrameRateMultiple = 2;   // logic frames in a server frame
  static constexpr int32_t clientFrameInterval = 16;
  static constexpr int32_t serverTimeout = 15000;
  static constexpr bool enableSpeedUp = true;
  static constexpr int32_t defaultSpeed = 1;
  static constexpr int32_t frameBufferSize = 0;
  static constexpr bool enableAutoBuffer = true;
};

constexpr int32_t kFrameMs = EGameFSP::clientFrameMsTime;

// How far a fight is.
enum class GameServerState {
  None,
  Select,
  SelectOrdered,
  Create,
  GameBegin,
  RoundBegin,
  ControlStart,
  RoundEnd,
  GameEnd
};

// With a uid, which is unique within its class, it names any thing. The map steps the classes in this order.
enum EThingType : int32_t {
  THINGCLASS_NONE,
  THINGCLASS_ACTOR,
  THINGCLASS_MONSTER,
  THINGCLASS_BARRIER,
  THINGCLASS_Skill,
  THINGCLASS_MAPAREA,
  THINGCLASS_SLGCREATURE,
  THINGCLASS_MAX
};

// The run animation, relative to the facing.
enum class MoveEnum { eFront, eLeft, eRight, eBack };

// Who started a move: the `from` of the move functions.
enum MoveSource : int32_t {
  kMoveByCommand = 0,
  kMoveWithoutAnimation = 4,  // goes on at speed 0, and leaves action and creature logic alone
  kMoveBySkill = 7,           // keeps the facing, and leaves action and creature logic alone
  kMoveAlongBarrier = 11,
  kMoveByAi = 20,
  kMoveSprinting = 100,  // the one move that turns a steered hero
  kMoveByRevival = 200
};

// The properties of a creature, by which CCreature.GetPropNum reads them.
enum CreatureProp : int32_t {
  CREATURE_PROPID_ACTORID,
  CREATURE_PROPID_OCC,
  CREATURE_PROPID_LEVEL,
  CREATURE_PROPID_HOLDMONEY_V1,
  CREATURE_PROPID_WAREMONEY_V1,
  CREATURE_PROPID_EXP_V1,
  CREATURE_PROPID_ELO,
  CREATURE_PROPID_DAN,
  CREATURE_PROPID_HPMAXCUR,
  CREATURE_PROPID_HPCUR,
  CREATURE_PROPID_RUNE_ATTACK,
  CREATURE_PROPID_RUNE_DEFENCE,
  CREATURE_PROPID_SUDDENLY_RATE,    // critical rate, per mille
  CREATURE_PROPID_CRITICAL_ADDPER,  // extra critical damage in percent
  CREATURE_PROPID_OCCUPATION,       // the hero id
  CREATURE_PROPID_MOVESPEEDLEVEL,   // map units per second × 100
  CREATURE_PROPID_DIR,
  CREATURE_PROPID_STATE,  // one bit for each DState
  CREATURE_PROPID_HEROCOMBAT_EXP,
  CREATURE_PROPID_HEROCOMBAT_LEVEL,
  CREATURE_PROPID_HEROCOMBAT_SKILLVALUE,  // unspent skill points
  CREATURE_PROPID_REALCAMP,               // 0 is neutral
  CREATURE_PROPID_ENERGYWORTH,
  CREATURE_PROPID_ENERGY,
  CREATURE_PROPID_ENERGYMAX,
  CREATURE_PROPID_ENERGY_HIT_EARN,
  CREATURE_PROPID_ONHITEARN,
  CREATURE_PROPID_BULLETNUM,
  CREATURE_PROPID_BULLETMAX,
  CREATURE_PROPID_ACCELERATE,  // action speed, per mille
  CREATURE_PROPID_INDEX,       // the hero's slot among the players
  CREATURE_SHIELD,
  CREATURE_PROPID_DAMAGE_REDUCTION,
  CREATURE_PROPID_DAMAGE_INCREASE,
  CREATURE_PROPID_MAX
};

// Bit numbers of CREATURE_PROPID_STATE.
enum DState : int32_t {
  State_Alive = 1,
  State_InCombat,
  State_LimitMove,
  State_Faint,
  State_Silent,
  State_Unbreakable,
  State_UnSealFlag,
  State_Jump,
  State_InStealthMode,
  State_CanDetectStealth,
  State_Approach,
  State_Revert,  // a monster walks home
  Rage,
  State_Blind,
  State_DisplayEffect
};

// The kinds of monsters.
enum class eMonsterType {
  MONSTER_TYPE_NONE,
  MONSTER_TYPE_MONSTER,
  MONSTER_TYPE_NPC,
  MONSTER_TYPE_PILAR,
  PoliceCar,
  CanDestroyedPoliceCar,
  OilDrum,
  TreasureChest
};

// The results of skill requests.
enum SystemMessageKey : int32_t {
  SYSMSG_OK = 100,
  SYSMSG_ERROR,
  SYSMSG_BUSY,
  SYSMSG_LIMITMOVE,
  SYSMSG_DIE,
  SYSMSG_YOUCANNOTDOTHISRIGHTNOW,
  SYSMSG_YOUSAVESKILL,
  SYSMSG_LIMITUSESILL,
  SYSMSG_COOLDOWNING,
  SYSMSG_CANNOTPENETRATE,
  SYSMSG_OURRANGE,
  SYSMSG_NOTARGET,
  SYSMSG_TARGETDIE,
  SYSMSG_OUTRANGE,
  SYSMSG_INVALIDSKILL,
  SYSMSG_InvalidTarget,
  SYSMSG_TargetMustDie,
  SYSMSG_InvalidTargetType,
  SYSMSG_InvalidTargetMustFriend,
  SYSMSG_InvalidTargetIsFriend,
  SYSMSG_InvalidTargetMustParty,
  SYSMSG_InvalidTargetFriendLevelTooLow,
  SYSMSG_InvalidTargetEnemyLevelTooHigh,
  SYSMSG_CannotPenetrate,
  SYSMSG_InvalidTargetNotAPet,
  SYSMSG_NeedAWeapon,
  SYSMSG_Limit_MaxTeamMember,
  SYSMSG_NotFindPathByBarrier,
  SYSMSG_CannotUseByFaint,
  SYSMSG_CannotUseBySilent,
  SYSMSG_SkillInCD,
  SYSMSG_BulletNotEnough,
  SYSMSG_CannotUseByBlind
};

// The column Type of a skill.
enum emSkillType : int32_t { Type_Invalid, Type_Charge, Type_Channel, Type_Launch, Type_Passive };
// How a skill is aimed: its column ClickType.
enum eSelect_Targe : int32_t {
  Select_Invalid,
  Select_None,
  Select_Creature,
  Select_Pos,
  Select_Dir,
  Select_Self,
  Select_Player
};
// Whom a skill acts on: its column TargetingLogic.
enum TargetType : int32_t {
  Target_Invalid,
  Target_Self,
  Target_AeAroundSelf,
  Target_SpecificUnit,
  Target_AeAroundUnit,
  Target_AeAroundPosition
};

}  // namespace MavoGame
