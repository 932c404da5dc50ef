#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "assets/update/AssetInfo.h"
#include "engine/values/TypeInfoFwd.h"

struct DownloadAssetInfo;

namespace Assets {
struct SaveResult;
class StoreSweep;
}  // namespace Assets

// The main thread's side of the save worker, which checks finished downloads and moves them into place.
class AssetUpdateClient {
 public:
  static inline int32_t save_max_count = 5;  // a setting that nothing reads

  static void Init();  // starts the worker unless it is running
  static void AddDownloadedList(const std::vector<std::shared_ptr<DownloadAssetInfo>>& transfers);
  static bool IsIOBusy();  // the batch in hand holds more than four transfers
  // Sets `save_max_count`, which nothing reads.
  static void SetSaveDiskCout(int32_t count) { save_max_count = count; }
  static void ProcessAssetsLoading2SaveFile();  // one pass on the calling thread

  // Whether the asset's temporary file belongs to the worker now.
  static bool IsSaving(const AssetInfo& asset);
  static std::vector<Assets::SaveResult> TakeResults();
  static void FinishPackages();                 // waits while a package is being unpacked
  static void Sweep(Assets::StoreSweep sweep);  // deletes files on the worker
  // Transfers wait for the end of that: their space may be needed, and new ones have the same names.
  static bool IsRemovingTemporaryFiles();
  // Calls the function on the worker, after the jobs that it has by then. One that still waits is replaced.
  static void SaveRecord(std::function<void()> save);
  static void Clear();  // drops all jobs and results, once the batch in hand has ended
  static void Stop();

  static bool IsDiskFull();
  static void SetDiskFull(bool isFull);

  static void Describe(Engine::TypeInfo<AssetUpdateClient>& type);
};
