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
//   InitDownLoadSize
//   CheckBaseFile                         fills the catalogue and queues missing files that the start needs; wait again
//   UpdatePkgVersion, InitDownLoadSize
//
// From then on IsAssetDownloaded fetches single files on demand. Before the base check the catalogue knows no files.
class AssetUpdateManager {
 public:
  using Text = std::string_view;
  using Catalogue = Engine::Dictionary<std::string, Engine::Dictionary<std::string, AssetInfoPtr>>;
  using KeyPrefixes = Engine::Dictionary<std::string, std::vector<std::string>>;  // by package

  static inline bool NeedReloadBase = false;  // the package "base" was queued
  // So many frames lie between two saves of what has been downloaded.
  static inline int32_t UpdateInterval = 200;
  // Only kept for tools.
  static inline std::string PACKAGE_GEN_PATH = "./Assets/AssetSvr/Android/";
  // Only kept for tools.
  static inline std::string PACKAGE_PLATFORM_PUBLISH_PATH = "./Assets/StreamingAssets/AssetSvr/Android/";

  // Gets the downloads ready. The program calls it.
  static void Init();
  // Ends all downloads, and writes down what is on the device. The program calls it.
  static void UnInit();
  // Takes the meta that the server has sent last, and queues the archives of outdated packages. Throws FormatError for
  // one with a missing or misfit member.
  static void LoadMeta();
  // Whether the server has sent another version since, or the same one from another address.
  static bool HasNewerMeta();
  // Notes which version of the content the game has: that of the meta, or without one a stamp of the listed files. The
  // program calls it.
  static void UpdatePkgVersion();
  // Lists the files of all packages, and queues those that are missing, but for ".option" files without ".force". Of
  // these it queues the ones whose key starts with one of their package's prefixes. Once after each Init.
  static void CheckBaseFile(const KeyPrefixes& asset_key_dic = {});
  static void SetDiskFull();  // stops the save worker until the next Init

  // Counts the bytes of a new phase from 0. The program calls it.
  static void InitDownLoadSize();
  // How many bytes of the present phase are there, and how many it has.
  static void GetUpdateProgress(int64_t& cur_size, int64_t& total_size);
  // All bytes of the present phase are there.
  static bool IsFinishedBaseUpdate();
  static bool IsBusy();  // something is queued, in flight or being saved
  // What the server or the check of its digest has refused, like "lua/lua.1.zip". It is tried again, ever more rarely.
  static std::vector<std::string> RefusedFiles();
  // A file is refused so often that its package's list may be wrong. Another loading takes the package anew.
  static bool HasDoubts();

  // The catalogue, which finds names in any case.
  static bool AwaitsBaseCheck();  // from Init until CheckBaseFile, while the catalogue lacks the files
  // What a package says about a file, or nil when it doesn't list it.
  static AssetInfoPtr GetAssetInfo(Text pkg_name, Text asset_name);
  // Whether a package lists the file, on the device or not.
  static bool HasAssetKey(Text pkg_name, Text asset_name);
  // The key under which a package lists the file, or "" when it doesn't.
  static std::string GetAssetKey(Text pkg_name, Text asset_name);
  // The files of all packages, and the archives that LoadMeta has seen, by package and name.
  static Catalogue& GetSvrFileList();
  static bool NeedUpdateAsset(const AssetInfo* asset) { return !asset || !asset->IsOnDevice(); }
  static bool NeedUpdateAsset(Text pkg_name, Text asset_name);
  static bool AssetNeedDownload(const AssetInfo& asset);

  // Whether a file can be read now. With `start_download` a missing one is fetched; a greater `priority` comes first.
  static bool IsAssetDownloaded(Text pkg_name, Text asset_name, bool start_download = true, int32_t priority = 10);
  // Fetches a file of a package, even one that is on the device. With `need_check` only a missing one is fetched, and
  // one that is shipped zipped is unpacked instead. `add_load_size` counts the file in the phase's bytes.
  static void TryDownLoadAsset(AssetInfoPtr asset_info, int32_t priority, bool need_check, bool add_load_size);
  // For a damaged file: deletes it and fetches it again.
  static void AssetReDownload(Text pkg_name, Text asset_name);
  // Whether the file's name begins with one of these texts.
  static bool NeedLoadData(const std::vector<std::string>& asset_key_list, Text asset_name);

  // The folder of the downloaded files, with a "/" at its end.
  static std::string GetAssetPath();
  // The folder of the files that came with the app, with a "/" at its end.
  static std::string ASSETS_RELEASE_PATH();
  // Where a downloaded file lies, or would lie.
  static std::string GetAssetFullName(Text pkg_name, Text asset_name);
  static std::string GetAssetFullName(const AssetInfo& asset);
  // Where a file is read, or will be once it is downloaded; empty for one that its package doesn't list.
  static std::string GetAssetLoadFullPath(Text pkg_name, Text asset_name);
  // A folder for packages that a tester puts beside the game. The program doesn't look there.
  static std::string GetAssetPathByLocal();
  // Where a file lies in the folder of GetAssetPathByLocal.
  static std::string GetAssetFullNameByLocal(Text pkg_name, Text asset_name);
  // From where a file is downloaded.
  static std::string GetRealUrl(const AssetInfo& asset);
  // Resolves the name, which may lack its extension, and queues a listed file that is missing. Scripts pass all three
  // texts: GetAssetType("", package, name).
  static AssetType GetAssetType(std::string& full_name, Text pkg_name, std::string& asset_name);

  // A step of each frame: has finished downloads saved, and fetches failed ones again. The program calls it.
  static void HandleDownloadList();
  // A step of each frame: notes what has been saved. The program calls it.
  static void ProcessAssetsFileInfoUpdate();
  // Writes down what is on the device, and returns whether that worked. The program calls it.
  static bool SaveLocalAssetsInfo();
  // A step of each frame: fetches damaged files again. The program calls it.
  static void ProcessAssetsWaitReDownload();
  // Takes finished downloads. The program calls it.
  static void DownloadedCallback(const std::vector<std::shared_ptr<DownloadAssetInfo>>& transfers);
  // Notes files that a script has saved itself as downloaded.
  static void AddDownloadedInfoList(const std::vector<DownloadedAssetInfo>& saved);
  // Fetches files again that came damaged.
  static void AddReDownLoadedList(const std::vector<AssetInfoPtr>& assets);
  static void ClearDownloadData();

  // Saves a file that was downloaded ahead, while the caller waits. It counts as missing until AddDownloadedInfoList.
  static bool MovePreAssetToDisk(AssetInfoPtr asset_info);
  // Saves bytes as a file of the store, unchecked, and returns whether that worked.
  static bool SaveAssetFromRaw(const std::optional<std::vector<uint8_t>>& bytes, const AssetInfo& server_item);
  static bool SaveFile(const std::vector<uint8_t>& save_buf, int32_t save_buf_len, const std::string& asset_full_name);

  // Records.

  // Whether the device has another version of the package than this entry of the meta announces.
  static bool NeedUpdatePkgAsset(const JSONObject& server_asset, Text pkg_name);
  static JSONObject GetAssetJson(const JSONObject& assets_json, Text pkg_name, Text asset_key);
  // What is known of a file, as a document.
  static JSONObject AssetInfoToJson(const AssetInfo& asset);
  // What is known of a file, as the record of a shipped one.
  static LocalFileItem AssetInfoToLocalItem(const AssetInfo& asset);
  // Reads a record of the store.
  static void ReadRawAssetsInfo(JSONObject& data, const std::string& path);
  static bool IsFileByteMatch(const std::string& file, const std::vector<uint8_t>& bytes, int32_t bytes_len);
  // Only for the tool that makes packages.
  static void UpdateStreamJson();

  static void Describe(Engine::TypeInfo<AssetUpdateManager>& type);
};
