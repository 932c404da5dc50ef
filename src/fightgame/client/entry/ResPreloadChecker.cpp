/*
 * Gathers resource ids in lists by kind, each id once per list and in the order of arrival, and
 * logs one entry per kind on request. Logging does not empty the lists.
 */
#include "fightgame/client/entry/ResPreloadChecker.h"

#include <algorithm>

#include "base/runtime/FightDebuger.h"
#include "engine/values/Numbers.h"
#include "framework/runtime/resources/ResourceKinds.h"

namespace MavoGame {

void ResPreloadChecker::StatisticResId(int32_t resId) {
  const std::shared_ptr<ResInfo> info = ResInfosResource::GetResInfo(resId);
  if (!info) return;
  // Icons count as effects. Only effects and sounds get a list under their own type; the others
  // share one. Ids without resource info are not noted.
  const std::string_view type = info->iType == ResType::IconResource ? ResType::EffectResource : info->iType;
  const bool isSorted = type == ResType::EffectResource || type == ResType::SoundResource;
  AddId2Dic(isSorted ? std::string(type) : "未分类资源", resId);
}

void ResPreloadChecker::AddId2Dic(const std::string& kind, int32_t id) {
  std::vector<int32_t>& ids = allTypeResIDs[kind];
  if (!std::ranges::count(ids, id)) ids.push_back(id);
}

void ResPreloadChecker::DisplayAllResInfo() const {
  for (const auto& [kind, ids] : allTypeResIDs) {
    std::string list;
    for (const int32_t id : ids) list += Engine::ToText(id) + ";";
    Debuger::LogError("预加载资源:", "类型:{0} 列表:{1}", {kind, list});
  }
}

}  // namespace MavoGame
