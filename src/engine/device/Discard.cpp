/*
 * Replaces a slow deletion with a rename where it can. Discard moves a folder into a common one,
 * which DeleteDiscarded then has a worker delete whole. What cannot be moved is deleted on the
 * calling thread.
 */
#include "engine/device/Discard.h"

#include <atomic>
#include <filesystem>
#include <mutex>
#include <system_error>

#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Files.h"
#include "engine/device/Work.h"

namespace Engine {
namespace {

std::string FolderOfDiscarded() {
  return Application::current.persistentDataPath + "/discarded";
}

}  // namespace

void Discard(const std::string& path) {
  // Counting up from the clock gives each folder of a run its own name, and one that leftovers of
  // an earlier run are unlikely to have.
  static std::atomic<int64_t> name = Clock::UtcMilliseconds();
  if (Files::FolderExists(path)) {
    const std::string folder = FolderOfDiscarded();
    std::error_code error;
    // A failure here needs no check, because the rename sets the error anew and fails without the
    // folder.
    std::filesystem::create_directory(folder, error);
    std::filesystem::rename(path, folder + "/" + std::to_string(name++), error);
    if (!error) return DeleteDiscarded();
  }
  Files::Delete(path);  // a file, or a folder on another disk
}

void DeleteDiscarded() {
  RunOnWorker([folder = FolderOfDiscarded()] {
    static std::mutex deleting;  // whoever has it also deletes what comes meanwhile
    if (const std::unique_lock lock(deleting, std::try_to_lock); lock) Files::Delete(folder);
  });
}

}  // namespace Engine
