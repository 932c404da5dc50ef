/*
 * Keeps undelivered reports in a text file, one to a line, so that they outlast the program. An
 * index in memory holds the place, length and hash of each, which lets RemoveLine blank a report
 * in place without reading or rewriting the whole file. The index is trusted only while the path
 * and the file's size match; otherwise UpdatedIndex reads the file again. The appender's
 * configuration is kept in a second file.
 */
#include "telemetry/Log4NetFileManager.h"

#include <algorithm>
#include <deque>
#include <fstream>
#include <functional>
#include <mutex>

#include "core/files/GuardedFiles.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/KeptFiles.h"
#include "engine/device/Log.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

using Engine::Files;

namespace {

// Re-entrant: the handler of a full disk may cause another report.
std::recursive_timed_mutex mutex;

// Waits three seconds at most, so callers must check whether they got the lock. WriteLine and
// RemoveLine then do nothing, and GetCachedLog returns no list.
std::unique_lock<std::recursive_timed_mutex> Lock() {
  return std::unique_lock(mutex, std::chrono::seconds(3));
}

std::string PathOf(const char* name) {
  return Engine::Application::current.persistentDataPath + "/" + name;
}
std::string CachePath() {
  return PathOf("log4net.txt");
}
std::string ConfigPath() {
  return PathOf("log4net_config.txt");
}

// ---- The reports' places in their file ----

constexpr size_t kMostReports = 1000;
constexpr int64_t kMostBytes = 4 << 20;

struct Report {
  int64_t offset;
  size_t length;
  size_t hash;

  Report(int64_t offset, std::string_view text)
      : offset(offset), length(text.size()), hash(std::hash<std::string_view>()(text)) {}
  // The offset is left out on purpose: a report is looked for by its text, wherever it stands.
  bool Is(const Report& other) const { return hash == other.hash && length == other.length; }
};

struct Index {
  std::string path;
  int64_t size = 0;  // of the file, as it was left; any other size means that somebody else has changed it
  std::deque<Report> reports;
};

Index& TheIndex() {
  static Index index;
  return index;
}

std::string ReadReports(const std::string& path) {
  return Engine::KeptFiles::ReadLog(path, 2 * kMostBytes).value_or("");
}

Index& UpdatedIndex() {
  Index& index = TheIndex();
  const std::string path = CachePath();
  const int64_t size = Files::FindSize(path).value_or(0);
  // RemoveLine leaves the size as it is until the last report goes, so its changes don't cause the
  // file to be read again.
  if (index.path == path && index.size == size) return index;
  index = {path, size, {}};
  if (size == 0) return index;
  const std::string content = ReadReports(path);
  // With size 0 the index can't match a file that still has bytes, so the next call tries to read
  // it again.
  if (content.empty()) index.size = 0;
  for (const std::string_view line : Engine::Split(content, "\n")) {
    // Empty lines are what RemoveLine leaves behind. The offset is the distance of the view from
    // the start of the content.
    if (!line.empty()) index.reports.emplace_back(line.data() - content.data(), line);
  }
  return index;
}

// Keeps the newest three quarters of what is allowed, so that this isn't due again with the next report.
void MakeRoom(Index& index) {
  const std::string content = Files::ReadText(index.path);
  size_t first = index.reports.size();
  int64_t bytes = 0;
  // Counts back from the newest report until 750 are kept or the next would pass 3 MiB. Of 1000
  // short reports, first ends at 250 and the oldest 250 are dropped. The extra byte is the line
  // break.
  while (first > 0 && index.reports.size() - first < kMostReports * 3 / 4) {
    bytes += static_cast<int64_t>(index.reports[first - 1].length) + 1;
    if (bytes > kMostBytes * 3 / 4) break;
    --first;
  }
  std::string kept;
  for (size_t i = first; i < index.reports.size(); ++i) {
    // Copying report by report also leaves out the blank lines, so a file made large by removed
    // reports shrinks even if none is dropped.
    kept.append(content, index.reports[i].offset, index.reports[i].length).append("\n");
  }
  Files::WriteSafely(index.path, kept);
  // The offsets no longer hold. An empty path makes the next UpdatedIndex read the new file.
  index = {};
  if (first > 0)
    Engine::Log::Warning(std::to_string(first) + " undelivered exception reports were dropped, the oldest.");
}

}  // namespace

// The text must hold no line break, or a later reading would take its parts for separate reports.
void Log4NetFileManager::WriteLine(std::string_view text) {
  const auto lock = Lock();
  if (!lock) return;
  int64_t offset = 0;
  GuardedFiles::FileAction([&] {
    const auto length = static_cast<int64_t>(text.size());
    Index& index = UpdatedIndex();
    // In an empty file there is nothing to make room from, so even an overlong report is let
    // through.
    const bool isTooLong = index.size > 0 && index.size + length > kMostBytes;
    if (isTooLong || index.reports.size() >= kMostReports) MakeRoom(index);
    offset = UpdatedIndex().size;
  });
  if (GuardedFiles::AppendFile(CachePath(), text) != 0) return;
  Index& index = TheIndex();
  index.reports.emplace_back(offset, text);
  // The added 1 is the line break after the text. If the file turns out to have another size, the
  // next UpdatedIndex reads it again.
  index.size = offset + static_cast<int64_t>(text.size()) + 1;
}

void Log4NetFileManager::RemoveLine(std::string_view text) {
  const auto lock = Lock();
  if (!lock) return;
  if (!Files::Exists(CachePath())) throw Engine::InputOutputError("There is no file of undelivered reports");
  Index& index = UpdatedIndex();
  const Report delivered(0, text);
  std::fstream file(index.path, std::ios::in | std::ios::out | std::ios::binary);
  std::erase_if(index.reports, [&](const Report& report) {
    if (!report.Is(delivered)) return false;
    file.seekp(report.offset);
    // Overwriting with as many line breaks keeps the offsets of the other reports valid. A text
    // that was written twice is removed at both places.
    file << std::string(report.length, '\n');
    return true;
  });
  file.close();
  if (!file) throw Engine::InputOutputError("The file of undelivered reports can't be written");
  // Once no report is left, the blank lines are dropped by emptying the file, and the size is set
  // to match.
  if (!index.reports.empty()) return;
  Files::Write(index.path, "");
  index.size = 0;
}

std::optional<std::vector<std::string>> Log4NetFileManager::GetCachedLog() {
  const auto lock = Lock();
  // No list means no lock or no file, while a file without reports gives an empty list.
  if (!lock || !Files::Exists(CachePath())) return {};
  std::string content;
  GuardedFiles::FileAction([&] { content = ReadReports(CachePath()); });
  std::vector<std::string> reports;
  for (const std::string_view line : Engine::Split(content, "\n")) {
    if (!line.empty() && reports.size() < kMostReports) reports.emplace_back(line);
  }
  return reports;
}

JSONObject Log4NetFileManager::GetLog4netConfig() {
  const std::string text = GuardedFiles::LoadKept(ConfigPath()).value_or("");
  // A missing file and a blank one give the same null object.
  return Engine::Trim(text).empty() ? JSONObject(nullptr) : JSONObject(text);
}

void Log4NetFileManager::SaveLog4netConfig(std::string_view text) {
  GuardedFiles::SaveFile(ConfigPath(), text);
}
