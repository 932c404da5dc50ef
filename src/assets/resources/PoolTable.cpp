/*
 * Builds one ObjectPoolPro from each row of a constant table, with a size that suits the device.
 * Build puts the pools in the rows' order, so that Find can use a row's position as an index into
 * m_pools. Each row also names the removal test that its pool is given. PackageOf reads the
 * constant rows alone and so answers before Build has run, while Find gives null until then.
 */
#include "assets/resources/PoolTable.h"

#include <algorithm>
#include <utility>

#include "assets/AssetsUi.h"
#include "assets/files/AssetNames.h"
#include "assets/resources/ResMgr.h"
#include "core/device/DeviceProfile.h"
#include "engine/scene/FreshState.h"

namespace Assets {
namespace {

using Instances = ObjectPoolPro::Instances;

// Compares squared distances, so 1e-10 means that the node lies within 0.00001 of hide_pos.
bool IsParked(const Engine::Node& node) {
  const Engine::Vector3 offset = node.Position() - ResMgr::hide_pos;
  return offset.x * offset.x + offset.y * offset.y + offset.z * offset.z < 1e-10f;
}

bool IsAlwaysRemovable(const std::string&, const Instances&) {
  return true;
}

// A user stands in the way only while it is active and away from hide_pos. Null entries count as
// gone, and an empty list passes, because all_of is true for it.
bool CheckPoolTransCanRemove(const std::string&, const Instances& users) {
  return std::ranges::all_of(
      users, [](const Engine::Node* user) { return !user || !user->IsActiveInHierarchy() || IsParked(*user); });
}

// Unlike in the test above, a hidden node still counts as a user here.
bool CheckMapPoolTransCanRemove(const std::string&, const Instances& users) {
  return std::ranges::all_of(users, [](const Engine::Node* user) { return !user || IsParked(*user); });
}

// Ignores the users and goes by the last part of the path: for "a/b/shop" it asks about "shop".
bool CheckSpriteCanRemove(const std::string& path, const Instances&) {
  return !AssetsUi::Current().IsUiAtlas(AfterLast(path, '/'));
}

// Maximum sizes that depend on the device.
constexpr int32_t kTextures = -1, kTroops = -2;
constexpr bool kEvicts = true, kKeeps = false;

struct PoolRow {
  std::string_view key, package;
  int32_t maxSize;
  bool evicts;
  bool (*canRemove)(const std::string&, const Instances&) = ObjectPoolPro::DefaultCheckRemove;
};

constexpr PoolRow kPoolRows[] = {
    {POOL_TYPE::View, "ui", 10, kKeeps, IsAlwaysRemovable},
    {POOL_TYPE::Prefab, "ui", 60, kEvicts},
    {POOL_TYPE::Effect, "3dui", 20, kEvicts},
    {POOL_TYPE::Controller, "3dui", 5, kKeeps},
    {POOL_TYPE::Charactor, "ui", 2, kEvicts},
    {POOL_TYPE::GuideCharacter, "ui", 2, kEvicts},
    {POOL_TYPE::Scene, "ui", 5, kKeeps},
    {POOL_TYPE::BattleScene, "3dui", 3, kEvicts},
    {POOL_TYPE::Texture, "dyn_resource_icon", kTextures, kEvicts},
    {POOL_TYPE::SLGCharactor, "3dui", 10, kEvicts},
    {POOL_TYPE::Music, "music", 10, kKeeps},
    {POOL_TYPE::Materials, "materials", 5, kKeeps},
    {POOL_TYPE::Character_Sketch, "3dui", 5, kEvicts},
    {POOL_TYPE::WalkPeople, "ui", 10, kEvicts},
    {POOL_TYPE::UGUITexture, "ui", kTextures, kKeeps},
    {POOL_TYPE::Map, "ui", 20, kKeeps, CheckMapPoolTransCanRemove},
    {POOL_TYPE::MapData, "mapdata", 60, kKeeps},
    {POOL_TYPE::CityBubble, "ui", 60, kKeeps},
    {POOL_TYPE::SpriteAtlas, "spriteatlas", 60, kKeeps, CheckSpriteCanRemove},
    {POOL_TYPE::Video, "video", 1, kKeeps},
    {POOL_TYPE::CityBuilding, "ui", 35, kEvicts, CheckPoolTransCanRemove},
    {POOL_TYPE::Soldier, "ui", kTroops, kEvicts, CheckPoolTransCanRemove},
    {POOL_TYPE::Walker, "ui", 10, kEvicts, CheckPoolTransCanRemove},
    {POOL_TYPE::Hero, "ui", kTroops, kEvicts, CheckPoolTransCanRemove},
    {POOL_TYPE::Commander, "ui", kTroops, kEvicts, CheckPoolTransCanRemove},
    {POOL_TYPE::BattleSkill, "ui", 10, kEvicts, CheckPoolTransCanRemove},
    {POOL_TYPE::CommonAsset, "ui", 60, kKeeps},
    {POOL_TYPE::MarchCommonAsset, "ui", 60, kKeeps},
    {POOL_TYPE::Commander3D, "ui", 20, kEvicts},
    {POOL_TYPE::RTSBattleEffect, "ui", 10, kEvicts},
    {POOL_TYPE::RPGCharactor, "3dui", 2, kEvicts},
};

// The negative sizes are markers that must be resolved here, kTroops first, since the next line
// would hand out -2 as a size. A device with little memory and no compressed textures gets 20 at
// any level; otherwise low gets 50, medium and high 70.
int32_t MaxSizeOf(const PoolRow& row, RESOURCE_LEVEL level) {
  if (row.maxSize == kTroops) return DeviceLowMemSize() ? 1 : 5;
  if (row.maxSize != kTextures) return row.maxSize;
  if (!TextureSupportCompress() && DeviceLowMemSize()) return 20;
  return level == RESOURCE_LEVEL::low ? 50 : 70;
}

}  // namespace

PoolTable& PoolTable::Current() {
  struct Instance : PoolTable {};
  return Engine::FreshState<Instance>();
}

std::string_view PoolTable::PackageOf(std::string_view key) {
  const PoolRow* row = std::ranges::find(kPoolRows, key, &PoolRow::key);
  return row == std::end(kPoolRows) ? std::string_view() : row->package;
}

void PoolTable::Build(RESOURCE_LEVEL level) {
  std::vector<PoolPtr> pools;
  for (const PoolRow& row : kPoolRows) {
    const int32_t period = row.maxSize == kTextures ? 10 : 1;
    pools.push_back(std::make_shared<ObjectPoolPro>(std::string(row.key), std::string(row.package),
                                                    MaxSizeOf(row, level), row.evicts, period));
    pools.back()->check_can_remove = row.canRemove;
    // The users of an icon only show it; they are no instances of it.
    if (row.key == POOL_TYPE::Texture || row.key == POOL_TYPE::CityBubble) pools.back()->remove_func = nullptr;
  }
  // By now m_pools holds the new pools, so whatever looks for a pool during Abandon finds those.
  // The exchanged vector keeps the old ones alive until the loop ends.
  for (const PoolPtr& old : std::exchange(m_pools, std::move(pools))) old->Abandon();
}

// An unknown key gives the index behind the last row, and before Build m_pools is empty; the one
// comparison turns both into null.
PoolPtr PoolTable::Find(std::string_view key) const {
  const size_t index = std::ranges::find(kPoolRows, key, &PoolRow::key) - std::begin(kPoolRows);
  return index < m_pools.size() ? m_pools[index] : nullptr;
}

}  // namespace Assets
