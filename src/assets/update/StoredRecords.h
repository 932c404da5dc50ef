#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "assets/update/ContentRecords.h"
#include "assets/update/UpdateRecord.h"
#include "core/json/JSONObject.h"

namespace Assets {

// The four record files of the store and the shipped record, in memory: which package versions the device has taken,
// what the server lists for them, and which files are there. Main thread only.
//
// The large ones are needed only until the base check has given every file its status, and are released then. Files
// that arrive later go into the small update record, which the next start folds into the downloaded one.
class StoredRecords {
 public:
  static StoredRecords& Current();

  // Reads all anew. Damaged records count as absent; without a package record or a list it takes the shipped ones.
  void Read();
  // From Read until EndBaseCheck.
  bool AwaitsBaseCheck() const { return m_local_server_file_data.has_value(); }
  const SvrFileDict& BeginBaseCheck();
  void EndBaseCheck();

  // The files of one package; null when the record has none or was released.
  const LocalFileDict* Shipped(std::string_view package) const { return m_raw_file_data._Dict().Find(package); }
  const LocalFileDict* Downloaded(std::string_view package) const { return m_local_file_data._Dict().Find(package); }

  bool NeedUpdatePkgAsset(const JSONObject& serverEntry, std::string_view package) const;
  // Before the first of its files is replaced: the store then has parts of two versions, until the base check. A start
  // that comes before that takes the package again, whichever version the server has by then.
  void ForgetPackageVersion(std::string_view package);
  // These two only before the base check, which saves them.
  void SaveServerFileList(std::string_view package, PackageFileList list);
  void SetPackageEntry(std::string_view package, const JSONObject& entry);

  void AddFile(std::string_view package, std::string_view key, LocalFileItem item);
  void RemoveFile(std::string_view package, std::string_view key);
  // Writes the update record if it has changed. After a failure the next call tries again.
  bool SaveLocalAssetsInfo();
  void SaveOnWorker() const;  // the same, without waiting for it

  // For a start without a server that announces content, before Read. The store's list may name files of an earlier
  // build's shipped folder, which nobody could replace: when that folder has changed since the last start, its records
  // are taken again.
  static void ForgetListOfOtherBuild();
  static void NoteBuild();  // for all other starts

  // Parses the text at the path; an empty one gives an empty object.
  static JSONObject ReadRawAssetsInfo(const std::string& path);

 private:
  void TakeShippedRecords();
  bool WriteFileList() const;
  bool WritePackageRecord() const;

  JSONObject m_local_pkg_data;
  std::set<std::string> m_replaced_packages;  // since Read
  LocalPkgDict m_local_file_data, m_raw_file_data;
  std::shared_ptr<UpdateRecord> m_updates = std::make_shared<UpdateRecord>();  // the worker may still be writing it
  std::optional<SvrFileDict> m_local_server_file_data;
  bool pkg_update = false;  // the package record and the list have changed
};

}  // namespace Assets
