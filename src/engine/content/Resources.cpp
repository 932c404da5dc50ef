/*
 * Serves assets from a plain folder through one AssetStore, which is made when it is first asked
 * for. Folder, store and file stamps share one state, reached through BuiltIn. The store's read
 * function notes each file's stamp, and RenewResources later compares these stamps with the files
 * on disk to tell the store which ones changed.
 */
#include "engine/content/Resources.h"

#include <algorithm>
#include <filesystem>
#include <unordered_map>

#include "engine/content/AssetStore.h"
#include "engine/content/LoadControl.h"
#include "engine/content/RenewResources.h"
#include "engine/device/Files.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

// What tells two versions of a file apart.
struct FileStamp {
  std::filesystem::file_time_type written;
  uintmax_t size = 0;
  bool operator==(const FileStamp&) const = default;
};

struct ResourceState {
  std::string folder;
  std::unique_ptr<AssetStore> store;
  std::unordered_map<std::string, FileStamp> read;  // by path; as each file was when it was read last
};
ResourceState& BuiltIn() {
  return FreshState<ResourceState>();
}

std::vector<std::string> FilesBelow(const std::filesystem::path& folder) {
  std::vector<std::string> files;
  if (!std::filesystem::is_directory(folder)) return files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) files.push_back(entry.path().lexically_relative(folder).generic_string());
  }
  // The file system gives files in no certain order; sorting makes the list the same each time.
  std::ranges::sort(files);
  return files;
}

FileStamp StampOf(const std::string& file) {
  const std::string path = BuiltIn().folder + "/" + file;
  std::error_code missing;
  // With an error code the calls don't throw for a missing file. They return values that differ
  // from the stamp of a real file, so a file that has gone counts as changed.
  return {std::filesystem::last_write_time(path, missing), std::filesystem::file_size(path, missing)};
}

}  // namespace

void Resources::SetFolder(const std::string& folder) {
  BuiltIn().folder = folder;
  // The store lists the files of the old folder, so it goes, and the next call of Store makes one
  // for the new folder.
  BuiltIn().store.reset();
  BuiltIn().read.clear();
}

void RenewResources() {
  if (!BuiltIn().store) return;
  BuiltIn().store->Renew(FilesBelow(BuiltIn().folder), [](const std::string& file) {
    const auto stamp = BuiltIn().read.find(file);
    // A file that was never read has no stamp and isn't reported as changed.
    return stamp != BuiltIn().read.end() && stamp->second != StampOf(file);
  });
}

AssetStore& Resources::Store() {
  if (!BuiltIn().store) {
    std::vector<std::string> files = FilesBelow(BuiltIn().folder);
    const auto read = [](size_t place) {
      const std::string& file = BuiltIn().store->Files()[place];
      // The stamp is taken before the bytes: if the file changes in between, the old stamp remains
      // and the next renewal sees a difference.
      BuiltIn().read[file] = StampOf(file);
      return Files::ReadBytes(BuiltIn().folder + "/" + file);
    };
    BuiltIn().store = std::make_unique<AssetStore>(std::move(files), AssetStore::Names::Paths, read);
  }
  return *BuiltIn().store;
}

Asset* Resources::Load(std::string_view path, const ClassInfo& wanted) {
  return Guarded<Asset*>(nullptr, [&] { return Store().Load(path, wanted); });
}

std::shared_ptr<LoadRequest> Resources::LoadLater(std::string_view path, const ClassInfo& wanted) {
  // The path is copied because the caller's text may be gone by the time of loading. `wanted` is
  // kept by reference and must outlive the request.
  return LoadRequest::Begin(
      path, [path = std::string(path), &wanted] { return std::vector<Asset*>{Store().Load(path, wanted)}; });
}

std::vector<Asset*> Resources::LoadAll(std::string_view folder, const ClassInfo& wanted) {
  return Guarded(std::vector<Asset*>(), [&] { return Store().LoadAll(wanted, folder); });
}

void Resources::Unload(Asset* asset) {
  if (!asset) return;
  // The name has to be noted first, as it goes with the asset.
  LoadControl::NoteUnloaded(asset->Name());
  DestroyNow(asset);
}

void Resources::UnloadUnused() {}
void Resources::ReclaimMemory() {}

}  // namespace Engine
