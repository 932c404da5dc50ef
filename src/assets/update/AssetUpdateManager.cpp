/*
 * Offers the program static calls for finding, downloading, checking and saving content files, and
 * passes most of them on to the catalogue, the stored records, the server's meta data and the
 * update flow. Init has to come first: it reads the records, starts the save worker and connects
 * the download scheduler. Ended transfers then come in through DownloadedCallback, which puts them
 * on a list of UpdateFlow, where saved files and files to fetch again are also collected. UnInit
 * drops the downloads and writes the records for the next Init.
 */
#include "assets/update/AssetUpdateManager.h"

#include <algorithm>

#include "assets/ManagerHelpers.h"
#include "assets/files/AssetNames.h"
#include "assets/files/CFileUtil.h"
#include "assets/update/AssetDownloadManager.h"
#include "assets/update/AssetUpdateClient.h"
#include "assets/update/Catalogue.h"
#include "assets/update/ContentAddresses.h"
#include "assets/update/DownloadHelper.h"
#include "assets/update/SaveJob.h"
#include "assets/update/ServerMeta.h"
#include "assets/update/StorePaths.h"
#include "assets/update/StoreSweep.h"
#include "assets/update/StoredRecords.h"
#include "assets/update/UpdateFlow.h"
#include "base/runtime/Debuger.h"
#include "core/settings/ConfigUtil.h"
#include "data/tables/SvrMetaManager.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/scene/FreshState.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "telemetry/UDPSender.h"

using Assets::ServerMeta;
using Assets::StoredRecords;
using Assets::UpdateFlow;

namespace {

struct UpdateManagerState {
  bool m_has_init = false;
};

struct KindOfExtension {
  std::string_view extension;
  AssetType kind;
};

// A name without an extension is tried with these, in this order, but never as bytes.
constexpr KindOfExtension kKindsOfExtensions[] = {{"lua", AssetType::LUA},
                                                  {"png", AssetType::TEXTURE},
                                                  {"txt", AssetType::TEXT},
                                                  {"assetbundle", AssetType::ASSETBUNDLE},
                                                  {"bytes", AssetType::BYTES}};

}  // namespace

void AssetUpdateManager::Init() {
  // A second call does nothing until UnInit has reset the flag.
  if (std::exchange(Engine::FreshState<UpdateManagerState>().m_has_init, true)) return;
  // First, so that nothing writes into the store while its records are read.
  ClearDownloadData();
  Assets::Catalogue::Current().Clear();
  Assets::SetAssetPath();
  AssetUpdateClient::SetDiskFull(false);
  StoredRecords::Current().Read();

  Assets::EnsureHelper<AssetUpdateHelper>();
  AssetDownloadManager::Init();
  AssetUpdateClient::Init();
  // The sweep runs on the worker, so Init doesn't wait for its deletions. The scheduler starts no
  // transfer while temporary files are being removed.
  AssetUpdateClient::Sweep(Assets::StoreSweep(Assets::StoreRoot()));
  AssetDownloadManager::SetDownLoadedCallback(&DownloadedCallback);
}

void AssetUpdateManager::UnInit() {
  // Downloads are dropped before the records are written, and the flag falls last, so that the
  // next Init goes through all its steps again.
  ClearDownloadData();
  SaveLocalAssetsInfo();  // the next Init reads it
  Engine::FreshState<UpdateManagerState>().m_has_init = false;
}

void AssetUpdateManager::LoadMeta() {
  ServerMeta::Current().Load(SvrMetaManager::GetMetaData());
}

bool AssetUpdateManager::HasNewerMeta() {
  return ServerMeta::Current().IsAnother(SvrMetaManager::GetMetaData());
}

void AssetUpdateManager::UpdatePkgVersion() {
  // The server's version wins over the stored one. With neither, the settings keep what they have
  // instead of being overwritten with an empty version.
  std::string version = ServerMeta::Current().Version();
  if (version.empty()) version = StoredRecords::Current().Versions().OfAll();
  if (version.empty()) return;
  ConfigUtil::SetMetaVersion(version);
  SvrMetaManager::SetMetaVersion(version);
}

void AssetUpdateManager::CheckBaseFile(const KeyPrefixes& asset_key_dic) {
  UpdateFlow::Current().CheckBaseFile(asset_key_dic);
}

void AssetUpdateManager::SetDiskFull() {
  AssetUpdateClient::SetDiskFull(true);
}

void AssetUpdateManager::InitDownLoadSize() {
  UpdateFlow::Current().InitDownLoadSize();
}

void AssetUpdateManager::GetUpdateProgress(int64_t& cur_size, int64_t& total_size) {
  // The bytes in flight are those of the last status pass. IsFinishedBaseUpdate leaves them out:
  // with 90 loaded, 10 in flight and a total of 100, the progress reads 100 of 100 while the
  // update isn't finished yet.
  cur_size = UpdateFlow::Current().LoadedSize() + AssetDownloadManager::GetDownloadingSize();
  total_size = UpdateFlow::Current().TotalSize();
}

bool AssetUpdateManager::IsFinishedBaseUpdate() {
  // With nothing to load both sizes are 0, which counts as finished.
  return UpdateFlow::Current().LoadedSize() >= UpdateFlow::Current().TotalSize();
}

bool AssetUpdateManager::IsBusy() {
  return UpdateFlow::Current().IsBusy();
}

std::vector<std::string> AssetUpdateManager::RefusedFiles() {
  return UpdateFlow::Current().RefusedFiles();
}

bool AssetUpdateManager::HasDoubts() {
  return UpdateFlow::Current().HasDoubts();
}

bool AssetUpdateManager::AwaitsBaseCheck() {
  return StoredRecords::Current().AwaitsBaseCheck();
}

AssetInfoPtr AssetUpdateManager::GetAssetInfo(Text pkg_name, Text asset_name) {
  return Assets::Catalogue::Current().Find(pkg_name, asset_name);
}

bool AssetUpdateManager::HasAssetKey(Text pkg_name, Text asset_name) {
  return GetAssetInfo(pkg_name, asset_name) != nullptr;
}

std::string AssetUpdateManager::GetAssetKey(Text pkg_name, Text asset_name) {
  const AssetInfoPtr asset = GetAssetInfo(pkg_name, asset_name);
  // An empty key has two meanings: the asset is unknown, or it is a package, which has no key.
  return asset ? asset->m_asset_key : std::string();
}

AssetUpdateManager::Catalogue& AssetUpdateManager::GetSvrFileList() {
  // This is the live dictionary, not a copy, so a change made by the caller changes the catalogue.
  return Assets::Catalogue::Current().m_asset_dict;
}

bool AssetUpdateManager::NeedUpdateAsset(Text pkg_name, Text asset_name) {
  return NeedUpdateAsset(GetAssetInfo(pkg_name, asset_name).get());
}

bool AssetUpdateManager::AssetNeedDownload(const AssetInfo& asset) {
  // In effect this tells whether the file's place is the store rather than the app's own folder.
  // It stays true after the download: of the values of m_is_local, 0, 1 and 3 give true and only 2
  // gives false, and a package gives true with any of them. Don't use it to ask whether a file is
  // still missing; IsOnDevice tells that for the record.
  return asset.IsPackage() || asset.m_is_local != AssetInfo::kShipped;
}

bool AssetUpdateManager::IsAssetDownloaded(Text pkg_name, Text asset_name, bool start_download, int32_t priority) {
  return UpdateFlow::Current().IsAssetDownloaded(GetAssetInfo(pkg_name, asset_name), start_download, priority);
}

void AssetUpdateManager::TryDownLoadAsset(AssetInfoPtr asset_info, int32_t priority, bool need_check,
                                          bool add_load_size) {
  UpdateFlow::Current().TryDownLoadAsset(asset_info, priority, need_check, add_load_size);
}

void AssetUpdateManager::AssetReDownload(Text pkg_name, Text asset_name) {
  // The argument goes through NameOfPath before the lookup, which the other lookups here don't do.
  UpdateFlow::Current().AssetReDownload(GetAssetInfo(pkg_name, Assets::NameOfPath(asset_name)));
}

bool AssetUpdateManager::NeedLoadData(const std::vector<std::string>& asset_key_list, Text asset_name) {
  // With the prefix "ui%", the name "ui%main.lua" matches. An empty list matches nothing, an empty
  // prefix every name.
  return std::ranges::any_of(asset_key_list, [&](const std::string& prefix) { return asset_name.starts_with(prefix); });
}

std::string AssetUpdateManager::GetAssetPath() {
  return Assets::StoreRoot();
}

std::string AssetUpdateManager::ASSETS_RELEASE_PATH() {
  return Assets::ShippedFolder();
}

std::string AssetUpdateManager::GetAssetFullName(Text pkg_name, Text asset_name) {
  return Assets::StoreFile(pkg_name, asset_name);
}

std::string AssetUpdateManager::GetAssetFullName(const AssetInfo& asset) {
  return Assets::StoreFile(asset.m_pkg_name, asset.m_asset_name);
}

std::string AssetUpdateManager::GetAssetLoadFullPath(Text pkg_name, Text asset_name) {
  const AssetInfoPtr asset = GetAssetInfo(pkg_name, asset_name);
  // An empty path means that the catalogue doesn't have the asset.
  if (!asset) return {};
  // The check comes before the choice of the folder, so that a change it makes to the record
  // counts there.
  UpdateFlow::Current().CheckContent(asset);
  // Shipped files are looked up in lower case, those in the store with the catalogue's spelling:
  // "Main.lua" is sought as "main.lua" only in the app's folder.
  return AssetNeedDownload(*asset) ? Assets::StoreFile(pkg_name, asset->m_asset_name)
                                   : Assets::ShippedFile(pkg_name, Engine::ToLower(asset->m_asset_name));
}

std::string AssetUpdateManager::GetAssetPathByLocal() {
  return Engine::Application::current.streamingAssetsPath + "/TempAB/Android";
}

std::string AssetUpdateManager::GetAssetFullNameByLocal(Text pkg_name, Text asset_name) {
  // The path is only put together; neither the catalogue nor the disk is asked whether the file
  // exists.
  return GetAssetPathByLocal().append("/").append(pkg_name).append("/").append(asset_name);
}

std::string AssetUpdateManager::GetRealUrl(const AssetInfo& asset) {
  return Assets::ContentAddresses::Current().UrlOf(asset);
}

// Finds the kind and the path of an asset and completes its name. Both strings are changed for the
// caller: asset_name comes back in lower case, with the extension that was found, and full_name is
// cleared first. For "Main", with "main.lua" absent and "main.png" present, the result is TEXTURE
// and the name "main.png". If nothing fits, the name keeps no extension and the path is empty.
AssetType AssetUpdateManager::GetAssetType(std::string& full_name, Text pkg_name, std::string& asset_name) {
  asset_name = Engine::ToLower(asset_name);
  full_name.clear();
  if (pkg_name.empty() || asset_name.empty()) return AssetType::NONE;

  // The pieces are views into asset_name, so it must not change while they are in use.
  const std::vector<std::string_view> pieces = Engine::Split(asset_name, ".");
  if (pieces.size() > 1) {
    if (!IsAssetDownloaded(pkg_name, asset_name)) return AssetType::NONE;
    // The path is set before the kind is known. A file on the device with an extension outside the
    // table therefore gives NONE together with a path.
    full_name = GetAssetLoadFullPath(pkg_name, asset_name);
    // The second piece decides: "game.bytes.txt" is bytes.
    const auto* known = std::ranges::find(kKindsOfExtensions, pieces[1], &KindOfExtension::extension);
    return known == std::end(kKindsOfExtensions) ? AssetType::NONE : known->kind;
  }
  for (const auto& [extension, kind] : kKindsOfExtensions) {
    const std::string candidate = (asset_name + ".").append(extension);
    // The first extension in the table that is on the device wins, so "main.lua" hides "main.png".
    // asset_name is written only on a match, so each candidate is built from the bare name.
    if (kind == AssetType::BYTES || !IsAssetDownloaded(pkg_name, candidate)) continue;
    asset_name = candidate;
    full_name = GetAssetLoadFullPath(pkg_name, asset_name);
    return kind;
  }
  return AssetType::NONE;
}

void AssetUpdateManager::HandleDownloadList() {
  UpdateFlow::Current().HandleDownloadList();
}

void AssetUpdateManager::ProcessAssetsFileInfoUpdate() {
  UpdateFlow::Current().ProcessAssetsFileInfoUpdate();
}

bool AssetUpdateManager::SaveLocalAssetsInfo() {
  return StoredRecords::Current().SaveLocalAssetsInfo();
}

void AssetUpdateManager::ProcessAssetsWaitReDownload() {
  UpdateFlow::Current().ProcessAssetsWaitReDownload();
}

void AssetUpdateManager::DownloadedCallback(const std::vector<std::shared_ptr<DownloadAssetInfo>>& transfers) {
  // The whole batch goes through AssetOf before the first transfer is appended. Should it throw
  // for one of them, the list has not been half filled.
  for (const auto& transfer : transfers) DownloadAssetInfo::AssetOf(transfer.get());
  std::ranges::copy(transfers, std::back_inserter(UpdateFlow::Current().m_handle_download_list));
}

void AssetUpdateManager::AddDownloadedInfoList(const std::vector<DownloadedAssetInfo>& saved) {
  std::ranges::copy(saved, std::back_inserter(UpdateFlow::Current().m_downloaded_info_list));
}

void AssetUpdateManager::AddReDownLoadedList(const std::vector<AssetInfoPtr>& assets) {
  std::ranges::copy(assets, std::back_inserter(UpdateFlow::Current().m_wait_redownload_list));
}

void AssetUpdateManager::ClearDownloadData() {
  UpdateFlow::Current().ClearDownloadData();
}

bool AssetUpdateManager::MovePreAssetToDisk(AssetInfoPtr asset_info) {
  if (!asset_info) throw Engine::NullReference("MovePreAssetToDisk needs an asset.");
  if (!Assets::CheckStoreNames(asset_info->m_pkg_name, asset_info->m_asset_name)) return false;
  // The job runs on the calling thread, not on the worker, and the caller waits for it. Its start
  // time is 0, as no download preceded it. The result is given to the flow whether or not the file
  // was saved; a rejected name returns earlier and leaves no trace there.
  Assets::SaveResult result = Assets::SaveJob(asset_info, 0).Run();
  UpdateFlow::Current().UpdateSeverFileData(result);
  return result.isSaved;
}

bool AssetUpdateManager::SaveAssetFromRaw(const std::optional<std::vector<uint8_t>>& bytes,
                                          const AssetInfo& server_item) {
  // The order matters: the bytes must exist before they are read, and the names must pass before a
  // path is made of them. Bytes that are present but empty still go on to SaveFile, with length 0.
  return bytes && Assets::CheckStoreNames(server_item.m_pkg_name, server_item.m_asset_name) &&
         SaveFile(*bytes, static_cast<int32_t>(bytes->size()), GetAssetFullName(server_item));
}

bool AssetUpdateManager::SaveFile(const std::vector<uint8_t>& save_buf, int32_t save_buf_len,
                                  const std::string& asset_full_name) {
  if (!CFileUtil::SaveObject(save_buf, save_buf_len, asset_full_name)) return false;
  // A successful write isn't enough; the size on the disk is compared as well. If 1000 bytes were
  // expected and 600 are found, the file is reported and deleted, so that a cut file doesn't stay
  // under the final name. A size that can't be found counts as a mismatch, and the report then
  // leaves it out.
  const std::optional<int64_t> length = Engine::Files::FindSize(asset_full_name);
  if (length == save_buf_len) return true;
  const std::string line = "[Download]save dynamic file fail, expect len:" + std::to_string(save_buf_len) +
                           (length ? ", real len:" + std::to_string(*length) : "") + ", name:" + asset_full_name;
  Debuger::LogError(line);
  UDPSender::sendMessageOnlyDeviceid(line);
  CFileUtil::DeleteFile(asset_full_name);
  return false;
}

bool AssetUpdateManager::NeedUpdatePkgAsset(const JSONObject& server_asset, Text pkg_name) {
  return !StoredRecords::Current().Versions().IsUpToDate(server_asset, pkg_name);
}

JSONObject AssetUpdateManager::GetAssetJson(const JSONObject& assets_json, Text pkg_name, Text asset_key) {
  const auto member = [](const JSONObject& object, Text name) -> JSONObject {
    return JSONObject::IsObject(object) && JSONObject::IsValid(object.GetField(name)) ? object.GetField(name) : nullptr;
  };
  // A missing package gives null, and the lookup in null gives null again, so one test covers a
  // gap at either level.
  return member(member(assets_json, pkg_name), asset_key);
}

JSONObject AssetUpdateManager::AssetInfoToJson(const AssetInfo& asset) {
  const JSONObject json(JSONObject::Type::OBJECT);
  // The key is built anew because m_asset_key is empty for a package. The name "a.lua" with the
  // features ".zip" gives "a.lua---.zip".
  json.AddField("key", asset.m_asset_name + Assets::SPLIT + asset.m_param);
  json.AddField("md5", asset.m_md5);
  json.AddField("size", asset.m_size);
  json.AddField("ts", asset.m_timestamp);
  return json;
}

LocalFileItem AssetUpdateManager::AssetInfoToLocalItem(const AssetInfo& asset) {
  return {asset.m_size, asset.m_md5};
}

void AssetUpdateManager::ReadRawAssetsInfo(JSONObject& data, const std::string& path) {
  data = StoredRecords::ReadRawAssetsInfo(path);
}

bool AssetUpdateManager::IsFileByteMatch(const std::string& file, const std::vector<uint8_t>& bytes,
                                         int32_t bytes_len) {
  // The cheap test comes first, so a file of another size isn't read at all. It also means that a
  // length beyond the buffer throws only if the file has just that size.
  if (Engine::Files::Size(file) != bytes_len) return false;
  // Has to precede the span below, for which a longer count would be undefined behaviour. A
  // shorter one is fine: with 8 of 16 bytes, the first 8 are compared.
  if (static_cast<size_t>(bytes_len) > bytes.size()) throw Engine::RangeError("The length exceeds the bytes.");
  return std::ranges::equal(Engine::Files::ReadBytes(file), std::span(bytes).first(bytes_len));
}

// Turns a record of files into a configuration that lists the keys of each package under "add".
// Both files have fixed paths on drive D.
void AssetUpdateManager::UpdateStreamJson() {
  const auto record = Engine::FromJson<LocalPkgDict>(CFileUtil::LoadFile("D:\\asset_info_file_utility.json"));
  const JSONObject config(JSONObject::Type::OBJECT), packages(JSONObject::Type::OBJECT);
  for (const auto& [package, files] : record._Dict()) {
    const JSONObject keys(JSONObject::Type::ARRAY);
    for (const auto& [key, item] : files._Dict()) {
      // Leaves out keys whose features are exactly ".force.de"; "a.lua---.zip.force.de" stays,
      // because the separator must stand right before them. A package that loses all its keys
      // still gets an empty array.
      if (!key.ends_with("---.force.de")) keys.Add(JSONObject::StringJson(key));
    }
    packages.AddField(package, keys);
  }
  config.AddField("add", packages);
  CFileUtil::SaveFile("D:\\asset_streaming_config.json", config.print());
}
