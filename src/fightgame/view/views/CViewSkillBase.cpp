/*
 * Shows one cast of a skill: the caster's animation and effect, what flies, and the hits.
 * CmdFspSendSkill starts it; Init reads the steps from the tables, and Start queues them as timed
 * events that OnUpdate fires. The effects of a dynamic skill are instead created and removed by
 * CmdFspDynamicEffect. m_curSkillCmd holds the start, direction and target that the effects read
 * when they are created, so changes to it count for later ones. Ending is a matter of setting
 * m_Destory, which OnUpdate reports by returning false.
 */
#include "fightgame/view/views/CViewSkillBase.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/runtime/FG_EventSystemMgr.h"
#include "base/tween/TweenCurve.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "fightgame/view/views/BindPoints.h"
#include "fightgame/view/views/CViewCreature.h"
#include "fightgame/view/views/CViewObjectMgr.h"
#include "framework/config/combat/SkillTables.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/BattleEntity.h"
#include "framework/runtime/entities/CEffectMgr.h"

namespace MavoGame {
namespace {

// What a style decides: the kind that the base class gets, and whether CreateEffectEnt flies step
// 0 for each index.
struct SkillStyleRow {
  eMtType kind;
  bool fliesFirstStep;  // whatever index is asked for
};

// By CViewSkillBase::Style.
constexpr SkillStyleRow kSkillStyles[] = {{eMtType::None, false},
                                          {eMtType::MtSkill_SingleBullet, false},
                                          {eMtType::MtSkill_MultiBullet, false},
                                          {eMtType::MtSkill_Aoe, true},
                                          {eMtType::MtSkill_MultiBullet, true}};

Engine::Vector3 AnglesAlong(Engine::Vector3 dir) {
  // A zero vector has no rotation to look along, so it gives zero angles.
  return IsDirection(dir) ? Engine::Quaternion::LookRotation(dir).Euler() : Engine::Vector3();
}

// "1|2|3" is one of the three.
int32_t PickAnimation(const std::string& ids) {
  // For "4|7|9" the count is 3 and one of the indices 0 to 2 is drawn. A single id is read as it
  // is, and text that is no number gives 0.
  const std::vector<std::string_view> pieces = Engine::Split(ids, "|");
  const auto count = static_cast<int32_t>(pieces.size());
  return Engine::ReadInt32(count > 1 ? pieces[FGLua::GetRand(0, count)] : ids).value_or(0);
}

}  // namespace

CViewSkillBase::CViewSkillBase(Style style)
    : CViewObject(kSkillStyles[static_cast<size_t>(style)].kind), m_style(style) {}

void CViewSkillBase::FinishAll() {
  for (const std::shared_ptr<CViewBase>& view : CViewObjectMgr::Required().GetList()) {
    // The views are only marked and end in their next update, so the list doesn't change during
    // this loop.
    if (dynamic_cast<CViewSkillBase*>(view.get())) view->m_Destory = true;
  }
}

void CViewSkillBase::DoCmd(const IFspCmdType& cmd) {
  // The end still counts, or the view would stay for ever.
  if (!FGLua::SpeedUpInLoading || cmd.GetCmdType() == CmdFspEnum::eMtBaseDestory) CViewObject::DoCmd(cmd);
}

void CViewSkillBase::OnCommand(const IFspCmdType& cmd) {
  if (const auto* cast = dynamic_cast<const CmdFspSendSkill*>(&cmd)) {
    // A copy, because SetSkillStart and CreateFlyingEffect change its start and direction for this
    // view alone.
    m_curSkillCmd = *cast;
    Init();
  } else if (const auto* hit = dynamic_cast<const CmdFspHit*>(&cmd)) {
    OnHit(*hit);
  } else if (const auto* effect = dynamic_cast<const CmdFspDynamicEffect*>(&cmd)) {
    if (effect->bCreate) return CreateEffectEnt(effect->index, effect->pos, nullptr);
    // A removal's index counts from the third step, so the logic also sends negative ones.
    effect->index < 0 ? CountEffectAsRemoved() : RemoveEffectEnt(effect->index);
  }
}

bool CViewSkillBase::OnUpdate(float fTime, float fDTime) {
  // Read before the events run: a view marked during this update ends in the next one, and one
  // marked earlier still fires the events that are due.
  const bool goesOn = !m_Destory;
  _UpdateEvent(fTime, fDTime);
  const bool isBullet = m_showType == eSkillShowType::SingleBullet || m_showType == eSkillShowType::MultiBullet;
  if (isBullet && m_Move) _UpdateMove(fTime, fDTime);
  if (m_skillEditer) MoveEditorBullets(fDTime);
  // Without curves the mark alone decides. With them the view also needs flying steps to go on.
  if (!goesOn || m_LstTweencurve.empty()) return goesOn;
  MoveAlongCurves(fDTime);
  return !m_flyData.empty();
}

void CViewSkillBase::OnDestroy() {
  for (int32_t index = 0; index < std::ssize(Handles()); ++index) RemoveEffectEnt(index);
  if (m_casterHid != 0) CEffectMgr::Required().Destroy(std::exchange(m_casterHid, 0));
  m_flyData.clear();
  m_events.clear();
  // The command holds the caster as well, so both pointers must go or the view would keep the
  // creature alive.
  m_casterMt = nullptr;
  m_curSkillCmd.m_casterMt = nullptr;
}

// ---- The cast ----

void CViewSkillBase::Init() {
  if (IsDestroyed()) return;
  m_casterMt = std::dynamic_pointer_cast<CViewCreature>(m_curSkillCmd.m_casterMt);
  const int32_t showId = m_curSkillCmd.skillId;
  const auto show = FightTable<CsvSkillShowCfg>(eAC_CsvSkillShowCfg)->GetData(showId);
  // Without a creature as caster, or without a row for the show id, nothing is queued or played.
  if (!m_casterMt || !show) return;
  const auto steps = FightTable<CsvSkillShowStepCfg>(eAC_CsvSkillShowStepCfg);
  m_showType = show->showType;
  m_casterData = steps->GetCasterData(showId);
  m_hitData = steps->GetHitData(showId);
  m_flyHitData = steps->GetFlyHitData(showId);
  steps->GetFlyData(m_flyData, showId);
  Start();
}

void CViewSkillBase::Start() {
  // The begin times of the events count from here.
  m_curSkillTime = 0;
  if (!m_casterData || IsDestroyed()) return;
  PlayCasterAnimation();
  AddEventOfStep(*m_casterData, 0, WhileAlive(this, [](CViewSkillBase& view, int32_t) { view.CreateCasterEffect(); }));
  // The logic sends the effects of a dynamic skill one by one; queuing its steps here too would
  // show them twice.
  if (!IsDynamicEffect()) AddEffectEnt();
  if (m_skillEditer) AddEffectEnt();
  CheckShowCastProgress();
}

// The record's skillId is a show id, which several skills may share.
int32_t CViewSkillBase::SkillTableId() const {
  return m_curSkillCmd.m_realSkillId != 0 ? m_curSkillCmd.m_realSkillId : m_curSkillCmd.skillId;
}

void CViewSkillBase::PlayCasterAnimation() const {
  const int32_t animation = PickAnimation(m_casterData->animId);
  if (const auto unit = std::dynamic_pointer_cast<BattleEntity>(GetCasterEnt()))
    unit->PlayAnima(unit->GetReplacedAnimId(SkillTableId(), animation));
}

void CViewSkillBase::CreateCasterEffect() {
  const std::shared_ptr<NewEntity> caster = GetCasterEnt();
  if (!caster || !m_casterData) return;
  // Kept apart from the flying effects: it isn't counted in m_dynimacEffectNum, and OnDestroy
  // removes it by this handle.
  m_casterHid =
      CEffectMgr::Required().Create(m_casterData->effectId, *caster, SBindPont::GetBindPont(m_casterData->bindPoint));
}

void CViewSkillBase::CheckShowCastProgress() const {
  const auto skill = FightTable<CsvSkillCfg>(eAC_CsvSkillCfg)->GetSkillInfo(SkillTableId());
  if (!skill || !skill->isShowCastProgress || IsDestroyed()) return;
  // The table has milliseconds and the event takes seconds, so 2500 becomes 2.5.
  FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::BossShowCast,
                                               static_cast<float>(skill->ActionTime) / 1000);
}

int32_t CViewSkillBase::GetAccelerateTime(int32_t time) const {
  const int32_t perMille = m_curSkillCmd.m_accelerateTime;
  // A rate of 2000 shortens 600 to 300, and 500 stretches it to 1200; below 1 the time stays as it
  // is. The product needs 64 bits, since times above 2147483 would overflow 32.
  return perMille >= 1 ? static_cast<int32_t>(int64_t{time} * 1000 / perMille) : time;
}

bool CViewSkillBase::IsBattleEntity() const {
  return m_casterMt && m_casterMt->GetEnt();
}

std::shared_ptr<NewEntity> CViewSkillBase::GetCasterEnt() const {
  return m_casterMt ? m_casterMt->GetEnt(0) : EntityMgr::Required().GetEnity(m_curSkillCmd.m_casterHid);
}

void CViewSkillBase::SetSkillDir(Engine::Vector3 dir) {
  if (IsFinite(dir)) m_curSkillCmd.m_dirPos = dir;
}

void CViewSkillBase::SetSkillStart(Engine::Vector3 startPos, Engine::Vector3 dir) {
  // Stored unchecked; CreateFlyingEffect creates nothing from a start that is not finite.
  m_curSkillCmd.m_startPos = startPos;
  SetSkillDir(dir);
}

// ---- Events ----

void CViewSkillBase::AddEvent(std::shared_ptr<SkillStep> step) {
  if (!IsDestroyed()) m_events.push_back(std::move(step));
}

void CViewSkillBase::AddEventOfStep(const SkillShowStepCsvData& step, int32_t index,
                                    Engine::Callback<void(int32_t)> fire) {
  const float seconds = static_cast<float>(GetAccelerateTime(step.startTime)) / 1000;
  AddEvent(std::make_shared<SkillStep>(SkillStep{index, seconds, std::move(fire)}));
}

void CViewSkillBase::AddEffectEnt() {
  // One callback serves all steps and gets the index from the event. It reads the end position
  // when it fires, so a target that changed since the cast is used.
  const Engine::Callback<void(int32_t)> fire = WhileAlive(this, [](CViewSkillBase& view, int32_t index) {
    view.CreateEffectEnt(index, view.m_curSkillCmd.m_endPos, nullptr);
  });
  for (int32_t index = 0; index < std::ssize(m_flyData); ++index) {
    if (const SkillShowStepCsvData* step = FlyingStep(index)) AddEventOfStep(*step, index, fire);
  }
}

void CViewSkillBase::_UpdateEvent(float /*fTime*/, float fDTime) {
  m_curSkillTime += fDTime;
  // By index, because an event may add events.
  for (size_t next = 0; next < m_events.size(); ++next) {
    // The copy keeps the event alive while its callback runs, even if that makes the list grow or
    // clears it.
    const std::shared_ptr<SkillStep> event = m_events[next];
    // Marked as ended before the call, so it fires only once. The entry stays in the list, and an
    // event added with a time already past still fires in this pass.
    if (event && m_curSkillTime >= event->fBeginTime && !std::exchange(event->bEnd, true))
      event->eventEnd(event->index);
  }
}

// ---- Flying effects ----

const SkillShowStepCsvData* CViewSkillBase::FlyingStep(int32_t index) const {
  return CheckedIndex(index) < m_flyData.size() ? m_flyData[index].get() : nullptr;
}

void CViewSkillBase::CreateEffectEnt(int32_t index, Engine::Vector3 tarPos, EntityCallback loaded) {
  // Called for its check alone, because a style that flies the first step doesn't use the index
  // for its step.
  CheckedIndex(index);
  if (IsDestroyed()) return;
  if (kSkillStyles[static_cast<size_t>(m_style)].fliesFirstStep) {
    CreateFlyingEffect(0, nullptr);
  } else {
    CreateFlyingEffect(index, std::move(loaded));
  }
  if (m_style == Style::SingleBullet || m_style == Style::MultiBullet) {
    // Each index is noted once, for MoveEditorBullets to move.
    if (std::ranges::find(m_flyEnt, index, &EditorBullet::index) == m_flyEnt.end()) m_flyEnt.push_back({index});
  } else if (m_style == Style::Curve) {
    // Must follow CreateFlyingEffect, which may have moved the start position to the caster's
    // current place.
    StartCurve(tarPos);
  } else if (m_style == Style::Area) {
    NewEntity* area = index == 0 ? FindEnt(0) : nullptr;
    // The effect was created at the cast's start position, but an area belongs at its target.
    if (area && IsFinite(m_curSkillCmd.m_endPos)) area->SetPos(m_curSkillCmd.m_endPos);
    if (m_skillEditer) HitTargetInEditor();
  }
}

void CViewSkillBase::CreateFlyingEffect(int32_t stepIndex, EntityCallback loaded) {
  const SkillShowStepCsvData* step = FlyingStep(stepIndex);
  if (!step || step->effectId == 0) return;
  // Such a step starts from where the caster is and looks now, not at the time of the cast. The
  // new values stay in the command, so later effects start from them too, unless they are changed
  // again.
  if (step->correctPos && m_casterMt && !m_casterMt->GetIsDestory()) {
    if (const auto move = m_casterMt->GetMoveInfo(0)) m_curSkillCmd.m_startPos = move->m_pos;
    if (const std::shared_ptr<BattleEntity> unit = m_casterMt->GetEnt()) {
      // The angle turns about the vertical axis: 0 degrees gives (0, 0, 1) and 90 gives (1, 0, 0).
      const float facing = unit->GetRotate().y * Engine::kRadians;
      m_curSkillCmd.m_dirPos = {std::sin(facing), 0, std::cos(facing)};
    }
  }
  if (!IsFinite(m_curSkillCmd.m_startPos)) return;
  AddEnt(CEffectMgr::Required().Create(step->effectId, m_curSkillCmd.m_startPos, AnglesAlong(m_curSkillCmd.m_dirPos),
                                       std::move(loaded)));
  // Counts only effects that were really requested; the returns above leave the number alone.
  ++m_dynimacEffectNum;
}

void CViewSkillBase::RemoveEffectEnt(int32_t index) {
  // The removal counts even when the effect is already gone, or the number would never come down
  // to 0.
  if (FindEnt(index)) CEffectMgr::Required().Destroy(GetHId(index));
  CountEffectAsRemoved();
}

// Removals are all that ends a view with dynamic effects, so it also ends when it never had one to remove.
void CViewSkillBase::CountEffectAsRemoved() {
  --m_dynimacEffectNum;
  // Two effects and two removals go 2, 1, 0 and end the view. A removal without any effect gives
  // -1, which ends only a dynamic skill's view.
  if (m_dynimacEffectNum == 0 || (m_dynimacEffectNum < 0 && IsDynamicEffect())) m_Destory = true;
}

void CViewSkillBase::StopMove() {
  // m_Move holds for the whole view, so with several bullets one that stops must not halt the
  // others.
  if (m_style == Style::SingleBullet) m_Move = false;
}

void CViewSkillBase::_UpdateMove(float fTime, float fDTime) {
  for (int32_t index = 0; index < MoveCount(); ++index) {
    NewEntity* effect = FindEnt(index);
    MtBaseMoveInfo* move = FindMove(index);
    // An effect that is still loading is left out until it is ready.
    if (!effect || !effect->IsInited() || !move) continue;
    _UpdateMove(fTime, fDTime, *effect, *move);
    // Without a direction the effect keeps the way it faced last.
    if (IsDirection(move->m_dir)) effect->SetDirection(AnglesAlong(move->m_dir));
  }
}

void CViewSkillBase::StartCurve(Engine::Vector3 target) {
  const SkillShowStepCsvData* step = FlyingStep(0);
  if (!step || !step->server_needFly) return;
  const bool isFlat = step->skillID == 610001 || step->skillID == 600004;
  const auto curve = std::make_shared<TweenCurve>();
  curve->from = m_curSkillCmd.m_startPos;
  curve->to = target;
  curve->front = curve->back = {0, isFlat ? 0.004f : 5, 0};
  // Start and end time are added before the acceleration: 200 and 800 at a rate of 2000 give 500
  // milliseconds, so 0.5 seconds.
  curve->duration = static_cast<float>(GetAccelerateTime(step->startTime + step->endTime)) / 1000;
  curve->Play(true);
  m_LstTweencurve.push_back(curve);
}

void CViewSkillBase::MoveAlongCurves(float fDTime) {
  for (int32_t index = 0; index < std::ssize(m_LstTweencurve); ++index) {
    const Engine::Vector3 point = m_LstTweencurve[index]->OnUpdate(fDTime);
    // The first curve moves the first effect, and so on. Only x and z are taken from the curve;
    // the effect stays at height 0, and a point that is not finite leaves it where it is.
    if (NewEntity* effect = FindEnt(index); effect && IsFinite(point)) effect->SetPos({point.x, 0, point.z});
  }
}

// In the editor this does the logic's part: it flies each bullet to the target and reports the
// hits itself. At speed 10, a frame of 0.02 seconds moves a bullet by 0.2.
void CViewSkillBase::MoveEditorBullets(float fDTime) {
  constexpr float kSpeed = 10, kArrivalDistance = 0.1f;
  const Engine::Vector3 target = m_curSkillCmd.m_endPos;
  for (size_t next = 0; next < m_flyEnt.size() && IsFinite(target); ++next) {
    // One arrival stops all that a single bullet's view has.
    if (m_style == Style::SingleBullet && std::ranges::any_of(m_flyEnt, &EditorBullet::hasArrived)) return;
    const int32_t index = m_flyEnt[next].index;
    NewEntity* bullet = m_flyEnt[next].hasArrived ? nullptr : FindEnt(index);
    if (!bullet) continue;
    // It stops at the target: a step of more than twice the arrival distance would pass it to and fro for ever.
    CmdFspHit landing;
    landing.pos = Engine::Vector3::MoveTowards(bullet->GetPos(), target, fDTime * kSpeed);
    bullet->SetPos(landing.pos);
    if (Engine::Vector3::Distance(landing.pos, target) > kArrivalDistance) continue;
    // Set before the hits are sent, so this bullet can't arrive a second time.
    m_flyEnt[next].hasArrived = true;
    HitTargetInEditor();
    DoCmd(landing);
    RemoveEnt(index);
  }
}

// ---- Hits ----

void CViewSkillBase::HitTargetInEditor() {
  CmdFspHit hit;
  hit.bPlayer = true;
  hit.hid = m_curSkillCmd.m_targetHid;
  // Goes through DoCmd, so a hit in the editor takes the same way as one from the logic.
  DoCmd(hit);
}

void CViewSkillBase::OnHit(const CmdFspHit& hit) {
  constexpr int32_t kBoss = 1, kHero = 2;
  // A hit that isn't on a creature has only a place, so its effect stands free at that position
  // and nobody reacts.
  if (!hit.bPlayer) {
    if (m_flyHitData && m_flyHitData->effectId > 0 && IsFinite(hit.pos))
      CEffectMgr::Required().Create(m_flyHitData->effectId, hit.pos, {});
    return;
  }
  // Handle 0 means that the command names only the view, whose first entity is then the target.
  const std::shared_ptr<NewEntity> target =
      EntityMgr::Required().GetEnity(hit.hid == 0 && hit.hitMt ? hit.hitMt->GetHId(0) : hit.hid);
  const Row step = m_hitData;
  if (!step || !target) return;
  // Only a boss or a hero that has a view is told to react; other targets get just the effect.
  if (hit.hitMt && (hit.nCreatureType == kBoss || hit.nCreatureType == kHero)) {
    CmdFspState struck;
    struck.type = eMTShowState::OnHit;
    struck.bAdd = true;
    hit.hitMt->DoCmd(struck);
  }
  const bool isMetal = hit.nCreatureType != kHero && hit.monsterType == eMonsterType::CanDestroyedPoliceCar;
  // Metal with its own effect 52 shows 52; with 0 there it falls back on the ordinary effect.
  const int32_t effectId = isMetal && step->effectIdOnMetal >= 1 ? step->effectIdOnMetal : step->effectId;
  CEffectMgr::Required().Create(effectId, *target, SBindPont::GetBindPont(step->bindPoint));
}

}  // namespace MavoGame
