#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "assets/update/AssetInfo.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

namespace Assets {
class Transfer;
}

// One attempt to download an asset into its ".cdel" file. Main thread only: Refresh fetches what the platform's
// network thread has done meanwhile. Scripts refresh it by reading `m_down_load_status`.
struct DownloadAssetInfo {
  enum Status : int32_t { kMade, kTransferring, kDone, kFailed, kDiskFull };

  AssetInfoPtr m_asset_info;
  std::string m_address;  // the one of the two that is asked
  int64_t m_loaded_size = 0;
  int64_t m_last_loaded_size = 0;  // at the last checkpoint of the stall test
  double m_checkedAt = 0;          // of that checkpoint, by the scheduler's clock
  double m_startedAt = 0;          // in awake time
  int64_t m_begin_time = 0;        // in Unix seconds, for scripts
  int64_t m_acc_begin_time = 0;    // the same in milliseconds
  int64_t m_last_begin_time = 0;   // of the last checkpoint, in Unix seconds
  int32_t m_down_load_status = kMade;
  bool m_isRefused = false;                      // the server answered, but not with the file
  bool m_isOverloaded = false;                   // it answered that it can't serve anybody at the moment
  std::shared_ptr<Assets::Transfer> m_transfer;  // while it is running

  void Refresh();
  // Throws NullReference for a transfer from a script that is nil or has no asset.
  static const AssetInfoPtr& AssetOf(const DownloadAssetInfo* transfer);

  static void Describe(Engine::TypeInfo<DownloadAssetInfo>& type);
};

// Starts and cancels one transfer. After one that broke off, the next asks only for the rest of the file; its digest
// tells later whether the parts belong together.
class DownloadHelper {
 public:
  void BeginDownLoad(std::shared_ptr<DownloadAssetInfo> dai);
  void AsyDownLoad();  // sends the request and returns
  void UnInit();       // cancels a running transfer; its file is closed when this returns

  // Servers are always validated by the platform. For scripts that ask: 0 is "no errors".
  static bool MyRemoteCertificateValidationCallback(const Engine::Value& /*sender*/,
                                                    const Engine::Value& /*certificate*/,
                                                    const Engine::Value& /*chain*/, int32_t policyErrors) {
    return policyErrors == 0;
  }

  std::shared_ptr<DownloadAssetInfo> m_dai;

  static void Describe(Engine::TypeInfo<DownloadHelper>& type);
};
