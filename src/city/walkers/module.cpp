/*
 * Describes the walker classes to scripts: each Describe lists the fields, constructors and
 * methods of one type under the names that scripts use, and DescribeCityWalkers registers the
 * types. Many methods of the managers are thin: DescribeHandler binds a script name to a fixed
 * action name and passes the parameter table on to the manager's Handle. What managers of both
 * generations share stands in two templates, one for grids that come as arrays and one for grids
 * that come as JSON. The conversion at the top lets route points of both generations pass between
 * scripts and the walkers.
 */
#include "city/module.h"

#include "city/walkers/WalkerManagers.h"
#include "engine/values/Fields.h"
#include "worldmap/march/RTSBattlePath.h"

using Engine::Component;
using Engine::DescribeFields;
using Engine::Table;
using Engine::TypeInfo;
using Engine::Vector2;
using Engine::Vector3;

// Scripts give a walker the points of either generation: a vector of cell and position, or a PathBlockNode.
template <>
struct Engine::Conversion<City::RoutePoint> {
  static constexpr Type::Kind kind = Type::Kind::Value;

  // Points always go out as nodes, even if they came in as vectors. A route point knows nothing of
  // walls or blocks, so both flags are false.
  static Value To(const City::RoutePoint& point) {
    return Conversion<PathBlockNode>::To({point.cell.x, point.cell.y, false, false, point.position});
  }

  static City::RoutePoint From(const Value& value) {
    // The vector has the layout that CurrentWalkerManager::GetWorkerRunToGridPath hands out: x and
    // y name the cell, z and w are the position's x and z. It has no room for a height, which
    // becomes 0: z 1.5 and w 2 give the position (1.5, 0, 2).
    if (const Vector4* point = value.Find<Vector4>())
      return {City::CellAt({point->x, point->y}), {point->z, 0, point->w}};
    // Whatever isn't a vector is read as a node, which brings its own height; its two flags are
    // lost.
    const PathBlockNode node = Conversion<PathBlockNode>::From(value);
    return {{node.x, node.y}, node.Pos};
  }
};

namespace {

// The name of an action as a template argument.
template <size_t Size>
struct ActionName {
  // Public, because only a class whose members are all public can be the type of a template
  // argument. Size counts the closing zero, so "action_remove_npc" with its 17 characters takes
  // 18, and the text can be passed on as a C string.
  char text[Size];
  // Not explicit, so that a string literal between the angle brackets turns into an ActionName by
  // itself.
  constexpr ActionName(const char (&name)[Size]) { std::copy_n(name, Size, text); }
};

// Binds a script method that takes one table and hands it to Handle under the given action name.
// The name is a template argument because the lambda is one too: it can't capture anything, but it
// can use Action.
template <ActionName Action, class Manager>
void DescribeHandler(TypeInfo<Manager>& type, std::string_view name) {
  type.template Extension<[](Manager& manager, const Table& parameters) { manager.Handle(Action.text, parameters); }>(
      name);
}

template <class Manager>
void DescribeArrayManager(TypeInfo<Manager>& type) {
  DescribeHandler<"action_init_grid_basic_info_new">(type, "InitBasicGridInfoNew");
  DescribeHandler<"action_update_grid_info_by_area">(type, "UpdateGridInfoByArea");
  DescribeHandler<"action_update_grid_info_by_build">(type, "UpdateGridInfoByBuild");
  // Scripts pass the two cells as four numbers here, while the JSON managers take two vectors. The
  // last argument arrives as ignoresDiagonals.
  type.template Extension<[](Manager& manager, float startX, float startY, float endX, float endY, bool straight) {
    return manager.GenerateWalkPath({startX, startY}, {endX, endY}, straight);
  }>("GenerateWalkPath");
}

template <class Manager>
void DescribeJsonManager(TypeInfo<Manager>& type) {
  DescribeHandler<"action_init_grid_basic_info">(type, "InitBasicGridInfo");
  DescribeHandler<"action_update_grid_info">(type, "UpdateGridInfo");
  // Bound directly, so the form of the result follows the manager's generation: a list of vectors
  // from CityPathFindMgr, nodes or nil from CityPathFindMgr_old.
  type.template Method<&Manager::GenerateWalkPath>("GenerateWalkPath");
}

// Serves scripts twice, as a constructor with five arguments and as the method New.
PathBlockNode MakePathBlockNode(int32_t x, int32_t y, bool isWall, bool isBlocked, Vector3 position) {
  return {x, y, isWall, isBlocked, position};
}

}  // namespace

void SceneGrid::Describe(TypeInfo<SceneGrid>& type) {
  using R = SceneGrid;
  DescribeFields<&R::grid_id, &R::x, &R::y, &R::can_walk, &R::position>(type.Constructor<>());
}

void BasicNpcGridInfo::Describe(TypeInfo<BasicNpcGridInfo>& type) {
  DescribeFields<&BasicNpcGridInfo::size, &BasicNpcGridInfo::grid_id_2_coord_list>(type.Constructor<>());
}

void UserGrid::Describe(TypeInfo<UserGrid>& type) {
  DescribeFields<&UserGrid::id, &UserGrid::status>(type.Constructor<>());
}

void UserNpcGridInfo::Describe(TypeInfo<UserNpcGridInfo>& type) {
  type.Constructor<>().Field<&UserNpcGridInfo::grid_id_list>("grid_id_list").EmptyObjectIsList();
}

void PathBlockNode::Describe(TypeInfo<PathBlockNode>& type) {
  using N = PathBlockNode;
  DescribeFields<&N::x, &N::y, &N::IsWall, &N::Pos, &N::IsNeedBlock>(type);
  // A node can be made from five values, from four, or as a copy of another node. IsWalkable is
  // bound twice as well, since some calls pass a context, which is ignored.
  type.Maker<&MakePathBlockNode>()
      .Maker<[](int32_t x, int32_t y, bool isWall, Vector3 position) {
        // Without an argument for it, the flag for a block is false.
        return N{x, y, isWall, false, position};
      }>()
      .Maker<[](const N& other) { return other; }>()
      .Method<&MakePathBlockNode>("New")
      .Method<&N::IsWalkable>("IsWalkable")
      .Extension<[](N& node, const Engine::Value& /*context*/) { return node.IsWalkable(); }>("IsWalkable")
      .Method<&N::SetNeedBlock>("SetNeedBlock");
}

void PathNode::Describe(TypeInfo<PathNode>& type) {
  DescribeFields<&PathNode::X, &PathNode::Y, &PathNode::UserContext>(type);
}

void PathFindKey::Describe(TypeInfo<PathFindKey>& type) {
  using K = PathFindKey;
  DescribeFields<&K::startPos, &K::endPos, &K::ignore_diagonal>(type.Constructor<>());
}

void SceneGridData::Describe(TypeInfo<SceneGridData>& type) {
  DescribeFields<&SceneGridData::subscene_id, &SceneGridData::grid_list>(type.Constructor<>());
}

void SceneGridDataList::Describe(TypeInfo<SceneGridDataList>& type) {
  using R = SceneGridDataList;
  DescribeFields<&R::subcene_list, &R::subscene_central_pos_list>(type.Constructor<>());
}

void NpcData::Describe(TypeInfo<NpcData>& type) {
  DescribeFields<&NpcData::id, &NpcData::type_id, &NpcData::on_march>(type);
  // The fourth argument has to be accepted but isn't kept; NpcData gets only the first three.
  type.Maker<[](int32_t id, int32_t typeId, bool onMarch, int32_t /*stage*/) {
    return NpcData{id, typeId, onMarch};
  }>();
}

void HumanData::Describe(TypeInfo<HumanData>& type) {
  using R = HumanData;
  DescribeFields<&R::id, &R::type_id, &R::scene_id, &R::on_march>(type.Constructor<>());
}

void DataStruct::Describe(TypeInfo<DataStruct>& type) {
  type.Constructor<>();
}

void INpcModel::Describe(TypeInfo<INpcModel>& type) {
  type.Base<Component>()
      .Method<&INpcModel::OnStateChanged>("OnStateChanged")
      .Method<&INpcModel::CheckDirection>("CheckDirection")
      .Method<&INpcModel::SetAnimationSpeed>("SetAnimationSpeed");
}

void NpcSpriteAnimation::Describe(TypeInfo<NpcSpriteAnimation>& type) {
  type.Base<INpcModel>().State<&NpcSpriteAnimation::m_direction>("m_direction").ReadOnly();
}

void Npc3D::Describe(TypeInfo<Npc3D>& type) {
  type.Base<INpcModel>().State<&Npc3D::m_speed>("m_speed").ReadOnly();
}

void City::Walker::Describe(TypeInfo<Walker>& type) {
  using W = Walker;
  // One lambda for two names: TeleportToPos and TeleportToGrid both accept three numbers in place
  // of a vector.
  const auto teleportByNumbers = [](W& walker, float x, float y, float z) { walker.TeleportToPos({x, y, z}); };
  // TeleportToGrid takes a position like TeleportToPos and calls the same method. Only its form
  // with a PathBlockNode differs: there the node's position goes through AtWalkingHeight first.
  // Each Defaults belongs to the method right before it, so a new method must not come between the
  // two.
  type.Base<Component>()
      .Property<&W::State, &W::SetState>("State")
      .Property<&W::Speed, &W::SetSpeed>("Speed")
      .State<&W::m_current_grid>("m_current_grid")
      .Method<&W::WalkToTarget>("WalkToTarget")
      .Method<&W::WorkerToTarget>("WorkerToTarget")
      .Defaults(nullptr)
      .Method<&W::WorkerInit>("WorkerInit")
      .Defaults(nullptr)
      .Method<&W::Restart>("Restart")
      .Method<&W::TeleportToPos>("TeleportToPos")
      .Extension<teleportByNumbers>("TeleportToPos")
      .Method<&W::TeleportToPos>("TeleportToGrid")
      .Extension<teleportByNumbers>("TeleportToGrid")
      .Extension<[](W& walker, const PathBlockNode& node) { walker.TeleportToPos(walker.AtWalkingHeight(node.Pos)); }>(
          "TeleportToGrid")
      .Method<&W::FaceTo>("FaceTo")
      .Method<&W::Rest>("Rest")
      .Method<&W::Stop>("Stop")
      .Method<&W::CitizenStop>("CitizenStop")
      .Method<&W::CitizenStart>("CitizenStart")
      .Method<&W::LoafAbout>("LoafAbout")
      .Method<&W::SetPathComponent>("SetPathComponent")
      .Method<&W::SetPathActive>("SetPathActive")
      .Method<&W::SetPath>("SetPath")
      .Defaults(nullptr);
}

// Offers scripts just what Walker does, as NpcCtl_old does too.
void NpcCtl::Describe(TypeInfo<NpcCtl>& type) {
  type.Base<City::Walker>();
}

void NpcCtl_old::Describe(TypeInfo<NpcCtl_old>& type) {
  type.Base<City::Walker>();
}

void City::WalkerManager::Describe(TypeInfo<WalkerManager>& type) {
  type.Base<Component>()
      .Method<&WalkerManager::AddListener>("AddListener")
      .Method<&WalkerManager::RemoveListener>("RemoveListener")
      .Method<&WalkerManager::GetPathLength>("GetPathLength")
      .Method<&WalkerManager::WorkerRunToGridByPath>("WorkerRunToGridByPath");
  // The script names differ from the action names: CreateNpcMoveToTarget reaches Handle as
  // action_soldier_train_end. These three are described on the base because they are the same for
  // all four managers.
  DescribeHandler<"action_soldier_train_end">(type, "CreateNpcMoveToTarget");
  DescribeHandler<"action_add_random_npc">(type, "CreateRandomNpcMoveToTarget");
  DescribeHandler<"action_remove_npc">(type, "RemoveNpcCtl");
}

// GenerateWalkPath is left to the derived managers, because NpcMgr takes numbers for it and
// CityPathFindMgr takes vectors.
void City::CurrentWalkerManager::Describe(TypeInfo<CurrentWalkerManager>& type) {
  type.Base<WalkerManager>()
      .Method<&CurrentWalkerManager::GetRandomActivePath>("GetRandomActivePath")
      .Defaults(false)
      .Method<&CurrentWalkerManager::GetWorkerRunToGridPath>("GetWorkerRunToGridPath");
}

// FindPath_Fast2 and GetNpcAssetName are offered by this generation only. The latter is static and
// needs no manager, so the lambda takes one and leaves it unused; scripts can then call it on the
// object.
void City::OlderWalkerManager::Describe(TypeInfo<OlderWalkerManager>& type) {
  type.Base<WalkerManager>()
      .Method<&OlderWalkerManager::GetRandomActivePath>("GetRandomActivePath")
      .Defaults(false)
      .Method<&OlderWalkerManager::GetWorkerRunToGridPath>("GetWorkerRunToGridPath")
      .Method<&OlderWalkerManager::FindPath_Fast2>("FindPath_Fast2")
      .Extension<[](OlderWalkerManager&, int32_t typeId) { return GetNpcAssetName(typeId); }>("GetNpcAssetName");
}

void NpcMgr::Describe(TypeInfo<NpcMgr>& type) {
  DescribeArrayManager(type.Base<CurrentWalkerManager>());
}

void CityPathFindMgr::Describe(TypeInfo<CityPathFindMgr>& type) {
  DescribeJsonManager(type.Base<CurrentWalkerManager>());
}

void NpcMgr_old::Describe(TypeInfo<NpcMgr_old>& type) {
  DescribeArrayManager(type.Base<OlderWalkerManager>());
  // Besides the handlers for arrays, this manager accepts the first grid as JSON, but it gets no
  // UpdateGridInfo.
  DescribeHandler<"action_init_grid_basic_info">(type, "InitBasicGridInfo");
  // Both members are private; they can be named here because Describe belongs to the class.
  type.State<&NpcMgr_old::curRecordFrameCount>("curRecordFrameCount")
      .State<&NpcMgr_old::recordPathDic>("recordPathDic")
      .Method<&NpcMgr_old::GetRecordPath>("GetRecordPath")
      .Method<&NpcMgr_old::RecordFramePath>("RecordFramePath");
}

void CityPathFindMgr_old::Describe(TypeInfo<CityPathFindMgr_old>& type) {
  DescribeJsonManager(type.Base<OlderWalkerManager>());
}

// Base classes are added before the classes derived from them, such as INpcModel before Npc3D and
// WalkerManager before the managers. A new type needs its own line here besides its Describe.
void DescribeCityWalkers(Engine::ClassRegistry& registry) {
  registry.Add<SceneGrid>();
  registry.Add<BasicNpcGridInfo>();
  registry.Add<UserGrid>();
  registry.Add<UserNpcGridInfo>();
  registry.Add<PathBlockNode>();
  registry.Add<PathNode>();
  registry.Add<PathFindKey>();
  registry.Add<SceneGridData>();
  registry.Add<SceneGridDataList>();
  registry.Add<NpcData>();
  registry.Add<HumanData>();
  registry.Add<DataStruct>();
  registry.Add<WalkState>();
  registry.Add<INpcModel>();
  registry.Add<NpcSpriteAnimation>();
  registry.Add<Npc3D>();
  registry.Add<City::Walker>();
  registry.Add<NpcCtl>();
  registry.Add<NpcCtl_old>();
  registry.Add<City::WalkerManager>();
  registry.Add<City::CurrentWalkerManager>();
  registry.Add<City::OlderWalkerManager>();
  registry.Add<NpcMgr>();
  registry.Add<CityPathFindMgr>();
  registry.Add<NpcMgr_old>();
  registry.Add<CityPathFindMgr_old>();
}
