/*
 * Takes a monster from its table row through its time on the map to its removal. SetPublicPropList
 * turns the row into properties, and CreateRenderInterface makes the view and, if the row names
 * one, the AI. EnterFrame then drives countdowns, AI, nearness to the local player and a single
 * late attack raise. OnDie starts the death skill and reports the death, while EnterDie can start
 * the countdown that makes EnterFrame return false. Scripts and views reach it through callbacks,
 * which Detach drops.
 */
#include "fightgame/sim/creatures/CMonster.h"

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "fightgame/sim/ai/CAiMonster.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/skills/CImpact.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/sim/stage/SpecialCases.h"

namespace MavoGame {
namespace {

template <class Row>
const Row& RowOrEmpty(const Row* row) {
  static const Row empty;
  return row ? *row : empty;
}

}  // namespace

// The AI row and m_isRealBoss are both read out of m_monsterCsv, so that member must be declared
// before them. A real boss needs the IsBoss flag as well as an entry in the bosses table; the flag
// alone raises no boss events.
CMonster::CMonster(FightStage& stage, int32_t typeId, int64_t uid)
    : CCreature(stage, THINGCLASS_MONSTER, uid),
      m_MonsterID(typeId),
      m_monsterCsv(RowOrEmpty(stage.Tables().Monster(typeId))),
      m_MonsterAICSV(RowOrEmpty(stage.Tables().monsterAis.GetAICSV(m_monsterCsv.lai).get())),
      m_isRealBoss(m_monsterCsv.IsBoss && stage.Tables().bosses.GetData(m_monsterCsv.ID)) {
  m_PatrolId = m_monsterCsv.PatrolId;
  InitCanAddAtkAfterSeconds();
}

CMonster::~CMonster() = default;

eMonsterType CMonster::GetMonsterType() const {
  return static_cast<eMonsterType>(m_monsterCsv.Type);
}

bool CMonster::IsBoss() const {
  return m_monsterCsv.IsBoss;
}

bool CMonster::IsBarrier() const {
  return m_monsterCsv.bIsBarrier;
}

int32_t CMonster::GetModelID() const {
  return m_monsterCsv.nNpcModelID;
}

int32_t CMonster::GetMonsterID() const {
  return m_monsterCsv.ID;
}

int32_t CMonster::GetAiId() const {
  return m_monsterCsv.lai;
}

// A monster of camp 0 does not count as killable, whatever its kind.
bool CMonster::IsCanKill() const {
  return (IsNormalMonster() || IsCanDestroyPoliceCar() || IsOilDrum()) && getCampId() != 0;
}

void CMonster::SetPublicPropList() {
  // Without this test an unknown id would get the zeros of the empty row as its properties.
  if (!m_stage.Tables().Monster(m_MonsterID)) return;
  const MonsterCSV& row = m_monsterCsv;
  SetName(row.Name);
  const std::pair<CreatureProp, int32_t> properties[] = {{CREATURE_PROPID_HPMAXCUR, row.lMaxHp},
                                                         {CREATURE_PROPID_HPCUR, row.lMaxHp},
                                                         {CREATURE_PROPID_MOVESPEEDLEVEL, row.lMoveSpeed},
                                                         {CREATURE_PROPID_REALCAMP, row.lCamp},
                                                         {CREATURE_PROPID_STATE, 0},
                                                         {CREATURE_PROPID_RUNE_ATTACK, row.Attack},
                                                         {CREATURE_PROPID_RUNE_DEFENCE, row.Defence},
                                                         {CREATURE_PROPID_ACCELERATE, 1000},
                                                         {CREATURE_PROPID_SUDDENLY_RATE, row.CriticalRate},
                                                         {CREATURE_PROPID_CRITICAL_ADDPER, row.CriticalAddPer},
                                                         {CREATURE_PROPID_ENERGYMAX, row.EnergyMax},
                                                         {CREATURE_PROPID_ENERGY_HIT_EARN, row.EnergyHitEarn}};
  for (const auto& [property, value] : properties) InitPropNum(property, value);
  // Maps up to kLastStoryMap use the row's numbers as they stand. Later maps scale them, and if no
  // factors are found the innate impact below is not registered either.
  if (m_stage.Map().GetSceneId() > SpecialCases::kLastStoryMap && !ScaleByDifficulty()) return;

  const int32_t impactId = SpecialCases::InnateImpact(row.ID);
  if (const auto impact = impactId != 0 ? CImpactMgr::InitImpactFromData(m_stage, impactId, 0, nullptr) : nullptr) {
    m_stage.Map().RegisterImpactEvent(*this, nullptr, *impact);
  }
}

// Looks up the factors by map and then by difficulty; the map numbers start anew after
// kLastStoryMap, so the first map beyond it has key 1. When either step finds nothing, it logs
// which one and returns false before any property has changed.
bool CMonster::ScaleByDifficulty() {
  const CMap& map = m_stage.Map();
  const auto levels = m_stage.Tables().passLevels.GetData(map.GetSceneId() - SpecialCases::kLastStoryMap);
  const auto factors = levels ? FindRecord(&levels->dicPassLevel, map.m_NormalId) : nullptr;
  if (!factors) {
    Engine::Log::Write(Engine::LogType::Log,
                       levels ? Engine::Format("野外战斗不存在难度{0}", map.m_NormalId)
                              : Engine::Format("野外战斗不存在副本{0}", map.GetSceneId()),
                       Engine::kContentMistake);
    return false;
  }
  // Works from the row's value and not from the current property, so a second call would not
  // multiply twice. A factor of 1.5 on 200 HP gives 300.
  const auto scale = [this](CreatureProp property, float factor, int32_t value) {
    InitPropNum(property, Engine::ToInteger(factor * static_cast<float>(value)));
  };
  scale(CREATURE_PROPID_HPMAXCUR, factors->MaxHp, m_monsterCsv.lMaxHp);
  scale(CREATURE_PROPID_HPCUR, factors->MaxHp, m_monsterCsv.lMaxHp);
  scale(CREATURE_PROPID_RUNE_ATTACK, factors->Attack, m_monsterCsv.Attack);
  scale(CREATURE_PROPID_RUNE_DEFENCE, factors->Deffence, m_monsterCsv.Defence);
  return true;
}

MtCreatureInfo CMonster::ViewInfo() const {
  MtCreatureInfo info;
  info.objId = GetUid();
  info.resId = m_monsterCsv.nNpcModelID;
  info.startPos = GetWorldPos();
  info.startDir = m_dirPos.ToVector3(0);
  info.bodyScale = Engine::Vector3(1, 1, 1) * m_monsterCsv.VolRatio;
  // A birth animation set on the monster itself, if 1 or more, goes before the one in its row.
  info.dAnimaId = m_BornAnimId >= 1 ? m_BornAnimId : m_monsterCsv.BornAction;
  if (IsNormalMonster()) info.headType = IsBoss() ? eShowHeadType::Player_HEROShow : eShowHeadType::Player_AllShow;
  info.headPos = m_monsterCsv.HPHeight;
  info.name = m_monsterCsv.strRemark;
  info.monsterType = GetMonsterType();
  return info;
}

bool CMonster::CreateRenderInterface() {
  if (!m_stage.Tables().Monster(m_MonsterID)) return false;
  // The view may finish loading after the stage has gone, so the callback locks the stage before
  // it uses the monster.
  CreateView(ViewInfo(), [this, stage = m_stage.weak_from_this()] {
    if (const auto alive = stage.lock()) OnViewLoaded();
  });
  m_CreateObjFrameIndex = m_stage.Frame();
  if (GetAiId() > 0) {
    // An AI that exists already is kept, but Init runs on it again.
    if (!m_AiMonster) m_AiMonster = std::make_unique<CAiMonster>(*this);
    m_AiMonster->Init();
  }
  SetCanFocus(m_monsterCsv.CanBeLock);
  CreateHeadInitOk();
  // Raised last, when the view has been requested and the AI is ready for listeners.
  if (m_isRealBoss) m_stage.Raise(FG_GameEvent::CreateBoss, ValueOf(*this));
  return true;
}

void CMonster::OnViewLoaded() {
  // The callback is taken out of the member before it runs, so one assignment is called at most
  // once, and the callback may set a new one.
  Engine::Guarded([this] { std::exchange(onViewLoadEvent, nullptr)(this); });
}

void CMonster::EnterScene() {
  if (IsBarrier()) {
    // The barrier's shape is calculated before the map is told to apply it.
    CalcBarrier();
    m_stage.Map().SetPropBarrier(*this, true);
  }
  TellMiniMap(MiniMapObjectInfo::kEntered);
  CCreature::EnterScene();
  if (!m_mtBase) OnViewLoaded();  // there is nothing to wait for
}

void CMonster::LeaveScene() {
  TellMiniMap(MiniMapObjectInfo::kLeft);
  m_stage.TargetSelection().RemoveInteractMapMon(*this);
  CCreature::LeaveScene();
}

void CMonster::Detach() {
  CCreature::Detach();
  // Drops the callbacks, and with them whatever they hold, so that none can be called for a
  // detached monster.
  PatrolPosEvent = PatrolEndEvent = nullptr;
  onViewLoadEvent = nullptr;
}

void CMonster::TellMiniMap(MiniMapObjectInfo::EventType eventType) {
  if (!m_monsterCsv.ShowInMipMap) return;
  const MiniMapObjectInfo info{GetUid(), m_monsterCsv.Type, eventType, m_curPos.ToVector2()};
  m_stage.Raise(FG_GameEvent::MiniMapInfo, Engine::Conversion<MiniMapObjectInfo>::To(info));
}

bool CMonster::DoMove(int64_t speed, int32_t skillId, Vector2d dir, bool isBarrier, int32_t from, MoveEnum moveEnum) {
  const bool moves = CCreature::DoMove(speed, skillId, dir, isBarrier, from, moveEnum);
  if (moves) TellMiniMap(MiniMapObjectInfo::kMoved);
  return moves;
}

void CMonster::DoStop() {
  CCreature::DoStop();
  // A barrier that has moved has to be calculated again where it came to rest.
  if (IsBarrier()) CalcBarrier();
}

// The order matters: a monster whose time is over returns false before its AI can act again. The
// nearness test runs only for a living monster with a positive mCheckNearDis and no removal
// countdown, and it repeats the add or remove each frame, not just when the player crosses the
// limit.
bool CMonster::EnterFrame(int32_t frameIndex) {
  CCreature::EnterFrame(frameIndex);
  if (!CountDownToLeaving()) return false;
  if (m_AiMonster && !m_AiMonster->IsPause) m_AiMonster->AiLogic(frameIndex);
  if (mCheckNearDis > 0 && !IsDie() && m_BeginDieFrameIndex < 1) {
    TablSelect& selection = m_stage.TargetSelection();
    CheckNearMaster() ? selection.AddInteractMapMon(*this) : selection.RemoveInteractMapMon(*this);
  }
  CheckAddAtkAfterSeconds();
  return true;
}

// False when its time on the map is over.
bool CMonster::CountDownToLeaving() {
  // Despite its name, m_BeginDieFrameIndex holds the milliseconds left, and a value below 1 means
  // no countdown. If kFrameMs were 50, a value of 100 would drop to 50 and return true, then to 0
  // and return false. While it runs, the delay below stands still.
  if (m_BeginDieFrameIndex >= 1) {
    m_BeginDieFrameIndex -= kFrameMs;
    return m_BeginDieFrameIndex >= 1;
  }
  if (mDelayDieFrameMs >= 1) {
    mDelayDieFrameMs -= kFrameMs;
    // The end of the delay kills only a living monster that has a nearness distance. The result is
    // still true, as removal is left to the other countdown.
    if (mDelayDieFrameMs < 1 && !IsDie() && mCheckNearDis > 0) KillSelf();
  }
  return true;
}

bool CMonster::CheckNearMaster() const {
  const CMasterPlayer* master = m_stage.Players().GetMaster();
  // With no local player, or a dead one, nobody is near; a distance equal to mCheckNearDis still
  // counts.
  return master && !master->IsDie() && FixedMath::ToFloat(DistanceTo(*master)) <= mCheckNearDis;
}

void CMonster::InitCanAddAtkAfterSeconds() {
  // Either value arms the raise. With BossFightSec at 0 and an attack bonus, it comes in the first
  // frame that is not paused.
  _canAddAtkAfterSeconds = m_monsterCsv.BossFightSec >= 1 || m_monsterCsv.BossFightAtk > 0;
}

void CMonster::CheckAddAtkAfterSeconds() {
  // Time spent with the AI paused is not counted. The sum grows by kFrameMs, so BossFightSec is
  // compared with milliseconds.
  if (!_canAddAtkAfterSeconds || IsPausedMonster(*this)) return;
  _addAtkAfterSeconds += kFrameMs;
  if (_addAtkAfterSeconds >= m_monsterCsv.BossFightSec) AddAtkAfterSeconds();
}

void CMonster::AddAtkAfterSeconds() {
  // Clearing the flag is what keeps the raise to a single time.
  _canAddAtkAfterSeconds = false;
  AddPropPercenet(CREATURE_PROPID_RUNE_ATTACK, m_monsterCsv.BossFightAtk);
}

void CMonster::OnDie(CCreature* killer) {
  // It has 1 HP while its death skill starts, and that skill, or one that it sets off, may hit it.
  if (std::exchange(m_isDying, true)) return;
  SetCanFocus(false);
  CCreature::OnDie(killer);
  if (SpecialCases::DiesInSlowMotion(GetMonsterID())) m_stage.Tell(&StageHost::PlaySlowMotion, 0.2f, 0.5f, 0.7f);
  if (m_monsterCsv.DieSkill > 0) UseDeathSkill();
  // The guard is needed only while the death skill can strike back at its own user; the reports
  // below are made once, by the outer call.
  m_isDying = false;
  if (IsNormalMonster()) PlayDeathSound();
  m_stage.Tell(&StageHost::OnMonsterDied, *this);
  if (!m_isRealBoss) return;
  m_stage.Map().OnBossDead();
  m_stage.Raise(FG_GameEvent::BossDead, GetMonsterID());
}

void CMonster::EnterDie() {
  // With a DieLeaveTime of 0 no countdown starts here, so the death alone does not make EnterFrame
  // return false.
  if (m_monsterCsv.DieLeaveTime > 0) m_BeginDieFrameIndex = m_monsterCsv.DieLeaveTime;
  if (m_monsterCsv.DieEffect < 1) return;
  m_stage.Tell(&StageView::CreateEffect, EffectRequest{m_monsterCsv.DieEffect, GetWorldPos(), m_dirPos.ToVector3(0)});
}

void CMonster::UseDeathSkill() {
  mDelayDieFrameMs = 100;
  // The skill has to start between the two SetHp calls, while the monster has 1 HP. The final
  // SetHp(0) makes it dead again even if the skill changed its HP.
  SetHp(1);
  m_stage.TargetSelection().RemoveInteractMapMon(*this);
  m_stage.Map().DestroyEffect(mInteractBuildEffectHid);
  PushCommand(CmdFspLogicSendSkill(m_monsterCsv.DieSkill, this, m_curPos, m_dirPos));
  SetHp(0);
}

void CMonster::PlayDeathSound() {
  const auto& ordinary = CombatSound::sCombatNormalMonsterDieSound;
  // An ordinary sound is drawn first, even for a monster with its own. The loop does not stop at a
  // match, so the last entry for an id wins.
  int32_t effectId = ordinary[m_stage.ClientRand().Below(0, std::size(ordinary))];
  for (const auto& [monsterId, own] : CombatSound::sSpecialMonsterDieSound) {
    if (monsterId == GetMonsterID()) effectId = own;
  }
  m_stage.Tell(&StageView::CreateEffect, EffectRequest{effectId, GetWorldPos(), {1, 1, 1}});
}

void CMonster::ApplyAttrs(int32_t propType, int32_t newValue, int32_t oldValue) {
  // Nothing is sent for an unchanged value. Among real changes, only HP, maximum HP and camp
  // matter here, and only current HP raises the boss event.
  if (newValue == oldValue) return;
  switch (propType) {
    case CREATURE_PROPID_HPCUR:
      if (m_isRealBoss) m_stage.Raise(FG_GameEvent::BossHPChanged, GetUid());
      return UpdateHeadHP();
    case CREATURE_PROPID_HPMAXCUR:
      return UpdateHeadHP();
    case CREATURE_PROPID_REALCAMP:
      return UpdateCamp();
  }
}

void CMonster::OnSkillStarted(int32_t skillId) {
  if (m_AiMonster && skillId == m_monsterCsv.RageSkillId) m_AiMonster->_triggerRage = true;
}

void CMonster::SetCanFocus(bool canFocus) {
  // A row that cannot be locked leaves CanFocus as it was and sends nothing to the view.
  if (!m_monsterCsv.CanBeLock) return;
  CanFocus = canFocus;
  CmdFspUIHead head(CmdFspUIHead::kLockButton);
  head.bShow = GetUid() != m_stage.Monsters().GetSelectedMonster();
  SendToView(head);
}

void CMonster::SetBarrierData(Engine::Vector3 pos, float dir, Engine::Vector3 scale) {
  TellView(&ThingView::SetBarrierData, pos, dir, scale);
}

void CMonster::OnPatrolEnd(int32_t, int32_t) {
  // Only the view plays the dying animation: this calls no OnDie and leaves the HP alone.
  if (IsPoliceCar() || IsCanDestroyPoliceCar()) TellView(&ThingView::PlayAnima, ANIMA_DIE);
}

void CMonster::AddTo(Hash& hash) const {
  CCreature::AddTo(hash);
  hash.Add(m_MonsterID, m_BeginDieFrameIndex, mDelayDieFrameMs, _addAtkAfterSeconds);
  // Without an AI, the taunt target and the last random move time stay out of the hash too.
  if (!m_AiMonster) return;
  hash.Add(TeamTauntTargetId, LastRandMoveTime);
  m_AiMonster->AddTo(hash);
}

bool IsPausedMonster(const CCreature& creature) {
  // The cast is valid only after IsMonster. Anything without an AI counts as not paused, so such a
  // monster's attack timer keeps running.
  const CAiMonster* ai = creature.IsMonster() ? static_cast<const CMonster&>(creature).GetAiMonster() : nullptr;
  return ai && ai->IsPause;
}

}  // namespace MavoGame
