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
#include "engine/device/WriteLimit.h"
#include "engine/values/Error.h"

namespace fs = std::filesystem;

namespace {

using Paths = std::vector<std::string>;

// A player may have moved a part of the data to another disk.
void AddData(Paths& paths, const std::string& folder) {
  paths.push_back(folder);
  std::error_code ignored;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder, ignored)) {
    if (entry.is_symlink(ignored)) paths.push_back(entry.path());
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
  const auto setting = [](const char* name) -> std::string {
    const char* const value = std::getenv(name);
    return value ? value : "";
  };
  const std::string home = setting("HOME"), caches = setting("XDG_CACHE_HOME");
  paths.push_back(setting("__GL_SHADER_DISK_CACHE_PATH"));
  paths.push_back((caches.empty() ? home + "/.cache" : caches) + "/nvidia");
  paths.push_back(home + "/.nv");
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

}  // namespace

void KeepToOwnFiles(const Options& options) {
  Engine::StartProgramsFreely();
  Paths paths = {"/dev/null"};
  AddData(paths, options.data);
  AddOpenDevices(paths);
  AddDriverCache(paths);
  AddNamedFile(paths, options.log);
  AddNamedFile(paths, options.screenshot);
  if (!Engine::AllowWritesOnlyIn(paths)) Engine::Log::Info("This system can't keep scripts in the data folder.");
}
