/*
 * Shows a debugging panel with bundle counts and memory figures. FollowInput has to come first, as
 * Show writes into the node that it creates; DPResMgr passes the counts on only when it returns
 * true. The counts are rewritten on each call of Show, the memory text only at intervals.
 */
#include "assets/bundles/DependencyPanel.h"

#include <algorithm>
#include <utility>

#include "assets/bundles/BundleTables.h"
#include "assets/bundles/DPResMgr.h"
#include "assets/bundles/GoogleAssetMgr.h"
#include "assets/update/AssetDownloadManager.h"
#include "core/lua/LuaManager.h"
#include "core/scene/NodeSearch.h"
#include "core/scene/NodeWork.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/script/ScriptState.h"
#include "engine/text/Text.h"
#include "engine/values/Format.h"
#include "telemetry/ProfileMgr.h"

namespace Assets {

bool DependencyPanel::FollowInput() {
  // Once for each touch: fingers stay down for many frames.
  const bool hasThreeFingers = Engine::Input::Touches().size() == 3;
  // The old state is stored on every call, so three fingers held for 60 frames switch the panel
  // once.
  const bool hadThreeFingers = std::exchange(m_hadThreeFingers, hasThreeFingers);
  if (Engine::Input::WentDown(Engine::Key::Delete) || (hasThreeFingers && !hadThreeFingers)) {
    showDebug = !showDebug;
    // The template is loaded only while there is no panel yet. If it is missing, DPResPanel stays
    // null and FollowInput returns false, but the next showing tries again.
    const auto* original = showDebug && !DPResPanel ? Engine::Resources::Load<Engine::Template>("DPResPanel") : nullptr;
    if (original) {
      DPResPanel = Engine::Instantiate(*original);
      SetActiveSelf(GetTrans(DPResPanel, "MemInfo"), true);
    }
    SetActiveSelf(DPResPanel, showDebug);
  }
  return showDebug && DPResPanel;
}

void DependencyPanel::Show(size_t loading, size_t waiting, std::span<const int32_t> bundleIds) {
  int32_t independent = 0, dependent = 0, shared = 0, unknown = 0;
  for (const int32_t id : bundleIds) {
    const auto row = BundleRow(id);
    // Each comparison adds 0 or 1. An id of -1 counts as independent, another id without a row as
    // unknown; a row whose ABType is neither 1 nor 2 appears only in the total.
    independent += id == ABPackageInfo::kNoId;
    unknown += id != ABPackageInfo::kNoId && !row;
    dependent += row && row->ABType == 1;
    shared += row && row->ABType == 2;
  }
  SetText("loadingCount", "正在加载数量:" + std::to_string(loading));
  SetText("waitCount", "等待加载数量:" + std::to_string(waiting));
  SetText("alreadyLoadCount",
          Engine::Format("总加载的数量:{0} \n 独立的ab包:{1}\n 依赖打包的ab包:{2} \n 依赖打包的被依赖包:{3}",
                         bundleIds.size(), independent, dependent, shared) +
              (unknown > 0 ? "\n统计失败的包:" + std::to_string(unknown) : ""));

  // Starts at 0, so the first call refreshes at once; after that, time counts only in the frames
  // that call Show.
  MemRefreshRemain -= Engine::Clock::Delta();
  if (MemRefreshRemain > 0) return;
  MemRefreshRemain = MemRefreshInterval;
  ShowMemory();
}

void DependencyPanel::ShowMemory() {
  constexpr int64_t kMegabyte = 1 << 20;
  const int32_t process = ProfileMgr::GetInstance().GetMemKB() / 1024;
  // The peak comes from these samples alone, so a rise between two of them goes unseen.
  PSS_mem = std::max(PSS_mem, process);
  const Engine::ScriptState* scripts = LuaManager::GameLua();
  const Engine::MemoryUse memory = Engine::MemoryUse::Read();
  SetText(
      "MemInfo",
      Engine::Format("Peak: {0} MB\nProcess: {1} MB\nScripts: {2} MB\nHeap: {3} MB, {4} MB used\n"
                     "Allocated: {5} MB, {6} MB reserved\nPack streams: {7} opened, {8} open\nDownloads waiting: {9}",
                     PSS_mem, process, scripts ? scripts->Kilobytes() / 1024 : 0, memory.heapSize / kMegabyte,
                     memory.heapUsed / kMegabyte, memory.allocated / kMegabyte, memory.reserved / kMegabyte,
                     GoogleAssetMgr::TotalStreamCount(), GoogleAssetMgr::GetTotalStreamCount(),
                     AssetDownloadManager::GetWaitDownloadCount()));
}

void DependencyPanel::SetText(std::string_view child, std::string_view text) const {
  const Engine::Node* node = GetTrans(DPResPanel, child);
  if (auto* label = node ? node->Get<Engine::Text>() : nullptr) label->SetText(text);
}

}  // namespace Assets
