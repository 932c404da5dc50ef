/*
 * Describes the city's walking people to the engine's type registry, so that their data and calls
 * can be reached by name. DescribeCityPeople adds the classes, and each Describe lists the fields,
 * properties and methods of its own class. The config values get a default constructor, while the
 * two components get Component as their base instead. GetPathListForScripts adapts a call whose
 * own types, Request and Choice, are not registered here.
 */
#include "city/module.h"

#include "city/people/MainCityPeopleCtl.h"
#include "city/people/MainCityPeopleManager.h"
#include "city/people/PathFinder.h"
#include "engine/content/Template.h"
#include "engine/values/Fields.h"
#include "engine/values/Numbers.h"

using Engine::Component;
using Engine::DescribeFields;
using Engine::TypeInfo;

namespace {

// Flattens PathFinder::GetPathList into plain arguments: the points are the result, and the rest
// of the Choice goes out through the two references, which are overwritten on each call. It is
// more than a query, since the person gives up its old path and is recorded on the new one. An
// empty result means that no path starts at `from`; check for it before using endPoint, whose
// default of 1 looks like a real point.
std::vector<Engine::Vector3> GetPathListForScripts(PathFinder& finder, int32_t person, int32_t from, int32_t avoided,
                                                   bool seeksBuilding, bool& leadsToBuilding, int32_t& endPoint) {
  // Request is filled by position and its first three members are all int32_t, so a swap would
  // still compile: person 7 at point 3 that should not go back to 5 is {7, 3, 5, ...}.
  // s_can_cross_train is read anew on each call, so a change counts from the next choice on.
  const PathFinder::Choice choice = finder.GetPathList(
      {person, from, avoided, seeksBuilding, MainCityPeopleManager::s_can_cross_train}, Engine::Random::Shared());
  leadsToBuilding = choice.leadsToBuilding;
  endPoint = choice.endPoint;
  return choice.points;
}

}  // namespace

void ModelConfig::Describe(TypeInfo<ModelConfig>& type) {
  using R = ModelConfig;
  DescribeFields<&R::id, &R::model_list, &R::speed_lower_limit, &R::speed_upper_limit, &R::sound_name>(type);
  // Unlike the two limits, which are plain fields, speed is a property and is given no setter.
  type.Constructor<>().Property<&R::speed>("speed");
}

void BuildPosId::Describe(TypeInfo<BuildPosId>& type) {
  DescribeFields<&BuildPosId::build_id, &BuildPosId::point_idx>(type.Constructor<>());
}

void PeoplePathEdge::Describe(TypeInfo<PeoplePathEdge>& type) {
  DescribeFields<&PeoplePathEdge::from, &PeoplePathEdge::to>(type.Constructor<>());
}

void PeoplePath::Describe(TypeInfo<PeoplePath>& type) {
  DescribeFields<&PeoplePath::path>(type.Constructor<>());
}

void PointPathList::Describe(TypeInfo<PointPathList>& type) {
  DescribeFields<&PointPathList::point_idx, &PointPathList::path_idx_list>(type.Constructor<>());
}

void SceneConfig::Describe(TypeInfo<SceneConfig>& type) {
  using R = SceneConfig;
  DescribeFields<&R::id, &R::build_pos_point_idx, &R::vertex_list, &R::edge_list, &R::total_path_list,
                 &R::point_idx_path_idx_list>(type.Constructor<>());
}

void MainCityPeopleConfig::Describe(TypeInfo<MainCityPeopleConfig>& type) {
  using R = MainCityPeopleConfig;
  DescribeFields<&R::walk_people, &R::scene, &R::walk_time_lower_limit, &R::walk_time_upper_limit,
                 &R::stay_time_lower_limit, &R::stay_time_upper_limit, &R::stay_time_after_sign_action_lower_limit,
                 &R::stay_time_after_sign_action_upper_limit, &R::round_upper_limit, &R::round_lower_limit,
                 &R::sign_action_lower_limit, &R::sign_action_upper_limit>(type.Constructor<>());
}

void PathFinder::Describe(TypeInfo<PathFinder>& type) {
  using F = PathFinder;
  // The occupancy tables are open as plain fields too, so a write to them goes past
  // SetObjOccupyPath and RemoveObjOccupyPath.
  DescribeFields<&F::point_pos, &F::point_idx_2_path_idx, &F::path_list, &F::building_point_idx,
                 &F::build_pos_id_to_point_idx, &F::instance_id_2_path_idx, &F::occupy_path_idx_set>(type);
  // An extension is a function that takes the finder as its first argument. JudgeArea is static
  // and needs no finder, so its lambda ignores the one on which it is called.
  type.Constructor<>()
      .Extension<&GetPathListForScripts>("GetPathList")
      .Method<&F::SetAvailableBuildingList>("SetAvailableBuildingList")
      .Method<&F::SetObjOccupyPath>("SetObjOccupyPath")
      .Method<&F::RemoveObjOccupyPath>("RemoveObjOccupyPath")
      .Extension<[](F&, int32_t point) { return JudgeArea(point); }>("JudgeArea")
      .Method<&F::Clear>("Clear");
}

void MainCityPeopleCtl::Describe(TypeInfo<MainCityPeopleCtl>& type) {
  using P = MainCityPeopleCtl;
  type.Base<Component>();
  DescribeFields<&P::scene_id, &P::path_end_point_idx, &P::last_path_start_point_idx, &P::sound_name, &P::speed,
                 &P::walk_time_limit, &P::stay_time, &P::stay_time_after_sign_action, &P::round, &P::sign_action_count>(
      type);
  // Writes to modelTrans and navPointList go through their setters, whereas the fields above have
  // none.
  type.State<&P::pathFinder>("pathFinder")
      .Property<&P::modelTrans, &P::SetModelTrans>("modelTrans")
      .Property<&P::navPointList, &P::SetNavPointList>("navPointList")
      .Method<&P::Walk>("Walk")
      .Method<&P::Relocate>("Relocate")
      .Method<&P::Terminate>("Terminate")
      .Method<&P::ClickAction>("ClickAction")
      .Method<&P::SetEndListener>("SetEndListener");
}

void MainCityPeopleModelItem::Describe(TypeInfo<MainCityPeopleModelItem>& type) {
  using I = MainCityPeopleModelItem;
  DescribeFields<&I::modelObj, &I::modelConfig, &I::Used>(type);
}

void MainCityPeopleResourceManager::Describe(TypeInfo<MainCityPeopleResourceManager>& type) {
  using M = MainCityPeopleResourceManager;
  DescribeFields<&M::characterNamePrefabMap, &M::modelConfigList, &M::model_root>(type);
  type.Constructor<>()
      .Method<&M::UpdateResource>("UpdateResource")
      .Method<&M::GetModel>("GetModel")
      .Method<&M::DeActiveUnUsedItem>("DeActiveUnUsedItem")
      .Method<&M::GetUsedItemCount>("GetUsedItemCount")
      .Method<&M::ReuseModelItem>("ReuseModelItem")
      .Method<&M::UnLoad>("UnLoad")
      .Method<&M::GetSceneIdModelsDict>("GetSceneIdModelsDict");
}

void MainCityPeopleManager::Describe(TypeInfo<MainCityPeopleManager>& type) {
  using M = MainCityPeopleManager;
  type.Base<Component>()
      .State<&M::s_can_cross_train>("s_can_cross_train")
      .ExtensionProperty<[](const M& manager) { return manager.m_peopleResourceManager; }>("m_peopleResourceManager")
      .Method<&M::action_uninit>("action_uninit")
      .Defaults(nullptr);
}

void DescribeCityPeople(Engine::ClassRegistry& registry) {
  registry.Add<MainCityPeopleConfig>();
  registry.Add<PathFinder>();
  registry.Add<MainCityPeopleCtl>();
  registry.Add<MainCityPeopleCtl::WalkState>();
  registry.Add<MainCityPeopleResourceManager>();
  registry.Add<MainCityPeopleManager>();
}
