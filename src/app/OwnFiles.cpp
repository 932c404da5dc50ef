#include "app/OwnFiles.h"

#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "app/Options.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/device/Programs.h"
#include "engine/device/RepositoryFolder.h"
#include "engine/device/WriteLimit.h"
#include "engine/values/Error.h"

namespace fs = std::filesystem;

namespace {

using Paths = std::vector<std::string>;

std::string Setting(const char* name) {
  const char* const value = std::getenv(name);
  return value ? value : "";
}

std::string CacheFolder() {
  const std::string caches = Setting("XDG_CACHE_HOME");
  return caches.empty() ? Setting("HOME") + "/.cache" : caches;
}

// The folder, and where its links lead: a part of it may lie on another disk.
void AddWithLinks(Paths& paths, const std::string& folder) {
  paths.push_back(folder);
  std::error_code error;
  fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
  for (; !error && entry != fs::recursive_directory_iterator(); entry.increment(error)) {
    std::error_code ignored;
    if (entry->is_symlink(ignored)) paths.push_back(entry->path());
  }
}

// Those of the graphics and the sound: some drivers open them again and again.
void AddOpenDevices(Paths& paths) {
  std::error_code ignored;
  for (const fs::directory_entry& entry : fs::directory_iterator("/proc/self/fd", ignored)) {
    const std::string device = fs::read_symlink(entry.path(), ignored);
    const bool isTerminal = isatty(std::atoi(entry.path().filename().c_str()));
    if (device.starts_with("/dev/") && fs::is_character_file(device, ignored) && !isTerminal) paths.push_back(device);
  }
}

// NVIDIA's driver writes its cache on the thread that draws. Mesa has threads of its own for that. Its cache must stay
// closed to scripts: it also holds code for the processor, which every program runs that draws without a graphics card.
// What a thread can't store that Mesa starts later is stored in one of the next runs.
void AddDriverCache(Paths& paths) {
  paths.push_back(Setting("__GL_SHADER_DISK_CACHE_PATH"));
  paths.push_back(CacheFolder() + "/nvidia");
  paths.push_back(Setting("HOME") + "/.nv");
}

// Only an existing file can be written from here on, since none can be made beside it.
void AddNamedFile(Paths& paths, const std::string& path) {
  if (path.empty() || path == "-") return;
  try {
    Engine::FileWriter(path, Engine::FileWriter::Start::AtEnd);
    paths.push_back(path);
  } catch (const Engine::Error&) {
    // Whoever writes it reports that.
  }
}

// Everything but the user's home. Drivers and libraries may lie anywhere else.
Paths OutsideOfHome() {
  Paths paths;
  std::error_code ignored;
  for (fs::path way = fs::canonical(Setting("HOME"), ignored); way.has_relative_path(); way = way.parent_path()) {
    for (const fs::directory_entry& entry : fs::directory_iterator(way.parent_path(), ignored)) {
      // A link may lead to the home, and where another one leads is in the list anyway.
      if (entry.path() != way && !entry.is_symlink(ignored)) paths.push_back(entry.path());
    }
  }
  return paths;
}

// What the program reads, wherever it is installed, and what the libraries of window and sound read again later.
void AddReadable(Paths& paths, const Options& options) {
  AddWithLinks(paths, options.content);
  std::error_code ignored;
  paths.push_back(fs::weakly_canonical(options.content, ignored).parent_path() / "server");
  paths.push_back(Engine::RepositoryFolder() + "/server");
  for (const char* name : {".drirc", ".XCompose", ".config/ibus", ".config/pipewire", ".config/pulse"}) {
    paths.push_back(Setting("HOME") + "/" + name);
  }
  paths.push_back(Setting("MESA_SHADER_CACHE_DIR"));
  for (const char* name : {"/mesa_shader_cache", "/mesa_shader_cache_db"}) paths.push_back(CacheFolder() + name);
}

}  // namespace

void KeepToOwnFiles(const Options& options) {
  Engine::StartProgramsFreely();
  Paths paths = {"/dev/null"};
  AddWithLinks(paths, options.data);
  AddOpenDevices(paths);
  AddDriverCache(paths);
  AddNamedFile(paths, options.log);
  AddNamedFile(paths, options.screenshot);
  Paths readable = OutsideOfHome();
  if (!readable.empty()) AddReadable(readable, options);  // otherwise there is no home to close
  if (!Engine::AllowWritesOnlyIn(paths, readable))
    Engine::Log::Info("This system can't keep scripts in the data folder.");
}
