/*
 * Builds the game's folder paths and the archive's URL from the paths that the engine reports.
 * Each ends with "/", so that a file name can follow directly. The two protocol folders pass
 * through WithFolder, which makes them on demand.
 */
#include "core/device/DevicePaths.h"

#include "base/runtime/Debuger.h"
#include "core/files/GuardedFiles.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"

using Engine::Application;

namespace {

// Returns the path unchanged, whether or not the folder had to be made.
std::string WithFolder(const std::string& path) {
  if (!Engine::Files::FolderExists(path)) GuardedFiles::CreateDirectory(path);
  return path;
}

}  // namespace

std::string GetPersistentDataPath() {
  return Application::current.persistentDataPath + "/";
}

std::string GetStreamingAssetsPath() {
  return Application::current.streamingAssetsPath + "/";
}

std::string GetProtocolPath() {
  return WithFolder(GetPersistentDataPath() + "Protocol/");
}

std::string GetProtocolDataPath() {
  return WithFolder(GetPersistentDataPath() + "ProtocolData/");
}

std::string GetAssetPath() {
  const std::string path = "jar:file://" + Application::current.dataPath + "!/assets/";
  // Logged twice, because the readers of these logs expect that.
  for (int i = 0; i < 2; ++i) Debuger::LogError("GetAssetPath " + path);
  return path;
}
