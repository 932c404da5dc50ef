/*
 * Takes assets from the first request to the saved file, a step per frame, and gives the listed
 * files their status when the program starts. A queued asset stays in m_wait_download_list under
 * its key until it is saved or put back, which keeps it from being queued twice. Ended transfers
 * go to the worker for saving, and its results update the catalogue and StoredRecords. Refused
 * assets wait in m_refusals for a growing pause, while other failures go through
 * m_wait_redownload_list and are queued again. CheckBaseFile does its work once after each reading
 * of the records.
 */
#include "assets/update/UpdateFlow.h"

#include <algorithm>
#include <utility>

#include "assets/files/AssetNames.h"
#include "assets/files/CFileUtil.h"
#include "assets/update/AssetDownloadManager.h"
#include "assets/update/AssetUpdateClient.h"
#include "assets/update/AssetUpdateManager.h"
#include "assets/update/Catalogue.h"
#include "assets/update/DownloadHelper.h"
#include "assets/update/SaveJob.h"
#include "assets/update/ServerMeta.h"
#include "assets/update/StorePaths.h"
#include "assets/update/StoreSweep.h"
#include "assets/update/StoredRecords.h"
#include "base/runtime/Debuger.h"
#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "engine/device/Clock.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Moment.h"
#include "engine/values/Format.h"
#include "telemetry/LogManager.h"
#include "telemetry/ProfileMgr.h"

namespace Assets {
namespace {

// TryDownLoadAsset leaves a pending asset alone if its priority is at least the one asked for. At
// 100, a file that is being saved isn't disturbed by requests up to 100.
constexpr int32_t kSavingPriority = 100, kRetryPriority = 101;
constexpr double kFirstPause = 1, kLongestPause = 60;  // seconds
constexpr int32_t kRefusalsOfDoubt = 5;                // when both addresses have refused a file

}  // namespace

UpdateFlow& UpdateFlow::Current() {
  struct Instance : UpdateFlow {};
  return Engine::FreshState<Instance>();
}

void UpdateFlow::CheckBaseFile(const KeyPrefixes& wanted) {
  // A package whose files are being moved must be in the list that is checked and saved.
  AssetUpdateClient::FinishPackages();
  // Finished archives must hand over their lists and entries before BeginBaseCheck settles what is
  // checked.
  ProcessAssetsFileInfoUpdate();
  StoredRecords& records = StoredRecords::Current();
  // A second call ends here, until the records are read anew.
  if (!records.AwaitsBaseCheck()) return;

  const SvrFileDict& list = records.BeginBaseCheck();
  Catalogue::Current().fileUrls = {list.url, list.url_bak};
  std::vector<AssetInfoPtr> found;                    // in the store
  std::vector<std::pair<AssetInfoPtr, bool>> absent;  // with whether it is needed now
  for (const auto& [package, files] : list.pkg._Dict()) {
    const std::vector<std::string>* prefixes = wanted.Find(package);
    for (const auto& [key, item] : files._Dict()) {
      if (!CheckListedFile(package, key, item)) continue;
      AssetInfoPtr asset = Catalogue::Current().Add(ParseAssetInfo(item, package, key));
      asset->m_is_local = records.StatusOf(*asset);
      if (asset->m_is_local == AssetInfo::kDownloaded) found.push_back(asset);
      if (asset->IsOnDevice()) continue;
      // A file is needed now if its key fits a wanted prefix of its package or if it can't wait
      // anyway. Other absent files are left for a later request.
      const bool isWanted = prefixes && AssetUpdateManager::NeedLoadData(*prefixes, key);
      const bool isNeeded = isWanted || !CanWait(*asset);
      absent.emplace_back(std::move(asset), isNeeded);
    }
  }
  // Apart from the walk over the records, which these change.
  for (const AssetInfoPtr& asset : found) {
    // The content of a large file is left to CheckContent at its first use, so the start needn't
    // wait for the digest.
    asset->m_awaitsDigest = IsLarge(*asset);
    if (CountsItem(*asset)) records.ConfirmFile(*asset);
  }
  for (const auto& [asset, isNeeded] : absent) {
    // HasLocalTakeOver comes first and so runs for all absent files: one that is shipped zipped is
    // unpacked even if it isn't needed now.
    if (!HasLocalTakeOver(asset) && isNeeded && !m_wait_download_list.Contains(QueueKey(*asset))) Queue(asset, true);
  }
  // Asked before EndBaseCheck, which forgets the announcement.
  const bool isAnnounced = records.IsAnnounced();
  records.EndBaseCheck();
  // Without an announcement nothing is deleted, because a server may still name the versions that
  // the store has. The queue must be filled by now, since pending files are kept too.
  if (isAnnounced) DeleteWithdrawnFiles();
}

// Whatever else the store has belongs to former versions, and no list leads to it any more.
void UpdateFlow::DeleteWithdrawnFiles() const {
  StoreSweep::NamesByPackage kept;
  for (const auto& [package, assets] : Catalogue::Current().m_asset_dict) {
    for (const auto& [name, asset] : assets) {
      if (asset->m_is_local != AssetInfo::kDownloaded) continue;
      kept[package].insert(name);
      // The zipped form of such a script lies beside it under its own name and would be swept
      // otherwise.
      if (IsZippedScript(*asset)) kept[package].insert(name + FEATURE_ZIP);
    }
  }
  // The worker may have saved some of these by now.
  for (const auto& [key, asset] : m_wait_download_list) kept[asset->m_pkg_name].insert(asset->m_asset_name);
  AssetUpdateClient::Sweep(StoreSweep(StoreRoot(), std::move(kept)));
}

// Queues an asset, or moves a waiting one up. Retries and repeated downloads pass needCheck as
// false, which skips both the look at the device and the unpacking of a shipped file.
void UpdateFlow::TryDownLoadAsset(const AssetInfoPtr& asset, int32_t priority, bool needCheck, bool addLoadSize) {
  if (!asset || !CheckStoreNames(asset->m_pkg_name, asset->m_asset_name)) return;
  if (needCheck && (asset->IsOnDevice() || HasLocalTakeOver(asset))) return;
  ProfileMgr::GetInstance().SetIsDownLoadRes(true);
  AssetInfoPtr* pending = m_wait_download_list.Find(QueueKey(*asset));
  // New means that nothing is pending under this key, or something with another digest.
  const bool isNew = !pending || IsOutdated(*asset);
  if (!isNew && (*pending)->m_priority >= priority) return;
  // RemoveWaiting fails when the pending asset no longer waits for its transfer. The same version
  // is then left to finish.
  if (pending && !AssetDownloadManager::RemoveWaiting(**pending)) {
    if (!isNew) return;
    // An older one is on its way. This one follows when that has ended, however it ends.
    *pending = asset;
    if (addLoadSize) m_needful_assets_total_size += asset->m_size;
    return;
  }
  asset->m_priority = priority;
  // An asset that merely moves up was counted when it was first queued, so its size isn't added
  // again.
  Queue(asset, addLoadSize && isNew);
}

// False if nothing is pending under the key.
bool UpdateFlow::IsOutdated(const AssetInfo& asset) const {
  const AssetInfoPtr* pending = m_wait_download_list.Find(QueueKey(asset));
  return pending && (*pending)->m_md5 != asset.m_md5;
}

void UpdateFlow::Queue(const AssetInfoPtr& asset, bool addLoadSize) {
  if (addLoadSize) m_needful_assets_total_size += asset->m_size;
  m_wait_download_list.Set(QueueKey(*asset), asset);
  AssetDownloadManager::AddWaitList(asset);
}

// More than a question: it may check the content, unpack a shipped file and start a download. If
// the content check fails, the file is queued even when startDownload is false.
bool UpdateFlow::IsAssetDownloaded(const AssetInfoPtr& asset, bool startDownload, int32_t priority) {
  if (!asset) return false;
  CheckContent(asset);
  if (asset->IsOnDevice() || HasLocalTakeOver(asset)) return true;
  if (startDownload) {
    asset->m_priority = priority;  // first, so that a pending asset keeps its place
    TryDownLoadAsset(asset, priority, true, true);
  }
  return false;
}

void UpdateFlow::CheckContent(const AssetInfoPtr& asset) {
  // The exchange clears the mark first, so the digest is checked once at most for each time the
  // mark is set.
  if (!asset || !std::exchange(asset->m_awaitsDigest, false) || asset->m_is_local != AssetInfo::kDownloaded) return;
  const std::string path = StoreFile(asset->m_pkg_name, asset->m_asset_name);
  const StoredStamp stamp = StampOf(path);
  // The size is compared first, so a file of the wrong length is rejected without a digest.
  if (stamp.size == asset->m_size && StoredRecords::Current().Digests()->Of(path, stamp) == asset->m_md5) return;
  Engine::Log::Error("[Download]\"" + path + "\" is fetched again, because it isn't what the server lists.");
  AssetReDownload(asset);
}

void UpdateFlow::AssetReDownload(const AssetInfoPtr& asset) {
  if (!asset) return;
  asset->m_is_local = AssetInfo::kMissing;
  StoredRecords::Current().RemoveFile(asset->m_pkg_name, asset->m_asset_key);
  CFileUtil::DeleteFile(StoreFile(asset->m_pkg_name, asset->m_asset_name));
  // The size is added to the total once more, because the file has to be loaded once more.
  TryDownLoadAsset(asset, asset->m_priority, false, true);
}

// Unpacks the file if it can. Afterwards the catalogue has it as downloaded, and callers that ask
// IsOnDevice first don't come here again.
bool UpdateFlow::HasLocalTakeOver(const AssetInfoPtr& asset) {
  return !asset->IsPackage() && asset->m_is_local == AssetInfo::kShippedZipped && Raw2Local(asset);
}

// Unpacks a file that is shipped zipped into the store.
bool UpdateFlow::Raw2Local(const AssetInfoPtr& asset) {
  const std::string zipName = asset->m_asset_name + FEATURE_ZIP;
  const std::optional<CFileUtil::Bytes> zip = CFileUtil::LoadObject(ShippedFile(asset->m_pkg_name, zipName));
  CFileUtil::FileAction([&] { MakeRoomFor(StoreFile(asset->m_pkg_name, asset->m_asset_name)); });
  if (!zip || !CFileUtil::UnCompressBytes(*zip, StoreFile(asset->m_pkg_name, asset->m_asset_name))) {
    Engine::Log::Error("[Raw To Local] Fail:" + zipName);
    return false;
  }
  // Marked as local, so that the unpacked bytes don't count as downloaded ones.
  UpdateAssetInfo({asset, true, 0, StoredTime(StoreFile(asset->m_pkg_name, asset->m_asset_name))});
  Debuger::LogError("[Raw To Local]" + asset->m_pkg_name + "," + asset->m_asset_name + "," + asset->m_md5);
  return true;
}

void UpdateFlow::ClearDownloadData() {
  *this = {};
  AssetDownloadManager::UnInit();
  AssetUpdateClient::Clear();
}

void UpdateFlow::HandleDownloadList() {
  // The list is taken out as a whole, so a transfer that is added meanwhile waits for the next
  // call.
  for (const auto& transfer : std::exchange(m_handle_download_list, {})) {
    const AssetInfoPtr asset = DownloadAssetInfo::AssetOf(transfer.get());
    if (transfer->m_down_load_status == DownloadAssetInfo::kDone) {
      // The asset stays pending while the worker saves it; the raised priority holds off other
      // requests.
      if (const AssetInfoPtr* pending = m_wait_download_list.Find(QueueKey(*asset))) {
        (*pending)->m_priority = kSavingPriority;
      }
      AssetUpdateClient::AddDownloadedList({transfer});
    } else {
      // A refusal leads to a pause, and it raises doubts about the list unless the server was
      // merely overloaded. Other failures are tried again without a pause.
      transfer->m_isRefused ? Pause(asset, !transfer->m_isOverloaded) : Retry(asset);
    }
  }
}

void UpdateFlow::Retry(const AssetInfoPtr& asset) {
  // The pending entry may be a newer version that has taken this one's place, and then that one is
  // fetched. Removing it lets TryDownLoadAsset queue it as new.
  const AssetInfoPtr* pending = m_wait_download_list.Find(QueueKey(*asset));
  m_wait_redownload_list.push_back(pending ? *pending : asset);
  m_wait_download_list.Remove(QueueKey(*asset));
}

// The asset stays pending, so nobody else queues it meanwhile.
void UpdateFlow::Pause(const AssetInfoPtr& asset, bool isDoubtful) {
  // A refusal of the old version says nothing about the newer one, which needn't wait.
  if (IsOutdated(*asset)) return Retry(asset);
  Refusal& refusal = m_refusals[QueueKey(*asset)];
  refusal.asset = asset;
  // Doubles from one refusal to the next within the limits: 0 becomes 1, 8 becomes 16, and 32
  // becomes 60 instead of 64.
  refusal.pause = std::clamp(2 * refusal.pause, kFirstPause, kLongestPause);
  refusal.end = Engine::Clock::AwakeTime() + refusal.pause;
  // The equality lets the fifth doubtful refusal act and the later ones pass, so the package is
  // doubted once per series.
  if (isDoubtful && ++refusal.doubts == kRefusalsOfDoubt && !asset->IsPackage()) DoubtListOf(*asset);
}

// The package's archive may have the file.
void UpdateFlow::DoubtListOf(const AssetInfo& file) {
  // Optional files don't cast doubt on a package. The records are touched only if ServerMeta has
  // accepted the doubt.
  if (HasFeature(file.m_param, FEATURE_OPTION) || !ServerMeta::Current().DoubtPackage(file.m_pkg_name)) return;
  Engine::Log::Error("[Download]The package \"" + file.m_pkg_name + "\" is taken anew by the next loading, because \"" +
                     file.m_asset_name + "\" is refused again and again.");
  StoredRecords::Current().DoubtPackage(file.m_pkg_name);
  m_hasDoubts = true;
}

// Paused assets are still pending, so both numbers are compared: with five pending and three
// paused there is work going on, with all five paused there is none.
bool UpdateFlow::IsBusy() const {
  const auto isPaused = [](const auto& entry) { return entry.value.asset != nullptr; };
  return std::ranges::count_if(m_refusals, isPaused) < m_wait_download_list.Count();
}

// Includes files whose pause is over and that are being tried again, since their entries stay
// until they are saved.
std::vector<std::string> UpdateFlow::RefusedFiles() const {
  std::vector<std::string> files;
  for (const auto& [key, refusal] : m_refusals) files.push_back(key);
  return files;
}

void UpdateFlow::EndPauses() {
  // Taking all entries out also forgets the lengths of the pauses and the doubts. An entry without
  // an asset is already on its way again.
  for (const auto& [key, refusal] : std::exchange(m_refusals, {})) {
    if (!refusal.asset) continue;
    // The meta itself says which packages are needed, and with which digest.
    refusal.asset->IsPackage() ? void(m_wait_download_list.Remove(key)) : Retry(refusal.asset);
  }
}

void UpdateFlow::ProcessAssetsFileInfoUpdate() {
  for (SaveResult& result : AssetUpdateClient::TakeResults()) {
    if (result.isSaved) {
      m_downloaded_info_list.push_back({result.asset, false, result.costTime, result.fileTime});
    } else {
      // A full disk is no refusal, so the asset is tried again without a growing pause.
      result.isDiskFull ? Retry(result.asset) : Pause(result.asset);
    }
    UpdateSeverFileData(result);
  }
  // Runs after the loop, so a package's list is in the records before its entry is set.
  for (const DownloadedAssetInfo& saved : std::exchange(m_downloaded_info_list, {})) UpdateAssetInfo(saved);
}

void UpdateFlow::UpdateSeverFileData(SaveResult& result) {
  if (result.isDiskFull) MsgManager::Broadcast(MsgHelper::Action("system", "action_disk_full"));
  // A list that comes after the base check isn't put into the records here, because
  // SaveServerFileList needs them open.
  if (!result.list || !StoredRecords::Current().AwaitsBaseCheck()) return;
  StoredRecords::Current().SaveServerFileList(result.asset->m_pkg_name, std::move(*result.list));
}

void UpdateFlow::UpdateAssetInfo(const DownloadedAssetInfo& saved) {
  if (!saved.m_asset_info) return;
  const AssetInfo& asset = *saved.m_asset_info;
  StoredRecords& records = StoredRecords::Current();
  const bool isOutdated = asset.IsPackage() && IsOutdated(asset);
  // If another version of an archive was asked for while this one was coming, Retry puts that one
  // back in the queue.
  isOutdated ? Retry(saved.m_asset_info) : void(m_wait_download_list.Remove(QueueKey(asset)));
  // Success ends the series, so a later refusal starts with the shortest pause and no doubts.
  m_refusals.Remove(QueueKey(asset));
  if (asset.IsPackage()) {
    const JSONObject entry = ServerMeta::Current().EntryOf(asset);
    if (entry && records.AwaitsBaseCheck()) records.SetPackageEntry(asset.m_pkg_name, entry);
  } else if (const AssetInfoPtr known = Catalogue::Current().Find(asset.m_pkg_name, asset.m_asset_name)) {
    // The catalogue's own object is marked, which may be another one than the saved asset.
    known->m_is_local = AssetInfo::kDownloaded;
    records.AddFile(asset.m_pkg_name, known->m_asset_key, {asset.m_size, asset.m_md5, saved.m_file_time});
  }
  // The total has counted a package's archive, not its files.
  if (saved.m_is_local || isOutdated) return;
  m_needful_assets_loaded_size += asset.m_size;
  LogManager::CBLog(CB_LOG_TYPE::OTHER,
                    Engine::Format("[Download Success] asset name: {0}, asset size: {1}, cost time: {2}",
                                   asset.m_asset_name, asset.m_size, saved.m_cost_time));
}

void UpdateFlow::ProcessAssetsWaitReDownload() {
  for (auto& [key, refusal] : m_refusals) {
    // The entry stays without its asset, so that the next refusal goes on from the same pause and
    // count of doubts.
    if (refusal.asset && Engine::HasCome(refusal.end, Engine::Clock::AwakeTime()))
      Retry(std::exchange(refusal.asset, nullptr));
  }
  for (const AssetInfoPtr& asset : std::exchange(m_wait_redownload_list, {})) {
    // The size was counted when the asset was first queued, so it isn't added here.
    TryDownLoadAsset(asset, kRetryPriority, false, false);
  }
}

}  // namespace Assets

void AssetUpdateHelper::OnFrame() {
  Assets::UpdateFlow& flow = Assets::UpdateFlow::Current();
  // The order lets failures from the first two steps be queued again in the same frame, by the
  // last one.
  flow.HandleDownloadList();
  flow.ProcessAssetsFileInfoUpdate();
  // The lower limit of 1 prevents a division by zero. An interval of 30 saves at frames 30, 60 and
  // so on.
  if (Engine::Clock::FrameNumber() % std::max(AssetUpdateManager::UpdateInterval, 1) == 0) {
    Assets::StoredRecords::Current().SaveOnWorker();
  }
  flow.ProcessAssetsWaitReDownload();
}

void AssetUpdateHelper::OnQuitting() {
  // The worker is stopped first, so the save below is the last one asked for.
  AssetUpdateClient::Stop();
  AssetUpdateManager::SaveLocalAssetsInfo();
}
