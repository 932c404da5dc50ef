/*
 * Builds the paths of stored and shipped content and reads and writes the records there.
 * SetAssetPath has to run first, because the store's paths all begin with the root that it sets.
 * The path functions only join names, so names from a server have to pass CheckStoreNames before
 * they are used. Writing goes through MakeRoomFor, which clears the way for the file.
 */
#include "assets/update/StorePaths.h"

#include <filesystem>

#include "assets/files/AssetNames.h"
#include "assets/files/CFileUtil.h"
#include "core/account/UrlReplaceModel.h"
#include "core/files/GuardedFiles.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/Discard.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"

using Engine::Files;

namespace Assets {
namespace {

struct StorePathState {
  std::string m_asset_save_path;
};

}  // namespace

void SetAssetPath() {
  // "alpha_dev" and its like share the folder of "dev".
  const std::string environment = UrlReplaceModel::GetEnvName();
  std::string& root = Engine::FreshState<StorePathState>().m_asset_save_path;
  // Without an underscore find gives npos, and npos + 1 is 0, so "online" stays whole, while
  // "alpha_dev" becomes "dev".
  root = Engine::Application::current.persistentDataPath + "/AssetBundles/Android/" +
         environment.substr(environment.find('_') + 1) + "/";
  // This return protects the content: MakeRoomFor would take an existing root for a folder in the
  // place of a file and discard it. For a missing root, which ends with "/", the parent path is
  // the root itself, and so it gets created.
  if (Files::FolderExists(root)) return;
  Engine::Log::Info("create asset path=" + root);
  CFileUtil::FileAction([&] { MakeRoomFor(root); });
}

const std::string& StoreRoot() {
  return Engine::FreshState<StorePathState>().m_asset_save_path;
}

std::string ShippedFolder() {
  return Engine::Application::current.streamingAssetsPath + "/AssetSvr/Android/";
}

std::string StoreFolder(std::string_view package) {
  // The root already ends with "/", so the path has a double slash. The file system reads it as
  // one, but a comparison of texts doesn't.
  return (StoreRoot() + "/").append(package);
}

std::string StoreFile(std::string_view package, std::string_view name) {
  std::string path;
  path.reserve(StoreRoot().size() + package.size() + name.size() + 2);
  path.append(StoreRoot()).append("/").append(package).append("/").append(name);
  return path;
}

std::string ShippedFile(std::string_view package, std::string_view name) {
  return ShippedFolder().append(package).append("/").append(ShippedName(name));
}

void MakeRoomFor(const std::string& storeFile) {
  const std::filesystem::path folder = std::filesystem::path(storeFile).parent_path();
  // Climbs to the nearest existing folder and deletes files that stand where a folder has to be.
  // For "a/b/c" with a file at "a/b", that file goes and the climb ends at "a" if it is a folder.
  for (auto way = folder; way.has_relative_path() && !Files::FolderExists(way); way = way.parent_path()) {
    if (Files::Exists(way)) Files::Delete(way);
  }
  // A folder with the file's own name would keep the file from being written.
  if (Files::FolderExists(storeFile)) Engine::Discard(storeFile);
  Files::CreateFolder(folder);
}

std::string LoadRecord(const std::string& path) {
  constexpr int64_t kMostBytes = 64 << 20;
  // The shipped ones may lie in the app's archive.
  if (path.starts_with(ShippedFolder())) return CFileUtil::LoadDecryptString(path);
  return GuardedFiles::LoadKept(path, kMostBytes).value_or("");
}

bool SaveRecord(const std::string& path, std::string_view text) {
  // Nothing is written unless room could be made, for which 0 is the sign.
  return CFileUtil::FileAction([&] { MakeRoomFor(path); }) == 0 && CFileUtil::SaveDecryptString(text, path);
}

bool CheckStoreNames(std::string_view package, std::string_view name) {
  if (IsSafeName(package) && IsSafeName(name)) return true;
  Engine::Log::Error("[Download]\"" + std::string(name) + "\" of package \"" + std::string(package) +
                     "\" is refused: the store cannot hold such a name.");
  return false;
}

void CleanLocalAsset() {
  if (!Const::IS_RELEASE) return;
  CFileUtil::FileAction([] {
    for (const std::string& file : Files::ListFiles(StoreRoot())) CFileUtil::DeleteFile(StoreRoot() + file);
    for (const std::string& package : Files::ListFolders(StoreRoot())) {
      // The folder goes as a whole and is made anew. If one step throws, the packages after it are
      // not reached.
      Engine::Discard(StoreFolder(package));
      Files::CreateFolder(StoreFolder(package));
    }
  });
}

}  // namespace Assets
