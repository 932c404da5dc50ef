#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "assets/update/AssetInfo.h"
#include "base/containers/Serialization.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Archive;
}

// A file on the device, as the records of the store and of the shipped folder have it.
struct StoredFileItem {
  int32_t size = 0;
  std::string md5;   // both of the file as the server serves it
  int64_t time = 0;  // of the file in the store (StoredTime); 0 for a shipped one and in the records of older programs

  static void Describe(Engine::TypeInfo<StoredFileItem>& type);
};
// From package name to asset key to item, as it is saved.
using StoredFileDict = Serialization<std::string, StoredFileItem>;
using StoredPkgDict = Serialization<std::string, StoredFileDict>;

namespace Assets {

class FileDigests;

// The digest of a large file is computed before its first use, so that no start waits for it.
bool IsLarge(const AssetInfo& asset);
// Whether the file's item in the record counts, because no digest tells what the file is before its first use.
bool CountsItem(const AssetInfo& asset);
// Scripts are never taken on trust. One that is served zipped is proven by its archive, which stays beside it.
bool IsZippedScript(const AssetInfo& asset);

// What a file that is served zipped becomes in the store. Throws for a damaged archive.
std::vector<uint8_t> FirstFileOf(Engine::Archive&& archive);

// When a file of the store was written, in nanoseconds since 1970, and its size. Both are 0 when there is none or it is
// empty. Any thread.
struct StoredStamp {
  int64_t time = 0, size = 0;
};
StoredStamp StampOf(const std::string& path);
inline int64_t StoredTime(const std::string& path) {
  return StampOf(path).time;
}

// What is known of a package's files in one folder. The folder has one file of each name, whatever features the
// versions have given it, and so has this record.
//
// For the store the disk decides, and not the record: the game may have ended between the moment when a file got its
// place and the one when it was recorded, and an older program, the player or the scripts of a hostile server may have
// been at both. So a file is what its digest says. Its item counts only where nothing else can tell: for a file that is
// served zipped, unless it is a script, and for a large one until its first use. Even then it counts only for the very
// file that it was made for, which is known by its time.
class StoredPackage {
 public:
  void Set(std::string_view key, StoredFileItem item);
  void Remove(std::string_view name);
  bool Knows(std::string_view name) const { return m_files.Contains(name); }
  std::vector<std::string> Names() const { return m_files.Keys(); }

  // Whether the record has the very content that the server lists, for a file of that time.
  bool Records(const AssetInfo& asset, int64_t time) const { return Records(asset.m_asset_name, asset, time); }
  bool RecordsZipped(const AssetInfo& asset) const;  // the same for a file that is shipped zipped
  // Whether the file at the path of the store has that content.
  bool Holds(const AssetInfo& asset, const std::string& path, FileDigests& digests) const;

  StoredFileDict ToSave() const;
  void MergeInto(StoredPackage& other) const;

 private:
  struct File {
    std::string key;
    StoredFileItem item;
  };
  bool Records(std::string_view name, const AssetInfo& asset, int64_t time) const;

  Engine::Dictionary<std::string, File> m_files;  // by name
};

// All packages by their names.
class StoredFiles {
 public:
  StoredFiles() = default;
  explicit StoredFiles(const StoredPkgDict& saved);
  StoredPkgDict ToSave() const;

  StoredPackage& operator[](std::string_view package) { return m_packages[std::string(package)]; }
  const StoredPackage& At(std::string_view package) const;  // an empty one for an unknown package
  void MergeInto(StoredFiles& other) const;
  void RemoveMissing();  // from the store

 private:
  Engine::Dictionary<std::string, StoredPackage> m_packages;
};

}  // namespace Assets
