#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/values/TypeInfoFwd.h"

// Whether a download is one file or a whole package.
enum class ASSET_TYPE : int32_t { FILE, PKG };

// One file of a content package, or the archive of a whole package.
struct AssetInfo {
  // The values of m_is_local.
  enum Status : int32_t { kMissing, kDownloaded, kShipped, kShippedZipped };

  std::string m_asset_key;   // name + "---" + param; empty for a package
  std::string m_asset_name;  // the path inside the package, with "%" for "/"; for a package its archive's name
  ASSET_TYPE m_asset_type = ASSET_TYPE::FILE;
  // 0 is missing, 1 downloaded, 2 shipped, 3 shipped zipped.
  int32_t m_is_local = kMissing;
  std::string m_md5;    // of the file as the server serves it
  std::string m_param;  // its features, like ".zip.option"
  std::string m_pkg_name;
  int32_t m_priority = 0;     // higher ones are downloaded first
  int32_t m_retry_times = 0;  // download attempts started
  int32_t m_unanswered = 0;   // those of them that have ended without an answer
  int32_t m_size = 0;
  int32_t m_time_out = 0;
  int64_t m_timestamp = 0;       // part of its URL
  bool m_awaitsDigest = false;   // a large file that was in the store at the start, and hasn't been used since
  bool m_isInterrupted = false;  // its temporary file may have the first part of it

  bool IsPackage() const { return m_asset_type == ASSET_TYPE::PKG; }
  bool IsOnDevice() const { return m_is_local == kDownloaded || m_is_local == kShipped; }

  static void Describe(Engine::TypeInfo<AssetInfo>& type);
};

// The catalogue, the queues and the scripts share one record for each asset.
using AssetInfoPtr = std::shared_ptr<AssetInfo>;

// A file that has reached its final place in the store.
struct DownloadedAssetInfo {
  AssetInfoPtr m_asset_info;
  bool m_is_local = false;  // it came with the app, zipped, and was not downloaded
  int64_t m_cost_time = 0;  // milliseconds from the start of its download
  int64_t m_file_time = 0;  // StoredTime, as the save worker found it; scripts leave it out

  static void Describe(Engine::TypeInfo<DownloadedAssetInfo>& type);
};

// What Load makes of a file, by its extension.
enum class AssetType : int32_t { ASSETBUNDLE, TEXTURE, TEXT, BYTES, LUA, NONE };
