/*
 * Brings a downloaded temporary file through a digest check to its final name in the store. The
 * constructor collects the records that the work needs, and Run then takes one of two ways: a
 * single file is moved or unzipped, while a package is unpacked by UnZipForce. That stages all
 * files under temporary names, flushes them together, renames them and puts the file list in place
 * last. Errors thrown on either way are caught and noted in the SaveResult.
 */
#include "assets/update/SaveJob.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>

#include "assets/files/AssetNames.h"
#include "assets/update/StorePaths.h"
#include "assets/update/StoredRecords.h"
#include "core/cipher/Digests.h"
#include "core/files/CrashSink.h"
#include "core/files/GuardedFiles.h"
#include "core/settings/Const.h"
#include "engine/content/Archive.h"
#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/values/Text.h"

using Engine::Archive;
using Engine::Files;
using Engine::FormatError;

namespace Assets {
namespace {

constexpr int kUnpackAttempts = 5;
// The bound for reading a package's list: 128 << 20 is 134,217,728.
constexpr int64_t kLongestList = 128 << 20;

void NoteSaveFailure(const Engine::Error& error, const std::string& path, SaveResult& result) {
  Engine::Log::Error("[Download]cannot save " + path + ": " + error.Message());
  if (Const::THROW_CATCHED_EXCEPTION) CrashSink::Current().AddException(error);
  // Set anew by each failure; a full disk also ends the attempts of SavePackage.
  result.isDiskFull = GuardedFiles::IsDiskFull(error);
}

// The keys of an archive's entries. Two entries for one file of the store would overwrite each other.
std::vector<std::string_view> KeysOf(const Archive& archive) {
  // Each entry adds one key, so a key's position is also the entry's index in the archive, which
  // UnZipForce relies on. The keys are views into the archive's names and mustn't outlive it.
  std::vector<std::string_view> keys;
  std::unordered_set<std::string_view> names;
  for (const std::string& path : archive.Names()) {
    keys.push_back(AfterLast(path, '/'));
    if (!names.insert(NameOfKey(keys.back())).second) throw FormatError("It has two entries for \"" + path + "\".");
  }
  return keys;
}

}  // namespace

// The members are initialized in the order of their declaration: m_asset is copied from m_record
// because `asset` has been moved from by then, and m_folder needs m_asset.
SaveJob::SaveJob(AssetInfoPtr asset, double startedAt)
    : m_record(std::move(asset)),
      m_asset(*m_record),
      m_startedAt(startedAt),
      m_folder(StoreFolder(m_asset.m_pkg_name)) {
  StoredRecords& records = StoredRecords::Current();
  m_unpacks = m_asset.IsPackage() && records.AwaitsBaseCheck();
  // The fields below stay empty then, null pointers included. Only UnZipForce uses them, and it
  // runs only when m_unpacks is set.
  if (!m_unpacks) return;
  m_shipped = records.Shipped(m_asset.m_pkg_name);
  m_downloaded = records.Downloaded(m_asset.m_pkg_name);
  m_digests = records.Digests();
  m_updates = records.Updates();
  m_updatesPath = StoreRoot() + UPDATE_FILE_NAME;
}

SaveResult SaveJob::Run() const {
  SaveResult result;
  result.asset = m_record;
  // Taken before the check and the saving, which therefore don't count. A start at 12.0 and a
  // present time of 12.3456 give 346.
  result.costTime = std::llround((Engine::Clock::AwakeTime() - m_startedAt) * 1000);
  const std::string path = PathOf(m_asset.m_asset_name), temporary = path + PERSIST_EXP;
  if (!Files::Exists(temporary)) {
    Engine::Log::Error("[Download]asset error: " + path);
    return result;
  }

  if (CheckDigest(m_asset, GetFileMd5(temporary))) {
    m_asset.IsPackage() ? SavePackage(temporary, result) : SaveSingleFile(temporary, path, result);
  }
  // Done after failures too, so the next download can't continue a file that was rejected.
  Files::Delete(temporary);
  return result;
}

void SaveJob::SaveSingleFile(const std::string& temporary, const std::string& path, SaveResult& result) const {
  try {
    MakeRoomFor(path);
    if (HasFeature(m_asset.m_param, FEATURE_ZIP)) {
      // The Archive lives only for this statement, so it is gone before the file is moved below.
      Files::WriteSafely(path, FirstFileOf(Archive(temporary)));
      if (IsZippedScript(m_asset)) {
        MakeRoomFor(path + FEATURE_ZIP);
        Files::Move(temporary, path + FEATURE_ZIP);
      }
    } else {
      // Flushed before the rename, or a crash could leave the final name on content that never
      // reached the disk.
      Files::Flush({&temporary, 1});
      Files::Move(temporary, path);
    }
    result.fileTime = StoredTime(path);
    // Comes last, so that an error in any step above leaves it false.
    result.isSaved = true;
  } catch (const Engine::Error& error) {
    NoteSaveFailure(error, path, result);
  }
}

bool SaveJob::CheckDigest(const AssetInfo& asset, const std::string& digest) const {
  if (digest == asset.m_md5) return true;
  Engine::Log::Error("[Download]asset length error:" + PathOf(asset.m_asset_name) + ", need:, md5 need:" + asset.m_md5 +
                     ", md5 download:" + digest);
  return false;
}

void SaveJob::SavePackage(const std::string& archivePath, SaveResult& result) const {
  // When nothing is to be unpacked, this counts as saved at once, the loop is skipped and Run
  // deletes the archive unread.
  result.isSaved = !m_unpacks;
  for (int attempt = 0; attempt < kUnpackAttempts && !result.isSaved && !result.isDiskFull; ++attempt) {
    std::vector<std::string> staged;
    try {
      UnZipForce(archivePath, result, staged);
      result.isSaved = true;
    } catch (const Engine::Error& error) {
      // Each attempt starts with an empty list and clears away its own temporary files. Those
      // already renamed are listed too, but no longer exist under these names.
      for (const std::string& path : staged) Files::Delete(path);
      NoteSaveFailure(error, archivePath, result);
    }
  }
}

// May throw at any step; the caller then deletes what `staged` names. The result gets its list
// only at the end, so after a failure it has none.
void SaveJob::UnZipForce(const std::string& archivePath, SaveResult& result, std::vector<std::string>& staged) const {
  const std::string& package = m_asset.m_pkg_name;
  Archive archive(archivePath);
  const std::vector<std::string_view> keys = KeysOf(archive);
  const std::string listName = FileListName(package);
  const size_t listIndex = std::ranges::find(keys, listName) - keys.begin();
  if (listIndex == keys.size()) throw FormatError("It has no " + listName + ".");
  std::vector<std::string> leftOut;
  PackageFileList list = PackageFileList::Read(Engine::TextOf(archive.Read(listIndex, kLongestList)), package, leftOut);
  // Ties the list to the archive it came from, by the archive's digest.
  list.archive = m_asset.m_md5;

  std::vector<AssetInfo> wanted;
  for (size_t index = 0; index < keys.size(); ++index) {
    if (index == listIndex || std::ranges::find(leftOut, keys[index]) != leftOut.end()) continue;
    const SvrFileItem* item = list.files._Dict().Find(keys[index]);
    if (!item) throw FormatError("Its list doesn't name \"" + std::string(keys[index]) + "\".");
    AssetInfo file = ParseAssetInfo(*item, package, keys[index]);
    // It would be unpacked over the archive that is being read.
    if (file.m_asset_name == m_asset.m_asset_name) throw FormatError("It has an entry of its own name.");
    // Judged by the copies that the constructor took. What is already on the device is neither
    // unpacked nor recorded again.
    file.m_is_local = InitAssetInfoStatus(file, m_shipped, m_downloaded, PathOf(file.m_asset_name), *m_digests);
    if (file.IsOnDevice()) continue;
    std::vector<uint8_t> entry = archive.Read(index, file.m_size);
    // Must come before the next line, which moves the entry's bytes away.
    if (IsZippedScript(file)) Stage(file.m_asset_name + FEATURE_ZIP, entry, staged);
    Stage(file.m_asset_name, ContentOf(std::move(entry), file), staged);
    wanted.push_back(std::move(file));
  }
  Stage(listName, list.Write(), staged);

  Files::Flush(staged);
  for (const AssetInfo& file : wanted) {
    if (IsZippedScript(file)) MoveIntoPlace(file.m_asset_name + FEATURE_ZIP);
    // The time is read after the rename, from the file under its final name.
    const int64_t time = StoredTime(MoveIntoPlace(file.m_asset_name));
    m_updates->Set(package, file.m_asset_key, {file.m_size, file.m_md5, time});
  }
  // Before the list counts, because zipped files without their items would be fetched again one by one. The others are
  // known by their digests, and the record is large.
  const auto isZipped = [](const AssetInfo& file) { return HasFeature(file.m_param, FEATURE_ZIP); };
  if (std::ranges::any_of(wanted, isZipped)) m_updates->Save(m_updatesPath);
  MoveIntoPlace(listName);
  // The store holds files under their names, never under their whole keys.
  for (const std::string& name : Files::ListFiles(m_folder)) {
    if (list.files._Dict().Contains(name)) Files::Delete(PathOf(name));
  }
  // The renames are changes of the folder, so it needs a flush of its own.
  Files::Flush({&m_folder, 1});
  result.list = std::move(list);
}

// What the store has of an entry.
std::vector<uint8_t> SaveJob::ContentOf(std::vector<uint8_t> entry, const AssetInfo& file) const {
  // The digest is that of the entry as it lies in the archive, so a zipped file is checked before
  // it is unzipped.
  if (!CheckDigest(file, GetMd5(entry))) throw FormatError("\"" + file.m_asset_key + "\" is damaged.");
  return HasFeature(file.m_param, FEATURE_ZIP) ? FirstFileOf(Archive(std::move(entry))) : entry;
}

// Writes a file under its temporary name.
void SaveJob::Stage(std::string_view name, Engine::FileContent content, std::vector<std::string>& staged) const {
  // Noted before the writing, so that a file which was only half written is deleted as well.
  staged.push_back(PathOf(name) + PERSIST_EXP);
  MakeRoomFor(staged.back());
  Files::Write(staged.back(), content);
}

std::string SaveJob::MoveIntoPlace(std::string_view name) const {
  const std::string path = PathOf(name);
  MakeRoomFor(path);
  Files::Move(path + PERSIST_EXP, path);
  return path;
}

}  // namespace Assets
