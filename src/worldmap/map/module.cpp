/*
 * Gives the world map's helper types the names under which the engine's type registry knows their
 * members. DescribeWorldMapHelpers adds the types, and the Describe methods list the members of
 * the three classes among them. The long list of MVMapUtil is split by subject into files,
 * sprites, map objects and fog. The file readers are generated from two tables of kinds, while the
 * other members are written out by hand.
 */
#include "worldmap/module.h"

#include <utility>

#include "engine/content/Asset.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"
#include "worldmap/fog/WorldMapFogState.h"
#include "worldmap/map/MVMapUtil.h"
#include "worldmap/map/MapFiles.h"
#include "worldmap/map/MarchMoveFootMaterials.h"

using Engine::TypeInfo;

namespace {

// The row is a template argument and not a parameter, so that each row has a function of its own
// whose address can be registered under its own name.
template <size_t Row>
Engine::Value ReadStaticFileOfRow(int32_t id) {
  return WorldMap::ReadStaticFile(WorldMap::kStaticFileKinds[Row], id);
}

// Joins the prefix of the row and the id into one name: a prefix "a_" and the id "12" would ask
// GetMapDataByte for "a_12".
template <size_t Row>
Engine::Bytes ReadMapAssetOfRow(std::string_view id) {
  return MVMapUtil::GetMapDataByte(std::string(WorldMap::kMapAssetKinds[Row].prefix).append(id));
}

// The two index sequences serve only to deduce the row numbers. Each fold over the comma then
// registers one method per row, in the order of the table.
template <size_t... File, size_t... Asset>
void DescribeFileRows(TypeInfo<MVMapUtil>& type, std::index_sequence<File...>, std::index_sequence<Asset...>) {
  (type.Method<&ReadStaticFileOfRow<File>>(WorldMap::kStaticFileKinds[File].operation), ...);
  (type.Method<&ReadMapAssetOfRow<Asset>>(WorldMap::kMapAssetKinds[Asset].operation), ...);
}

void DescribeMapFiles(TypeInfo<MVMapUtil>& type) {
  using M = MVMapUtil;
  // The counts come from the tables themselves, so a row added to either is registered without a
  // change here.
  DescribeFileRows(type, std::make_index_sequence<std::size(WorldMap::kStaticFileKinds)>(),
                   std::make_index_sequence<std::size(WorldMap::kMapAssetKinds)>());
  // GetMapDataText and GetMapAreaData are two names for one function, so a change to it reaches
  // the callers of both.
  type.Method<&M::GetMapDataText>("GetMapDataText")
      .Method<&M::GetMapDataText>("GetMapAreaData")
      .Method<&M::GetLandData>("GetLandData")
      .Method<&M::GetMapDataByte>("GetMapDataByte")
      .Method<&M::InitSamples>("InitSamples")
      .Method<&M::GetSampleBytes>("GetSampleBytes")
      .Method<&M::ReleaseSampleBytes>("ReleaseSampleBytes")
      .Field<&M::bytes>("bytes");
}

void DescribeMapSprites(TypeInfo<MVMapUtil>& type) {
  using M = MVMapUtil;
  // The default stands for the last parameter, the path, so callers may leave it out.
  type.Method<&M::SetMapSprite>("SetMapSprite").Defaults("");
  type.Method<&M::SetMapSpriteSize>("SetMapSpriteSize").Defaults("");
  // The same sprite name that SetListHiveSp fills in for its cells, so a single cell and a list
  // look alike when no name is given.
  type.Method<&M::SetHiveSp>("SetHiveSp").Defaults(M::kHiveLine);
  type.Field<&M::mutli>("mutli")
      .Method<&M::InitMapUnder>("InitMapUnder")
      .Method<&M::InitServerUnder>("InitServerUnder")
      .Method<&M::SetListMapSprite>("SetListMapSprite")
      .Method<&M::SetMapSpriteWithOutPosition>("SetMapSpriteWithOutPosition")
      .Method<&M::SetServerSprite>("SetServerSprite")
      .Method<&M::SetListHiveSp>("SetListHiveSp")
      .Method<&M::SetListHiveSpWithNames>("SetListHiveSpWithNames")
      .Method<&M::InitMapMarchMaterial>("InitMapMarchMaterial")
      .Method<&M::SetMapMarchMaterial>("SetMapMarchMaterial")
      .Method<&M::SetLayerGrass>("SetLayerGrass");
}

void DescribeMapObjects(TypeInfo<MVMapUtil>& type) {
  using M = MVMapUtil;
  type.Method<&M::SetActionPrefab>("SetActionPrefab").Defaults(nullptr, "");
  type.Method<&M::SetWildPrefab>("SetWildPrefab").Defaults(nullptr, "");
  type.Method<&M::SetAnimPrefab>("SetAnimPrefab").Defaults(nullptr, "");
  type.Method<&M::GetPrefab>("GetPrefab").Defaults(nullptr, "", "");
  // CreateSphere, at the end of this chain, isn't a member of MVMapUtil: it leads straight to the
  // mesh function that makes a sphere node.
  type.Method<&M::InitPrefabRoot>("InitPrefabRoot")
      .Method<&M::AddChild>("AddChild")
      .Method<&M::AddWildChild>("AddWildChild")
      .Method<&M::SetActionMove>("SetActionMove")
      .Method<&M::SetMonsterStatus>("SetMonsterStatus")
      .Method<&M::ShakeCamera>("ShakeCamera")
      .Method<&M::SetMoveFootprint>("SetMoveFootprint")
      .Method<&Engine::Mesh::MakeSphereNode>("CreateSphere");
}

// C++ code asks the state itself.
void DescribeFogQueries(TypeInfo<MVMapUtil>& type) {
  using Fog = WorldMapFogState;
  // Whether no fog lies on the cell, as everywhere on the map before its first fog.
  type.Method<[](int32_t x, int32_t y) { return Fog::Instance()->GetFogIsClearByXy(x, y); }>("IsFogClear");
  // One entry: the name of the edge tile that the cell shows, or nil far from the fog. Off the map all is fog.
  type.Method<[](int32_t x, int32_t y) { return Fog::Instance()->GetFogTypeList(x, y); }>("GetFogTypeList");
}

}  // namespace

// A new member belongs in the group that fits its subject; only the map's size and UnInit are
// listed here directly.
void MVMapUtil::Describe(TypeInfo<MVMapUtil>& type) {
  type.Field<&WorldMapSizeX>("WorldMapSizeX").Field<&WorldMapSizeY>("WorldMapSizeY").Method<&UnInit>("UnInit");
  DescribeMapFiles(type);
  DescribeMapSprites(type);
  DescribeMapObjects(type);
  DescribeFogQueries(type);
}

// This InitPrefabRoot is the class's own and separate from the one that MVMapUtil registers under
// the same name.
void MVSvrMapUtil::Describe(TypeInfo<MVSvrMapUtil>& type) {
  type.Method<&InitPrefabRoot>("InitPrefabRoot").Method<&SetPrefab>("SetPrefab");
}

// Instance is registered as a property, so it is read like a value. It can be null, as long as no
// such component has been created.
void MarchMoveFootMaterials::Describe(TypeInfo<MarchMoveFootMaterials>& type) {
  type.Base<Engine::Component>()
      .Field<&MarchMoveFootMaterials::Materials>("Materials")
      .Property<&Instance>("Instance")
      .Method<&MarchMoveFootMaterials::GetMoveFootMaterial>("GetMoveFootMaterial");
}

// The two enums are added beside the three classes. A further helper type needs a description and
// a line here.
void DescribeWorldMapHelpers(Engine::ClassRegistry& registry) {
  registry.Add<EnumWildArrow>();
  registry.Add<DRAGON_FIGHT_STATUS>();
  registry.Add<MVMapUtil>();
  registry.Add<MVSvrMapUtil>();
  registry.Add<MarchMoveFootMaterials>();
}
