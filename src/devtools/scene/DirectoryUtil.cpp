#include "devtools/scene/DirectoryUtil.h"

#include <filesystem>

#include "base/runtime/Debuger.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/Programs.h"

void DirectoryUtil::OpenDirectory(const std::string& path) {
  if (path.empty()) return;
  if (!Engine::Files::FolderExists(path)) return Debuger::LogError("No Directory: " + path);
  shellPath = Engine::Application::current.streamingAssetsPath + "/sh/openDir.sh";
  // An absolute path begins with a slash, so no program can take it for an option or a URL.
  const bool isStarted =
      Engine::Files::Exists(shellPath) &&
      Engine::StartProgram("/bin/sh", {std::filesystem::absolute(shellPath), std::filesystem::absolute(path)});
  if (!isStarted) Debuger::LogError("The script " + shellPath + " could not be started.");
}
