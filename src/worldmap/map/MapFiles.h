#pragma once

#include <cstdint>
#include <string_view>

#include "engine/values/Value.h"

// The operations of MVMapUtil that read one of many files by its id.
namespace WorldMap {

// The file prefix + id + ending of the package "static_files".
struct StaticFileKind {
  std::string_view operation, prefix, ending;
};

inline constexpr StaticFileKind kStaticFileKinds[] = {
    // Where the villages are on the map of that id, as the text of its file; "" without one.
    {"GetVillagePosData", "village_pos_data_", ".txt"},
    // Where the explorers' camps are on the map of that id, as the text of its file; "" without one.
    {"GetExploreCampPosData", "explore_camp_pos_data_", ".txt"},
    // Where the treasures are on the map of that id, as the text of its file; "" without one.
    {"GetTreasureMapPosData", "treasure_map_pos_data_", ".txt"},
    // Where the supply points are on the map of that id, as the text of its file; "" without one.
    {"GetSupplyPointPosData", "supply_point_pos_data_", ".txt"},
    // Where the checkpoints at the borders are on the map of that id, as the text of its file; "" without one.
    {"GetBarrierPosData", "border_checkpoint_pos_data_", ".txt"},
    // Where the holy lands are on the map of that id, as the text of its file; "" without one.
    {"GetHolyLandPosData", "holy_land_pos_data_", ".txt"},
    // Where the caves are on the map of that id, as the text of its file; "" without one.
    {"GetCavePosData", "cave_pos_data_", ".txt"},
    // The centres of the provinces on the map of that id, as the text of its file; "" without one.
    {"GetProvinceData", "province_center_", ".txt"},
    // The areas of the map's middle ring, as the text of its file; "" without one.
    {"GetMidAreaData", "mid_area_data_", ".txt"},
    // The areas of the map's outer ring, as the text of its file; "" without one.
    {"GetOutAreaData", "out_area_data_", ".txt"},
    // The ground of the map's middle ring, as bytes.
    {"GetMidLandData", "mid_data_", ".bytes"},
    // The ground of the map's outer ring, as bytes.
    {"GetOutLandData", "out_data_", ".bytes"},
};

// Text or bytes, by the ending.
Engine::Value ReadStaticFile(const StaticFileKind& kind, int32_t id);

// The asset prefix + id of the resource pool "MapData".
struct MapAssetKind {
  std::string_view operation, prefix;
};

inline constexpr MapAssetKind kMapAssetKinds[] = {
    // The ground of a map, as bytes.
    {"GetMapLandData", "MapData/"},
    // The ground of the middle ring of an expedition's map, as bytes.
    {"GetExpeditionMidLandData", "MapData/Expedition/BlockData/mid_data_"},
    // The ground of the outer ring of an expedition's map, as bytes.
    {"GetExpeditionOutLandData", "MapData/Expedition/BlockData/out_data_"},
};

}  // namespace WorldMap
