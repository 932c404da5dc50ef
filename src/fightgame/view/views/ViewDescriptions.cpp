/*
 * Makes the view classes reachable by name through the type registry. Each Describe fills the
 * TypeInfo of its class, on top of that of its base where it has one, and DescribeFightViews
 * registers them together. Names written as strings, such as "m_listEnt", are what callers use, so
 * they have to stay the same when the C++ behind them changes.
 */
#include "fightgame/sim/Describing.h"
#include "fightgame/sim/map/CMap.h"
#include "fightgame/sim/stage/Commands.h"
#include "fightgame/view/views/CViewObject.h"
#include "fightgame/view/views/CViewObjectMgr.h"
#include "fightgame/view/views/CViewScene.h"
#include "framework/runtime/DescribeManager.h"

namespace MavoGame {

using Engine::Pick;
using Engine::Vector3;

void CViewObjectMgr::Describe(Engine::TypeInfo<CViewObjectMgr>& type) {
  using T = CViewObjectMgr;
  // Create goes through a lambda that fixes its argument list to the class name alone.
  DescribeManager<&T::Remove, &T::GetList, &T::GetMtInfo>(type)
      .Extension<[](T& views, std::string_view className) { return views.Create(className); }>("Create");
}

void CViewBase::Describe(Engine::TypeInfo<CViewBase>& type) {
  using T = CViewBase;
  // m_listEnt is answered by Handles() instead of a field.
  DescribeMembers<&T::m_mtType, &T::m_Destory, &T::DoCmd, &T::Update, &T::Destroy, &T::GetIsDestory, &T::GetEnt,
                  &T::AddEnt, &T::RemoveEnt>(type.Base<ThingView>())
      .Property<&T::Handles>("m_listEnt");
}

void MtBaseMoveInfo::Describe(Engine::TypeInfo<MtBaseMoveInfo>& type) {
  using T = MtBaseMoveInfo;
  // The constructor lets a caller make a record and hand it to AddMoveInfo.
  DescribeMembers<&T::m_teleport, &T::m_pos, &T::m_dir, &T::m_speed, &T::m_isBarrier, &T::RepairFramesMin,
                  &T::FrameBlockIndex, &T::m_posLastFrame, &T::m_LastFrame>(type)
      .Constructor<>();
}

void CViewObject::Describe(Engine::TypeInfo<CViewObject>& type) {
  using T = CViewObject;
  // Pick names one overload by its signature, since the bare address would be ambiguous. Both
  // forms of _UpdateMove share one name and differ in their arguments.
  DescribeMembers<&T::m_bMaster, &T::m_listMoveInfo, &T::GetMoveInfo>(type.Base<CViewBase>())
      .Method<Pick<void(std::shared_ptr<MtBaseMoveInfo>)>(&T::AddMoveInfo)>("AddMoveInfo")
      .Method<Pick<Vector3(NewEntity&, const MtBaseMoveInfo&) const>(&T::_UpdateMove)>("_UpdateMove")
      .Method<Pick<Vector3(float, float, NewEntity&, MtBaseMoveInfo&) const>(&T::_UpdateMove)>("_UpdateMove");
  // Where it is from now on. What moves goes there smoothly; a creature that stands needs SetTeleport, too.
  DescribeMembers<&T::SetPos>(type).Defaults(0);
  DescribeMembers<&T::SetDir>(type).Defaults(0);
  DescribeMembers<&T::SetSpeed>(type).Defaults(0, false);
  DescribeMembers<&T::SetTeleport>(type).Defaults(0);
  DescribeMembers<&T::SetBarrier>(type).Defaults(0);
  DescribeMembers<&T::GetPos>(type).Defaults(0);
  DescribeMembers<&T::GetDir>(type).Defaults(0);
  DescribeMembers<&T::GetSpeed>(type).Defaults(0);
}

void CViewScene::Describe(Engine::TypeInfo<CViewScene>& type) {
  using T = CViewScene;
  // CreateRes accepts two further ids but passes on only the map and the callback; the empty
  // defaults let callers leave the ids out.
  DescribeMembers<&T::SetBgm, &T::GetStaticData, &T::GetHeightData, &T::SetScenePos, &T::InitSceneFog, &T::UnitSceneFog,
                  &T::Create>(type.Base<CViewBase>())
      .Defaults(Engine::Value(), Engine::Value())
      .Extension<[](T& scene, int32_t mapId, Engine::Callback<void()> loaded, Engine::Value /*roleCsvId*/,
                    Engine::Value /*npcCsvId*/) { scene.CreateRes(mapId, std::move(loaded)); }>("CreateRes")
      .Defaults(Engine::Value(), Engine::Value());
}

void CViewSceneArea::Describe(Engine::TypeInfo<CViewSceneArea>& type) {
  DescribeMembers<&CViewSceneArea::Create>(type.Base<CViewBase>());
}

void DescribeFightViews(Engine::ClassRegistry& registry) {
  RegisterAll<CViewObjectMgr, CViewBase, CViewObject, MtBaseMoveInfo, CViewScene, CViewSceneArea>(registry);
  // Added from here, so that the simulation's map class need not know the views. The lambda
  // ignores the map it is called on and returns the scene of the stage.
  registry.Extend<CMap>(
      [](Engine::TypeInfo<CMap>& type) { type.Extension<[](CMap&) { return CViewScene::OfStage(); }>("GetSceneMt"); });
}

}  // namespace MavoGame
