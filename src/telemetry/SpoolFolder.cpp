#include "telemetry/SpoolFolder.h"

#include "engine/device/Application.h"
#include "engine/device/Files.h"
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
    if (!Files::Exists(path) && !Files::Exists(FinishedPath(path))) return path;
  }
}

std::string SpoolFolder::FinishedPath(const std::string& unfinished) const {
  return unfinished.substr(0, unfinished.size() - m_unfinishedEnding.size()) + std::string(kFinishedEnding);
}

std::vector<std::string> SpoolFolder::List(std::string_view ending) const {
  std::vector<std::string> paths = Files::ListFiles(Path(), ending);
  for (std::string& path : paths) path.insert(0, Path() + "/");
  return paths;
}
