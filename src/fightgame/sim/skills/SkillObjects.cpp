/*
 * Creates the objects that a skill's use puts on the map and runs them frame by frame until they
 * end. CreateSkillObject picks the kinds from the skill's row, and each object gets its data
 * before the map gets it. After that EnterFrame holds it back until its start time, then hands the
 * frame to the Step of its kind, where false ends it. The steps move it through Advance, which
 * also watches the life time, and act on creatures through the skill's data logic, looking up the
 * caster again when they need it.
 */
#include "fightgame/sim/skills/SkillObjects.h"

#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/skills/Scanners.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {

// Keeps the caster as type and id, not as a pointer, because the object may outlast it. Without a
// step the flight times stay 0: it is active at once and IsFlightOver stays false.
CSkillObjectBase::CSkillObjectBase(const SkillCast& cast, const SkillShowStepCsvData* step, int32_t index)
    : CObject(cast.me.Stage(), THINGCLASS_Skill, cast.me.Stage().SkillObjects().GenerateUid()),
      m_skill(cast.skill),
      m_ownerType(cast.me.GetClassId()),
      m_ownerId(cast.me.GetUid()),
      m_beginFrameIndex(m_stage.Frame()),
      m_liveTime(cast.me.GetAcceleratedTime(cast.show.lifeTime)),
      m_hasParts(cast.show.showType == eSkillShowType::MultiBullet || cast.show.showType == eSkillShowType::Curve) {
  m_mtBase = cast.view;
  m_index = index;
  Place(cast.pos, cast.dir);
  if (!step) return;
  m_beginFlyTime = cast.me.GetAcceleratedTime(step->startTime);
  m_endFlyTime = cast.me.GetAcceleratedTime(step->endTime);
  m_stayTime = step->stayTime;
  m_moveSpeed = FixedMath::Create(step->flySpeed) * 2;  // the table has it in scene units
}

// The start time itself still counts as waiting: with 100 and frames of 50 ms, ages 50 and 100
// wait and 150 is the first active one. OnWaitOver runs once, just before that first Step. A start
// time of 0 skips it altogether.
bool CSkillObjectBase::EnterFrame(int32_t frameIndex) {
  if (m_beginFlyTime > 0) {
    if (AgeIn(frameIndex) <= m_beginFlyTime) return true;
    if (!std::exchange(m_isCreate, true)) OnWaitOver();
  }
  return Step(frameIndex);
}

bool CSkillObjectBase::Advance(int32_t frameIndex) {
  return !IsCanOver(frameIndex) && CObject::EnterFrame(frameIndex);
}

void CSkillObjectBase::Destory() {
  // An object with parts shares its view with the others of the same use, so it asks for the
  // removal of a part instead of running CObject::Destory, and then lets go of its own reference.
  if (!m_hasParts) return CObject::Destory();
  CmdFspDynamicEffect removal;
  removal.bCreate = false;
  removal.index = m_index - 2;
  SendToView(removal);
  m_mtBase = nullptr;
}

CCreature* CSkillObjectBase::GetOwner() {
  return m_stage.GetCreature(m_ownerType, m_ownerId);
}

int32_t CSkillObjectBase::GetSkillId() const {
  return m_skill.Id;
}

void CSkillObjectBase::ShowPart(Engine::Vector3 pos) const {
  CmdFspDynamicEffect part;
  part.index = m_index;
  part.pos = pos;
  SendToView(part);
}

void CSkillObjectBase::BeHit(const CCreature& receiver) const {
  if (!m_mtBase) return;
  CmdFspHit hit;
  hit.bPlayer = true;
  hit.nCreatureType = receiver.IsPlayer() ? 2 : receiver.IsBoss() ? 1 : 0;
  hit.hitMt = receiver.GetMtBase();
  hit.monsterType = receiver.GetMonsterType();
  SendToView(hit);
}

void CSkillObjectBase::BeHit(Vector2d pos) const {
  CmdFspHit hit;
  hit.pos = CMap::ToWorldPos(pos);
  SendToView(hit);
}

void CSkillObjectBase::HitTarget(CCreature& owner, CCreature& target) {
  // Set before the logic runs, which thus finds the object already spent. The object stays for the
  // rest of this frame; its next Step sees the flag and ends it, even when the skill has no data
  // logic.
  m_hit = true;
  if (const CSkillDataLogic* logic = CSkillDataLogic::Of(owner, m_skill.Id))
    logic->ActivateOnceFly(*this, owner, target, m_skill.Id);
  BeHit(target);
}

void CSkillObjectBase::AddTo(Hash& hash) const {
  CObject::AddTo(hash);
  hash.Add(m_skill.Id, m_ownerType, m_ownerId, m_beginFrameIndex, m_beginFlyTime, m_endFlyTime, m_liveTime, m_stayTime,
           m_hit);
}

void CSkillObjectFly::CreateData(CCreature&) {
  SetPaths(m_dirPos, m_skill.Id, m_moveSpeed);
}

// Flies first, then stands for m_stayTime, still looking for a target. With a stay of 100 and
// frames of 50 ms, it stops in one frame, has 50 left in the next and ends in the one after.
// Without a stay it ends with its flight. An end time of 0 leaves just a hit or the life time to
// end it.
bool CSkillObjectFly::Step(int32_t frameIndex) {
  if (m_hit) return false;
  if (m_FlyEnd) {
    m_stayTime -= kFrameMs;
    if (m_stayTime <= 0) return false;
  } else if (IsFlightOver(frameIndex)) {
    if (m_stayTime <= 0) return false;
    StopMove();
    TellView(&ThingView::StopMove);
    m_FlyEnd = true;
  }
  if (!Advance(frameIndex)) return false;
  if (CCreature* target = Scan(m_stage.Map(), TScanAeSkillFly{this})) HitTarget(*GetOwner(), *target);
  return true;
}

void CSkillObjectFlyReach::CreateData(CCreature& me) {
  const CTarDepParams& aim = me.GetTarDepParams(m_skill.Id);
  // May be null. The object then keeps its first direction until its flight or life is over.
  m_target = m_stage.GetCreature(aim.m_margetObjType, aim.m_targetObjId);
  SetPaths(m_dirPos, m_skill.Id, m_moveSpeed);
}

bool CSkillObjectFlyReach::Step(int32_t frameIndex) {
  if (m_hit) return false;
  const bool hasLivingTarget = m_target && !m_target->IsDie();
  // The flight time counts only without a living target; a living one is pursued until the life
  // time ends. Both endings show a hit on the ground, while a real hit was already shown by
  // HitTarget.
  if ((!hasLivingTarget && IsFlightOver(frameIndex)) || !Advance(frameIndex)) {
    BeHit(m_curPos);
    return false;
  }
  CCreature* owner = GetOwner();
  if (!owner || !m_target) return true;
  // Aims again after the move, so the new course takes effect in the next frame.
  SetPaths(DirTo(*m_target), m_skill.Id, m_moveSpeed);
  if (DistanceTo(*m_target) <= FixedMath::Create(3)) HitTarget(*owner, *m_target);
  return true;
}

void CSkillObjectFlyReach::AddTo(Hash& hash) const {
  CSkillObjectBase::AddTo(hash);
  if (m_target) hash.Add(m_target->GetClassId(), m_target->GetUid());
}

void CSkillObjectFlyDelay::CreateData(CCreature& me) {
  // Clears what the constructor took from the step, as this kind stays in its place.
  m_moveSpeed = m_stayTime = 0;
  // Comes from the caster's record of the skill, so AssignSkillData must have filled that before
  // the object is made.
  m_channelTime = me.GetSkillInfo(m_skill.Id).m_channelTime;
  m_delayTime = m_skill.DelayTime;
  m_intervalTime = me.GetAcceleratedTime(m_skill.ChargesOrInterval);
}

void CSkillObjectFlyDelay::OnWaitOver() {
  if (m_index >= 1) ShowPart(GetWorldPos());
}

bool CSkillObjectFlyDelay::Step(int32_t frameIndex) {
  if (!Advance(frameIndex)) return false;
  // m_isContinue is tested first, so the countdown stops after the last time it goes off. The
  // object itself remains until its life time is over.
  if (!m_isContinue || !IsDelayEnd()) return true;
  if (CCreature* owner = GetOwner()) {
    const CSkillDataLogic* logic = CSkillDataLogic::Of(*owner, m_skill.Id);
    if (logic) logic->ActivateOnceFlyDelay(*this, *owner, m_skill.Id, m_isCriticalFlag);
    BeHit(m_curPos);
  }
  // IsDelayEnd has either set a new delay or left it at 0 or below, which makes this time the
  // last.
  m_isContinue = m_delayTime >= 1;
  return true;
}

// Sets the next delay when the channel time has room for another interval.
bool CSkillObjectFlyDelay::IsDelayEnd() {
  const bool repeats = m_channelTime >= 1;
  if (repeats) m_channelTime -= kFrameMs;
  m_delayTime -= kFrameMs;
  if (m_delayTime > 0) return false;
  // With a delay of 100, a channel of 300, an interval of 100 and frames of 50 ms, it goes off
  // after 100, 200 and 300 ms: the channel has 200, 100 and 0 left, and 0 has no room for another.
  if (repeats && m_channelTime >= m_intervalTime) m_delayTime = m_intervalTime;
  return true;
}

void CSkillObjectFlyDelay::AddTo(Hash& hash) const {
  CSkillObjectBase::AddTo(hash);
  hash.Add(m_delayTime, m_intervalTime, m_channelTime, m_isContinue, m_isCriticalFlag);
}

bool CSkillObjectBarrier::Step(int32_t frameIndex) {
  // Counts from the cast, wait included: a start of 200 and an end of 1000 leave about 800 ms of
  // barrier.
  if (m_endFlyTime > 0 && AgeIn(frameIndex) > m_endFlyTime) return false;
  // The flag is set even if the caster is gone, so building is tried in one frame only.
  CCreature* owner = std::exchange(m_isCreateBarrier, true) ? nullptr : GetOwner();
  if (owner) {
    const float radius = CreateBarrier(*owner);
    // Needs the corners that CreateBarrier has just set, as does the scan that follows.
    m_stage.Map().SetPropBarrier(*this, true);
    CreateBarrierEnd(*owner, radius);
  }
  return Advance(frameIndex);
}

float CSkillObjectBarrier::CreateBarrier(CCreature& owner) {
  const Vector2d dir = owner.GetTarDepParams(m_skill.Id).m_direction;
  const int64_t halfWidth = FixedMath::Create(m_skill.Radius + 1.0f);
  if (m_skill.ClickType == Select_Pos) {
    // Centred on the aimed position: a Width of 4 and a Radius of 2 reach 5 units each way along
    // the direction and 3 to each side.
    const Vector2d half = dir * (m_skill.Width + 1);
    m_corners = Quad::Along(m_curPos - half, m_curPos + half, dir, halfWidth);
    return m_skill.Radius;
  }
  const Vector2d start = owner.GetPos() + dir, length = dir * m_skill.MaxRange;
  // The object moves from the aimed position to the barrier, because CreateBarrierEnd scans and
  // applies the skill from m_curPos.
  SetPos(owner.GetPos() + length / 2);
  TellView(&ThingView::SetSkillStart, CMap::ToWorldPos(start), dir.ToVector3(0));
  ShowPart();
  m_corners = Quad::Along(start, start + length, dir, halfWidth);
  return static_cast<float>(m_skill.MaxRange) * 0.5f;
}

void CSkillObjectBarrier::CreateBarrierEnd(CCreature& owner, float radius) {
  SkillApplication application{m_skill, owner, Scan(m_stage.Map(), TScanAeSkillBarrier{m_curPos, radius, m_corners}),
                               m_curPos};
  const CSkillDataLogic* dataLogic = CSkillDataLogic::Of(owner, m_skill.Id);
  // Without a data logic nobody is stopped or shown as hit either. The skill logic below is
  // optional and gets the whole list once, before the targets are handled one by one.
  if (application.targets.empty() || !dataLogic) return;
  if (const CSkillLogic* logic = m_stage.Logics().GetSkillLogic(m_skill.LogicId))
    logic->onServerActivateOnce(application);
  for (CCreature* target : application.targets) {
    target->StopMove();
    BeHit(*target);
    if (owner.isEnemy(target)) dataLogic->EffectOnUnitOnce(owner, *target, false, m_skill.Id);
  }
}

namespace {

template <class Kind>
std::shared_ptr<CSkillObjectBase> EnterSkillObject(const SkillCast& cast, const SkillShowStepCsvData* step,
                                                   int32_t index) {
  const std::shared_ptr<CSkillObjectBase> object = std::make_shared<Kind>(cast, step, index);
  // A virtual call, which the base constructor couldn't direct to the derived kind. It comes
  // before Enter so that the map gets a complete object.
  object->CreateData(cast.me);
  cast.me.Stage().Map().Enter(*object);
  return object;
}

// Step 2 of the show lands on the aimed position, the others on free points around it. Each place is marked.
void EnterCurve(SkillCast cast, const SkillShowStepCsvData& step, int32_t index) {
  FightStage& stage = cast.me.Stage();
  if (index != 2) {
    // Changes this call's own copy of the cast, so the next step starts from the aimed position
    // again. The direction has to be worked out anew for the new place.
    stage.Map().findRandomPos(cast.pos, 3, true);
    cast.dir = CAlgo::CalcDir(cast.pos, cast.me.GetTarDepParams(cast.skill.Id).m_startPosition);
  }
  EnterSkillObject<CSkillObjectFlyDelay>(cast, &step, index);
  const EffectRequest mark{cast.skill.ChargeShowId, CMap::ToWorldPos(cast.pos), CMap::ToWorldPos(cast.dir),
                           static_cast<float>(cast.skill.DelayTime) * 0.001f, cast.skill.Radius};
  stage.Map().AddEffectLst(stage.Tell(&StageView::CreateEffect, mark));
}

std::shared_ptr<CSkillObjectBase> EnterProjectile(SkillCast cast, const SkillShowStepCsvData& step, int32_t index) {
  if (cast.view) {
    Engine::Guarded([&] {
      // Adds the entry before its position is set. The index counts projectiles from 0, matching
      // the entries added before it for this use.
      cast.view->AddMoveInfo();
      cast.view->SetPos(CMap::ToWorldPos(cast.pos), index);
    });
  }
  // Steps with angles of -15, 0 and 15 fan out around the aim; the turns don't add up, as the cast
  // is a copy.
  if (step.vAngle.y != 0) cast.dir = cast.dir.Rotated(Vector2d::CreateRotation(Engine::ToInteger(step.vAngle.y)));
  return cast.skill.IsFlyReach ? EnterSkillObject<CSkillObjectFlyReach>(cast, &step, index)
                               : EnterSkillObject<CSkillObjectFly>(cast, &step, index);
}

}  // namespace

std::shared_ptr<CSkillObjectBase> CreateSkillObject(const SkillCast& cast) {
  const SkillCsvInfo& skill = cast.skill;
  if (!skill.isFlySub) return EnterSkillObject<CSkillObjectBase>(cast, nullptr, 0);
  if (skill.isFlyDelaySub && cast.show.showType != eSkillShowType::Curve) {
    return EnterSkillObject<CSkillObjectFlyDelay>(cast, nullptr, 0);
  }
  std::shared_ptr<CSkillObjectBase> lastProjectile;
  int32_t projectiles = 0;
  const auto steps = cast.me.Stage().Tables().Steps(skill.ShowId);
  for (int32_t index = 0; index < std::ssize(steps); ++index) {
    const SkillShowStepCsvData& step = *steps[index];
    // Skipped steps still count in the index that EnterCurve gets, but not in the number of
    // projectiles.
    if (!step.server_needFly) continue;
    if (skill.isFlyDelaySub) {
      EnterCurve(cast, step, index);
    } else if (skill.isBarrierSkill) {
      EnterSkillObject<CSkillObjectBarrier>(cast, &step, 0);
      // One barrier per use, from the first step that flies. Like curves, it leaves the result
      // null.
      break;
    } else {
      lastProjectile = EnterProjectile(cast, step, projectiles++);
    }
  }
  return lastProjectile;
}

}  // namespace MavoGame
