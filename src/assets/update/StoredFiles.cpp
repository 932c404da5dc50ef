/*
 * Decides whether a file on the device has the content that the server lists. Holds chooses the
 * proof by the kind of file: the archive beside it for a zipped script, the recorded item for
 * other zipped files, the item for a large file until its digest is known, and the digest for the
 * rest. StoredPackage keeps the items by file name, and StoredFiles keeps the packages and
 * converts them from and to the saved form.
 */
#include "assets/update/StoredFiles.h"

#include <sys/stat.h>

#include <utility>

#include "assets/files/AssetNames.h"
#include "assets/update/FileDigests.h"
#include "assets/update/StorePaths.h"
#include "core/cipher/Digests.h"
#include "engine/content/Archive.h"
#include "engine/device/Files.h"
#include "engine/device/Guarded.h"
#include "engine/values/Error.h"

using Engine::Files;

namespace Assets {
namespace {

constexpr std::string_view kScriptPackage = "lua";

// The record of a zipped file has its packed size only.
constexpr int64_t kMostUnpacked = 128 << 20;

bool IsZipped(std::string_view param) {
  return HasFeature(param, FEATURE_ZIP);
}

bool HasServedContent(const AssetInfo& script, const std::string& path) {
  const std::string archive = path + FEATURE_ZIP;
  // The cheap test of the size comes first and also rules out a missing archive. Then the digest
  // proves the archive, and its first file must equal the script byte for byte, so a script that
  // was changed beside an intact archive fails.
  return Files::FindSize(archive) == script.m_size && Engine::Guarded(false, [&] {
           std::vector<uint8_t> served = Files::ReadBytes(archive);
           if (GetMd5(served) != script.m_md5) return false;
           const std::vector<uint8_t> content = FirstFileOf(Engine::Archive(std::move(served)));
           return Files::FindSize(path) == static_cast<int64_t>(content.size()) && Files::ReadBytes(path) == content;
         });
}

}  // namespace

bool CountsItem(const AssetInfo& asset) {
  return IsLarge(asset) || (IsZipped(asset.m_param) && !IsZippedScript(asset));
}

bool IsLarge(const AssetInfo& asset) {
  // This is 131,072 bytes; a plain file with one byte less gets its digest at once. Zipped files
  // are left out because their listed size is the packed one, and scripts because their item must
  // not count.
  constexpr int32_t kLarge = 128 << 10;
  return asset.m_size >= kLarge && !IsZipped(asset.m_param) && asset.m_pkg_name != kScriptPackage;
}

bool IsZippedScript(const AssetInfo& asset) {
  return asset.m_pkg_name == kScriptPackage && IsZipped(asset.m_param);
}

std::vector<uint8_t> FirstFileOf(Engine::Archive&& archive) {
  if (archive.Names().empty()) throw Engine::FormatError("The archive holds no file.");
  return archive.Read(0, kMostUnpacked);
}

StoredStamp StampOf(const std::string& path) {
  struct stat status;
  if (stat(path.c_str(), &status) != 0 || !S_ISREG(status.st_mode) || status.st_size == 0) return {};
  // 5 seconds and 7 nanoseconds give 5,000,000,007. The 64-bit factor keeps the product from
  // overflowing where the seconds have only 32 bits.
  return {status.st_mtim.tv_sec * int64_t{1'000'000'000} + status.st_mtim.tv_nsec, status.st_size};
}

void StoredPackage::Set(std::string_view key, StoredFileItem item) {
  // The file name is the key here, so an item whose asset key has other features replaces the
  // former one. The full key is kept for saving and for its features.
  m_files.Set(std::string(NameOfKey(key)), {std::string(key), std::move(item)});
}

void StoredPackage::Remove(std::string_view name) {
  m_files.Remove(name);
}

bool StoredPackage::Records(std::string_view name, const AssetInfo& asset, int64_t time) const {
  const File* file = m_files.Find(name);
  // The digest is that of the served file, and the same name may have been served plain or zipped,
  // so both must agree with the listed asset.
  return file && file->item.time == time && file->item.md5 == asset.m_md5 &&
         IsZipped(ParamOfKey(file->key)) == IsZipped(asset.m_param);
}

bool StoredPackage::RecordsZipped(const AssetInfo& asset) const {
  return Records(asset.m_asset_name + FEATURE_ZIP, asset, 0);
}

bool StoredPackage::Holds(const AssetInfo& asset, const std::string& path, FileDigests& digests) const {
  const StoredStamp stamp = StampOf(path);  // once, because there may be thousands of files
  if (stamp.time == 0) return false;
  // A script is settled here, before any rule that trusts the record can apply to it.
  if (IsZippedScript(asset)) return HasServedContent(asset, path);
  // Older programs have recorded no times.
  if (IsZipped(asset.m_param)) {
    // The listed digest belongs to the packed file, so the unpacked one can't be checked against
    // it and the item has to decide.
    return (Records(asset, stamp.time) || Records(asset, 0)) && stamp.size <= kMostUnpacked;
  }
  // Once the digest for this very stamp is known, the item no longer counts and the line below
  // decides.
  if (IsLarge(asset) && Records(asset, stamp.time) && !digests.Knows(path, stamp)) return true;
  // A wrong size settles it without reading the file for its digest.
  return stamp.size == asset.m_size && digests.Of(path, stamp) == asset.m_md5;
}

StoredFileDict StoredPackage::ToSave() const {
  StoredFileDict saved;
  for (const auto& [name, file] : m_files) saved._Dict().Add(file.key, file.item);
  return saved;
}

void StoredPackage::MergeInto(StoredPackage& other) const {
  for (const auto& [name, file] : m_files) other.m_files.Set(name, file);
}

// Two keys for one file name end as a single blank item under the later key, so neither is
// believed.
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
  // One shared empty package lets the function return a reference without adding the unknown name.
  static const StoredPackage kUnknown;
  const StoredPackage* files = m_packages.Find(package);
  return files ? *files : kUnknown;
}

void StoredFiles::MergeInto(StoredFiles& other) const {
  // A package that the other lacks is created there, and for a name in both the item from here
  // wins.
  for (const auto& [package, files] : m_packages) files.MergeInto(other.m_packages[package]);
}

void StoredFiles::RemoveMissing() {
  for (auto& [package, files] : m_packages) {
    // Names() returns a copy, so removing within the loop is allowed. Time 0 also stands for an
    // empty file or a folder, so their items go as well.
    for (const std::string& name : files.Names()) {
      if (StoredTime(StoreFile(package, name)) == 0) files.Remove(name);
    }
  }
}

}  // namespace Assets
