#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "assets/update/AssetInfo.h"
#include "engine/values/Dictionary.h"

namespace Assets {

// What ResMgr keeps beside its pools. Every StaticInit begins it afresh.
struct ResMgrState {
  static ResMgrState& Current();

  Engine::Dictionary<std::string, AssetInfoPtr> m_pre_download_dic;  // the download list, by key
  std::optional<std::vector<std::string>> m_predownload_dyn_icon_list;
  Engine::Dictionary<int32_t, bool> m_fightgame_resource_dict;  // by id: whether its last delivery had a resource

  // By the id of a node, the number of the icon request that it still waits for.
  Engine::Dictionary<int32_t, int64_t> awaitedIcons;
  int64_t iconRequests = 0;
};

}  // namespace Assets
