/*
 * Creates the heroes, monsters and map areas of a stage and answers questions about them by
 * walking their registries. A create method first looks the uid up and makes a new thing only when
 * it is free. Many questions go through FindFirst, whose pointer also serves as the yes or no, so
 * the order of the registry decides which of several matches is given. Dead things can still be
 * registered, so methods that need living ones test for that themselves.
 */
#include "fightgame/sim/map/Registries.h"

#include "fightgame/sim/ai/CAiMonster.h"
#include "fightgame/sim/ai/CAiPlayer.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/map/CMapAreaObj.h"
#include "fightgame/sim/skills/SkillObjects.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

// The one test behind the IsExistMonster questions and the focus in SetSelectMonster. Oil drums
// and chests have questions of their own, which do not ask IsCanKill.
bool IsLeftToKill(const CMonster& monster) {
  return !monster.IsDie() && monster.IsCanKill();
}

}  // namespace

CPlayer* PlayerRegistry::Create(int64_t uid) {
  CPlayer* hero = Get(uid);
  return hero ? hero : &m_stage.Make<CPlayer>(uid);
}

CPlayer* PlayerRegistry::CreateMaster(int64_t uid) {
  // Set before the lookup, so the id changes even when the hero exists already.
  m_masterId = uid;
  CPlayer* hero = Get(uid);
  return hero ? hero : &m_stage.Make<CMasterPlayer>(uid);
}

void PlayerRegistry::CleanUp() {
  // The heroes go first, so GetMaster can still find the master by his id until he is removed.
  ThingRegistry::CleanUp();
  m_masterId = 0;
}

CMasterPlayer* PlayerRegistry::GetMaster() const {
  CPlayer* hero = Get(m_masterId);
  // The cast is valid only for a hero made as master. A teammate who already had the id when
  // CreateMaster was called gives nil here.
  return hero && hero->IsMaster() ? static_cast<CMasterPlayer*>(hero) : nullptr;
}

// He may be dead; StopPlayerAction therefore checks that itself.
CPlayer* PlayerRegistry::GetLeader() const {
  return FindFirst([](const CPlayer& hero) { return hero.IsSteered(); });
}

CPlayer* PlayerRegistry::GetPlayerByIndex(int32_t index) const {
  return FindFirst([&](const CPlayer& hero) { return hero.GetPropNum(CREATURE_PROPID_INDEX) == index; });
}

bool PlayerRegistry::IsAnyAlive() const {
  return FindFirst([](const CPlayer& hero) { return !hero.IsDie(); });
}

CPlayer* PlayerRegistry::GetMaxTauntPlayer() const {
  CPlayer* best = nullptr;
  int32_t bestRatio = 0;
  for (const auto& [uid, hero] : All()) {
    const HeroCsvData* row = hero->IsDie() ? nullptr : m_stage.Tables().Hero(hero->GetHeroID());
    // Without a best so far, any ratio is accepted, even 0 or less. After that only a higher one
    // wins, so with 5, 8 and 8 the second hero is chosen. Heroes without a table row are passed
    // over.
    if (row && (!best || row->TauntRatio > bestRatio)) {
      best = hero.get();
      bestRatio = row->TauntRatio;
    }
  }
  return best;
}

Vector2d PlayerRegistry::GetAllPlayerCenterPos() const {
  Vector2d sum;
  int32_t count = 0;
  for (const auto& [uid, hero] : All()) {
    if (hero->IsDie()) continue;
    sum.Add(hero->GetPos());
    ++count;
  }
  return sum / count;
}

void PlayerRegistry::ChangeFollow() {
  for (const auto& [uid, hero] : All()) {
    // Not every hero has to have an AI, so its pointer is tested before use.
    if (!hero->IsDie() && hero->GetAiPlayer()) hero->GetAiPlayer()->ChangeFollowPos();
  }
}

void PlayerRegistry::StopPlayerAction() {
  const CPlayer* leader = GetLeader();
  // Without a living leader there is no direction to copy, and the others go on as they were.
  if (!leader || leader->IsDie()) return;
  for (const auto& [uid, hero] : All()) {
    if (hero.get() == leader) continue;
    hero->StopMove();
    hero->SetDir(leader->GetDir());
  }
}

void PlayerRegistry::PausePlayerAi(bool isPause) {
  for (const auto& [uid, hero] : All()) {
    if (!hero->IsDie() && hero->GetAiPlayer()) hero->GetAiPlayer()->IsPause = isPause;
  }
}

Engine::Vector3 PlayerRegistry::GetFollowVecBySkinId(int32_t skinId) {
  // The test is against 0 because the remainder of a negative odd number is -1, not 1.
  return skinId % 2 == 0 ? Engine::Vector3(2, 0, 3) : Engine::Vector3(-3, 0, 2);
}

CMonster* MonsterRegistry::Create(int32_t typeId, int64_t uid) {
  CMonster* monster = Get(uid);
  return monster ? monster : &m_stage.Make<CMonster>(typeId, uid);
}

CMonster* MonsterRegistry::GetBoss() const {
  return FindFirst([](const CMonster& monster) { return monster.IsRealBoss(); });
}

// Where several monsters share the row, this gives the first in the registry; GetMonsters gives
// them all.
CMonster* MonsterRegistry::GetMonster(int32_t monsterId) const {
  return FindFirst([&](const CMonster& monster) { return monster.GetMonsterID() == monsterId; });
}

std::vector<CMonster*> MonsterRegistry::GetMonsters(int32_t monsterId) const {
  std::vector<CMonster*> monsters;
  for (const auto& [uid, monster] : All()) {
    if (monster->GetMonsterID() == monsterId) monsters.push_back(monster.get());
  }
  return monsters;
}

bool MonsterRegistry::IsExistOilDrun() const {
  return FindFirst([](const CMonster& monster) { return !monster.IsDie() && monster.IsOilDrum(); });
}

bool MonsterRegistry::IsExistTreasureChest() const {
  return FindFirst([](const CMonster& monster) { return !monster.IsDie() && monster.IsTreasureChest(); });
}

bool MonsterRegistry::IsExistMonster() const {
  return FindFirst(IsLeftToKill);
}

bool MonsterRegistry::IsExistMonsterByUId(int64_t uid) const {
  const CMonster* monster = Get(uid);
  return monster && IsLeftToKill(*monster);
}

bool MonsterRegistry::IsExistMonsterByCamp(int32_t camp) const {
  return FindFirst([&](const CMonster& monster) { return monster.getCampId() == camp && IsLeftToKill(monster); });
}

bool MonsterRegistry::IsExistMonsterByGroupId(int32_t groupId) const {
  return FindFirst([&](const CMonster& monster) { return monster.SpawnGroupId == groupId && IsLeftToKill(monster); });
}

bool MonsterRegistry::IsExistMonsterByShotId(int32_t shotId) const {
  return FindFirst([&](const CMonster& monster) { return monster.ShotId == shotId && IsLeftToKill(monster); });
}

bool MonsterRegistry::IsExistMonsterByMonsterId(int32_t monsterId) const {
  return FindFirst(
      [&](const CMonster& monster) { return monster.GetMonsterID() == monsterId && IsLeftToKill(monster); });
}

void MonsterRegistry::PauseMonsterAiByType(bool isPause, int32_t type) {
  for (const auto& [uid, monster] : All()) {
    CAiMonster* ai = monster->GetAiMonster();
    // The type is compared with the AI's id, not with the monster's row or kind. Dead monsters
    // keep the pause state they had.
    if (ai && !monster->IsDie() && monster->GetAiId() == type) ai->IsPause = isPause;
  }
}

void MonsterRegistry::PauseMonsterAiByShot(bool isPause, int32_t shotId) {
  for (const auto& [uid, monster] : All()) {
    CAiMonster* ai = monster->GetAiMonster();
    if (ai && !monster->IsDie() && monster->ShotId == shotId) ai->IsPause = isPause;
  }
}

void MonsterRegistry::SetBorn(bool active) {
  for (const auto& [uid, monster] : All()) {
    // IsNormalMonster leaves out cars, chests and the like. Only the view is told; nothing in the
    // monster is set here.
    if (!monster->IsDie() && monster->IsNormalMonster()) monster->TellView(&ThingView::SetBool, "born", active);
  }
}

void MonsterRegistry::SetDoorOpen(int32_t typeId) {
  for (const CMonster* door : GetMonsters(typeId)) {
    // GetMonsters also gives dead doors, which must not play the animation again. A living one
    // plays its death animation but is not killed by this.
    if (!door->IsDie()) door->TellView(&ThingView::PlayAnima, CMonster::ANIMA_DIE);
  }
}

void MonsterRegistry::SetSelectMonster(int64_t uid) {
  // The exchange stores the new uid and hands back the old one, so the scan and the event below
  // already see the new selection. The old target loses its focus first; choosing 7 again
  // therefore switches its focus off and then on.
  if (CMonster* before = Get(std::exchange(curMon_Selected, uid))) before->SetCanFocus(false);
  // Only a living monster that has to be killed gets the focus. The uid stays selected in any
  // case, so GetSelectedMonster may name a monster that is dead or gone.
  if (IsExistMonsterByUId(uid)) Get(uid)->SetCanFocus(true);
  m_stage.OnPlayerAIReScan(uid);
  m_stage.Raise(FG_GameEvent::PlayerAIReScan, uid);
}

CMapAreaObj* MapAreaRegistry::Create(int32_t typeId, int64_t uid) {
  CMapAreaObj* area = Get(uid);
  return area ? area : &m_stage.Make<CMapAreaObj>(typeId, uid);
}

CMapAreaObj* MapAreaRegistry::GetByDataType(int32_t dataId) const {
  return FindFirst([&](const CMapAreaObj& area) { return area.GetDataTypeId() == dataId; });
}

bool MapAreaRegistry::IsExistShowMapAreaObj() const {
  return FindFirst([](const CMapAreaObj& area) { return area.IsShow(); });
}

std::vector<CSkillObjectBase*> SkillObjectRegistry::GetEnemySkillObj(const CCreature& master) const {
  std::vector<CSkillObjectBase*> objects;
  for (const auto& [uid, object] : All()) {
    const CCreature* owner = object->GetOwner();
    // An object without an owner has no side to compare and is left out.
    if (owner && !owner->isFriend(&master) && !owner->IsSpeical()) objects.push_back(object.get());
  }
  return objects;
}

}  // namespace MavoGame
