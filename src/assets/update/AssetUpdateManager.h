#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "assets/update/AssetInfo.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

class JSONObject;
struct DownloadAssetInfo;
struct LocalFileItem;

// Keeps the content on the device up to date with the content server. It is the one name that scripts and other folders
// know; the work is done by the small classes beside it. Main thread only.
//
// The loading sequence goes through it in this order:
//
//   Init                                  reads the records of the store and of the shipped folder
//   LoadMeta                              queues the archives of outdated packages; wait for IsFinishedBaseUpdate
//   InitDownLoadSize, UpdatePkgVersion
//   CheckBaseFile                         fills the catalogue and queues missing ".force" files; wait again
//   InitDownLoadSize
//
// From then on IsAssetDownloaded fetches single files on demand. Before the base check the catalogue knows no files.
class AssetUpdateManager {
 public:
  using Text = std::string_view;
  using Catalogue = Engine::Dictionary<std::string, Engine::Dictionary<std::string, AssetInfoPtr>>;
  using KeyPrefixes = Engine::Dictionary<std::string, std::vector<std::string>>;  // by package

  static inline bool NeedReloadBase = false;   // the package "base" was queued
  static inline int32_t UpdateInterval = 200;  // frames between saves of the update record
  static inline std::string PACKAGE_GEN_PATH = "./Assets/AssetSvr/Android/";
  static inline std::string PACKAGE_PLATFORM_PUBLISH_PATH = "./Assets/StreamingAssets/AssetSvr/Android/";

  // The phases.
  static void Init();  // needs the managers' node; does nothing until the next UnInit
  static void UnInit();
  static void LoadMeta();  // throws FormatError for a meta with a missing or misfit member
  static void UpdatePkgVersion();
  // Beside the forced files it queues those whose key starts with one of their package's prefixes.
  static void CheckBaseFile(const KeyPrefixes& asset_key_dic = {});
  static void SetDiskFull();  // stops the save worker until the next Init

  // Progress of the current phase, in bytes.
  static void InitDownLoadSize();
  static void GetUpdateProgress(int64_t& cur_size, int64_t& total_size);
  static bool IsFinishedBaseUpdate();
  static bool IsBusy();  // something is queued, in flight or being saved
  // What the server or the check of its digest has refused, like "lua/lua.1.zip". It is tried again, ever more rarely.
  static std::vector<std::string> RefusedFiles();

  // The catalogue. Only HasAssetKey takes the name as given; the others lower-case it.
  static bool AwaitsBaseCheck();  // from Init until CheckBaseFile, while the catalogue lacks the files
  static AssetInfoPtr GetAssetInfo(Text pkg_name, Text asset_name);
  static bool HasAssetKey(Text pkg_name, Text asset_name);
  static std::string GetAssetKey(Text pkg_name, Text asset_name);
  static Catalogue& GetSvrFileList();
  static bool NeedUpdateAsset(const AssetInfo* asset) { return !asset || !asset->IsOnDevice(); }
  static bool NeedUpdateAsset(Text pkg_name, Text asset_name);
  static bool AssetNeedDownload(const AssetInfo& asset);

  // Whether the asset can be read now. A missing one is queued when the caller says so.
  static bool IsAssetDownloaded(Text pkg_name, Text asset_name, bool start_download = true, int32_t priority = 10);
  static void TryDownLoadAsset(AssetInfoPtr asset_info, int32_t priority, bool need_check, bool add_load_size);
  // For a damaged file: deletes it and fetches it again.
  static void AssetReDownload(Text pkg_name, Text asset_name);
  static bool NeedLoadData(const std::vector<std::string>& asset_key_list, Text asset_name);

  // Paths and URLs.
  static std::string GetAssetPath();                                    // the store's root, with a "/" at its end
  static std::string ASSETS_RELEASE_PATH();                             // the shipped folder, likewise
  static std::string GetAssetFullName(Text pkg_name, Text asset_name);  // in the store
  static std::string GetAssetFullName(const AssetInfo& asset);
  static std::string GetAssetLoadFullPath(Text pkg_name, Text asset_name);  // where to read it; empty when unknown
  static std::string GetAssetPathByLocal();
  static std::string GetAssetFullNameByLocal(Text pkg_name, Text asset_name);
  static std::string GetRealUrl(const AssetInfo& asset);
  // Resolves the name, which may lack its extension, and queues a listed file that is missing.
  static AssetType GetAssetType(std::string& full_name, Text pkg_name, std::string& asset_name);

  // The steps of each frame, and where the scheduler and the save worker report.
  static void HandleDownloadList();
  static void ProcessAssetsFileInfoUpdate();
  static bool SaveLocalAssetsInfo();
  static void ProcessAssetsWaitReDownload();
  static void DownloadedCallback(const std::vector<std::shared_ptr<DownloadAssetInfo>>& transfers);
  static void AddDownloadedInfoList(const std::vector<DownloadedAssetInfo>& saved);
  static void AddReDownLoadedList(const std::vector<AssetInfoPtr>& assets);
  static void ClearDownloadData();

  // Saving on the caller's thread.
  static bool MovePreAssetToDisk(AssetInfoPtr asset_info);
  static bool SaveAssetFromRaw(const std::optional<std::vector<uint8_t>>& bytes, const AssetInfo& server_item);
  static bool SaveFile(const std::vector<uint8_t>& save_buf, int32_t save_buf_len, const std::string& asset_full_name);

  // Records.
  static bool NeedUpdatePkgAsset(const JSONObject& server_asset, Text pkg_name);
  static JSONObject GetAssetJson(const JSONObject& assets_json, Text pkg_name, Text asset_key);
  static JSONObject AssetInfoToJson(const AssetInfo& asset);
  static LocalFileItem AssetInfoToLocalItem(const AssetInfo& asset);
  static void ReadRawAssetsInfo(JSONObject& data, const std::string& path);
  static bool IsFileByteMatch(const std::string& file, const std::vector<uint8_t>& bytes, int32_t bytes_len);
  static void UpdateStreamJson();

  static void Describe(Engine::TypeInfo<AssetUpdateManager>& type);
};
