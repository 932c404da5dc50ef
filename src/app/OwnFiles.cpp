#include "app/OwnFiles.h"

#include <unistd.h>

#include <algorithm>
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

// The folder, and where its links lead: a part of it may lie on another disk. Scripts may have left more folders than
// can be looked at, and nested them deeper than the program may open at once, so the highest ones come first.
void AddWithLinks(Paths& paths, const std::string& folder) {
  constexpr size_t kMostFolders = 10'000;
  paths.push_back(folder);
  Paths folders = {folder};
  for (size_t i = 0; i < folders.size(); ++i) {
    std::error_code error;
    for (fs::directory_iterator entry(folders[i], error), end; !error && entry != end; entry.increment(error)) {
      std::error_code ignored;
      if (entry->is_symlink(ignored)) {
        paths.push_back(entry->path());
      } else if (entry->is_directory(ignored) && folders.size() < kMostFolders) {
        folders.push_back(entry->path());
      }
    }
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

// NVIDIA's driver writes its cache on the thread that draws. Mesa's cache must stay closed to scripts: it also holds
// code for the processor, which every program runs that draws without a graphics card. GlWindow has Mesa use files that
// are open by now.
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

// Everything in a folder but the closed ones, however deep they lie.
void AddAllBut(Paths& paths, const fs::path& folder, const Paths& closed) {
  std::error_code ignored;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder, ignored)) {
    const std::string path = entry.path();
    const auto isAround = [&](const std::string& other) { return other.starts_with(path + "/"); };
    // A link may lead into a closed folder, and where another one leads is in the list anyway.
    if (entry.is_symlink(ignored) || std::ranges::count(closed, path) > 0) continue;
    if (std::ranges::any_of(closed, isAround)) {
      AddAllBut(paths, path, closed);
    } else {
      paths.push_back(path);
    }
  }
}

// What the program reads, wherever it is installed, and what the libraries of window and sound read again later.
Paths ReadablePaths(const Options& options) {
  std::error_code ignored;
  // The user's home; the devices: what he types in other terminals, his camera and his microphone; and the processes,
  // whose memory tells scripts how to imitate objects of C++. Drivers and libraries may lie anywhere else.
  Paths closed = {"/dev", "/proc"};
  const fs::path home = fs::canonical(Setting("HOME"), ignored);
  if (home.has_relative_path()) closed.push_back(home);
  Paths paths = {"/dev/random",  "/dev/urandom",   "/dev/zero", "/proc/cpuinfo",
                 "/proc/driver", "/proc/self/net", "/proc/sys"};
  AddAllBut(paths, "/", closed);
  AddWithLinks(paths, options.content);
  paths.push_back(fs::weakly_canonical(options.content, ignored).parent_path() / "server");
  paths.push_back(Engine::RepositoryFolder() + "/server");
  for (const char* name : {".drirc", ".XCompose", ".config/ibus", ".config/pipewire", ".config/pulse"}) {
    paths.push_back(Setting("HOME") + "/" + name);
  }
  return paths;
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
  if (!Engine::AllowWritesOnlyIn(paths, ReadablePaths(options)))
    Engine::Log::Info("This system can't keep scripts in the data folder.");
}
