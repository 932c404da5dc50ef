#include "fightgame/sim/Describing.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/map/CMapAreaObj.h"
#include "fightgame/sim/skills/CImpact.h"
#include "fightgame/sim/skills/SkillObjects.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {

using Engine::Pick;

// Scripts get the float forms. A vector cannot be changed in place there, so what it would hand back is the result.
void CAlgo::Describe(Engine::TypeInfo<CAlgo>& type) {
  using T = CAlgo;
  using V = Vector2;
  DescribeMembers<&T::DistanceSq>(type)
      .Method<Pick<V(V)>(&T::CalcDir)>("CalcDir")
      .Method<Pick<V(V, V)>(&T::CalcDir)>("CalcDir")
      .Method<Pick<float(float, float, float, float)>(&T::Distance)>("Distance")
      .Method<Pick<float(Engine::Vector3, Engine::Vector3)>(&T::Distance)>("Distance")
      .Method<Pick<int32_t(V, V, float, float)>(&T::angle)>("angle")
      .Method<Pick<int32_t(float, float, float, float, float)>(&T::angle)>("angle")
      .Method<Pick<V(V, V)>(&T::caclCollisionDir)>("caclCollisionDir")
      .Method<Pick<V(V, V)>(&T::caclCollisionDirMove)>("caclCollisionDirMove")
      .Method<Pick<bool(V, V, V, V, V, V, V&)>(&T::isCollision)>("isCollision")
      .Method<Pick<bool(float, float, float, float, float, float, float, float)>(&T::isContain)>("isContain");
}

void CThing::Describe(Engine::TypeInfo<CThing>& type) {
  using T = CThing;
  DescribeMembers<&T::Destory, &T::IsMaster, &T::IsSteered, &T::IsCreature, &T::IsPlayer, &T::IsMonster,
                  &T::IsMapAreaObj, &T::IsSlgCreature, &T::IsNormalMonster, &T::IsPilar, &T::IsPoliceCar,
                  &T::IsCanDestroyPoliceCar, &T::IsOilDrum, &T::IsTreasureChest, &T::IsBoss, &T::IsRealBoss,
                  &T::IsBarrier, &T::IsFlySkill, &T::IsFlyReach, &T::IsDelaySkill, &T::IsBarrierSkill, &T::IsHookSkill,
                  &T::IsSpeical, &T::GetUid, &T::GetClassId>(type)
      .ExtensionProperty<[](T& thing) -> int32_t { return thing.GetClassId(); }>("m_classId")
      .Property<&T::GetUid>("m_uId");
}

void CObject::Describe(Engine::TypeInfo<CObject>& type) {
  using T = CObject;
  type.Base<CThing>();
  DescribeMembers<&T::GetOwner, &T::IsDie, &T::CheckArea, &T::DoStop, &T::GetPos, &T::GetDir, &T::SetTargetPos,
                  &T::GetZoneId, &T::GetAreaId, &T::GetCurFrameIndex, &T::GetMtBase, &T::GetHId, &T::SetReachPos,
                  &T::GetReachPos, &T::StopMove, &T::CalcBarrier, &T::IsContain, &T::IsCollision, &T::m_dirBarrierPos,
                  &T::SetPos, &T::SetSpeed>(type)
      .Defaults(false)
      .Extension<[](T& obj, int64_t x, int64_t y) {
        obj.SetPos({x, y});
      }>("SetPos")
      .Extension<[](T& obj, int64_t x, int64_t y, bool isMove, bool direct, int32_t from, bool directRot) {
        obj.SetDir({x, y}, isMove, direct, from, directRot);
      }>("SetDir")
      .Defaults(false, false, 0, false)
      .Extension<[](T& obj, Vector2d dir, int32_t skillId, int64_t, int64_t speed, bool isBarrier, bool, int32_t from,
                    MoveEnum moveEnum) { obj.SetPaths(dir, skillId, speed, isBarrier, from, moveEnum); }>("SetPaths")
      .Extension<[](T& obj, int64_t speed, int32_t skillId, Vector2d dir, int64_t, bool isBarrier, bool, int32_t from,
                    MoveEnum moveEnum) { return obj.DoMove(speed, skillId, dir, isBarrier, from, moveEnum); }>("DoMove")
      .Property<&T::GetPos>("m_curPos")
      .Property<&T::GetDir>("m_dirPos")
      .Property<&T::GetMoveSpeed>("m_moveSpeed")
      .Property<&T::IsMoving>("m_beginMove")
      .State<&T::m_moveCallBack>("m_moveCallBack");
}

void CMapAreaObj::Describe(Engine::TypeInfo<CMapAreaObj>& type) {
  type.Base<CObject>().Property<&CMapAreaObj::IsShow>("IsShow");
  DescribeMembers<&CMapAreaObj::SetShow, &CMapAreaObj::GetDataTypeId>(type).Extension<[](CMapAreaObj&) { return 0; }>(
      "GetTypeId");
}

void CZone::Describe(Engine::TypeInfo<CZone>& type) {
  type.Extension<[](CZone& zone, int32_t objType) { return ShareAll(zone.GetObjList(objType)); }>("GetObjList");
}

void SpawnMonsterInfo::Describe(Engine::TypeInfo<SpawnMonsterInfo>& type) {
  using T = SpawnMonsterInfo;
  DescribeMembers<&T::SpawnId, &T::StageId, &T::ShotId, &T::IsSummon, &T::CanFocus, &T::PauseAi>(type).Constructor<>();
}

// A Vector2d that a method hands back is changed in place.
void CMap::Describe(Engine::TypeInfo<CMap>& type) {
  using T = CMap;
  DescribeMembers<&T::m_NormalId, &T::IsWinGame, &T::IsReplayScene, &T::GetSceneId, &T::IsMasterLockHP,
                  &T::IsMasterCanMoveShoot, &T::Enter, &T::Leave, &T::CreateCMapAreaObj, &T::SetPropBarrier,
                  &T::AddEffectLst, &T::IsCanGoBack, &T::findRandomPos, &T::FindEmptyPos, &T::GetBlockHeight,
                  &T::ScanEnemy, &T::RegisterBeSkillEvent, &T::OnBeSkillEvent, &T::RegisterImpactEvent,
                  &T::OnPlayerDead, &T::OnBossDead, &T::OnAllShotOver>(type)
      .Property<&T::GetSceneId>("m_sceneId")
      .Property<&T::GetSceneId>("m_typeId")
      .Property<&T::GetMasterCombatCamp>("m_masterCombatCamp")
      .Method<&T::GetSceneId>("GetTypeId")
      .Method<Pick<bool(Vector2d) const>(&T::IsCanGo)>("IsCanGo")
      .Extension<[](T& map, Vector2d dir, Vector2d curPos, Vector2d nextPos, Vector2d& outDir, int64_t moveDistance,
                    CObject*) { return map.IsCanGo(dir, curPos, nextPos, outDir, moveDistance); }>("IsCanGo")
      .Defaults(nullptr)
      // The place in the scene for a position on the map.
      .Extension<[](T&, Vector2d pos) { return ToWorldPos(pos); }>("ToWorldPos")
      // The cell of the search grid in which the position lies.
      .Extension<[](T&, Vector2d pos) { return ZoneGrid::CalcZoneId(pos); }>("CalcZoneId")
      .Extension<[](T&, int64_t x, int64_t y) {
        return ZoneGrid::CalcZoneId({x, y});
      }>("CalcZoneId")
      // A cell of the search grid; nil outside of it.
      .Extension<[](T& map, int32_t zoneId) -> std::shared_ptr<CZone> {
        CZone* zone = map.GetZone(zoneId);
        return zone ? std::shared_ptr<CZone>(map.SharedStage(), zone) : nullptr;
      }>("GetZone")
      // The cells that lie at most `depth` cells away: left, top, right, bottom.
      .Extension<[](T&, Engine::Vector4& rect, int32_t depth, int32_t zoneId) {
        const auto [left, top, right, bottom] = ZoneGrid::GetRectInRadius(depth, zoneId);
        rect = {static_cast<float>(left), static_cast<float>(top), static_cast<float>(right),
                static_cast<float>(bottom)};
        return true;
      }>("GetRectInRadius")
      // Starts the first part of a solo stage, with its monsters. In a room it has no effect.
      .Extension<[](T& map) { map.Stage().Shots().BeginShot(); }>("BeginShot")
      // The things of a kind (EThingType) on the map, by their ids.
      .Extension<[](T& map, int32_t objType) {
        Objects objects;
        for (const auto& [uid, obj] : map.GetObjList(objType)) objects.Add(uid, Share(*obj));
        return objects;
      }>("GetObjList")
      // Puts a monster on the map, by its row in the monster table. The position is in 65536ths of a map unit, `dir` in
      // degrees. `onViewLoad` runs when its model is there; `len` and `width` are half the size of a barrier. It is
      // never nil: without such a row it stays off the map.
      .Extension<[](T& map, int32_t monsterId, int64_t x, int64_t y, int32_t dir, int32_t bornAnimId,
                    Engine::Callback<void(CMonster*)> onViewLoad, float len, float width,
                    const SpawnMonsterInfo* info) {
        return map.CreateMonster(monsterId, {x, y}, dir, bornAnimId, onViewLoad, len, width,
                                 info ? *info : SpawnMonsterInfo());
      }>("CreateMonster")
      .Defaults(0, 0, nullptr, 0.0f, 0.0f, nullptr)
      // Puts a monster on a random free point at most `depth` map units from the position in x and in y; nil when ten
      // tries find none.
      .Extension<[](T& map, int32_t monsterId, int64_t x, int64_t y, int32_t dir, int32_t depth,
                    const SpawnMonsterInfo* info) {
        return map.CreateAreaMonster(monsterId, {x, y}, dir, depth, info ? *info : SpawnMonsterInfo());
      }>("CreateAreaMonster")
      .Defaults(nullptr);
  // Always 1.
  type.Extension<[](T&) { return 1; }>("GetBeginFrame")
      // Always false.
      .Extension<[](T&) { return false; }>("IsSlgMap")
      // Has no effect.
      .Extension<[](T&) {}>("ClearSpawn")
      // Has no effect.
      .Extension<[](T&) {}>("AddTimeExp");
}

void DescribeFightMap(Engine::ClassRegistry& registry) {
  RegisterAll<CAlgo, CThing, CObject, CMapAreaObj, CZone, SpawnMonsterInfo, CMap>(registry);
}

}  // namespace MavoGame
