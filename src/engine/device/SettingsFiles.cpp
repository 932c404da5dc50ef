/*
 * Replaces small files at once and lets a worker keep a flushed copy of each. FileAt finds the
 * SettingsFile of a path, which holds a text until the disk has taken it and then passes it to its
 * Copier. A refused text stays in m_refused, where Read finds it, and SaveRefused tries again when
 * the pause is over. Finish ignores the pauses and writes waiting copies on the calling thread.
 */
#include "engine/device/SettingsFiles.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/device/SaveFiles.h"
#include "engine/device/Work.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

std::string CopyOf(const std::string& path) {
  return path + ".copy";
}

// Writes the flushed copy of one file. Of the texts that come while the disk is busy, only the last one is written.
class Copier : public std::enable_shared_from_this<Copier> {
 public:
  explicit Copier(const std::string& path) : m_path(CopyOf(path)) {}

  void Write(const std::string& text) {
    {
      const std::lock_guard lock(m_mutex);
      m_next = text;
      // A job that is already queued will take the newer text, so a second one isn't needed.
      if (std::exchange(m_isQueued, true)) return;
    }
    // The job shares ownership, so the Copier outlives a SettingsFile that is deleted meanwhile.
    RunOnWorker([self = shared_from_this()] { self->WriteNext(); });
  }

  void WriteNext() {
    // Locked before the text is taken. Otherwise a thread with an older text could be overtaken
    // and write it last.
    const std::lock_guard writing(m_writing);
    const std::optional<std::string> text = TakeNext();
    if (!text) return;
    try {
      Files::WriteSafely(m_path, *text, FileReaders::OwnerOnly);
    } catch (const Error& error) {
      Log::Warning("The flushed copy of a file was not stored: " + error.Message());
    }
  }

  void Delete() {
    // Drops the waiting text first, then waits for a write under way, which would otherwise create
    // the file again after its deletion.
    TakeNext();
    const std::lock_guard writing(m_writing);
    Files::Delete(m_path);
  }

 private:
  std::optional<std::string> TakeNext() {
    const std::lock_guard lock(m_mutex);
    m_isQueued = false;
    return std::exchange(m_next, std::nullopt);
  }

  const std::string m_path;
  std::mutex m_writing;  // held as long as the disk takes, so that two texts keep their order
  std::mutex m_mutex;
  std::optional<std::string> m_next;
  bool m_isQueued = false;
};

class SettingsFile {
 public:
  explicit SettingsFile(const std::string& path) : m_path(path), m_copier(std::make_shared<Copier>(path)) {}

  void Save(const std::string& text) {
    const bool isWaiting = m_refused.has_value();
    // Stored before the attempt, so the text is kept if Try throws. While an earlier text waits,
    // the new one just replaces it and leaves the next attempt to SaveRefused.
    m_refused = text;
    if (!isWaiting) Try();
  }

  void TryAgain() {
    try {
      Try();
    } catch (const Error&) {
      // The first attempt told of it.
    }
  }

  bool IsDue() const { return m_refused && Clock::AwakeTime() >= m_nextTry; }
  const std::optional<std::string>& Refused() const { return m_refused; }
  Copier& Copy() { return *m_copier; }

 private:
  void Try() {
    constexpr double kFirstPause = 1, kLongestPause = 60;
    // Set before anything below can throw. The pauses in a row of failures are 1, 2, 4, 8, 16, 32
    // and then 60 seconds; a success sets m_pause back to 0.
    m_pause = std::clamp(2 * m_pause, kFirstPause, kLongestPause);
    m_nextTry = Clock::AwakeTime() + m_pause;
    Files::CreateFolder(std::filesystem::path(m_path).parent_path());
    ReplaceFile(m_path, *m_refused, FileReaders::OwnerOnly, false);
    m_copier->Write(*m_refused);
    m_refused.reset();
    m_pause = 0;
  }

  const std::string m_path;
  const std::shared_ptr<Copier> m_copier;
  std::optional<std::string> m_refused;  // what isn't on the disk yet
  double m_pause = 0, m_nextTry = 0;     // in seconds
};

struct SavedFiles {
  std::map<std::string, SettingsFile> byPath;
};
SettingsFile& FileAt(const std::string& path) {
  return FreshState<SavedFiles>().byPath.try_emplace(path, path).first->second;
}

}  // namespace

void SettingsFiles::Save(const std::string& path, const std::string& text, int64_t mostBytes) {
  if (std::cmp_greater(text.size(), mostBytes)) {
    throw InputOutputError(path + " would have " + std::to_string(text.size()) +
                           " bytes, and the next start reads only " + std::to_string(mostBytes) +
                           ". The last changes are not stored.");
  }
  FileAt(path).Save(text);
}

std::optional<std::string> SettingsFiles::Read(const std::string& path, int64_t mostBytes) {
  const std::optional<std::string>& refused = FileAt(path).Refused();
  return refused ? refused : KeptFiles::Read(path, mostBytes);
}

std::optional<std::string> SettingsFiles::ReadCopy(const std::string& path, int64_t mostBytes) {
  return KeptFiles::Read(CopyOf(path), mostBytes);
}

void SettingsFiles::Delete(const std::string& path) {
  // The copy goes first, while its Copier is still at hand. Erasing the entry then drops a refused
  // text, which a later attempt would write back.
  FileAt(path).Copy().Delete();
  FreshState<SavedFiles>().byPath.erase(path);
  Files::Delete(path);
}

void SettingsFiles::SaveRefused() {
  for (auto& [path, file] : FreshState<SavedFiles>().byPath) {
    if (file.IsDue()) file.TryAgain();
  }
}

void SettingsFiles::Finish() {
  for (auto& [path, file] : FreshState<SavedFiles>().byPath) {
    if (file.Refused()) file.TryAgain();
    if (file.Refused()) Log::Error("The disk has refused the last changes, and they are lost: " + path);
    // Also waits for a worker that is just writing this copy, since both take m_writing.
    file.Copy().WriteNext();
  }
}

}  // namespace Engine
