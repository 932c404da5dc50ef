#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "assets/update/AssetInfo.h"
#include "engine/scene/Component.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

struct DownloadAssetInfo;

namespace Assets {

struct SaveResult;

// The bookkeeping between the catalogue, the scheduler and the save worker: which assets are pending, what becomes of
// each transfer that ends, and how far the current phase has come. Main thread only.
//
// An asset is pending from its queueing until it is entered into the records, and is queued once meanwhile. One whose
// transfer fails is queued again in the next frame, before all others and without limit; the scheduler slows down when
// no server can be reached. What arrives and is refused, by the server or by its check, waits first: a second, then
// ever longer, but never more than a minute. A file that is refused again and again throws doubt on its package's list,
// so the next loading takes that package anew. An overloaded server says nothing about the file.
class UpdateFlow {
 public:
  using KeyPrefixes = Engine::Dictionary<std::string, std::vector<std::string>>;

  static UpdateFlow& Current();

  void CheckBaseFile(const KeyPrefixes& wanted);
  void TryDownLoadAsset(const AssetInfoPtr& asset, int32_t priority, bool needCheck, bool addLoadSize);
  bool IsAssetDownloaded(const AssetInfoPtr& asset, bool startDownload, int32_t priority);
  // Compares the digest of a large file that was in the store at the start. Comes before each use.
  void CheckContent(const AssetInfoPtr& asset);
  void AssetReDownload(const AssetInfoPtr& asset);
  void ClearDownloadData();

  // The steps of a frame, and their inboxes.
  void HandleDownloadList();
  void ProcessAssetsFileInfoUpdate();
  void ProcessAssetsWaitReDownload();
  std::vector<std::shared_ptr<DownloadAssetInfo>> m_handle_download_list;
  std::vector<DownloadedAssetInfo> m_downloaded_info_list;
  std::vector<AssetInfoPtr> m_wait_redownload_list;

  // A new meta may have cured what was refused, so nothing waits any longer. Comes before its packages are queued.
  void EndPauses();

  // Takes the list and the files of a package that was unpacked, and tells the player of a full disk.
  void UpdateSeverFileData(SaveResult& result);

  void InitDownLoadSize() { m_needful_assets_total_size = m_needful_assets_loaded_size = 0; }
  int64_t TotalSize() const { return m_needful_assets_total_size; }
  int64_t LoadedSize() const { return m_needful_assets_loaded_size; }
  bool HasPending() const { return !m_wait_download_list.IsEmpty(); }
  bool IsBusy() const;  // whether not all that is pending waits after a refusal
  std::vector<std::string> RefusedFiles() const;
  bool HasDoubts() const { return m_hasDoubts; }  // of a package's list, which only another loading can settle

 private:
  struct Refusal {
    AssetInfoPtr asset;  // null while it is tried again
    double pause = 0;    // seconds
    double end = 0;      // in awake time
    int32_t doubts = 0;
  };

  void Queue(const AssetInfoPtr& asset, bool addLoadSize);
  bool IsOutdated(const AssetInfo& asset) const;  // another digest is pending under its name
  void Retry(const AssetInfoPtr& asset);          // or what is pending under its name
  void Pause(const AssetInfoPtr& asset, bool isDoubtful = true);
  void DeleteWithdrawnFiles() const;
  void DoubtListOf(const AssetInfo& file);
  bool HasLocalTakeOver(const AssetInfoPtr& asset);
  bool Raw2Local(const AssetInfoPtr& asset);
  void UpdateAssetInfo(const DownloadedAssetInfo& saved);

  Engine::Dictionary<std::string, AssetInfoPtr> m_wait_download_list;  // the pending assets, by QueueKey
  Engine::Dictionary<std::string, Refusal> m_refusals;                 // of pending assets
  int64_t m_needful_assets_total_size = 0, m_needful_assets_loaded_size = 0;
  bool m_hasDoubts = false;
};

}  // namespace Assets

// Gives the flow its frames.
class AssetUpdateHelper final : public Engine::Component {
 public:
  void OnFrame() override;
  void OnQuitting() override;

  static void Describe(Engine::TypeInfo<AssetUpdateHelper>& type);
};
