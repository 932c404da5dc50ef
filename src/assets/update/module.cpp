/*
 * Tells scripts which C++ classes of the asset update exist and what they can reach in them.
 * DescribeAssetUpdate adds classes to the registry, and the Describe functions hand constructors,
 * members and base classes to a TypeInfo, with a text as the name of each member. Scripts go by
 * that text: a C++ member can be renamed while its text stays, but a changed text breaks the
 * scripts that use it. The compiler checks that a member exists, not that the text beside it fits.
 */
#include "assets/module.h"

#include "assets/update/AssetDownloadManager.h"
#include "assets/update/AssetUpdateClient.h"
#include "assets/update/AssetUpdateManager.h"
#include "assets/update/ContentRecords.h"
#include "assets/update/DownloadHelper.h"
#include "assets/update/Load.h"
#include "assets/update/UpdateFlow.h"
#include "core/json/JSONObject.h"
#include "engine/content/LoadRequest.h"
#include "engine/render/Texture.h"
#include "engine/values/TypeInfo.h"

using Engine::Pick;
using Engine::TypeInfo;

namespace {

using UpdateInfo = TypeInfo<AssetUpdateManager>;

void DescribeUpdatePhases(UpdateInfo& type) {
  type.Field<&AssetUpdateManager::NeedReloadBase>("NeedReloadBase");
  type.Field<&AssetUpdateManager::UpdateInterval>("UpdateInterval");
  type.Field<&AssetUpdateManager::PACKAGE_GEN_PATH>("PACKAGE_GEN_PATH");
  type.Field<&AssetUpdateManager::PACKAGE_PLATFORM_PUBLISH_PATH>("PACKAGE_PLATFORM_PUBLISH_PATH");
  // Scripts find this flag on the manager, but the getter and the setter are functions of
  // AssetUpdateClient. A change there reaches scripts under the manager's name.
  type.Property<&AssetUpdateClient::IsDiskFull, &AssetUpdateClient::SetDiskFull>("m_disk_full");
  type.Method<&AssetUpdateManager::Init>("Init");
  type.Method<&AssetUpdateManager::UnInit>("UnInit");
  type.Method<&AssetUpdateManager::LoadMeta>("LoadMeta");
  type.Method<&AssetUpdateManager::UpdatePkgVersion>("UpdatePkgVersion");
  // A script may call this without an argument, and the method then receives a null pointer.
  type.Method<&AssetUpdateManager::CheckBaseFile>("CheckBaseFile").Defaults(nullptr);
  type.Method<&AssetUpdateManager::SetDiskFull>("SetDiskFull");
  type.Method<&AssetUpdateManager::InitDownLoadSize>("InitDownLoadSize");
  type.Method<&AssetUpdateManager::GetUpdateProgress>("GetUpdateProgress");
  type.Method<&AssetUpdateManager::IsFinishedBaseUpdate>("IsFinishedBaseUpdate");
  type.Method<&AssetUpdateManager::HandleDownloadList>("HandleDownloadList");
  type.Method<&AssetUpdateManager::ProcessAssetsFileInfoUpdate>("ProcessAssetsFileInfoUpdate");
  type.Method<&AssetUpdateManager::SaveLocalAssetsInfo>("SaveLocalAssetsInfo");
  type.Method<&AssetUpdateManager::ProcessAssetsWaitReDownload>("ProcessAssetsWaitReDownload");
  type.Method<&AssetUpdateManager::DownloadedCallback>("DownloadedCallback");
  type.Method<&AssetUpdateManager::AddDownloadedInfoList>("AddDownloadedInfoList");
  type.Method<&AssetUpdateManager::AddReDownLoadedList>("AddReDownLoadedList");
  type.Method<&AssetUpdateManager::MovePreAssetToDisk>("MovePreAssetToDisk");
  type.Method<&AssetUpdateManager::SaveAssetFromRaw>("SaveAssetFromRaw");
}

void DescribeUpdateCatalogue(UpdateInfo& type) {
  using Text = AssetUpdateManager::Text;
  type.Method<&AssetUpdateManager::GetAssetInfo>("GetAssetInfo");
  type.Method<&AssetUpdateManager::HasAssetKey>("HasAssetKey");
  type.Method<&AssetUpdateManager::GetSvrFileList>("GetSvrFileList");
  // The defaults stand for the last two arguments: a call that leaves them out passes false and 0.
  type.Method<&AssetUpdateManager::IsAssetDownloaded>("IsAssetDownloaded").Defaults(false, 0);
  type.Method<&AssetUpdateManager::AssetReDownload>("AssetReDownload");
  type.Method<&AssetUpdateManager::NeedLoadData>("NeedLoadData");
  type.Method<&AssetUpdateManager::GetAssetPath>("GetAssetPath");
  type.Method<&AssetUpdateManager::GetAssetLoadFullPath>("GetAssetLoadFullPath");
  type.Method<&AssetUpdateManager::GetAssetPathByLocal>("GetAssetPathByLocal");
  type.Method<&AssetUpdateManager::GetAssetFullNameByLocal>("GetAssetFullNameByLocal");
  type.Method<&AssetUpdateManager::GetRealUrl>("GetRealUrl");
  type.Method<&AssetUpdateManager::GetAssetType>("GetAssetType");
  type.Method<&AssetUpdateManager::NeedUpdatePkgAsset>("NeedUpdatePkgAsset");
  type.Method<&AssetUpdateManager::AssetInfoToJson>("AssetInfoToJson");
  type.Method<&AssetUpdateManager::AssetInfoToLocalItem>("AssetInfoToLocalItem");
  type.Method<&AssetUpdateManager::UpdateStreamJson>("UpdateStreamJson");
  // AllowsNil lets a nil argument through to the method, so the method has to cope with null
  // itself. The two defaults again fill in for arguments left out at the end.
  type.Method<&AssetUpdateManager::TryDownLoadAsset>("TryDownLoadAsset").Defaults(false, false).AllowsNil();
  // The function registered above as GetAssetFullNameByLocal, under a second name. A change to it
  // affects the callers of both names.
  type.Method<&AssetUpdateManager::GetAssetFullNameByLocal>("GetAssetLoadFullPathByLocal");
  // The function is overloaded, so its bare address would be ambiguous, and Pick chooses one by
  // signature. Both forms share a script name and are told apart by their arguments: two texts
  // lead here, one AssetInfo to the next line.
  type.Method<Pick<std::string(Text, Text)>(&AssetUpdateManager::GetAssetFullName)>("GetAssetFullName");
  type.Method<Pick<std::string(const AssetInfo&)>(&AssetUpdateManager::GetAssetFullName)>("GetAssetFullName");
  type.Method<&AssetUpdateManager::ReadRawAssetsInfo>("ReadRawAssetsInfo");
  type.Property<&AssetUpdateManager::ASSETS_RELEASE_PATH>("ASSETS_RELEASE_PATH");
}

}  // namespace

void AssetInfo::Describe(TypeInfo<AssetInfo>& type) {
  type.Constructor<>();
  type.Field<&AssetInfo::m_asset_key>("m_asset_key");
  type.Field<&AssetInfo::m_asset_name>("m_asset_name");
  type.Field<&AssetInfo::m_asset_type>("m_asset_type");
  type.Field<&AssetInfo::m_is_local>("m_is_local");
  type.Field<&AssetInfo::m_md5>("m_md5");
  type.Field<&AssetInfo::m_param>("m_param");
  type.Field<&AssetInfo::m_pkg_name>("m_pkg_name");
  type.Field<&AssetInfo::m_priority>("m_priority");
  type.Field<&AssetInfo::m_retry_times>("m_retry_times");
  type.Field<&AssetInfo::m_size>("m_size");
  type.Field<&AssetInfo::m_time_out>("m_time_out");
  type.Field<&AssetInfo::m_timestamp>("m_timestamp");
}

void DownloadedAssetInfo::Describe(TypeInfo<DownloadedAssetInfo>& type) {
  type.Constructor<>();
  type.Field<&DownloadedAssetInfo::m_asset_info>("m_asset_info");
  type.Field<&DownloadedAssetInfo::m_is_local>("m_is_local");
  type.Field<&DownloadedAssetInfo::m_cost_time>("m_cost_time");
}

// This record and the three after it have no constructor described, and DescribeAssetUpdate does
// not add them to the registry. Their field names still count for whatever reads the description.
void SvrFileItem::Describe(TypeInfo<SvrFileItem>& type) {
  type.Field<&SvrFileItem::size>("size");
  type.Field<&SvrFileItem::ts>("ts");
  type.Field<&SvrFileItem::md5>("md5");
}

void SvrFileDict::Describe(TypeInfo<SvrFileDict>& type) {
  type.Field<&SvrFileDict::url>("url");
  type.Field<&SvrFileDict::url_bak>("url_bak");
  type.Field<&SvrFileDict::pkg>("pkg");
}

void LocalFileItem::Describe(TypeInfo<LocalFileItem>& type) {
  type.Field<&LocalFileItem::size>("size");
  type.Field<&LocalFileItem::md5>("md5");
}

void StoredFileItem::Describe(TypeInfo<StoredFileItem>& type) {
  type.Field<&StoredFileItem::size>("size");
  type.Field<&StoredFileItem::md5>("md5");
  type.Field<&StoredFileItem::time>("time");
}

// Both functions fill the same TypeInfo, so a script sees one class. A new member can go into
// either of them, but its name must not clash with one in the other.
void AssetUpdateManager::Describe(UpdateInfo& type) {
  DescribeUpdatePhases(type);
  DescribeUpdateCatalogue(type);
}

// Reading the status is what moves such a transfer on: the comma expression calls Refresh first
// and then returns a copy of the field. A script that polls m_down_load_status needs no further
// call, while one that never reads it leaves the transfer without that Refresh. Turning the
// property into a plain field would lose this.
void DownloadAssetInfo::Describe(TypeInfo<DownloadAssetInfo>& type) {
  // Nobody else looks after a transfer that a script has started.
  constexpr auto status = [](DownloadAssetInfo& transfer) { return transfer.Refresh(), transfer.m_down_load_status; };
  // Writes the field without a Refresh. The next read does refresh first, so a script gets back
  // the state after that, not necessarily the value it has set. Both lambdas are constexpr and
  // capture nothing because they are passed as template arguments.
  constexpr auto setStatus = [](DownloadAssetInfo& transfer, int32_t value) { transfer.m_down_load_status = value; };
  type.Constructor<>();
  // 0 is new, 1 on its way, 2 done, 3 failed, 4 failed because the disk is full.
  type.ExtensionProperty<status, setStatus>("m_down_load_status");
  type.State<&DownloadAssetInfo::m_asset_info>("m_asset_info");
  type.State<&DownloadAssetInfo::m_loaded_size>("m_loaded_size");
  type.State<&DownloadAssetInfo::m_last_loaded_size>("m_last_loaded_size");
  type.State<&DownloadAssetInfo::m_begin_time>("m_begin_time");
  type.State<&DownloadAssetInfo::m_acc_begin_time>("m_acc_begin_time");
  type.State<&DownloadAssetInfo::m_last_begin_time>("m_last_begin_time");
}

void DownloadHelper::Describe(TypeInfo<DownloadHelper>& type) {
  type.Constructor<>();
  type.Method<&DownloadHelper::BeginDownLoad>("BeginDownLoad");
  type.Method<&DownloadHelper::AsyDownLoad>("AsyDownLoad");
  type.Method<&DownloadHelper::UnInit>("UnInit");
  type.Method<&DownloadHelper::MyRemoteCertificateValidationCallback>("MyRemoteCertificateValidationCallback");
}

// No constructor is described for this class, nor for AssetUpdateManager and AssetUpdateClient,
// whereas a script can create a DownloadHelper or a Load of its own.
void AssetDownloadManager::Describe(TypeInfo<AssetDownloadManager>& type) {
  type.Method<&AssetDownloadManager::Init>("Init");
  type.Method<&AssetDownloadManager::UnInit>("UnInit");
  type.Method<&AssetDownloadManager::AddWaitList>("AddWaitList");
  type.Method<&AssetDownloadManager::GetWaitDownloadCount>("GetWaitDownloadCount");
  type.Method<&AssetDownloadManager::GetDownloadingSize>("GetDownloadingSize");
  type.Method<&AssetDownloadManager::SetDownLoadedCallback>("SetDownLoadedCallback");
  type.Method<&AssetDownloadManager::ProcessAssetsWait2Downloading>("ProcessAssetsWait2Downloading");
  type.Method<&AssetDownloadManager::ProcessAssetsDownloadingStatus>("ProcessAssetsDownloadingStatus");
}

void AssetUpdateClient::Describe(TypeInfo<AssetUpdateClient>& type) {
  // Without the class name before it, this is the address of an ordinary variable and not a
  // pointer to a member. So there is one limit for the whole program, and a script that sets it
  // changes it for everyone.
  type.Field<&save_max_count>("save_max_count");
  type.Method<&AssetUpdateClient::Init>("Init");
  type.Method<&AssetUpdateClient::AddDownloadedList>("AddDownloadedList");
  type.Method<&AssetUpdateClient::IsIOBusy>("IsIOBusy");
  type.Method<&AssetUpdateClient::SetSaveDiskCout>("SetSaveDiskCout");
  type.Method<&AssetUpdateClient::ProcessAssetsLoading2SaveFile>("ProcessAssetsLoading2SaveFile");
}

void Load::Describe(TypeInfo<Load>& type) {
  // The optional lets a script take the bytes away again: an empty one leaves m_bytes without a
  // value. A given one is moved in and replaces what was there.
  constexpr auto setBytes = [](Load& load, std::optional<Bytes> bytes) { load.m_bytes = std::move(bytes); };
  // Two texts and a flag, which is false when a script leaves it out.
  type.Constructor<std::string_view, std::string_view, bool>().Defaults(false);
  // The file's bytes: a script unscrambled and unzipped, all else as it is stored.
  type.ExtensionProperty<[](Load& load) { return load.bytes(); }, setBytes>("bytes");
  // These are described with one accessor each and no setter, unlike bytes above.
  type.Property<&Load::isDone>("isDone")
      .Property<&Load::error>("error")
      .Property<&Load::text>("text")
      .Property<&Load::assetBundle>("assetBundle")
      .Property<&Load::assetbundleRequest>("assetbundleRequest");
  type.State<&Load::m_asset_bundle>("m_asset_bundle");
  // The member itself. Reading it does not go through bytes(), so a script sees what is stored at
  // the moment, which may be nothing.
  type.State<&Load::m_bytes>("m_bytes");
  type.State<&Load::m_text>("m_text");
  type.State<&Load::m_texture>("m_texture");
  type.State<&Load::m_asset_type>("m_asset_type");
  type.State<&Load::m_assetbundle_request>("m_assetbundle_request");
  type.State<&Load::m_pkg_name>("m_pkg_name");
  type.State<&Load::m_asset_name>("m_asset_name");
  type.State<&Load::m_full_name>("m_full_name");
  type.State<&Load::m_asset_info>("m_asset_info");
  type.Method<&Load::IsOption>("IsOption");
  type.Method<&Load::FixLuaBug>("FixLuaBug");
  type.Method<&Load::ForceLoadLua>("ForceLoadLua");
  type.Method<&Load::ForceLoadBytes>("ForceLoadBytes");
  type.Method<&Load::ForceLoadFile>("ForceLoadFile");
  type.Method<&Load::LoadAssetPrefab>("LoadAssetPrefab");
}

// A script can create one, but no members are described for it.
void MainLua::Describe(TypeInfo<MainLua>& type) {
  type.Constructor<>();
}

// Naming the base ties the type to what is described for Component. The overrides OnFrame and
// OnQuitting are not described here, as they are virtual functions to be called through the base.
void AssetUpdateHelper::Describe(TypeInfo<AssetUpdateHelper>& type) {
  type.Base<Engine::Component>();
}

void AssetDownloadHelper::Describe(TypeInfo<AssetDownloadHelper>& type) {
  type.Base<Engine::Component>();
}

// A class needs two things to be reached from here: a Describe function and a line in this list.
// Describe alone does not register it, as the four file records above show.
void DescribeAssetUpdate(Engine::ClassRegistry& registry) {
  registry.Add<AssetInfo>();
  registry.Add<DownloadedAssetInfo>();
  registry.Add<AssetUpdateManager>();
  registry.Add<AssetDownloadManager>();
  registry.Add<AssetUpdateClient>();
  registry.Add<DownloadAssetInfo>();
  registry.Add<DownloadHelper>();
  registry.Add<Load>();
  registry.Add<MainLua>();
  registry.Add<AssetUpdateHelper>();
  registry.Add<AssetDownloadHelper>();
}
