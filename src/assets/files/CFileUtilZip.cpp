// The share of CFileUtil that works on archives and whole folders.
#include <algorithm>
#include <filesystem>

#include "assets/files/AssetNames.h"
#include "assets/files/CFileUtil.h"
#include "assets/update/StorePaths.h"
#include "core/files/CrashSink.h"
#include "core/settings/Const.h"
#include "engine/content/Archive.h"
#include "engine/content/ZipWriter.h"
#include "engine/device/Files.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"

using Engine::Archive;
using Engine::Files;

namespace {

// False when the work threw. Nothing is broadcast, not even for a full disk.
template <class Work>
bool TryUnzip(const Work& work) {
  // Only errors derived from std::exception are turned into false. What the work had written or
  // filled in before it threw stays as it is.
  try {
    work();
    return true;
  } catch (const std::exception& error) {
    if (Const::THROW_CATCHED_EXCEPTION) CrashSink::Current().AddException(error);
    return false;
  }
}

// An archive without files throws before `path` is touched, so an existing file there stays.
// TryUnzip turns that error into false for the callers.
void SaveFirstFile(Archive&& archive, const std::string& path) {
  if (archive.Names().empty()) throw Engine::FormatError("The archive for \"" + path + "\" holds no file.");
  Files::WriteSafely(path, archive.Read(0));
}

struct TreeFile {
  std::string path;
  std::string name;  // relative to the root, or bare
};

// For the relative path "a\b.txt" the name is "a/b.txt", or "b.txt" when flat. Flat names can
// therefore occur twice, when two folders hold a file of the same name.
std::vector<TreeFile> FilesOfTree(const std::string& root, bool isFlat) {
  std::vector<TreeFile> files;
  for (const std::string& relative : Files::ListFilesBelow(root)) {
    // Both separators count, and "/" is what is written.
    std::string name = relative;
    std::ranges::replace(name, '\\', '/');
    files.push_back(
        {std::filesystem::path(root) / relative, isFlat ? std::string(Assets::AfterLast(name, '/')) : name});
  }
  return files;
}

}  // namespace

CFileUtil::Bytes CFileUtil::CompressBytes(const Bytes& bytes) {
  // The name doesn't matter to UnCompressBytes and UnCompressFile, which take entry 0 whatever it
  // is called.
  const Engine::ZipEntry entries[] = {{"main.bytes", bytes}};
  return Engine::WriteZip(entries);
}

CFileUtil::Bytes CFileUtil::CompressBytesList(const Entries& bytes_dic) {
  std::vector<Engine::ZipEntry> entries;
  for (const auto& [name, bytes] : bytes_dic) entries.push_back({name, bytes});
  return Engine::WriteZip(entries);
}

std::optional<CFileUtil::Bytes> CFileUtil::UnCompressBytes(const Bytes& in_bytes) {
  std::optional<Bytes> content;
  TryUnzip([&] {
    Archive archive(in_bytes);
    // An archive without files gives nil here without an error, whereas SaveFirstFile throws for
    // it.
    if (!archive.Names().empty()) content = archive.Read(0);
  });
  return content;
}

bool CFileUtil::UnCompressBytes(const Bytes& in_bytes, Path full_name) {
  return TryUnzip([&] { SaveFirstFile(Archive(in_bytes), full_name); });
}

bool CFileUtil::UnCompressFile(Path raw_path, Path dest_path) {
  return TryUnzip([&] { SaveFirstFile(Archive(raw_path), dest_path); });
}

bool CFileUtil::UnCompressForceZip(Path raw_path, Text pkg_name, std::vector<std::string>& file_list) {
  // Cleared outside the guarded work, so that an archive that cannot be opened leaves an empty
  // list and not the keys of an earlier call.
  file_list.clear();
  return TryUnzip([&] {
    Archive archive(raw_path);
    for (size_t index = 0; index < archive.Names().size(); ++index) {
      const std::string_view key = Assets::AfterLast(archive.Names()[index], '/');
      const std::string_view name = Assets::NameOfKey(key);
      // The name comes out of the archive and becomes part of a path, so it is checked before the
      // write. One bad name ends the whole run, but the files written before it stay.
      if (!Assets::CheckStoreNames(pkg_name, name)) throw Engine::FormatError("The archive has an unusable name.");
      // The key is listed before its file is written. After a failure the last key can be that of
      // a file that was not saved.
      file_list.emplace_back(key);
      Files::WriteSafely(Assets::StoreFile(pkg_name, name) + Assets::PERSIST_EXP, archive.Read(index));
    }
  });
}

bool CFileUtil::UnCompressBytesList(const Bytes& in_bytes, Entries& out_bytes) {
  // After a failure the table holds the entries that were read up to then, and nothing from before
  // the call.
  out_bytes.Clear();
  return TryUnzip([&] {
    Archive archive(in_bytes);
    for (size_t index = 0; index < archive.Names().size(); ++index) {
      out_bytes.Add(archive.Names()[index], archive.Read(index));
    }
  });
}

void CFileUtil::CompressDirectory(Path sourceFilePath, Path destinationZipFilePath, Text exceptType, bool isFlat) {
  std::vector<Engine::ZipEntry> entries;
  for (const TreeFile& file : FilesOfTree(sourceFilePath, isFlat)) {
    // The text may stand anywhere in the path, the root folder included: ".meta" leaves out
    // "a.meta" and also "x.meta/b.txt".
    if (!exceptType.empty() && file.path.find(exceptType) != file.path.npos) continue;
    entries.push_back({file.name, Files::ReadBytes(file.path)});
  }
  // The archive is complete in memory before the destination is written. Errors are not caught
  // here and reach the caller.
  Files::WriteSafely(destinationZipFilePath, Engine::WriteZip(entries, {6, Engine::DateTime::LocalNow()}));
}

bool CFileUtil::CopyDirectory(Path sourceFilePath, Path destinationPath, Text exceptType, bool isFlatMode) {
  if (!Files::FolderExists(destinationPath)) return false;
  try {
    for (const TreeFile& file : FilesOfTree(sourceFilePath, isFlatMode)) {
      // Every string ends with an empty one, so without the first test an empty `exceptType` would
      // skip all files.
      if (!exceptType.empty() && file.path.ends_with(exceptType)) continue;
      // In flat mode a later file replaces an earlier one of the same name. Files copied before an
      // error stay.
      Files::WriteSafely(Files::PathInside(destinationPath, file.name), Files::ReadBytes(file.path));
    }
    return true;
  } catch (const Engine::Error&) {
    return false;
  }
}
