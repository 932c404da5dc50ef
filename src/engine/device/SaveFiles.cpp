#include "engine/device/SaveFiles.h"

#include <fcntl.h>
#include <stdlib.h>
#include <unistd.h>

#include <filesystem>
#include <map>
#include <mutex>
#include <set>
#include <string_view>

namespace Engine {
namespace {

constexpr std::string_view kSaveSuffix = ".XXXXXX";

// Six random letters and digits. A word or a date is somebody's own file: "config.json.backup", "config.json.240131".
bool HasSaveSuffix(std::string_view name) {
  if (name.size() < kSaveSuffix.size() || name[name.size() - kSaveSuffix.size()] != '.') return false;
  const std::string_view random = name.substr(name.size() - kSaveSuffix.size() + 1);
  const auto consistsOf = [&](std::string_view allowed) { return random.find_first_not_of(allowed) == random.npos; };
  constexpr std::string_view all = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
  return consistsOf(all) && !consistsOf(all.substr(0, 10)) && !consistsOf(all.substr(10, 26));
}

// A folder is listed once, before this run has saved into it, so nothing that is found belongs to a running save.
struct SaveLeftovers {
  std::mutex mutex;
  std::set<std::string> listedFolders;
  std::multimap<std::string, std::string> byTarget;
};

void RemoveSaveLeftovers(const std::string& path) {
  // Never freed: a save may come while the program ends.
  static SaveLeftovers& leftovers = *new SaveLeftovers;
  const std::scoped_lock lock(leftovers.mutex);
  const std::string folder = path.substr(0, path.rfind('/') + 1);
  if (leftovers.listedFolders.insert(folder).second) {
    std::error_code error;
    std::filesystem::directory_iterator entry(folder.empty() ? "." : folder, error);
    // Scripts may have left a million files here, and it isn't worth a second of each start to find a few more.
    constexpr int kMostEntries = 10'000;
    for (int i = 0; i < kMostEntries && !error && entry != std::filesystem::directory_iterator(); ++i) {
      const std::string name = folder + entry->path().filename().string();
      if (HasSaveSuffix(name)) leftovers.byTarget.emplace(name.substr(0, name.size() - kSaveSuffix.size()), name);
      entry.increment(error);
    }
  }
  while (const auto leftover = leftovers.byTarget.extract(path)) unlink(leftover.mapped().c_str());
}

}  // namespace

int CreateSaveFile(const std::string& path, std::string& name) {
  RemoveSaveLeftovers(path);
  while (true) {
    name = path + std::string(kSaveSuffix);
    const int file = mkostemp(name.data(), O_CLOEXEC);
    if (file < 0 || HasSaveSuffix(name)) return file;
    // The random suffix looks like a word, so no later run would clean it up.
    close(file);
    unlink(name.c_str());
  }
}

}  // namespace Engine
