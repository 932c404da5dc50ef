#include "assets/update/StoredFiles.h"

#include <sys/stat.h>

#include <utility>

#include "assets/files/AssetNames.h"
#include "core/cipher/Digests.h"
#include "engine/device/Files.h"
#include "engine/device/Guarded.h"

namespace Assets {
namespace {

constexpr std::string_view kScriptPackage = "lua";

bool IsZipped(std::string_view param) {
  return HasFeature(param, FEATURE_ZIP);
}

std::string DigestOf(const std::string& path) {
  return Engine::Guarded(std::string(), [&] { return GetFileMd5(path); });
}

}  // namespace

int64_t StoredTime(const std::string& path) {
  struct stat status;
  if (stat(path.c_str(), &status) != 0 || !S_ISREG(status.st_mode) || status.st_size == 0) return 0;
  return status.st_mtim.tv_sec * int64_t{1'000'000'000} + status.st_mtim.tv_nsec;
}

void StoredPackage::Set(std::string_view key, StoredFileItem item) {
  m_files.Set(std::string(NameOfKey(key)), {std::string(key), std::move(item)});
}

void StoredPackage::Remove(std::string_view name) {
  m_files.Remove(name);
}

bool StoredPackage::Records(std::string_view name, const AssetInfo& asset, int64_t time) const {
  const File* file = m_files.Find(name);
  return file && file->item.time == time && file->item.md5 == asset.m_md5 &&
         IsZipped(ParamOfKey(file->key)) == IsZipped(asset.m_param);
}

bool StoredPackage::RecordsZipped(const AssetInfo& asset) const {
  return Records(asset.m_asset_name + FEATURE_ZIP, asset, 0);
}

bool StoredPackage::Holds(const AssetInfo& asset, const std::string& path) const {
  const int64_t time = StoredTime(path);
  if (time == 0) return false;
  // The scripts of a hostile server could have written both a script and its record, to stay on the device for good.
  const bool isScript = asset.m_pkg_name == kScriptPackage, isZipped = IsZipped(asset.m_param);
  const File* file = m_files.Find(asset.m_asset_name);
  if (file && file->item.time == time && (isZipped || !isScript)) return Records(asset, time);
  // Older programs have recorded no times, and their zipped files can only be believed.
  if (isZipped) return !isScript && Records(asset, 0);
  return Engine::Files::FindSize(path) == asset.m_size && DigestOf(path) == asset.m_md5;
}

StoredFileDict StoredPackage::ToSave() const {
  StoredFileDict saved;
  for (const auto& [name, file] : m_files) saved._Dict().Add(file.key, file.item);
  return saved;
}

void StoredPackage::MergeInto(StoredPackage& other) const {
  for (const auto& [name, file] : m_files) other.m_files.Set(name, file);
}

StoredFiles::StoredFiles(const StoredPkgDict& saved) {
  for (const auto& [package, files] : saved._Dict()) {
    StoredPackage& known = m_packages[package];
    // Older programs have kept an item for each key, and nobody knows which of two is that of the file.
    for (const auto& [key, item] : files._Dict()) known.Set(key, known.Knows(NameOfKey(key)) ? StoredFileItem() : item);
  }
}

StoredPkgDict StoredFiles::ToSave() const {
  StoredPkgDict saved;
  for (const auto& [package, files] : m_packages) saved._Dict().Add(package, files.ToSave());
  return saved;
}

const StoredPackage& StoredFiles::At(std::string_view package) const {
  static const StoredPackage kUnknown;
  const StoredPackage* files = m_packages.Find(package);
  return files ? *files : kUnknown;
}

void StoredFiles::MergeInto(StoredFiles& other) const {
  for (const auto& [package, files] : m_packages) files.MergeInto(other.m_packages[package]);
}

void StoredFiles::RemoveIf(const std::function<bool(const std::string&, const std::string&)>& isGone) {
  for (auto& [package, files] : m_packages) {
    for (const std::string& name : files.Names()) {
      if (isGone(package, name)) files.Remove(name);
    }
  }
}

}  // namespace Assets
