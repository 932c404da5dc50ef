/*
 * Keeps the store's JSON records in memory from the start of the program, settles which version of
 * a package counts, and writes the changes back. Read loads the records and starts the digests;
 * until EndBaseCheck the list of server files has a value, and that value is also the sign that
 * the base check is still due. In this time versions and lists change together, and pkg_update
 * notes that they must be saved. BeginBaseCheck then settles the list, and EndBaseCheck writes it
 * and releases the large records. Files that arrive afterwards go through the small update record,
 * which can be saved here or on the worker.
 */
#include "assets/update/StoredRecords.h"

#include <algorithm>
#include <deque>

#include "assets/files/AssetNames.h"
#include "assets/files/CFileUtil.h"
#include "assets/update/AssetUpdateClient.h"
#include "assets/update/StorePaths.h"
#include "core/cipher/Digests.h"
#include "core/files/CrashSink.h"
#include "engine/device/Guarded.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"

namespace Assets {
namespace {

template <class Record>
std::optional<Record> ReadRecordFile(const std::string& path) {
  // A missing file and one that can't be parsed both give nullopt, so callers treat them alike.
  // Only the second is logged and reported.
  const std::string text = LoadRecord(path);
  if (text.empty()) return std::nullopt;
  try {
    return Engine::FromJson<Record>(text);
  } catch (const Engine::Error& error) {
    Engine::Log::Error(error.Message());
    CrashSink::Current().AddException(error);
    return std::nullopt;
  }
}

template <class Record>
bool SaveRecordFile(const Record& record, const char* name) {
  return SaveRecord(StoreRoot() + name, Engine::ToJson(record));
}

bool CheckDataValid(const JSONObject& entry) {
  return JSONObject::IsObject(entry) && entry.HasField("md5") && entry.HasField("size");
}

// Stricter than CheckDataValid, because a shipped version is compared by op_md5, the digest of its
// file list, while md5 belongs to the archive.
bool IsShippedEntry(const JSONObject& entry) {
  return CheckDataValid(entry) && entry.GetField("op_md5").IsString() && entry.GetField("md5").IsString();
}

// One invalid entry makes the whole record invalid, but an object without packages passes.
bool IsPackageRecord(const JSONObject& record) {
  const JSONObject packages = PackagesOf(record);
  const auto isValid = [&](const std::string& package) { return CheckDataValid(packages.GetField(package)); };
  return JSONObject::IsObject(packages) && std::ranges::all_of(packages.keys(), isValid);
}

// The list of a package that was unpacked since the last base check.
std::string UnpackedList(std::string_view package) {
  return StoreFile(package, FileListName(package));
}

// Says whose shipped folder the records belong to. Beside the store, which may be wiped.
std::string BuildNote() {
  // The name is formed from the root without its last slash: "/data/store/" gives
  // "/data/store.shipped".
  return std::string(BeforeLast(StoreRoot(), '/')) + ".shipped";
}

// The shipped package record stands for the whole build, so two builds that ship the same record
// count as one.
std::string DigestOfBuild() {
  return GetMd5(LoadRecord(ShippedFolder() + ASSET_PKG_NAME));
}

}  // namespace

StoredRecords& StoredRecords::Current() {
  struct Instance : StoredRecords {};
  return Engine::FreshState<Instance>();
}

// Starts from an empty object, with a new update record and new digests. A save that the worker
// still has in hand keeps the former update record alive through its own shared pointer.
void StoredRecords::Read() {
  *this = {};
  const std::string& root = StoreRoot();
  const std::string record = LoadRecord(root + ASSET_PKG_NAME);
  const JSONObject packages = record.empty() ? nullptr : JSONObject(Engine::BytesOf(record), false);
  const std::optional<StoredPkgDict> downloaded = ReadRecordFile<StoredPkgDict>(root + ASSET_FILE_NAME);
  const std::optional<StoredPkgDict> updated = ReadRecordFile<StoredPkgDict>(root + UPDATE_FILE_NAME);
  m_local_server_file_data = ReadRecordFile<SvrFileDict>(root + SVR_FILE_LIST_UTILITY_NAME);

  // Most starts find nothing to fold in, and would write what the two files hold already.
  const bool isFolded = downloaded && updated && updated->_Dict().IsEmpty();
  if (downloaded) m_local_file_data = StoredFiles(*downloaded);
  if (updated) m_updates = std::make_shared<UpdateRecord>(StoredFiles(*updated));
  m_updates->MergeInto(m_local_file_data);
  if (!isFolded) m_local_file_data.RemoveMissing();
  // The merged record must be on disk before the update record is emptied. If the first save
  // fails, or the program ends between the two, the update record still has its entries and the
  // next start folds them in again.
  if (!isFolded && SaveRecordFile(m_local_file_data.ToSave(), ASSET_FILE_NAME)) {
    m_updates = std::make_shared<UpdateRecord>();
    SaveRecordFile(StoredPkgDict(), UPDATE_FILE_NAME);
  }

  // A damaged package record says nothing about the files in the store, so they go with it. There is none yet while the
  // first update of a program that ships no content goes on.
  if (!record.empty() && !IsPackageRecord(packages)) CleanLocalAsset();
  // The package record and the list count only as a pair. If either is absent, the shipped
  // versions replace both.
  if (IsPackageRecord(packages) && m_local_server_file_data) {
    m_versions = PackageVersions(packages, m_local_server_file_data->pkg);
  } else {
    TakeShippedRecords();
  }
  m_raw_file_data =
      StoredFiles(ReadRecordFile<StoredPkgDict>(ShippedFolder() + ASSET_FILE_NAME).value_or(StoredPkgDict()));
  // Comes last, because it walks the list settled above and asks the shipped record which files
  // need no digest.
  DigestAhead();
}

void StoredRecords::TakeShippedRecords() {
  m_versions = {};
  // The list must have a value before the loop, since SetList throws without one. It starts
  // without packages, so nothing of the former versions stays beside the shipped ones.
  m_local_server_file_data = {ShippedLists().url, ShippedLists().url_bak, {}};
  for (const std::string& package : ShippedEntries().keys()) TakeShippedVersion(package);
}

// The start waits for the small files. It asks for them in the order of the lists, and so meets the threads halfway.
void StoredRecords::DigestAhead() const {
  std::deque<FileDigests::File> files;
  for (const auto& [package, list] : m_local_server_file_data->pkg._Dict()) {
    for (const auto& [key, item] : list._Dict()) {
      const AssetInfo asset = ParseAssetInfo(item, package, key);
      if (HasFeature(asset.m_param, FEATURE_ZIP) || Shipped(package).Records(asset, 0)) continue;
      FileDigests::File file = {StoreFile(package, asset.m_asset_name), asset.m_size, !IsLarge(asset)};
      // Small files go to the front and large ones to the back. Small a, large B and small c end
      // up as c, a, B, so the last small file of the lists is first here.
      file.isUrgent ? files.push_front(std::move(file)) : files.push_back(std::move(file));
    }
  }
  m_digests->GoAhead({files.begin(), files.end()});
}

// Has a meaning only from Read until EndBaseCheck, which empties both the shipped and the
// downloaded record.
int32_t StoredRecords::StatusOf(const AssetInfo& file) const {
  const std::string& package = file.m_pkg_name;
  return InitAssetInfoStatus(file, Shipped(package), Downloaded(package), StoreFile(package, file.m_asset_name),
                             *m_digests);
}

// ---- Which versions count ----

const JSONObject& StoredRecords::ShippedEntries() {
  if (!m_shippedEntries) {
    const JSONObject packages = PackagesOf(ReadRawAssetsInfo(ShippedFolder() + ASSET_PKG_NAME));
    // Anything but an object becomes an empty one, so callers can ask for keys and fields without
    // a check. Unlike the lists, these entries are kept after the base check.
    m_shippedEntries = JSONObject::IsObject(packages) ? packages : JSONObject(JSONObject::Type::OBJECT);
  }
  return *m_shippedEntries;
}

const SvrFileDict& StoredRecords::ShippedLists() {
  if (!m_shippedLists) {
    m_shippedLists = ReadRecordFile<SvrFileDict>(ShippedFolder() + SVR_FILE_LIST_UTILITY_NAME).value_or(SvrFileDict());
  }
  return *m_shippedLists;
}

// True means that the records now hold the shipped version, whether or not they had it before.
// False leaves them as they were.
bool StoredRecords::TakeShippedVersion(std::string_view package) {
  const JSONObject entry = ShippedEntries().GetField(package);
  const SvrFilePkg* files = ShippedLists().pkg._Dict().Find(package);
  if (!IsShippedEntry(entry) || !files) return false;
  // Returns before SetList, so that a version already held doesn't mark the records as changed.
  if (m_versions.IsUpToDate(entry, package, PackageVersions::Publisher::Ours)) return true;
  SetList(package, *files);
  SetPackageEntry(package, entry);
  return true;
}

// After the base check this is a mere comparison. Before it, three sources are tried in turn: the
// recorded version, the shipped one if its op_md5 is the announced one, and a list left by an
// earlier unpacking. The last two change the records when they fit.
bool StoredRecords::HasVersion(const JSONObject& serverEntry, std::string_view package,
                               PackageVersions::Publisher publisher) {
  const bool isUpToDate = m_versions.IsUpToDate(serverEntry, package, publisher);
  if (!AwaitsBaseCheck()) return isUpToDate;
  const JSONObject shipped = ShippedEntries().GetField(package);
  const bool isShipped =
      IsShippedEntry(shipped) && shipped.GetField("op_md5").str() == RequireText(serverEntry, "op_md5");
  if (!isUpToDate && !(isShipped && TakeShippedVersion(package)) &&
      !TakeUnpackedVersion(serverEntry, package, publisher)) {
    return false;
  }
  // The server's entry is recorded even if the archive then turns out quicker and the result is
  // false.
  SetPackageEntry(package, serverEntry);
  return !IsArchiveQuicker(serverEntry, package);
}

std::vector<AssetInfo> StoredRecords::MissingFiles(std::string_view package) const {
  std::vector<AssetInfo> files;
  for (const auto& [key, item] : m_local_server_file_data->pkg._Dict().At(package)._Dict()) {
    AssetInfo file = ParseAssetInfo(item, package, key);
    // Names that fail IsSafeName are left out and so don't count as missing.
    if (IsSafeName(file.m_asset_name) && StatusOf(file) == AssetInfo::kMissing) files.push_back(std::move(file));
  }
  return files;
}

// A file that comes by itself takes as long as one that is 100 KB larger in an archive.
bool StoredRecords::IsArchiveQuicker(const JSONObject& serverEntry, std::string_view package) const {
  // Three missing files of 50,000 bytes cost 3 * (102,400 + 50,000) = 457,200, so an archive of
  // 400,000 bytes is quicker. Optional files add nothing, and with a cost of 0 the single files
  // win.
  constexpr double kCostOfRequest = 100 << 10;
  double cost = 0;
  for (const AssetInfo& file : MissingFiles(package)) {
    if (!HasFeature(file.m_param, FEATURE_OPTION)) cost += kCostOfRequest + file.m_size;
  }
  return serverEntry.GetField("size").n() < cost;
}

// The game has ended between the unpacking of the package and the base check, or was started without a server since.
bool StoredRecords::TakeUnpackedVersion(const JSONObject& serverEntry, std::string_view package,
                                        PackageVersions::Publisher publisher) {
  const std::string text = LoadRecord(UnpackedList(package));
  if (text.empty()) return false;
  return Engine::Guarded(false, [&] {
    std::vector<std::string> leftOut;
    PackageFileList list = PackageFileList::Read(text, package, leftOut);
    // With an unknown publisher it is enough that the list names the announced archive, and op_md5
    // isn't read then. Otherwise the digest of the list itself must match.
    const bool isOfArchive =
        publisher == PackageVersions::Publisher::Unknown && list.archive == RequireText(serverEntry, "md5");
    if (!isOfArchive && DigestOfList(list.files) != RequireText(serverEntry, "op_md5")) return false;
    SaveServerFileList(package, std::move(list));
    return true;
  });
}

bool StoredRecords::HasWithdrawn() {
  return std::ranges::any_of(m_versions.Packages(), [this](const std::string& package) {
    // Without an announcement nothing counts as withdrawn.
    if (!m_announced || m_announced->packages.contains(package)) return false;
    const JSONObject shipped = ShippedEntries().GetField(package);
    return !IsShippedEntry(shipped) || !m_versions.IsUpToDate(shipped, package);
  });
}

void StoredRecords::SetAnnounced(const std::vector<std::string>& packages, std::string url, std::string url_bak) {
  m_announced = {{packages.begin(), packages.end()}, std::move(url), std::move(url_bak)};
}

void StoredRecords::TakeAnnounced() {
  SvrFileDict& lists = *m_local_server_file_data;
  // Walks over the keys, because the body removes packages. One that isn't announced goes back to
  // its shipped version or leaves both the list and the versions.
  for (const std::string& package : lists.pkg._Dict().Keys()) {
    if (m_announced->packages.contains(package) || TakeShippedVersion(package)) continue;
    lists.pkg._Dict().Remove(package);
    m_versions.Remove(package);
    pkg_update = true;
  }
  // Adds shipped packages that the list didn't have. Those that the first loop has put back return
  // early as up to date.
  for (const std::string& package : ShippedEntries().keys()) {
    if (!m_announced->packages.contains(package)) TakeShippedVersion(package);
  }
  // Equal addresses return here so that they don't cause a save. An empty first address leaves
  // both as they are, whatever the second one is.
  if (m_announced->url.empty() || (lists.url == m_announced->url && lists.url_bak == m_announced->url_bak)) return;
  lists.url = m_announced->url;
  lists.url_bak = m_announced->url_bak;
  pkg_update = true;
}

// Whether what the device took last can be used without a server.
bool StoredRecords::IsUsable() const {
  const std::string noted = LoadRecord(BuildNote());
  // No note yet is no obstacle; a note with another build's digest is.
  if (!noted.empty() && !noted.starts_with(DigestOfBuild())) return false;
  return std::ranges::all_of(m_versions.Packages(), [this](const std::string& package) {
    // A single missing file that can't wait makes the whole state unusable.
    return std::ranges::all_of(MissingFiles(package), CanWait);
  });
}

const SvrFileDict& StoredRecords::BeginBaseCheck() {
  // Files saved since Read are only in the update record, and StatusOf looks in the downloaded
  // one.
  m_updates->MergeInto(m_local_file_data);
  if (m_announced) {
    TakeAnnounced();
  } else if (!IsUsable() && ShippedEntries().keys_count() > 0) {
    TakeShippedRecords();
    pkg_update = false;  // a server may still announce what is recorded
  }
  return m_local_server_file_data.value();
}

// A step of the chain runs only if the one before it succeeded. The unpacked lists are deleted
// after the last one, so after a failed write TakeUnpackedVersion can still find them at the next
// start.
void StoredRecords::EndBaseCheck() {
  // In this order, because an older program takes the package record and the list for a pair.
  if (pkg_update && m_versions.WriteUnsure() && SaveLocalAssetsInfo() && WriteFileList() && m_versions.Write()) {
    for (const std::string& package : m_versions.Changed()) CFileUtil::DeleteFile(UnpackedList(package));
  }
  const std::string build = DigestOfBuild(), noted = LoadRecord(BuildNote());
  // Without an announcement another build's note stays, so the next start without a server again
  // finds that the records aren't this build's.
  if (noted.empty() || (m_announced && !noted.starts_with(build))) CFileUtil::SaveFile(BuildNote(), build);
  pkg_update = false;
  m_local_file_data = {};
  m_raw_file_data = {};
  // From here on AwaitsBaseCheck is false, and the reference that BeginBaseCheck returned is no
  // longer valid.
  m_local_server_file_data.reset();
  m_shippedLists.reset();
  m_announced.reset();
}

// Changes memory only; EndBaseCheck does the writing. The addresses are shared by all packages, so
// the list saved last decides them unless the meta names its own.
void StoredRecords::SaveServerFileList(std::string_view package, PackageFileList list) {
  SvrFileDict& lists = m_local_server_file_data.value();
  lists.url = std::move(list.url);
  lists.url_bak = std::move(list.url_bak);
  SetList(package, std::move(list.files));
}

void StoredRecords::SetList(std::string_view package, SvrFilePkg files) {
  // Must come first, because the next line moves the files away.
  m_versions.SetList(package, files);
  m_local_server_file_data.value().pkg._Dict().Set(std::string(package), std::move(files));
  pkg_update = true;
}

void StoredRecords::SetPackageEntry(std::string_view package, const JSONObject& entry) {
  if (m_versions.SetEntry(package, entry)) pkg_update = true;
}

// Writes at once, since after the base check nothing looks at pkg_update. The unpacked list has to
// go too, or TakeUnpackedVersion would find the doubted package again.
void StoredRecords::DoubtPackage(std::string_view package) {
  m_versions.RemoveEntry(package);
  m_versions.Write();
  CFileUtil::DeleteFile(UnpackedList(package));
}

void StoredRecords::AddFile(std::string_view package, std::string_view key, StoredFileItem item) {
  m_updates->Set(package, key, std::move(item));
}

void StoredRecords::RemoveFile(std::string_view package, std::string_view key) {
  // The downloaded record goes by name and the update record by key. Both must lose the file, or
  // the next merge could bring it back.
  m_local_file_data[package].Remove(NameOfKey(key));
  m_updates->Remove(package, key);
}

void StoredRecords::ConfirmFile(const AssetInfo& asset) {
  const int64_t time = StoredTime(StoreFile(asset.m_pkg_name, asset.m_asset_name));
  // A file recorded with the same data and time isn't added again, so an unchanged store leaves
  // the update record small.
  if (Downloaded(asset.m_pkg_name).Records(asset, time)) return;
  AddFile(asset.m_pkg_name, asset.m_asset_key, {asset.m_size, asset.m_md5, time});
}

bool StoredRecords::SaveLocalAssetsInfo() {
  return m_updates->Save(StoreRoot() + UPDATE_FILE_NAME);
}

void StoredRecords::SaveOnWorker() const {
  if (!m_updates->IsDue()) return;
  // The worker gets its own pointer and path, so it doesn't depend on this object, whose update
  // record Read may replace.
  AssetUpdateClient::SaveRecord([record = m_updates, path = StoreRoot() + UPDATE_FILE_NAME] { record->Save(path); });
}

JSONObject StoredRecords::ReadRawAssetsInfo(const std::string& path) {
  const std::string text = LoadRecord(path);
  return text.empty() ? JSONObject(JSONObject::Type::OBJECT) : JSONObject(text);
}

bool StoredRecords::WriteFileList() const {
  return SaveRecordFile(*m_local_server_file_data, SVR_FILE_LIST_UTILITY_NAME);
}

}  // namespace Assets
