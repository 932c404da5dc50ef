#include "app/RunLog.h"

#include <cstdio>
#include <filesystem>
#include <memory>
#include <set>

#include "engine/device/ContentMistakes.h"
#include "engine/device/Files.h"
#include "engine/device/LogControl.h"
#include "engine/values/Error.h"

using Engine::Files;
using Engine::FileWriter;
using Engine::LogLine;
using Engine::LogType;

namespace {

constexpr size_t kLongestLog = 32 << 20;

// Decides what the terminal shows. A mistake that comes back with every frame, or with every row, is shown once.
class TerminalFilter {
 public:
  bool Takes(const LogLine& line) {
    if (line.type == LogType::Exception || line.type == LogType::Assert) return true;
    if (line.source != Engine::kContentMistake) return false;
    if (m_shown.size() == kMostRemembered) m_shown.clear();
    return m_shown.insert(line.text).second;
  }

 private:
  static constexpr size_t kMostRemembered = 1000;

  std::set<std::string> m_shown;
};

class LogFile {
 public:
  explicit LogFile(const std::string& path) : m_path(path), m_isRegular(!Files::Exists(path) || IsRegular()) {
    if (m_isRegular) {
      if (Files::Exists(path)) Files::Move(path, path + ".1");
      HideFromOthers(path + ".1");
      Files::WriteSafely(path, "", Engine::FileReaders::OwnerOnly);  // the writer below keeps its permissions
    }
    m_writer = std::make_unique<FileWriter>(path, m_isRegular ? FileWriter::Start::Empty : FileWriter::Start::AtEnd);
  }

  void Write(const std::string& text) {
    if (m_isRegular && m_size + text.size() > kLongestLog) DropOlderHalf();
    m_writer->Write(text);
    m_size += text.size();
  }

 private:
  // Others are devices, pipes and links. A link such as /dev/stderr isn't ours to move, whatever it leads to.
  bool IsRegular() const { return std::filesystem::is_regular_file(std::filesystem::symlink_status(m_path)); }

  // Earlier versions of the program wrote a log for everybody to read.
  static void HideFromOthers(const std::string& path) {
    using std::filesystem::perms;
    std::error_code ignored;  // there is none, or the file system keeps no permissions
    std::filesystem::permissions(path, perms::owner_read | perms::owner_write, ignored);
  }

  void DropOlderHalf() {
    std::string log = Files::ReadText(m_path);
    log.erase(0, log.find('\n', log.size() / 2) + 1);
    log.insert(0, "(The older half of this log was dropped.)\n");
    m_writer = std::make_unique<FileWriter>(m_path);
    m_writer->Write(log);
    m_size = log.size();
  }

  std::string m_path;
  bool m_isRegular;
  std::unique_ptr<FileWriter> m_writer;
  size_t m_size = 0;
};

}  // namespace

void RunLog::WriteTo(const std::string& path) {
  Engine::LogControl::SetOutput(
      [file = std::make_shared<LogFile>(path), filter = TerminalFilter()](const LogLine& line) mutable {
        const std::string text = Engine::LogControl::Format(line);
        if (filter.Takes(line)) std::fwrite(text.data(), 1, text.size(), stderr);
        try {
          file->Write(text);
        } catch (const Engine::Error&) {
          // The disk is full, which the game itself tells the player.
        }
      });
}
