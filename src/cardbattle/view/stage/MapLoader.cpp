/*
 * Loads a battle's map as a prefab and sets the scene's linear fog from the same parameters.
 * Loading may finish late, so each load has a token, m_load, and a map whose token has been
 * replaced or dropped is destroyed on arrival. Release drops the token, the map and the fog.
 */
#include "cardbattle/view/stage/MapLoader.h"

#include <utility>

#include "assets/resources/ResMgr.h"
#include "cardbattle/view/WatchedBattle.h"
#include "engine/render/SceneSettings.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "ui/widgets/older/UiUtil.h"

namespace CardView {
namespace {

bool HasOwnMap(EnumRPGBattleType type) {
  using enum EnumRPGBattleType;
  return type == Arena || type == ChampionBattle || type == Expedition || type == RescueHero || type == RadarExplore ||
         type == RadarExpedition;
}

}  // namespace

void MapLoader::LoadMap(EnumRPGBattleType type, const Engine::Table& parameters, Node& parent) {
  UnInitFog();
  m_load = std::make_shared<char>();
  // A map left from before is hidden, not destroyed.
  if (!HasOwnMap(type)) return SetActiveSelf(m_map, false);
  Engine::Destroy(std::exchange(m_map, nullptr));
  m_path = "ui/scene/rpgbattle/rpg_battle_map/" + parameters.Get("map_name").Text();
  // The token is tested before the loader is touched. It dies with the loader, so a late arrival
  // never reaches one that is gone.
  const auto arrive = [this, load = std::weak_ptr(m_load)](Engine::Value, Node* map) {
    if (load.expired()) return Engine::DestroyNow(map);
    m_map = map;
  };
  ResMgr::LoadPrefab(m_path, arrive, {}, &parent);
  InitFog(parameters);
}

void MapLoader::InitFog(const Engine::Table& parameters) {
  const auto distance = [&](std::string_view key) {
    // Text that can't be read as an integer counts as 0.
    return static_cast<float>(Engine::ReadInt32(parameters.Get(key).Text()).value_or(0));
  };
  Engine::SceneSettings& scene = Engine::SceneSettings::current;
  m_hasSetFog = scene.fog = true;
  scene.fogColour = UiUtil::IntToColor(parameters.Get("fogColor").Text());
  scene.fogMode = Engine::FogMode::Linear;
  scene.fogStart = distance("fogStartDistance");
  scene.fogEnd = distance("fogEndDistance");
}

void MapLoader::UnInitFog() {
  // Fog that this loader hasn't set stays as it is.
  if (std::exchange(m_hasSetFog, false)) Engine::SceneSettings::current.fog = false;
}

void MapLoader::Release() {
  UnInitFog();
  m_load = nullptr;
  if (!m_map) return;
  Engine::Destroy(std::exchange(m_map, nullptr));
  ResMgr::UnLoadObject(m_path);
}

}  // namespace CardView
