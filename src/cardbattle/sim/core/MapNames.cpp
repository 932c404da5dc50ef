/*
 * Joins fixed prefixes with map or type numbers to get asset names. GetMapPrefabName is the base
 * from which the prefab paths and the map effect names are built. The functions keep no state, and
 * only GetCharacterName asks the host, so its answer can change once an asset has been downloaded.
 */
#include <algorithm>
#include <cctype>

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/core/BattleMap.h"

// Which map a battle takes, and the names under which the assets of maps and units are found.
namespace RPGBattleMapUtil {

int32_t GetMapId(EnumRPGBattleType battleType, int32_t map_id) {
  // The types listed here have a fixed map and ignore the given map_id; all others keep it.
  switch (battleType) {
    case EnumRPGBattleType::Arena:
    case EnumRPGBattleType::UndergroundHero:
    case EnumRPGBattleType::UndergroundTitan:
    case EnumRPGBattleType::ChampionBattle:
    case EnumRPGBattleType::Expedition:
      return 1;
    case EnumRPGBattleType::GreatArena:
      return 2;
    default:
      return map_id;
  }
}

std::string GetMapPrefabName(EnumMapType mapType, int32_t map_id) {
  const std::string number = std::to_string(map_id);
  switch (mapType) {
    case EnumMapType::PVE:
      return "rpg_battle_map_" + number;
    case EnumMapType::PVP:
    case EnumMapType::GreatArena:
      // The 0 is part of the prefix, not padding: map 2 gives pvp_map_02 and map 10 gives
      // pvp_map_010.
      return "pvp_map_0" + number;
    case EnumMapType::Tower:
      // One map serves this type whatever the number, as in the default case.
      return "tower_map_1";
    case EnumMapType::ForeignLandMaster:
      return "foreign_lands_map_" + number;
    case EnumMapType::UndergroundHero:
      return "Dungeons_hero_map_" + number;
    case EnumMapType::UndergroundTitan:
      return "Dungeons_tank_map_" + number;
    default:
      return "ava_map_1";
  }
}

std::string GetMapPrefabPath(EnumMapType mapType, int32_t /*map_id*/) {
  return "ui/scene/rpgbattle/rpg_battle_map/" + GetMapPrefabName(mapType, 10);
}

std::string GetDefaultMapPath(EnumMapType mapType) {
  // Compares by the order of the enumerators, so moving or inserting one in EnumMapType can change
  // which types get the PVP map here. AVA is taken out by name and gets the PVE map, like the
  // types outside the range.
  const bool isOwn = mapType >= EnumMapType::PVP && mapType <= EnumMapType::UndergroundTitan;
  return GetMapPrefabPath(isOwn && mapType != EnumMapType::AVA ? EnumMapType::PVP : EnumMapType::PVE, 10);
}

std::string GetMapEffectPath(std::string_view map_name) {
  return "RPGBattle/" + std::string(map_name);
}

// type_id takes the place of the map number: PVE with 3 gives RPGBattle/eff_rpg_battle_map_3.
std::string GetMapEffectName(EnumMapType mapType, int32_t type_id) {
  return "RPGBattle/eff_" + GetMapPrefabName(mapType, type_id);
}

std::string GetCharacterName(int32_t type_id, bool is_titan) {
  const std::string name = (is_titan ? "T_" : "c_hero_") + std::to_string(type_id);
  std::string asset = "3dui%high%character%" + name + ".assetbundle";
  // Only the bundle name for the lookup is lowered; the returned name keeps its capital, so titan
  // 5 is looked up with t_5 and returned as T_5. The unsigned char matters because tolower is
  // undefined for negative values.
  std::transform(asset.begin(), asset.end(), asset.begin(), [](unsigned char letter) { return std::tolower(letter); });
  if (BattleHost::Current().IsAssetDownloaded("3dui", asset)) return name;
  return is_titan ? "T_1" : "card_1";
}

std::string GetRoundAnimName(int32_t cur_wave) {
  return "eff_round" + std::to_string(cur_wave);
}

std::string GetBossComeEffectName(int32_t type_id) {
  return "rpggeneral/eff_boss_come_" + std::to_string(type_id);
}

// Takes the same type_id as GetBossComeEffectName, so both names for one boss end in the same
// number.
std::string GetBossComeShadowEffectName(int32_t type_id) {
  return "rpggeneral/eff_boss_come_shadow_" + std::to_string(type_id);
}

}  // namespace RPGBattleMapUtil
