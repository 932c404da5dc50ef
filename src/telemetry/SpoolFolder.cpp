/*
 * Names the files in which reports wait on the device, lists them and keeps their number bounded.
 * A file begins under NameNew's path and is meant to end under the one that FinishedPath derives
 * from it. Both lists go through List, which first checks whether the folder is overfull.
 */
#include "telemetry/SpoolFolder.h"

#include <filesystem>

#include "engine/device/Application.h"
#include "engine/device/Discard.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/values/DateTime.h"

using Engine::Files;

std::string SpoolFolder::Path() const {
  return Engine::Application::current.persistentDataPath + "/" + std::string(m_name);
}

bool SpoolFolder::Exists() const {
  return Files::FolderExists(Path());
}

std::string SpoolFolder::NameNew(int64_t time) const {
  if (time < 0) time = Engine::DateTime::LocalNow().Ticks();
  // The clock may have been set back, or stand still between two files.
  for (;; ++time) {
    const std::string path = Path() + "/log_" + std::to_string(time) + std::string(m_unfinishedEnding);
    // The finished name must be free too, or two files could end under the same one.
    if (!Files::Exists(path) && !Files::Exists(FinishedPath(path))) return path;
  }
}

std::string SpoolFolder::FinishedPath(const std::string& unfinished) const {
  // Cuts by length without comparing, so the path must carry the unfinished ending.
  return unfinished.substr(0, unfinished.size() - m_unfinishedEnding.size()) + std::string(kFinishedEnding);
}

bool SpoolFolder::IsCrowded() const {
  constexpr int kMostEntries = 1000;
  std::error_code error;
  std::filesystem::directory_iterator entry(Path(), error);
  for (int count = 0; !error && entry != std::filesystem::directory_iterator(); entry.increment(error)) {
    // Stops at entry 1001. A folder that can't be read counts as not crowded.
    if (++count > kMostEntries) return true;
  }
  return false;
}

std::vector<std::string> SpoolFolder::List(std::string_view ending) const {
  if (IsCrowded()) {
    Engine::Log::Warning("The game has never written so many logs, so they are deleted: " + Path());
    // Takes finished and unfinished files alike, whichever list was asked for.
    Engine::Discard(Path());
    Files::CreateFolder(Path());
    return {};
  }
  std::vector<std::string> paths = Files::ListFiles(Path(), ending);
  for (std::string& path : paths) path.insert(0, Path() + "/");
  return paths;
}
