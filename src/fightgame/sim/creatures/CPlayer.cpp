/*
 * Builds a hero's properties from the hero, level and star tables, gives him his skills and AIs,
 * and turns a wish to use a skill into an aimed command. SetPublicPropList is the centre: it wipes
 * and refills the properties, so hero id, level, stars and skill levels have to be set before it,
 * and a change of level runs it again. In a fight, hits given and taken feed his energy, and
 * AddPropNum counts the bullets fired. Energy and bullets are what HasMeansFor asks about. Two
 * counts of bullets run side by side: useBulletCount for the player's own button, m_unusedBullets
 * for the decision that all peers share.
 */
#include "fightgame/sim/creatures/CPlayer.h"

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"
#include "fightgame/sim/ai/CAiPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/map/CMapAreaObj.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/sim/stage/SpecialCases.h"

namespace MavoGame {
namespace {

constexpr int32_t kPassiveSlot = 2;

int32_t LogEmptySkillSlot(int32_t indexOrId) {
  Engine::Log::Error(Engine::Format("技能为空：{0}", indexOrId));
  return 0;
}

}  // namespace

CPlayer::CPlayer(FightStage& stage, int64_t uid) : CCreature(stage, THINGCLASS_ACTOR, uid), m_avoid(stage) {
  EnableCreatureLogic(false);
}

CPlayer::~CPlayer() = default;

// The rows are looked up by hero id, so that must be set first. An empty list keeps the levels
// from before.
void CPlayer::SetSkillLv(const std::vector<int32_t>& skillLv) {
  if (skillLv.empty()) return;
  m_skillLv = skillLv;
  int32_t levelled = 0;
  for (const PlayerInitSkillCsvInfo* skill : m_stage.Tables().InitialSkills(GetHeroID())) {
    // Levels go out in the order of the table's rows, not by slot number: the first row in slot 1
    // or 2 takes the first entry, the next one the second. With the list {5} the second skill
    // falls back to level 1.
    if (skill->nSkillIndx != 0 && skill->nSkillIndx < 3)
      m_skillLvDict.Set(skill->nSkillId, GetSkillLvByIndex(++levelled, 1));
  }
}

// Without a hero row it gives up before a skill is learned or a view made. The AIs come last, so
// their Init meets a hero that already has both.
bool CPlayer::CreateRenderInterface() {
  const HeroCsvData* row = m_stage.Tables().Hero(GetHeroID());
  if (!row) {
    Engine::ReportMistake(Engine::Format("找不到对应的皮肤数据:{0}", GetHeroID()));
    return false;
  }
  for (const PlayerInitSkillCsvInfo* skill : m_stage.Tables().InitialSkills(GetHeroID())) {
    // Attribute skills are left to SetPublicPropList, which gives them their levels from the list.
    if (!skill->IsAttrSkill) skillAddSkill(skill->nSkillId, 1);
  }
  MtCreatureInfo info;
  info.objId = GetUid();
  info.skinId = info.resId = row->SkinID;
  info.startPos = GetWorldPos();
  info.bodyScale = {1, 1, 1};
  info.headPos = 2;
  info.headType = static_cast<eShowHeadType>(row->HeadType);
  CreateView(info, nullptr);
  if (IsMaster()) m_stage.Tell(&StageView::OnLocalHeroShown, *this);
  CreateAis();
  return true;
}

// A hero that enters again keeps its AIs: scripts may hold them.
void CPlayer::CreateAis() {
  // m_isRobot is true by default, so for a steered hero it is m_isSteered that keeps this AI away.
  if (m_isRobot && !m_isSteered && !m_AiPlayer) {
    m_AiPlayer = std::make_unique<CAiPlayer>(*this);
    m_AiPlayer->Init();
  }
  if (IsMaster() && !m_AiMaster) {
    m_AiMaster = std::make_unique<CAiMasterPlayer>(*this);
    m_AiMaster->Init();
  }
}

bool CPlayer::EnterFrame(int32_t frameIndex) {
  // The AIs decide before the base class runs the frame, so that it works with this frame's
  // decisions.
  if (m_AiPlayer && !m_AiPlayer->IsPause) m_AiPlayer->AiLogic(frameIndex);
  // Automatic play changes the state without commands, which the other peers could not follow.
  if (m_AiMaster && m_stage.IsSolo()) m_AiMaster->AiLogic(frameIndex);
  return CCreature::EnterFrame(frameIndex);
}

bool CPlayer::CanExitShoot() const {
  // The same condition under which EnterFrame runs this AI. In a shared fight its flag is not kept
  // up to date and must not hold him back.
  return !m_AiMaster || !m_stage.IsSolo() || m_AiMaster->CanExitShoot;
}

void CPlayer::CheckArea() {
  if (!m_isSteered) return;
  int32_t areaId = -1;
  for (const auto& [uid, shared] : m_stage.Areas().All()) {
    CMapAreaObj& area = *shared;
    if (!area.IsContain(m_curPos)) continue;
    // There is no break: where areas overlap, the last one in the list gives the id, and outside
    // of all it is -1.
    areaId = area.GetDataTypeId();
    // A hidden area still counts for the id but raises no event. Hiding a shown one before the
    // calls keeps the next check from reporting it again.
    if (!area.IsShow()) continue;
    area.SetShow(false);
    m_stage.OnMapAreaGuard(false, this);
    m_stage.Raise(FG_GameEvent::MapAreaGuard, Engine::List{false, ValueOf(*this)});
  }
  m_AreaId = areaId;
}

int32_t CPlayer::GetModelID() const {
  const HeroCsvData* row = m_stage.Tables().Hero(GetHeroID());
  return row ? row->SkinID : 0;
}

// What attribute skills and held impacts have added is taken out before the rows are read, and put
// back after. Take an impact of +50 on a property that no row sets: -50 and then +50 leave it as
// it was, whereas without the first step it would grow by 50 with each rebuild. The rows have to
// come in between, because their SetPropNum overwrites whatever was added earlier.
void CPlayer::SetPublicPropList() {
  TakeBackAttrSkills();
  ApplyPropertyImpacts(-1);
  TakeHeroRow();
  TakeLevelAndStars();
  // Attribute skills begin at slot 4, and take their levels from the start of the list.
  for (const PlayerInitSkillCsvInfo* skill : m_stage.Tables().InitialSkills(GetHeroID())) {
    // Slot 4 reads entry 1 and slot 5 entry 2; past the end of the list the level is 0.
    if (skill->IsAttrSkill) SkillAddAttrSkill(skill->nSkillId, GetSkillLvByIndex(skill->nSkillIndx - 3, 0));
  }
  SetPropNum(CREATURE_PROPID_ACCELERATE, 1000);
  ApplyPropertyImpacts(1);
}

void CPlayer::TakeHeroRow() {
  const HeroCsvData* row = m_stage.Tables().Hero(GetHeroID());
  if (!row) return;
  SetPropNum(CREATURE_PROPID_SUDDENLY_RATE, row->CriticalRate);
  SetPropNum(CREATURE_PROPID_MOVESPEEDLEVEL, row->Speed);
  SetPropNum(CREATURE_PROPID_ENERGYMAX, row->EnergyMax);
  SetPropNum(CREATURE_PROPID_ENERGY, 0);
  SetPropNum(CREATURE_PROPID_ENERGY_HIT_EARN, row->EnergyHitEarn);
  SetPropNum(CREATURE_PROPID_CRITICAL_ADDPER, row->CriticalAddPer);
  SetPropNum(CREATURE_PROPID_ONHITEARN, row->EnergyUnderAttack);
  // CanUsePassiveSkill compares with this stored number, while HasMeansFor works it out afresh.
  // New skill levels therefore reach the former only with the next rebuild.
  AutoSkillCostBulletCount = BulletsForPassive();
  DeadSoundId = row->DeadSound;
}

void CPlayer::TakeLevelAndStars() {
  const auto setFullHp = [this](int32_t hp) {
    SetPropNum(CREATURE_PROPID_HPMAXCUR, hp);
    SetPropNum(CREATURE_PROPID_HPCUR, hp);
  };
  // A level that was never set is 0 and counts as 1.
  const int32_t level = std::max(m_level, 1);
  if (const auto row = m_stage.Tables().levels.GetHeroLevelPropConfor(GetHeroID(), level)) {
    SetPropNum(CREATURE_PROPID_HEROCOMBAT_LEVEL, level);
    setFullHp(row->nMaxHP);
    SetPropNum(CREATURE_PROPID_RUNE_ATTACK, row->nAttack);
    SetPropNum(CREATURE_PROPID_RUNE_DEFENCE, row->nDefence);
    SetPropNum(CREATURE_PROPID_BULLETMAX, row->nBulletMax);
    SetPropNum(CREATURE_PROPID_BULLETNUM, row->nBulletMax);
  }
  if (const auto row = m_stage.Tables().stars.GetData(GetHeroID(), m_StarNum)) {
    // Stars add to what the level row has just set, so they must come second: 1000 HP from the
    // level and 200 from the stars make 1200, both as maximum and as current HP.
    setFullHp(GetMaxHP() + row->HPAdditional);
    AddPropNum(CREATURE_PROPID_RUNE_ATTACK, row->AtkAdditional);
    AddPropNum(CREATURE_PROPID_RUNE_DEFENCE, row->DefAdditional);
  }
}

// A level without a row changes nothing. Otherwise one call gives one skill point, however many
// levels it spans, and the rebuild also refills HP and magazine and empties the energy.
void CPlayer::HandleLevelChange(int32_t nNewLevel, int32_t) {
  if (!m_stage.Tables().levels.GetHeroLevelPropConfor(GetHeroID(), nNewLevel)) return;
  AddPropNum(CREATURE_PROPID_HEROCOMBAT_SKILLVALUE, 1);
  SetPropNum(CREATURE_PROPID_HEROCOMBAT_LEVEL, nNewLevel);
  UpdateHeroHeadLv();
  // Must precede the rebuild, which reads m_level.
  m_level = nNewLevel;
  SetPublicPropList();
}

void CPlayer::OnSkillActiveOrUpdate(int32_t index) {
  // Slot 0 can be neither learned nor raised here.
  if (index < 1 || index >= std::ssize(m_stage.Tables().InitialSkills(GetHeroID()))) return;
  const auto row = m_stage.Tables().initialSkills.GetPlayerInitSkillByIndex(GetHeroID(), index);
  if (!row) return;
  const int32_t heroLevel = GetPropNum(CREATURE_PROPID_HEROCOMBAT_LEVEL);
  // With {3, 6} in the list a hero of level 4 meets one need, so 1 + 1 = 2 is the highest level
  // allowed. The first level needs nothing.
  const int64_t allowed =
      1 + std::ranges::count_if(row->listOpenNeedActorLv, [&](int32_t need) { return need <= heroLevel; });
  const std::shared_ptr<CSkill> learned = skillGetSkill(row->nSkillId);
  if (learned && (learned->mSkillLevel >= allowed || learned->mSkillLevel >= learned->GetMaxLevel())) return;
  // The point is spent only when the skill was really added.
  if (skillAddSkill(row->nSkillId, learned ? learned->mSkillLevel + 1 : 1)) {
    AddPropNum(CREATURE_PROPID_HEROCOMBAT_SKILLVALUE, -1);
  }
}

void CPlayer::AddPropNum(int32_t propType, int32_t delta) {
  CCreature::AddPropNum(propType, delta);
  if (propType != CREATURE_PROPID_BULLETNUM || delta >= 0) return;
  // The delta is negative here, so subtracting it counts up: -3 adds 3 to both counts. Refills
  // leave them alone.
  useBulletCount -= delta;
  m_unusedBullets -= delta;
}

// INT32_MAX when the table gives the hero none.
int32_t CPlayer::BulletsForPassive() const {
  const HeroCsvData* row = m_stage.Tables().Hero(GetHeroID());
  return row ? row->GetTriggerPassiveCountBySkillLv(GetSkillLvByIndex(2, 1)) : INT32_MAX;
}

// For a hero without a bullet count the skill in this slot is an ordinary one. That also keeps
// OnSkillStarted from subtracting INT32_MAX.
bool CPlayer::IsPassiveSkill(int32_t skillId) const {
  const auto row = m_stage.Tables().initialSkills.GetPlayerInitSkillByIndex(GetHeroID(), kPassiveSlot);
  return row && row->nSkillId == skillId && BulletsForPassive() != INT32_MAX;
}

void CPlayer::OnSkillStarted(int32_t skillId) {
  // Bullets above the price stay: with 25 unused and a price of 19, 6 count towards the next one.
  if (IsPassiveSkill(skillId)) m_unusedBullets -= BulletsForPassive();
}

bool CPlayer::HasMeansFor(int32_t skillId) const {
  const std::shared_ptr<CSkill> skill = skillGetSkill(skillId);
  if (!skill || (skill->GetCostEnergy() && GetEnergy() < GetEnergyMax())) return false;
  // Asks m_unusedBullets and not useBulletCount, since each peer must come to the same answer.
  return !IsPassiveSkill(skillId) || m_unusedBullets >= BulletsForPassive();
}

void CPlayer::ApplyAttrs(int32_t propType, int32_t, int32_t) {
  switch (propType) {
    case CREATURE_PROPID_HPCUR:
    case CREATURE_PROPID_HPMAXCUR:
      UpdateHeadHP();
      return m_stage.Tell(&StageView::RefreshPlayerHP, *this);
    case CREATURE_PROPID_ENERGY:
      return m_stage.Tell(&StageView::RefreshPlayerEnergy, *this);
    case CREATURE_PROPID_BULLETNUM:
      return m_stage.Tell(&StageView::RefreshBulletNum, *this);
  }
}

// On a map that locks the HP, no hit takes a steered hero below 5 % of them.
int32_t CPlayer::LimitedByFloor(int32_t damage) const {
  const CMap& map = m_stage.Map();
  if (!m_isSteered || damage <= 0 || !map.IsMasterLockHP() || !map.IsWinGame || isUnbreakable()) return damage;
  const int32_t floor = FixedMath::ToInt(FixedMath::Mul(FixedMath::Create(GetMaxHP()), FixedMath::Create(0.05f)));
  // With a floor of 50, a hit of 30 takes only 10 from a hero with 60 HP. One who is below the
  // floor already loses 0; without the max the hit would heal him.
  return std::min(damage, std::max(GetHP() - floor, 0));
}

void CPlayer::OnDamage(int32_t damage, CCreature* attacker, bool critical, int32_t skillId, CImpact* impact, bool) {
  damage = LimitedByFloor(damage);
  CCreature::OnDamage(damage, attacker, critical, skillId, impact, false);
  // The hit's percentage of the maximum HP, times the earn value: 50 of 1000 HP are 5 %, which
  // with an earn of 2 gives 10 energy. What a shield absorbed counts too, because the base class
  // lowers only its own copy of the damage. The product is taken in 64 bits so that big hits don't
  // overflow.
  const int64_t earned = FixedMath::Divide(int64_t{damage} * GetPropNum(CREATURE_PROPID_ONHITEARN) * 100, GetMaxHP());
  AddPropNum(CREATURE_PROPID_ENERGY, static_cast<int32_t>(earned));
}

void CPlayer::OnCauseDamage(int32_t damage, CCreature* target, int32_t skillId) {
  CCreature::OnCauseDamage(damage, target, skillId);
  // A fixed gain for this scene and skill goes before the skill's own; 0 means that there is none.
  int32_t gain = SpecialCases::FixedEnergyGain(m_stage.Map().GetSceneId(), skillId);
  if (const std::shared_ptr<CSkill> skill = skillGetSkill(skillId); skill && gain == 0)
    gain = skill->GetGainEnergyNum();
  if (gain > 0) AddPropNum(CREATURE_PROPID_ENERGY, gain);
}

void CPlayer::OnDie(CCreature* killer) {
  CCreature::OnDie(killer);
  m_stage.Map().OnPlayerDead();
  if (IsMaster()) m_stage.Raise(FG_GameEvent::PlayerDead, ValueOf(*this));
  m_stage.Tell(&StageView::PlaySound, DeadSoundId, GetWorldPos());
}

void CPlayer::OnRelive() {
  // Sets the HP directly, because HealthIncrement refuses to heal the dead. Impacts that ended
  // with his death don't come back.
  SetHp(GetMaxHP());
  m_stage.Tell(&StageView::RefreshPlayerEnergy, *this);  // a dead hero's head shows none
  SetHeadVisible(true);
  ShowLife(true);
  Teleport(m_iniPos, kMoveByRevival);
}

int32_t CPlayer::GetSkillIdByIndex(int32_t index) const {
  const auto row = m_stage.Tables().initialSkills.GetPlayerInitSkillByIndex(GetHeroID(), index);
  return row ? row->nSkillId : LogEmptySkillSlot(index);
}

int32_t CPlayer::GetIndexBySkillId(int32_t skillId) const {
  const auto row = m_stage.Tables().initialSkills.GetPlayerInitSkillBySkillId(GetHeroID(), skillId);
  return row ? row->nSkillIndx : LogEmptySkillSlot(skillId);
}

int32_t CPlayer::GetSkillLvBySkillId(int32_t skillId) const {
  const int32_t* level = m_skillLvDict.Find(skillId);
  return level ? *level : 1;
}

int32_t CPlayer::GetSkillLvByIndex(int32_t index, int32_t defaultValue) const {
  // Places count from 1, so place 1 is m_skillLv[0]. Place 0 and below give the default as well.
  return index >= 1 && index <= std::ssize(m_skillLv) ? m_skillLv[index - 1] : defaultValue;
}

bool CPlayer::GetSkillValid(int32_t index) const {
  const int32_t skillId = GetSkillIdByIndex(index);
  return skillGetSkill(skillId) && SkillIsSkillCooldowned(skillId);
}

CCreature* CPlayer::GetTarget(int32_t, float) {
  // Neither skill nor range matters here. A hero without this AI has no target, so AimSkill needs
  // one from its caller.
  return m_AiPlayer ? m_AiPlayer->GetCurEnemy() : nullptr;
}

// Position and direction start as his own, and the ClickType decides what replaces them. A
// creature skill with isEneterShoot and no target keeps both, as Select_Dir does, and goes out
// without a target.
std::optional<CmdFspLogicSendSkill> CPlayer::AimSkill(int32_t skillId, CCreature* target) {
  const SkillCsvInfo* skill = m_stage.Tables().Skill(skillId);
  if (!skill) {
    Engine::Log::Info(Engine::Format("找到对应的技能：{0}", skillId));
    return std::nullopt;
  }
  Vector2d pos = m_curPos, dir = m_dirPos;
  if (skill->ClickType == Select_Self) {
    target = this;
  } else if (skill->ClickType == Select_Creature && target) {
    pos = target->GetPos();
    // In free mode he keeps the way he faces, even with a target given.
    if (!m_stage.Switches().freeMode) dir = DirTo(*target);
  } else if (skill->ClickType == Select_Creature && !skill->isEneterShoot) {
    target = GetTarget(skillId, static_cast<float>(skill->MaxRange));
    // Only a target found here is checked for being paused; one from the caller is taken as it is.
    if (!target || IsPausedMonster(*target)) return std::nullopt;
    pos = target->GetPos();
    dir = DirTo(*target);
  } else if (skill->ClickType != Select_Creature && skill->ClickType != Select_Dir) {
    return std::nullopt;
  }
  m_skillVelocity = dir;
  return CmdFspLogicSendSkill(skillId, target, pos, dir);
}

void CPlayer::PlayerUseSkill(int32_t skillId, CCreature* target) {
  if (const std::optional<CmdFspLogicSendSkill> command = AimSkill(skillId, target)) SendUseSkillMessage(*command);
}

void CPlayer::AddTo(Hash& hash) const {
  CCreature::AddTo(hash);
  m_avoid.AddTo(hash);
  // A player resets his own count when he sends the passive skill, which only he sees.
  if (!m_isSteered) hash.Add(useBulletCount);
  if (m_AiPlayer) m_AiPlayer->AddTo(hash);
  // Only the local hero has this AI, so in a shared fight its state would make this peer's hash
  // differ from the others'.
  if (m_AiMaster && m_stage.IsSolo()) m_AiMaster->AddTo(hash);
}

}  // namespace MavoGame
