/*
 * Keeps a creature's properties and states, and passes their changes on to its movement and its
 * view. SetPropNum stores a base value, then lets the derived class react through ApplyAttrs, and
 * last brings the speed up to date; AddPropNum, SetHp and SetState all write through it. The
 * methods for the view fill one command each and send it, without touching the properties. AddTo
 * gathers in a hash the state that has to agree between peers.
 */
#include "fightgame/sim/creatures/CCreature.h"

#include <algorithm>

#include "engine/values/Format.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/skills/CImpact.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

bool CanWriteProperty(int32_t propType) {
  if (CreatureProperties::IsValid(propType)) return true;
  Engine::Log::Error(Engine::Format("SetPropNum  proptype = {0}越界", Engine::EnumOf<CreatureProp>().NameOf(propType)));
  return false;
}

}  // namespace

CCreature::CCreature(FightStage& stage, EThingType classId, int64_t uid) : CObject(stage, classId, uid) {}

int32_t CCreature::LogUnknownProperty(int32_t propType) {
  Engine::Log::Error(Engine::Format("GetPropNum 生物没有这个值 请查看是否从服务器传过来没有 proptype = {0}", propType));
  return 0;
}

void CCreature::SetPropNum(int32_t propType, int32_t value) {
  if (!CanWriteProperty(propType)) return;
  const int32_t old = m_properties.Base(propType);
  m_properties.SetBase(propType, value);
  ApplyAttrs(propType, value, old);
  AfterPropertyWrite(propType);
}

// The bounds are applied after SetPropNum, so ApplyAttrs hears the raw sum: 90 HP of 100 plus 30
// reaches it as 120, and then the base becomes 100. The correction goes straight to the base and
// does not call ApplyAttrs again.
void CCreature::AddPropNum(int32_t propType, int32_t delta) {
  if (!CanWriteProperty(propType)) return;
  SetPropNum(propType, m_properties.Base(propType) + delta);
  // Read again and not computed, so that a change made within ApplyAttrs counts.
  const int32_t value = m_properties.Base(propType);
  if (propType == CREATURE_PROPID_HPCUR) {
    const int32_t max = GetMaxHP();
    // While no maximum is set, HP is only kept from falling below 0.
    m_properties.SetBase(propType, std::clamp(value, 0, max >= 1 ? max : INT32_MAX));
  } else if (propType == CREATURE_PROPID_ENERGY) {
    m_properties.SetBase(propType, value <= 0 ? 0 : std::min(value, GetEnergyMax()));
  }
}

void CCreature::AddPropPercenet(int32_t propType, int32_t perMille) {
  if (!CreatureProperties::IsValid(propType)) return;
  // The base stays as it is, so adding 100 and later -100 leaves no rounding behind. ApplyAttrs
  // gets the bonus here, not the new value, in its second argument.
  m_properties.AddBonus(propType, perMille);
  ApplyAttrs(propType, perMille, GetPropNum(propType));
  if (propType == CREATURE_PROPID_ACCELERATE) {
    // The view wants a factor: 1500 becomes 1.5.
    TellView(&ThingView::SetAccelerate, static_cast<float>(GetPropNum(propType)) / 1000);
  }
  AfterPropertyWrite(propType);
}

// Only the walking speed needs work after a write. During a skill's move that move's speed must
// stay. In a stun the new speed is not applied either, but a steered creature notes that it is
// owed.
void CCreature::AfterPropertyWrite(int32_t propType) {
  if (propType != CREATURE_PROPID_MOVESPEEDLEVEL || IsMovedBySkill()) return;
  if (!CheckState(State_Faint)) return SetSpeed(GetSpeed());
  // An AI names the speed with each of its moves.
  if (IsSteered()) m_isSpeedStale = true;
}

void CCreature::SetHp(int32_t hp) {
  // The lower bound is applied last, so the result is 0 even if the maximum is below 0.
  SetPropNum(CREATURE_PROPID_HPCUR, std::max(std::min(hp, GetMaxHP()), 0));
}

// A stun ends the impacts that do not outlast it before its bit is set. When it ends, the creature
// is stopped and its action time cleared while the bit is still on.
void CCreature::SetState(int32_t stateId, bool on) {
  if (stateId == State_Faint && on) ImpactOnFaintDisplay();
  if (stateId == State_Faint && !on) {
    DoStop();
    SetActionTime(0);
  }
  // All states share one integer, a bit for each: state 3 is the value 8, so switching it on turns
  // 5 into 13, and off turns 13 back into 5.
  const int32_t states = GetPropNum(CREATURE_PROPID_STATE), bit = 1 << (stateId & 31);
  SetPropNum(CREATURE_PROPID_STATE, on ? states | bit : states & ~bit);
  PushStateCmd(stateId, on);
}

bool CCreature::IsLimitMove() const {
  return CheckState(State_LimitMove) || CheckState(State_UnSealFlag) || CheckState(State_Faint) || !IsCanDoAction();
}

bool CCreature::IsCanSeeObj(const CCreature& obj) const {
  // Friends, the dead and steered creatures are seen in any case. From level 1 on stealth no
  // longer matters, only an equal level: an enemy of level 2 is seen by level 2, but not by level
  // 3.
  if (obj.IsSteered() || obj.IsDie() || !isEnemy(&obj)) return true;
  return obj.m_specialLevel < 1 ? !obj.CheckState(State_InStealthMode) : obj.m_specialLevel == m_specialLevel;
}

// Nothing counts this down. The start frame is kept beside the length, and GetActionTime works out
// the rest from the current frame, so a new call replaces what was left.
void CCreature::SetActionTime(int32_t ms) {
  m_actionTime = GetAcceleratedTime(ms);
  m_actionFrame = m_stage.Frame();
}

int32_t CCreature::GetActionTime() const {
  return std::max(m_actionTime - kFrameMs * (m_stage.Frame() - m_actionFrame), 0);
}

int32_t CCreature::GetAcceleratedTime(int32_t ms) const {
  // An acceleration of 1000 is the usual pace: at 1500, 600 ms shrink to 400. The product is taken
  // in 64 bits, where it cannot overflow.
  return static_cast<int32_t>(FixedMath::Divide(int64_t{ms} * 1000, GetPropNum(CREATURE_PROPID_ACCELERATE)));
}

void CCreature::CreateView(const MtCreatureInfo& info, Engine::Callback<void()> onLoaded) {
  m_mtBase = m_stage.Tell(&StageView::CreateCreatureView, info, IsMaster(), std::move(onLoaded));
  TellView(&ThingView::SetPos, info.startPos, m_index);
  TellView(&ThingView::SetDir, m_dirPos.ToVector3(0), m_index);
}

void CCreature::CreateHeadInitOk() {
  // A head command carries one kind of news, and only the fields of that kind are filled in. Name,
  // HP, level and camp therefore go out one by one.
  CmdFspUIHead head(CmdFspUIHead::kName);
  head.name = m_name;
  SendToView(head);
  UpdateHeadHP();
  UpdateHeroHeadLv();
  UpdateCamp();
}

void CCreature::UpdateHeadHP() {
  if (!m_mtBase) return;
  CmdFspUIHead head(CmdFspUIHead::kHitPoints);
  head.curHp = GetHP();
  head.maxHp = GetMaxHP();
  SendToView(head);
}

void CCreature::UpdateHeroHeadLv() {
  CmdFspUIHead head(CmdFspUIHead::kLevel);
  head.lv = GetPropNum(CREATURE_PROPID_HEROCOMBAT_LEVEL);
  SendToView(head);
}

void CCreature::UpdateCamp() {
  if (!m_mtBase) return;
  // Who only watches sees the fight from the leader's side.
  const CPlayer* viewer = m_stage.Players().GetMaster();
  if (!viewer) viewer = m_stage.Players().GetLeader();
  CmdFspUIHead head(CmdFspUIHead::kTeam);
  // With nobody to take sides for, the creature is shown as a friend.
  head.bTeam = !viewer || viewer->isFriend(this);
  SendToView(head);
}

void CCreature::SetHeadVisible(bool visible) {
  CmdFspUIHead head(CmdFspUIHead::kVisible);
  head.bShow = visible;
  SendToView(head);
}

void CCreature::ShowFloatingText(std::string text, eHUDType type, float damagePercent) {
  CmdFspUIHead head(CmdFspUIHead::kFloatingText);
  head.hudText = std::move(text);
  head.hudType = type;
  head.damagePercent = damagePercent;
  SendToView(head);
}

void CCreature::ShowStateHud(int32_t stateId) {
  if (IsMonster() && stateId == State_Faint) ShowFloatingText("眩晕", eHUDType::ENEMY_DIZZY);
  if (IsMonster() && stateId == State_Silent) ShowFloatingText("沉默", eHUDType::ENEMY_SLIENT);
}

void CCreature::ShowHeadShotHud() {
  ShowFloatingText("爆头", eHUDType::ENEMY_HEADSHOOT);
}

void CCreature::CreateEffect(int32_t effectId, int32_t bindPos) {
  CmdFspUIHead head(CmdFspUIHead::kEffect);
  head.effectId = effectId;
  head.effectBindPos = bindPos;
  SendToView(head);
}

void CCreature::ShowBuff(bool add, int32_t effectId, int32_t bindType) {
  CmdFspBuff buff;
  buff.bAdd = add;
  buff.effectId = effectId;
  buff.bindType = bindType;
  SendToView(buff);
}

void CCreature::ShowHeadPointer(bool show) {
  constexpr int32_t kPointerEffect = 30335;
  ShowBuff(show, kPointerEffect, static_cast<int32_t>(eBindType::CreatureHeadPos));
}

void CCreature::ShowLife(bool isAlive) {
  CmdFspLife life;
  life.state = isAlive;
  life.realCampId = getCampId();
  life.monsterType = GetMonsterType();
  SendToView(life);
}

void CCreature::SetVisble(bool visible) {
  m_isVisible = visible;
  CmdFspState state;
  state.type = eMTShowState::Show;
  state.bAdd = visible;
  SendToView(state);
  SetHeadVisible(visible);
}

void CCreature::PushStateCmd(int32_t stateId, bool on) {
  // The range depends on the order of DState: a state put between State_Faint and State_UnSealFlag
  // would be sent to the view as well.
  const bool isShown = stateId == State_InCombat || (stateId >= State_Faint && stateId <= State_UnSealFlag);
  if (!isShown || (stateId == State_Unbreakable && !m_creatureLogicEnabled)) return;
  CmdFspState state;
  state.bAdd = on;
  if (stateId == State_InCombat) state.type = eMTShowState::InCombat;
  if (stateId == State_Faint) state.type = eMTShowState::Faint;
  if (stateId == State_UnSealFlag) state.type = eMTShowState::SealFlag;
  SendToView(state);
  ShowStateHud(stateId);
}

void CCreature::ClearShootSound() {
  // The handle is set to 0 as it is handed over, so a second call does nothing.
  if (m_soundUid != 0) m_stage.Tell(&StageView::RemoveSound, std::exchange(m_soundUid, 0));
}

void CCreature::AddTo(Hash& hash) const {
  CObject::AddTo(hash);
  // The flags take the three lowest bits and the logic those above: a logic of 2, stopped, with
  // moves enabled and no stale speed, gives 16 + 4 + 2 = 22.
  const int32_t logic =
      static_cast<int32_t>(m_creatueLogic) << 3 | m_creatueLogicStopped << 2 | m_enableMoveLogic << 1 | m_isSpeedStale;
  // The time left is hashed, not its two fields, so action times that have run out count alike,
  // whenever they began.
  hash.Add(m_properties.Digest(), logic, GetActionTime(), m_enterCombatTime, m_nextActionTime);
  m_action.AddTo(hash);
  m_taunts.AddTo(hash);
  for (const CdInfo& cooldown : mCooldownTimes) hash.Add(cooldown.id, cooldown.sframeIndex, cooldown.tm);
  for (const std::shared_ptr<CImpact>& impact : m_impacts) impact->AddTo(hash);
  for (const std::shared_ptr<CSkill>& skill : mSkills) hash.Add(skill->GetSkillId(), skill->mSkillLevel);
  if (const auto* move = std::get_if<CmdFspLogicMove>(&m_nextSkillCmd)) hash.Add(move->m_dir, move->m_pos);
  if (const auto* skill = std::get_if<CmdFspLogicSendSkill>(&m_nextSkillCmd)) {
    hash.Add(skill->skillId, skill->targetType, skill->targetId, skill->m_targetPos, skill->m_dirPos);
  }

  // A question of one peer's script may have made an empty record, so neither those nor the order count.
  uint64_t uses = 0;
  for (const auto& [skillId, info, aim] : m_skillUses) {
    // An instance of -1 marks a record that was only asked for and holds no use.
    if (info.m_instanceId == -1) continue;
    Hash use;
    use.Add(skillId, info.m_instanceId, aim.m_targetObjId, aim.m_targetPosition, aim.m_direction);
    // Each record is hashed by itself and the results are added, as a sum is the same in any
    // order; unsigned overflow merely wraps.
    uses += use.Result();
  }
  hash.Add(uses);
}

}  // namespace MavoGame
