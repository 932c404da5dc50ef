/*
 * Feeds queued assets into a small set of running transfers and hands back those that have ended.
 * AddWaitList files a record in an ordered queue, ProcessAssetsWait2Downloading moves the first
 * startable one into the downloading list, and ProcessAssetsDownloadingStatus polls that list and
 * passes what has ended to the callback. Both steps work on one SchedulerState, reached through
 * Scheduler(), and the failures counted by the second slow down the first. Before a start,
 * AssetUpdateClient is asked about the save worker, since both sides use the same temporary files.
 */
#include "assets/update/AssetDownloadManager.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>
#include <unordered_map>
#include <utility>

#include "assets/ManagerHelpers.h"
#include "assets/update/AssetUpdateClient.h"
#include "assets/update/ContentAddresses.h"
#include "assets/update/DownloadHelper.h"
#include "base/runtime/Debuger.h"
#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "core/clocks/TimerManager.h"
#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/device/WaitingTime.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"
#include "telemetry/UDPSender.h"

namespace {

constexpr int32_t m_can_download_tog_max_size = 5 << 20;
constexpr size_t max_download_thread_size = 2;
constexpr int32_t limited_download_priority = 0;
constexpr int32_t max_limited_download_thread_size = 1;
// With two transfers at once, both servers have been tried by then.
constexpr int32_t kFailuresOfOutage = 4;
constexpr double kOutageInterval = 1;  // seconds

// An entry's position is fixed when it is queued: a priority written into its record later doesn't move it.
struct QueuePosition {
  // Sorts by falling priority, then rising size, then falling number, so that of equals the one
  // queued last comes first. Priority 2 goes before 1; at equal priority 100 bytes go before 300;
  // at equal size too, number 7 goes before 3. The numbers differ, so no two positions are equal
  // and an insertion can't be swallowed by the map.
  int32_t priority, size;
  int64_t number;

  bool operator<(const QueuePosition& other) const {
    return std::tie(other.priority, size, other.number) < std::tie(priority, other.size, number);
  }
};

struct SchedulerState {
  using Queue = std::map<QueuePosition, AssetInfoPtr>;

  Queue m_wait_download_list;
  std::unordered_map<const AssetInfo*, Queue::iterator> entries;  // the latest one of each queued record
  int64_t queued = 0;
  std::vector<DownloadHelper> m_downloading_list;
  int64_t m_needful_assets_loading_size = 0;
  int32_t failures = 0;        // in a row, without an answer
  double lastStart = 0;        // in awake time
  Engine::WaitingTime waited;  // the clock of the stall test
  Engine::Callback<void(AssetDownloadManager::Transfers)> m_downloaded_call_back;

  // A record that was queued twice has two queue entries, but `entries` knows just the later one.
  // Erasing the earlier must therefore leave `entries` alone, which is why the iterators are
  // compared. The lookup reads the record through the entry, so the queue entry itself goes last.
  void Erase(Queue::iterator entry) {
    const auto known = entries.find(entry->second.get());
    if (known != entries.end() && known->second == entry) entries.erase(known);
    m_wait_download_list.erase(entry);
  }
};

SchedulerState& Scheduler() {
  return Engine::FreshState<SchedulerState>();
}

bool HasReachLimit() {
  return Scheduler().m_downloading_list.size() >= max_download_thread_size;
}

// Whether to wait because no server can be reached.
bool WaitsInOutage() {
  // In an outage, a start at second 10.0 holds back the next one until 11.0. Outside an outage
  // this doesn't delay anything.
  const SchedulerState& state = Scheduler();
  return AssetDownloadManager::IsInOutage() && Engine::Clock::AwakeTime() - state.lastStart < kOutageInterval;
}

bool CanDownloadAsset(const AssetInfo& asset) {
  for (const DownloadHelper& helper : Scheduler().m_downloading_list) {
    const AssetInfo& other = *helper.m_dai->m_asset_info;
    // The smaller of the two sizes decides, so the pair is refused only when both reach 5,242,880
    // bytes. A file of 6 MiB may run beside one of 1 MiB.
    if (std::min(asset.m_size, other.m_size) >= m_can_download_tog_max_size) return false;
    // Two of one asset would share its temporary file, as would a transfer and the save worker.
    if (asset.m_asset_name == other.m_asset_name && asset.m_pkg_name == other.m_pkg_name) return false;
  }
  return !AssetUpdateClient::IsSaving(asset);
}

// Applies to priorities of 0 or less; a priority of 1 passes whatever is in flight. It reads the
// priority that the records have now, not the one they were queued with.
bool HasReachLimitByPriority(int32_t priority) {
  const auto isLimited = [](const DownloadHelper& helper) {
    return helper.m_dai->m_asset_info->m_priority <= limited_download_priority;
  };
  return priority <= limited_download_priority &&
         std::ranges::count_if(Scheduler().m_downloading_list, isLimited) >= max_limited_download_thread_size;
}

// Moves the checkpoint on when bytes have come since the last one.
bool HasStalled(DownloadAssetInfo& transfer) {
  const double now = Scheduler().waited.Seconds();
  // The rounding grants half a second more: with a patience of 10, 10.4 seconds still pass, but
  // 10.5 round to 11 and lead to the test of the bytes.
  if (std::lround(now - transfer.m_checkedAt) <= Assets::ContentAddresses::Current().Patience()) return false;
  // Bytes are compared with the last checkpoint, not with the last frame. A transfer that falls
  // silent just after a checkpoint was set can thus last for nearly two periods before it counts
  // as stalled.
  if (transfer.m_loaded_size == transfer.m_last_loaded_size) return true;
  transfer.m_checkedAt = now;
  transfer.m_last_begin_time = TimerManager::UnixTime();
  transfer.m_last_loaded_size = transfer.m_loaded_size;
  return false;
}

void ReportEndOfTransfer(const std::shared_ptr<DownloadAssetInfo>& transfer) {
  const std::string name = transfer->m_asset_info->m_asset_name;
  // An ended transfer that still has this status is here because HasStalled was true; it is
  // cancelled only now.
  if (transfer->m_down_load_status == DownloadAssetInfo::kTransferring) {
    const auto seconds = static_cast<int64_t>(Engine::Clock::AwakeTime() - transfer->m_startedAt);
    const std::string line = "[Download]Time Out Download:" + name + ", cost time:" + std::to_string(seconds);
    Debuger::LogError(line);
    UDPSender::sendMessageOnlyDeviceid(line);
    DownloadHelper{transfer}.UnInit();
    transfer->m_down_load_status = DownloadAssetInfo::kTransferring;  // by which the callback knows a stall
  } else if (transfer->m_down_load_status == DownloadAssetInfo::kFailed) {
    Engine::Log::Error("-------------[Download]Fail Download:" + name);
  } else if (transfer->m_down_load_status == DownloadAssetInfo::kDiskFull) {
    MsgManager::Broadcast(MsgHelper::Action("system", "action_disk_full"));
    Engine::Log::Error("-------------[Download]Disk Full:" + name);
  }
}

}  // namespace

void AssetDownloadManager::Init() {
  Assets::EnsureHelper<AssetDownloadHelper>();
  // UnInit keeps the last sum, and the status pass returns before resetting it while nothing is in
  // flight, so a new start has to clear it.
  Scheduler().m_needful_assets_loading_size = 0;
}

void AssetDownloadManager::UnInit() {
  SchedulerState& state = Scheduler();
  state.m_wait_download_list.clear();
  state.entries.clear();
  // The list is emptied before the first cancellation, so code reached from one finds no transfers
  // in flight. The failure count and the callback outlast this.
  for (DownloadHelper& helper : std::exchange(state.m_downloading_list, {})) helper.UnInit();
}

bool AssetDownloadManager::IsInOutage() {
  return Scheduler().failures >= kFailuresOfOutage;
}

void AssetDownloadManager::AddWaitList(AssetInfoPtr asset_info) {
  if (!asset_info) throw Engine::NullReference("AddWaitList needs an asset.");
  SchedulerState& state = Scheduler();
  const QueuePosition position{asset_info->m_priority, asset_info->m_size, state.queued++};
  // The queue is keyed by a copy of priority and size, while the record itself stays shared. Map
  // iterators stay valid when other entries come and go, which lets `entries` keep them.
  state.entries[asset_info.get()] = state.m_wait_download_list.emplace(position, asset_info).first;
}

bool AssetDownloadManager::RemoveWaiting(const AssetInfo& asset) {
  // The search goes by the record's address, so another record of the same file isn't found.
  const auto entry = Scheduler().entries.find(&asset);
  if (entry == Scheduler().entries.end()) return false;
  Scheduler().Erase(entry->second);
  return true;
}

int32_t AssetDownloadManager::GetWaitDownloadCount() {
  return static_cast<int32_t>(Scheduler().m_wait_download_list.size());
}

std::vector<AssetInfoPtr> AssetDownloadManager::WaitList() {
  std::vector<AssetInfoPtr> assets;
  for (const auto& [position, asset] : Scheduler().m_wait_download_list) assets.push_back(asset);
  return assets;
}

std::vector<AssetInfoPtr> AssetDownloadManager::DownloadingList() {
  std::vector<AssetInfoPtr> assets;
  for (const DownloadHelper& helper : Scheduler().m_downloading_list) assets.push_back(helper.m_dai->m_asset_info);
  return assets;
}

int64_t AssetDownloadManager::GetDownloadingSize() {
  return Scheduler().m_needful_assets_loading_size;
}

void AssetDownloadManager::SetDownLoadedCallback(Engine::Callback<void(Transfers)> callback) {
  Scheduler().m_downloaded_call_back = std::move(callback);
}

void AssetDownloadManager::ProcessAssetsWait2Downloading() {
  SchedulerState& state = Scheduler();
  if (HasReachLimit() || AssetUpdateClient::IsIOBusy() || AssetUpdateClient::IsRemovingTemporaryFiles()) return;
  if (WaitsInOutage()) return;
  // Assets that can't run beside the present transfers are skipped, not waited for, so a smaller
  // file further back may overtake a large one.
  const auto entry = std::ranges::find_if(state.m_wait_download_list,
                                          [](const auto& entry) { return CanDownloadAsset(*entry.second); });
  // With one transfer of priority 0 in flight, a second one waits although a slot is free. The
  // search needn't go on behind it, as those entries were queued with the same or a lower
  // priority.
  if (entry == state.m_wait_download_list.end() || HasReachLimitByPriority(entry->second->m_priority)) return;

  const auto transfer = std::make_shared<DownloadAssetInfo>();
  transfer->m_asset_info = entry->second;
  ++transfer->m_asset_info->m_retry_times;
  // Awake time serves the duration and the outage pause. The stall test has its own clock, and
  // m_checkedAt must come from that one because HasStalled subtracts the two.
  transfer->m_startedAt = state.lastStart = Engine::Clock::AwakeTime();
  transfer->m_checkedAt = state.waited.Seconds();
  transfer->m_begin_time = transfer->m_last_begin_time = TimerManager::UnixTime();
  transfer->m_acc_begin_time = TimerManager::AccUnixTime();
  // The transfer holds its own reference to the record by now; `entry` must not be used after
  // this.
  state.Erase(entry);
  state.m_downloading_list.push_back({transfer});
  DownloadHelper().BeginDownLoad(transfer);
}

void AssetDownloadManager::ProcessAssetsDownloadingStatus() {
  SchedulerState& state = Scheduler();
  if (state.m_downloading_list.empty()) return;
  state.m_needful_assets_loading_size = 0;
  Transfers ended;
  // Walking from the back keeps the indices still to be visited valid when an element is erased.
  for (size_t index = state.m_downloading_list.size(); index-- > 0;) {
    // A copy of the pointer, because the helper that holds it may be erased below.
    const std::shared_ptr<DownloadAssetInfo> transfer = state.m_downloading_list[index].m_dai;
    transfer->Refresh();
    if (transfer->m_down_load_status == DownloadAssetInfo::kTransferring) {
      state.m_needful_assets_loading_size += transfer->m_loaded_size;
      if (!HasStalled(*transfer)) continue;
    }
    // A refusal counts as an answer, since a server was reached: after three failures in a row it
    // sets the count back to 0, whereas a stall makes it 4 and begins an outage.
    const bool hasAnswer = transfer->m_down_load_status == DownloadAssetInfo::kDone || transfer->m_isRefused;
    state.failures = hasAnswer ? 0 : state.failures + 1;
    transfer->m_asset_info->m_isInterrupted = !hasAnswer || transfer->m_isOverloaded;
    Assets::ContentAddresses::Current().NoteEnd(*transfer);
    ended.push_back(transfer);
    state.m_downloading_list.erase(state.m_downloading_list.begin() + index);
  }
  // Only now, because a listener of the bus may tear the scheduler down.
  for (const auto& transfer : ended) ReportEndOfTransfer(transfer);
  state.m_downloaded_call_back(std::move(ended));
}
