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
    {"GetVillagePosData", "village_pos_data_", ".txt"},
    {"GetExploreCampPosData", "explore_camp_pos_data_", ".txt"},
    {"GetTreasureMapPosData", "treasure_map_pos_data_", ".txt"},
    {"GetSupplyPointPosData", "supply_point_pos_data_", ".txt"},
    {"GetBarrierPosData", "border_checkpoint_pos_data_", ".txt"},
    {"GetHolyLandPosData", "holy_land_pos_data_", ".txt"},
    {"GetCavePosData", "cave_pos_data_", ".txt"},
    {"GetProvinceData", "province_center_", ".txt"},
    {"GetMidAreaData", "mid_area_data_", ".txt"},
    {"GetOutAreaData", "out_area_data_", ".txt"},
    {"GetMidLandData", "mid_data_", ".bytes"},
    {"GetOutLandData", "out_data_", ".bytes"},
};

// Text or bytes, by the ending.
Engine::Value ReadStaticFile(const StaticFileKind& kind, int32_t id);

// The asset prefix + id of the resource pool "MapData".
struct MapAssetKind {
  std::string_view operation, prefix;
};

inline constexpr MapAssetKind kMapAssetKinds[] = {
    {"GetMapLandData", "MapData/"},
    {"GetExpeditionMidLandData", "MapData/Expedition/BlockData/mid_data_"},
    {"GetExpeditionOutLandData", "MapData/Expedition/BlockData/out_data_"},
};

}  // namespace WorldMap
