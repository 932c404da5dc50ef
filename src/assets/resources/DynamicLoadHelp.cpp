/*
 * Keeps requests until a later frame can serve them: callbacks that wait for a bundle's download
 * and icons to unload. The other methods only fill or clear the state behind Driver, and OnFrame
 * works it off and also moves the loads of the pools on. Init drops all of it, waiting callbacks
 * included.
 */
#include "assets/resources/DynamicLoadHelp.h"

#include <utility>

#include "assets/files/AssetNames.h"
#include "assets/resources/PoolTable.h"
#include "assets/resources/ResMgr.h"
#include "assets/update/AssetUpdateManager.h"
#include "data/servertables/BinDatabase.h"
#include "engine/device/Clock.h"
#include "engine/scene/FreshState.h"

namespace {

struct DriverState {
  Assets::PathWaiters down_load_prefab_dic;
  std::vector<std::string> down_load_prefab_keys;                  // in the order of their first request
  Engine::Dictionary<std::string, std::string> path_pkg_name_dic;  // the first package of a key stays
  // Used as a set: an icon named twice before the next round is unloaded once.
  Engine::Dictionary<std::string, bool> set_unload_icon;
};

DriverState& Driver() {
  return Engine::FreshState<DriverState>();
}

void ResumeDownloaded() {
  DriverState& state = Driver();
  // Over a copy, and each key only while it still waits: the callbacks may wait anew or reload the game.
  for (const std::string& key : std::vector(state.down_load_prefab_keys)) {
    // Null once a callback has run Init, so the keys left in the copy are passed over.
    const std::string* package = state.path_pkg_name_dic.Find(key);
    if (!package || !AssetUpdateManager::IsAssetDownloaded(*package, key, false)) continue;
    // The key goes before its callbacks run, so that one they list anew isn't erased.
    std::erase(state.down_load_prefab_keys, key);
    state.down_load_prefab_dic.Call(key);
  }
}

}  // namespace

void DynamicLoadHelp::Init() {
  Driver() = {};
}

void DynamicLoadHelp::DownLoadPrefabPath(std::string_view pkg_name, std::string_view prefab_path,
                                         Engine::Callback<void()> func_callback) {
  DriverState& state = Driver();
  const std::string key = std::string(prefab_path).append(Assets::kBundleExtension);
  if (!state.path_pkg_name_dic.Contains(key)) state.path_pkg_name_dic.Add(key, std::string(pkg_name));
  // Has to be asked before the callback is added, or a new key would never be listed.
  if (!state.down_load_prefab_dic.Callbacks().Contains(key)) state.down_load_prefab_keys.push_back(key);
  state.down_load_prefab_dic.Add(key, std::move(func_callback));
}

void DynamicLoadHelp::AddUnloadIcon(std::string_view icon_name) {
  Driver().set_unload_icon[icon_name] = true;
}

void DynamicLoadHelp::OnFrame() {
  const int32_t frame = Engine::Clock::FrameNumber();
  if (frame % 5 == 0 && BinDatabase::LoginOver()) ResumeDownloaded();
  // On frame 10 both steps can run, on frame 5 only the first, which also needs a finished login.
  if (frame % 10 == 0) {
    // The set is emptied first, so icons added during the unloading wait for the next round.
    const auto icons = std::exchange(Driver().set_unload_icon, {});
    for (const auto& icon : icons) ResMgr::UnLoadIcon(icon.key);
  }
  const Assets::PoolTable& table = Assets::PoolTable::Current();
  for (size_t index = 0; index < table.Pools().size(); ++index) {
    if (!table.Pools()[index]->HasLoads()) continue;
    const Assets::PoolPtr pool = table.Pools()[index];  // a callback may replace the table
    pool->MoveLoads(ResMgr::m_max_load_num);
  }
}
