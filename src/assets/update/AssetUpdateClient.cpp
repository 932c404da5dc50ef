/*
 * Passes finished downloads to the save worker and remembers which files are in its hands.
 * AddDownloadedList notes a key for each job, and TakeResults removes it when the main thread
 * collects the result. In between, IsSaving keeps the scheduler from downloading the same file
 * again.
 */
#include "assets/update/AssetUpdateClient.h"

#include <algorithm>

#include "assets/update/Catalogue.h"
#include "assets/update/DownloadHelper.h"
#include "assets/update/SaveWorker.h"
#include "assets/update/StorePaths.h"
#include "engine/scene/FreshState.h"

namespace {

struct SavingState {
  Assets::SaveWorker worker;
  Engine::Dictionary<std::string, ASSET_TYPE> handedOver;  // until their results are taken
};

SavingState& Saving() {
  return Engine::FreshState<SavingState>();
}

}  // namespace

void AssetUpdateClient::Init() {
  Saving().worker.Start();
  save_max_count = 5;
}

void AssetUpdateClient::AddDownloadedList(const std::vector<std::shared_ptr<DownloadAssetInfo>>& transfers) {
  for (const auto& transfer : transfers) {
    const AssetInfoPtr& asset = DownloadAssetInfo::AssetOf(transfer.get());
    // Skipped before a key is noted, as no result would come to remove it.
    if (!Assets::CheckStoreNames(asset->m_pkg_name, asset->m_asset_name)) continue;
    Saving().handedOver.Set(Assets::QueueKey(*asset), asset->m_asset_type);
    Saving().worker.Add({asset, transfer->m_startedAt});
  }
}

bool AssetUpdateClient::IsIOBusy() {
  // At four transfers downloads still start; at five they wait.
  return Saving().worker.BatchSize() > 4;
}

void AssetUpdateClient::ProcessAssetsLoading2SaveFile() {
  Saving().worker.RunOnePass();
}

bool AssetUpdateClient::IsSaving(const AssetInfo& asset) {
  return Saving().handedOver.Contains(Assets::QueueKey(asset));
}

std::vector<Assets::SaveResult> AssetUpdateClient::TakeResults() {
  // A file stays marked after the worker is done with it, until its result is taken here.
  if (Saving().handedOver.IsEmpty()) return {};
  std::vector<Assets::SaveResult> results = Saving().worker.TakeResults();
  for (const Assets::SaveResult& result : results) Saving().handedOver.Remove(Assets::QueueKey(*result.asset));
  return results;
}

void AssetUpdateClient::FinishPackages() {
  const auto isPackage = [](const auto& entry) { return entry.value == ASSET_TYPE::PKG; };
  // Packages whose results haven't been taken count too, even if they are already unpacked.
  if (std::ranges::any_of(Saving().handedOver, isPackage)) Saving().worker.Finish();
}

void AssetUpdateClient::Sweep(Assets::StoreSweep sweep) {
  Saving().worker.AddSweep(std::move(sweep));
}

bool AssetUpdateClient::IsRemovingTemporaryFiles() {
  return Saving().worker.IsRemovingTemporaryFiles();
}

void AssetUpdateClient::SaveRecord(std::function<void()> save) {
  Saving().worker.SetRecordSave(std::move(save));
}

void AssetUpdateClient::Clear() {
  // The worker goes first: the keys must hold until its current batch has stopped using the
  // temporary files.
  Saving().worker.Clear();
  Saving().handedOver.Clear();
}

void AssetUpdateClient::Stop() {
  Saving().worker.Stop();
}

bool AssetUpdateClient::IsDiskFull() {
  return Saving().worker.IsDiskFull();
}

void AssetUpdateClient::SetDiskFull(bool isFull) {
  Saving().worker.SetDiskFull(isFull);
}
