#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "assets/update/ContentRecords.h"
#include "assets/update/UpdateRecord.h"
#include "engine/device/Files.h"

namespace Assets {

struct SaveResult {
  AssetInfoPtr asset;  // the main thread's record, which no other thread looks into
  bool isSaved = false;
  bool isDiskFull = false;
  int64_t costTime = 0;  // milliseconds from the start of the download
  int64_t fileTime = 0;  // StoredTime of a single file

  std::optional<PackageFileList> list;  // the new one of a package that was unpacked
};

// Checks one downloaded ".cdel" file against its digest and moves it into place. It has copies of all that it needs,
// so it can run on the save worker while the main thread changes the records.
//
// A package is taken whole: every wanted entry of its archive is unpacked, checked and flushed before the first one
// gets its final name, and after a failure the old content is still there. Its list comes last. It stays until the base
// check has saved all lists, so that a game which ends before needn't fetch the package again.
class SaveJob {
 public:
  SaveJob(AssetInfoPtr asset, double startedAt);  // on the main thread; the download's start in awake time

  // Throws only for the unexpected: a bad digest, a bad archive and a full disk are results.
  SaveResult Run() const;
  const AssetInfoPtr& Asset() const { return m_record; }

 private:
  std::string PathOf(std::string_view name) const { return m_folder + "/" + std::string(name); }
  bool CheckDigest(const AssetInfo& asset, const std::string& digest) const;
  void SaveSingleFile(const std::string& temporary, const std::string& path, SaveResult& result) const;
  void SavePackage(const std::string& archivePath, SaveResult& result) const;
  void UnZipForce(const std::string& archivePath, SaveResult& result, std::vector<std::string>& staged) const;
  std::vector<uint8_t> ContentOf(std::vector<uint8_t> entry, const AssetInfo& file) const;
  void Stage(std::string_view name, Engine::FileContent content, std::vector<std::string>& staged) const;
  std::string MoveIntoPlace(std::string_view name) const;

  AssetInfoPtr m_record;
  AssetInfo m_asset;
  double m_startedAt;
  std::string m_folder;
  bool m_unpacks = false;  // after the base check there is no list left to take a package into
  StoredPackage m_shipped, m_downloaded;
  std::shared_ptr<FileDigests> m_digests;
  std::shared_ptr<UpdateRecord> m_updates;  // of the store
  std::string m_updatesPath;
};

}  // namespace Assets
