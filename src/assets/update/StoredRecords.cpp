#include "assets/update/StoredRecords.h"

#include <algorithm>

#include "assets/files/AssetNames.h"
#include "assets/files/CFileUtil.h"
#include "assets/update/AssetUpdateClient.h"
#include "assets/update/StorePaths.h"
#include "core/cipher/Digests.h"
#include "core/files/CrashSink.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"

namespace Assets {
namespace {

template <class Record>
std::optional<Record> ReadRecordFile(const std::string& path) {
  const std::string text = CFileUtil::LoadDecryptString(path);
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
  return CFileUtil::SaveDecryptString(Engine::ToJson(record), StoreRoot() + name);
}

JSONObject PackagesOf(const JSONObject& record) {
  return JSONObject::IsObject(record) ? record.GetField("pkg") : nullptr;
}

bool CheckDataValid(const JSONObject& entry) {
  return JSONObject::IsObject(entry) && entry.HasField("md5") && entry.HasField("size");
}

// An invalid package record says nothing about the files in the store, so they go with it.
bool CheckPkgAndSetRight(JSONObject& record) {
  const JSONObject packages = PackagesOf(record);
  const auto isValid = [&](const std::string& package) { return CheckDataValid(packages.GetField(package)); };
  if (JSONObject::IsObject(packages) && std::ranges::all_of(packages.keys(), isValid)) return true;
  record = JSONObject(JSONObject::Type::OBJECT);
  CleanLocalAsset();
  return false;
}

// Beside the store, which may be wiped.
std::string BuildNote() {
  return std::string(BeforeLast(StoreRoot(), '/')) + ".shipped";
}

std::string DigestOfBuild() {
  return GetMd5(CFileUtil::LoadDecryptString(ShippedFolder() + ASSET_PKG_NAME));
}

}  // namespace

StoredRecords& StoredRecords::Current() {
  struct Instance : StoredRecords {};
  return Engine::FreshState<Instance>();
}

void StoredRecords::Read() {
  *this = {};
  const std::string& root = StoreRoot();
  if (const auto bytes = CFileUtil::LoadObject(root + ASSET_PKG_NAME)) m_local_pkg_data = JSONObject(*bytes, false);
  std::optional<LocalPkgDict> downloaded = ReadRecordFile<LocalPkgDict>(root + ASSET_FILE_NAME);
  std::optional<LocalPkgDict> updated = ReadRecordFile<LocalPkgDict>(root + UPDATE_FILE_NAME);
  m_local_server_file_data = ReadRecordFile<SvrFileDict>(root + SVR_FILE_LIST_UTILITY_NAME);

  // Most starts find nothing to fold in, and would write what the two files hold already.
  const bool isFolded = downloaded && updated && updated->_Dict().IsEmpty();
  if (downloaded) m_local_file_data = std::move(*downloaded);
  if (updated) m_updates = std::make_shared<UpdateRecord>(std::move(*updated));
  m_updates->MergeInto(m_local_file_data);
  if (!isFolded && SaveRecordFile(m_local_file_data, ASSET_FILE_NAME)) {
    m_updates = std::make_shared<UpdateRecord>();
    SaveRecordFile(LocalPkgDict(), UPDATE_FILE_NAME);
  }

  if (!CheckPkgAndSetRight(m_local_pkg_data) || !m_local_server_file_data) TakeShippedRecords();
  m_raw_file_data = ReadRecordFile<LocalPkgDict>(ShippedFolder() + ASSET_FILE_NAME).value_or(LocalPkgDict());
}

void StoredRecords::TakeShippedRecords() {
  m_local_pkg_data = ReadRawAssetsInfo(ShippedFolder() + ASSET_PKG_NAME);
  if (auto list = ReadRecordFile<SvrFileDict>(ShippedFolder() + SVR_FILE_LIST_UTILITY_NAME)) {
    m_local_server_file_data = std::move(list);
  }
  if (CheckPkgAndSetRight(m_local_pkg_data) && m_local_server_file_data) {
    // With only one of the two the next start comes here again, but an old one beside a new one would pass as a pair.
    CFileUtil::DeleteFile(StoreRoot() + SVR_FILE_LIST_UTILITY_NAME);
    if (WritePackageRecord()) WriteFileList();
  } else {
    m_local_pkg_data = JSONObject(JSONObject::Type::OBJECT);
    m_local_server_file_data.emplace();
  }
}

const SvrFileDict& StoredRecords::BeginBaseCheck() {
  m_updates->MergeInto(m_local_file_data);
  return m_local_server_file_data.value();
}

void StoredRecords::EndBaseCheck() {
  // The package record comes last: until it is written, the next start fetches the packages again.
  if (pkg_update && WriteFileList() && SaveLocalAssetsInfo()) WritePackageRecord();
  pkg_update = false;
  m_local_file_data = {};
  m_raw_file_data = {};
  m_local_server_file_data.reset();
}

bool StoredRecords::NeedUpdatePkgAsset(const JSONObject& serverEntry, std::string_view package) const {
  const JSONObject packages = PackagesOf(m_local_pkg_data);
  const JSONObject entry = JSONObject::IsObject(packages) ? packages.GetField(package) : nullptr;
  if (!JSONObject::IsObject(entry) || !entry.GetField("op_md5").IsString()) return true;
  return entry.GetField("op_md5").str() != RequireText(serverEntry, "op_md5");
}

void StoredRecords::ForgetPackageVersion(std::string_view package) {
  m_replaced_packages.insert(std::string(package));
  const JSONObject packages = PackagesOf(m_local_pkg_data);
  const JSONObject entry = JSONObject::IsObject(packages) ? packages.GetField(package) : nullptr;
  if (!JSONObject::IsObject(entry)) return;
  entry.RemoveField("op_md5");
  // Those that were replaced before have their new entries already, but the file list that belongs to them isn't written.
  const JSONObject record(m_local_pkg_data.print());
  for (const std::string& replaced : m_replaced_packages) {
    const JSONObject other = PackagesOf(record).GetField(replaced);
    if (JSONObject::IsObject(other)) other.RemoveField("op_md5");
  }
  CFileUtil::SaveDecryptString(record.print(), StoreRoot() + ASSET_PKG_NAME);
}

void StoredRecords::SaveServerFileList(std::string_view package, PackageFileList list) {
  SvrFileDict& lists = m_local_server_file_data.value();
  lists.url = std::move(list.url);
  lists.url_bak = std::move(list.url_bak);
  lists.pkg._Dict().Set(std::string(package), std::move(list.files));
  pkg_update = true;
}

void StoredRecords::SetPackageEntry(std::string_view package, const JSONObject& entry) {
  if (!JSONObject::IsObject(PackagesOf(m_local_pkg_data))) {
    m_local_pkg_data.SetField("pkg", JSONObject(JSONObject::Type::OBJECT));
  }
  PackagesOf(m_local_pkg_data).SetField(package, entry);
  pkg_update = true;
}

void StoredRecords::AddFile(std::string_view package, std::string_view key, LocalFileItem item) {
  m_updates->Set(package, key, std::move(item));
}

void StoredRecords::RemoveFile(std::string_view package, std::string_view key) {
  if (LocalFileDict* files = m_local_file_data._Dict().Find(package)) files->_Dict().Remove(key);
  m_updates->Remove(package, key);
}

bool StoredRecords::SaveLocalAssetsInfo() {
  return m_updates->Save(StoreRoot() + UPDATE_FILE_NAME);
}

void StoredRecords::SaveOnWorker() const {
  if (!m_updates->IsDue()) return;
  AssetUpdateClient::SaveRecord([record = m_updates, path = StoreRoot() + UPDATE_FILE_NAME] { record->Save(path); });
}

void StoredRecords::ForgetListOfOtherBuild() {
  SetAssetPath();
  const std::string noted = CFileUtil::LoadDecryptString(BuildNote());
  if (!noted.empty() && !noted.starts_with(DigestOfBuild())) {
    CFileUtil::DeleteFile(StoreRoot() + SVR_FILE_LIST_UTILITY_NAME);
  }
  NoteBuild();
}

void StoredRecords::NoteBuild() {
  const std::string digest = DigestOfBuild();
  if (!CFileUtil::LoadDecryptString(BuildNote()).starts_with(digest)) CFileUtil::SaveFile(BuildNote(), digest);
}

JSONObject StoredRecords::ReadRawAssetsInfo(const std::string& path) {
  const std::string text = CFileUtil::LoadDecryptString(path);
  return text.empty() ? JSONObject(JSONObject::Type::OBJECT) : JSONObject(text);
}

bool StoredRecords::WriteFileList() const {
  return SaveRecordFile(*m_local_server_file_data, SVR_FILE_LIST_UTILITY_NAME);
}

bool StoredRecords::WritePackageRecord() const {
  return CFileUtil::SaveDecryptString(m_local_pkg_data.print(), StoreRoot() + ASSET_PKG_NAME);
}

}  // namespace Assets
