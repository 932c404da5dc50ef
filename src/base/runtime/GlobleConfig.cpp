/*
 * Builds the paths from which the fight loads its resources, by platform or export prefix. Those
 * that aren't empty end in a slash, so a file name can be appended directly.
 */
#include "base/runtime/GlobleConfig.h"

#include "engine/device/Application.h"
#include "engine/scene/FreshState.h"

using Engine::Application;
using Engine::Platform;

namespace MavoGame {

const std::string& GlobleConfig::GetFileServerPath() {
  struct State {
    std::string path;
  };
  std::string& path = Engine::FreshState<State>().path;
  // The finished text is never empty, as it holds at least the scheme, so it is built once; the
  // settings must be in place before the first call.
  if (path.empty()) path = "http://" + s_fileServerIP + ":" + s_fileServerPort + "/" + ExportDefine::m_prefix + "/";
  return path;
}

std::string GlobleConfig::GetStreamingPath() {
  const Application& application = Application::current;
  switch (application.platform) {
    case Platform::Desktop:
    case Platform::Editor:
      return "file://" + application.dataPath + "/StreamingAssets/" + ExportDefine::m_prefix + "/";
    case Platform::Ios:
      return "file://" + application.dataPath + "/Raw/iOS/";
    case Platform::Android:
      // No scheme is put in front here, unlike on the other platforms.
      return application.streamingAssetsPath + "/android/";
  }
  return "";
}

std::string GlobleConfig::GetPersistentPath() {
  const std::string path = GetPersistentPath_File();
  // An empty path stays empty, so that callers don't get a bare scheme that looks like a path.
  return path.empty() ? path : "file://" + path;
}

std::string GlobleConfig::GetPersistentPath_File() {
  const Application& application = Application::current;
  switch (application.platform) {
    case Platform::Desktop:
    case Platform::Editor:
      return application.dataPath + "/../AssetsResources/" + ExportDefine::m_prefix + "/";
    case Platform::Ios:
      return application.persistentDataPath + "/ios/";
    case Platform::Android:
      return application.persistentDataPath + "/android/";
  }
  return "";
}

}  // namespace MavoGame
