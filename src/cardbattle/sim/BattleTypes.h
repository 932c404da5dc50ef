/*
 * Gives the simulation, the rules of buffs and the view one set of numbers for the same things,
 * and names the main classes so that headers can pass pointers to them without their definitions.
 * CharacterList only points to units; BattleArena owns them. Each enumerator has its number
 * written out, so a new one shifts no other, while a changed number gives existing data another
 * meaning. Casting an int32_t checks nothing: a number without an enumerator stays as it is, so a
 * switch over data needs a default.
 */
#pragma once

#include <cstdint>
#include <vector>

// The enumerations of the card battle. Their numbers appear in battle inputs, game tables, configuration texts and
// results.

class BSMBuffBase;
class BSMBuffShield;
class LogicBattleManager;
class LogicCharacter;
class LogicSkillPlayer;
class RPGBattleCard;
struct BSMEffect;
struct BSMSkillSegment;
struct RPGBattleSkill;

using CharacterList = std::vector<LogicCharacter*>;

// -- The battle

enum class EnumRPGBattleType : int32_t {
  // The numbers have gaps, 17 to 21 and 22 to 100, so they suit neither a loop nor an array index.
  None = 0,
  Campaign = 1,
  Arena = 2,
  Tower = 3,
  GreatArena = 4,
  AVA = 5,
  AVAChampion = 6,
  ChampionTitan = 7,
  AVATitan = 8,
  ForeignLandMaster = 9,
  ForeignLandRobber = 10,
  UndergroundHero = 11,
  UndergroundTitan = 12,
  UndergroundAutoAttack = 13,
  Maze = 14,
  AllianceHunt = 15,
  TowerOfThrone = 16,
  PeakOfTime = 17,
  ChampionBattle = 21,
  Expedition = 22,
  RescueHero = 100,
  OnHook = 101,
  RadarExplore = 102,
  RadarExpedition = 103,
  CityCardBattle = 104,
  DungeonCardBattle = 105,
  UndergroundCardBattle = 106
};

// Numbered apart from EnumRPGBattleType: Tower is 4 here and 3 there, GreatArena 3 here and 4
// there. A cast between the two would swap them, so map by name.
enum class EnumMapType : int32_t {
  None = 0,
  PVE = 1,
  PVP = 2,
  GreatArena = 3,
  Tower = 4,
  AVA = 5,
  ForeignLandMaster = 6,
  UndergroundHero = 7,
  UndergroundTitan = 8
};

enum class EnumPVEMapType : int32_t { None = 0, Inside = 1, Outside = 2 };
enum class BattleLine : int32_t { None = 0, FrontLine = 1, MiddleLine = 2, BackLine = 3 };
enum class EnumTarget : int32_t { None = 0, TargetLeft = 1, TargetRight = 2 };

enum class EnumRPGBattleResult : int32_t {
  None = 0,
  Win = 1,
  TimeOut = 2,
  Defeated = 3,
  Quit = 4,
  Skip = 5,
  ChallengeAgain = 6,
  Draw = 7
};

// -- Units

enum class EnumCharacterState : int32_t {
  None = 0,
  Load = 1,
  MoveInitPos = 2,
  MoveAlertPos = 3,
  Alert = 4,
  MoveAttackPoint = 5,
  AttackPoint = 6,
  FindTarget = 7,
  Adjust = 8,  // never a unit's state: the key of its position in the formation
  Attack = 9,
  Follow = 10,
  InAdjust = 20,
  WaveEndAdjust = 21,
  WaveOrBattleEnd = 30,
  WaveEndIdle = 31
};

enum class EnumCharacterType : int32_t {
  General = 0,
  LeftCrystal = 1,
  RightCrystal = 2,
  UndergroundBoss = 3,
  SpecialObject = 4
};

enum class EnumProfession : int32_t { None = 0, Supporter = 1, Magician = 2, Warrior = 3, Tank = 4, Ranger = 5 };
enum class EnumCampType : int32_t { None = 0, Water = 1, Fire = 2, Wind = 3, Ghost = 4 };
enum class EnumMainProperty : int32_t { None = 0, Power = 1, Agile = 2, Intelligence = 3 };
// None is -1 because 0 is Fire. A BattleTitan whose element was not filled in has 0 and reads as
// Fire.
enum class EnumTitanElementType : int32_t { None = -1, Fire = 0, Water = 1, Wood = 2 };

// From here to EnumReviveType there is no None: a value-initialised variable already means the
// first entry, as BSMBuffImpact::m_revive_type starts as General.
enum class EnumSkillStage : int32_t { ForepartAttack = 0, AfterpartAttack = 1 };
enum class EnumStopSkillType : int32_t {
  ByMove = 0,
  ByDizzy = 1,
  ByActiveSkill = 2,
  ByDead = 3,
  ByForce = 4,
  ByInterrupt = 5
};
enum class EnumEnergyChangeType : int32_t { General = 0, Kill = 1 };
enum class EnumReviveType : int32_t { General = 0, PlaySkillAction = 1 };
enum class EnumWalkActionType : int32_t { None = 0, Walk = 1, MoveUp = 2, MoveDown = 3 };
enum class EnumAvatarEffectType : int32_t { None = 0, MoveToNext = 1, FinishMove = 2, Cast = 3, NoneToFull = 4 };

// -- Skills

// The shape of an area on the ground.
enum class ShapeType : int32_t { Rectangle = 0, Ellipse = 1, SemiEllipse = 2 };

enum class EnumRPGBattleSkillType : int32_t {
  PhysicalDamage = 0,
  MagicDamage = 1,
  Cure = 2,
  Revive = 3,
  PurePassive = 4,
  NormalAttack = 5,
  Die = 6
};
enum class EnumBSMTargetCamp : int32_t { None = 0, Oneself = 1, Enemy = 2 };
enum class EnumBSMDamageType : int32_t { None = 0, Attack = 1, Cure = 2, Resurgence = 3 };

// One higher than EnumRPGBattleSkillType for the two kinds of damage: a skill type cast to this
// would turn MagicDamage, 1 there, into PhysicalDamage, 1 here.
enum class EnumBSMDamageCalculateMode : int32_t {
  None = 0,
  PhysicalDamage = 1,
  MagicDamage = 2,
  PhysicalDefense = 3,
  MagicDefense = 4,
  MaxHP = 5,
  CurrentHP = 6,
  CurrentLoseHPPercent = 7
};

enum class EnumBSMAttackEffect : int32_t { Normal = 0, NoHit = 1, Strong = 2, Critical = 3, Pure = 4, Immune = 5 };

// The rule by which a segment, an effect or a buff picks its units.
enum class EnumBSMTargetType : int32_t {
  None = 0,
  EnemyCamp = 1,
  ClosestEnemy = 2,
  CurrentTarget = 3,
  OneselfCamp = 4,
  FriendMinCurrentHP = 5,
  Oneself = 6,
  EnemyInCenterRange = 7,
  FarestEnemy = 8,
  EnemyMinCurrentHP = 9,
  EveryEnemy = 10,
  // A random pick draws from the battle's random numbers, so replacing such a rule with a fixed
  // one shifts later draws and can change the result.
  RandomEnemy = 11,
  RangeEnemy = 12,
  RandomExcludeLastSkillSegmentTargets = 13,
  NearestExcludeAllFrontSkillSegmentTargets = 14,
  RandomWaterMarkFirst = 15,
  FarestAndClosetEnemy = 16,
  RecentDeadFriend = 17,
  NearestCycle = 18,
  SkillSegmentDamageRandom = 19,
  LastSkillSegmentDamageRandom = 20,
  HighestInteliigence = 24,
  HighestMagicalAttack = 25,
  FoxFireFlag = 26,
  ClosestTwoEnemies = 27,
  MaxEnergyEnemy = 28,
  RandomTeamMate = 29,
  MinPhysicalDefenseEnemy = 30,
  EnemyFarestInRange = 31,
  SecondCloseEnemy = 32,
  HighestHp = 33,
  RandomThreeEnmey = 34,
  RandomTwoEnmey = 35,
  FollowTarget = 36,
  RandomThreeCardExcludeSelf = 37,
  TwoHighestAttackFriend = 38,
  HighestAttack = 39,
  RandomFriendOrFarestEnemy = 40,
  Nearest3rdAnd4thEnemy = 42,
  EnemyMinCurrentHPValue = 43,
  FrontEnemies = 44,
  EnemyMaxCurrentHPPercent = 45,
  RandomEnemyInClosestThree = 46,
  CorrespondingThreeEnemies = 47,
  WithoutWeaknessMarkFirst = 48,
  SamePositionEnemy = 49,
  CorrespondingTwoEnemies = 50,
  UnderLineMinHPEnemy = 51,
  SelfCampRear = 52,
  RandomThreeTeammate = 55,
  NearestExcludeAllFrontSkillSegmentOneTargets = 57,
  Nearest3rdAndBehindRange = 58,
  RandomEnemyInBackRow = 59,
  EnemiesInFrontRange = 60,
  EnemiesInFrontRangeExcludeLastSegmentTarget = 61,
  SkillRandomTarget = 62,
  RandomFriendOrEnemy = 63,
  RandomEnemyInNormalAttackRange = 64,
  NearestEnemyInY = 65,
  Pos1Enemy = 66,
  Pos2Enemy = 67,
  Pos3Enemy = 68,
  Pos4Enemy = 69,
  Pos5Enemy = 70,
  RandomNoRepetitionEnemy = 71,
  MinPhysicalDefenseMagicianEnemy = 72,
  MinMaxHpEnemy = 73,
  FarestEnemyAndNear = 74,
  LastSkillSegmentBumpTarget = 75,
  ClosestEnemyWithPriority = 76,
  NearestExcludeAllFrontSkillSegmentTargetsWithPriority = 77,
  Pos3Friend = 78,
  SameCampFriend = 79,
  DiffCampFriend = 80,
  FrontLineNearestFriend = 81,
  OneselfCampWithoutMe = 82,
  OneselfCampInRangeWithoutMe = 83,
  // What BSMBuffImpact::m_normal_attack_target holds while no buff has changed it.
  NormalAttackEnemy = 100,
  EnemyBackRow = 101,
  NormalAttackSelf = 102,
  MaxForceFriend = 103,
  NearestEnemyAtBack = 9904,
  // Needs more than 16 bits: a uint16_t would cut it to 38528, which is no rule at all.
  LastSkillSegmentTargetList = 10000000
};

// -- Effects and buffs

enum class BSMEffectTriggerCondition : int32_t {
  // The simulation passes one of these to BattleRules to say what has just happened. The default
  // BattleRules ignores it, so passive effects need an implementation plugged in.
  None = 0,
  SkillUsed = 1,
  BattleBegin = 2,
  FlowerDie = 5,
  BeforeLargeDamage = 6,
  BeforeSkillUsed = 7,
  RandomControll = 8,
  FriendDie = 9,
  WaveStart = 10,
  BeAttacked = 11,
  FlowerAlive = 12,
  TriggerByAttackTriggerBuff = 13,
  NormalAttack = 17,
  BuffTigger = 18,
  SublethalDamage = 24,
  SelfDie = 26,
  KillEnemy = 27,
  AppointAttackTrigger = 28,
  CharacterDie = 29,
  EnemyDie = 30,
  RateTrigger = 31,
  SelfKillEnemy = 32
};

// None and All only filter.
enum class BSMEffectDurationType : int32_t { None = -1, All = 0, Immediate = 1, Delay = 2, Persistent = 3 };
enum class EnumBSMEffectFrom : int32_t { PurePassiveSkill = 0, NormalSkill = 1, Other = 2, MainArtifact = 3 };
// All is NormalAttack | Skill (1 | 2 = 3), so the numbers also work as bits; a further kind would
// have to be 4 to keep that.
enum class EnumBSMSkillImmuneDefence : int32_t { None = 0, NormalAttack = 1, Skill = 2, All = 3 };
// Each type but None has its own list in BSMBuffImpact. GetShieldListByType returns null for None
// and for unknown numbers, so a new type needs a case there.
enum class EnumShieldType : int32_t { None = 0, Physical = 1, Magical = 2, Universal = 3, Independent = 4 };

// What a floating text over a unit is about.
enum class EnumRPGBattleHudType : int32_t {
  // Not the numbers of EnumBSMDamageCalculateMode: MagicDamage is 2 there, which is
  // PhysicalCritical here.
  None = 0,
  PhysicalDamage = 1,
  PhysicalCritical = 2,
  MagicDamage = 3,
  MagicCritical = 4,
  Energy = 5,
  Dodge = 6,
  Cure = 7,
  Addition = 8,
  KillRecoverEnergy = 9,
  SkillFailure = 10,
  EnemyKillRecoverEnergy = 11,
  Shield = 12,
  EffectTextHud = 13,
  DoubleKill = 14,
  TripleKill = 15,
  QuadraKill = 16,
  PentaKill = 17,
  DecreaedShield = 18,
  ImmuneDamage = 19,
  // The texts for kills are not one run. 12 plus the number of kills fits from DoubleKill to
  // PentaKill (12 + 5 = 17), but six kills would give 18, DecreaedShield.
  PentaKill2 = 20
};
