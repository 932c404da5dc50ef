#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "assets/update/ContentRecords.h"
#include "assets/update/FileDigests.h"
#include "assets/update/PackageVersions.h"
#include "assets/update/StoredFiles.h"
#include "assets/update/UpdateRecord.h"
#include "core/json/JSONObject.h"

namespace Assets {

// The four record files of the store and the three of the shipped folder, in memory: which package versions the device
// has taken, what the server lists for them, and which files are there. Main thread only.
//
// `PackageVersions` knows which version of a package the device has.
//
// The large ones are needed only until the base check has given every file its status, and are released then. Files
// that arrive later go into the small update record, which the next start folds into the downloaded one.
//
// What the game may load is decided when the base check begins. With a meta it is the announced version of each
// package, and the packages that the meta doesn't name are as they are shipped. Without one it is what the device took
// last, unless that is incomplete or belongs to another build of the program: then it is what this build ships, for
// this run alone.
class StoredRecords {
 public:
  static StoredRecords& Current();

  // Reads all anew. Damaged records count as absent; without a package record or a list it takes the shipped ones.
  void Read();
  // From Read until EndBaseCheck.
  bool AwaitsBaseCheck() const { return m_local_server_file_data.has_value(); }
  const SvrFileDict& BeginBaseCheck();
  void EndBaseCheck();

  const StoredPackage& Shipped(std::string_view package) const { return m_raw_file_data.At(package); }
  const StoredPackage& Downloaded(std::string_view package) const { return m_local_file_data.At(package); }
  const std::shared_ptr<FileDigests>& Digests() const { return m_digests; }
  int32_t StatusOf(const AssetInfo& file) const;

  const PackageVersions& Versions() const { return m_versions; }
  // Whether the announced version needs no archive, because the device has taken it before or ships it, and lacks only
  // few of its files.
  bool HasVersion(const JSONObject& serverEntry, std::string_view package, PackageVersions::Publisher publisher);
  // The packages of the meta, and where it says that single files lie; empty URLs leave that to the packages' lists.
  void SetAnnounced(const std::vector<std::string>& packages, std::string url, std::string url_bak);
  bool IsAnnounced() const { return m_announced.has_value(); }
  // Whether the device has a package that isn't announced any more, and in another version than the program ships.
  bool HasWithdrawn();
  // These two only before the base check, which saves them.
  void SaveServerFileList(std::string_view package, PackageFileList list);
  void SetPackageEntry(std::string_view package, const JSONObject& entry);
  // Lets the next loading take the package anew, whatever the device seems to have.
  void DoubtPackage(std::string_view package);

  void AddFile(std::string_view package, std::string_view key, StoredFileItem item);
  void RemoveFile(std::string_view package, std::string_view key);
  void ConfirmFile(const AssetInfo& asset);  // it is in the store: records it unless it is recorded so
  // Writes the update record if it has changed. After a failure the next call tries again.
  bool SaveLocalAssetsInfo();
  void SaveOnWorker() const;  // the same, without waiting for it
  const std::shared_ptr<UpdateRecord>& Updates() const { return m_updates; }

  // Parses the text at the path; an empty one gives an empty object.
  static JSONObject ReadRawAssetsInfo(const std::string& path);

 private:
  struct Announced {
    std::set<std::string, std::less<>> packages;
    std::string url, url_bak;
  };

  void TakeShippedRecords();
  void DigestAhead() const;
  const JSONObject& ShippedEntries();
  const SvrFileDict& ShippedLists();
  bool TakeShippedVersion(std::string_view package);
  bool TakeUnpackedVersion(const JSONObject& serverEntry, std::string_view package,
                           PackageVersions::Publisher publisher);
  std::vector<AssetInfo> MissingFiles(std::string_view package) const;
  bool IsArchiveQuicker(const JSONObject& serverEntry, std::string_view package) const;
  void SetList(std::string_view package, SvrFilePkg files);
  void TakeAnnounced();
  bool IsUsable() const;
  bool WriteFileList() const;

  PackageVersions m_versions;
  StoredFiles m_local_file_data, m_raw_file_data;
  std::shared_ptr<FileDigests> m_digests = std::make_shared<FileDigests>();
  std::shared_ptr<UpdateRecord> m_updates = std::make_shared<UpdateRecord>();  // the worker may still be writing it
  std::optional<SvrFileDict> m_local_server_file_data;
  // What the build ships, read when it is asked for.
  std::optional<JSONObject> m_shippedEntries;  // by package
  std::optional<SvrFileDict> m_shippedLists;
  std::optional<Announced> m_announced;
  bool pkg_update = false;  // the package record and the list have changed
};

}  // namespace Assets
