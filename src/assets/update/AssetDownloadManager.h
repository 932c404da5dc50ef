#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "assets/update/AssetInfo.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

struct DownloadAssetInfo;

// The scheduler of content downloads. Its queue is ordered by priority, then by size, the smallest first. It starts at
// most one transfer a frame and keeps at most two in flight: never two of 5 MiB or more, and only one of priority 0 or
// less, so that an urgent file always finds a slot. Nothing starts while the save worker lags behind. A transfer is
// cancelled when it gets no byte for longer than ContentAddresses is patient. While no server can be reached, only one
// starts a second. Main thread only.
class AssetDownloadManager {
 public:
  using Transfers = std::vector<std::shared_ptr<DownloadAssetInfo>>;

  static void Init();
  static void UnInit();  // empties the queue and cancels the transfers

  // Queues a download. AssetUpdateManager::TryDownLoadAsset does so and looks after it.
  static void AddWaitList(AssetInfoPtr asset_info);
  static bool RemoveWaiting(const AssetInfo& asset);  // false when it is not in the queue
  static int32_t GetWaitDownloadCount();
  static std::vector<AssetInfoPtr> WaitList();
  static std::vector<AssetInfoPtr> DownloadingList();
  static bool IsInOutage();             // neither server can be reached
  static int64_t GetDownloadingSize();  // what the transfers in flight have got, in bytes, at the last status pass

  // It gets the transfers that ended, in every frame in which something was in flight. There is one such function, the
  // program's own, without which nothing is saved.
  static void SetDownLoadedCallback(Engine::Callback<void(Transfers)> callback);

  // Starts downloads that wait. The program calls it in each frame.
  static void ProcessAssetsWait2Downloading();
  // Ends downloads that are done. The program calls it in each frame.
  static void ProcessAssetsDownloadingStatus();

  static void Describe(Engine::TypeInfo<AssetDownloadManager>& type);
};

// Steps the downloads in each frame.
class AssetDownloadHelper final : public Engine::Component {
 public:
  void OnFrame() override {
    AssetDownloadManager::ProcessAssetsWait2Downloading();
    AssetDownloadManager::ProcessAssetsDownloadingStatus();
  }

  static void Describe(Engine::TypeInfo<AssetDownloadHelper>& type);
};
