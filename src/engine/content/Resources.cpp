#include "engine/content/Resources.h"

#include <algorithm>
#include <filesystem>

#include "engine/content/AssetStore.h"
#include "engine/content/LoadControl.h"
#include "engine/device/Files.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

struct ResourceState {
  std::string folder;
  std::unique_ptr<AssetStore> store;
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
  std::ranges::sort(files);
  return files;
}

}  // namespace

void Resources::SetFolder(const std::string& folder) {
  BuiltIn().folder = folder;
  BuiltIn().store.reset();
}

AssetStore& Resources::Store() {
  if (!BuiltIn().store) {
    std::vector<std::string> files = FilesBelow(BuiltIn().folder);
    const auto read = [](size_t file) {
      return Files::ReadBytes(BuiltIn().folder + "/" + BuiltIn().store->Files()[file]);
    };
    BuiltIn().store = std::make_unique<AssetStore>(std::move(files), AssetStore::Names::Paths, read);
  }
  return *BuiltIn().store;
}

Asset* Resources::Load(std::string_view path, const ClassInfo& wanted) {
  return Guarded<Asset*>(nullptr, [&] { return Store().Load(path, wanted); });
}

std::shared_ptr<LoadRequest> Resources::LoadLater(std::string_view path, const ClassInfo& wanted) {
  return LoadRequest::Begin(
      path, [path = std::string(path), &wanted] { return std::vector<Asset*>{Store().Load(path, wanted)}; });
}

std::vector<Asset*> Resources::LoadAll(std::string_view folder, const ClassInfo& wanted) {
  return Guarded(std::vector<Asset*>(), [&] { return Store().LoadAll(wanted, folder); });
}

void Resources::Unload(Asset* asset) {
  if (!asset) return;
  LoadControl::NoteUnloaded(asset->Name());
  DestroyNow(asset);
}

void Resources::UnloadUnused() {}
void Resources::ReclaimMemory() {}

}  // namespace Engine
