/*
 * Reaches the newest stage for those calls that need more than plain forwarding, such as an
 * optional id or a special answer when there is no stage. The stage is looked up at each call, so
 * it may be one that has stopped.
 */
#include "fightgame/client/entry/StageStatics.h"

namespace MavoGame {
namespace {

FightStage* NewestStage() {
  return GameServerManager::Instance()->Stage();
}

template <class Registry>
auto* CreateIn(Registry& registry, int32_t typeId, std::optional<int64_t> uid) {
  // Tests whether an id was given, not its value: an id of 0 is passed on.
  return uid ? registry.Create(typeId, *uid) : registry.Create(typeId);
}

}  // namespace

CMap* CMapMgr::Get() {
  FightStage* stage = NewestStage();
  return stage && stage->HasMap() ? &stage->Map() : nullptr;
}

void CMapMgr::EnterFrame(int32_t frameIndex) {
  // Without a map there is nothing to step, and Get may not be dereferenced.
  if (!Get()) return;
  const std::shared_ptr<CMap> map = Share(*Get());
  map->Stage().WhenFrameHasEnded([&map = *map, frameIndex] { map.EnterFrame(frameIndex); });
}

CMonster* CMonsterMgr::Create(int32_t typeId, std::optional<int64_t> uId) {
  return NewestStage() ? CreateIn(NewestStage()->Monsters(), typeId, uId) : nullptr;
}

int64_t CMonsterMgr::GetSelectedMonster() {
  // Without a stage this gives kNoSelection, where OnStage would give 0.
  return NewestStage() ? NewestStage()->Monsters().GetSelectedMonster() : MonsterRegistry::kNoSelection;
}

CMapAreaObj* CMapAreaObjMgr::Create(int32_t typeId, std::optional<int64_t> uId) {
  return NewestStage() ? CreateIn(NewestStage()->Areas(), typeId, uId) : nullptr;
}

CCreature* CThingMgr::GetCreature(int32_t mtype, int64_t uid) {
  return NewestStage() ? NewestStage()->GetCreature(mtype, uid) : nullptr;
}

CCreature* CThingMgr::GetCreature(int64_t uid) {
  return NewestStage() ? NewestStage()->GetCreature(uid) : nullptr;
}

}  // namespace MavoGame
