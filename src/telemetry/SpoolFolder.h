#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Reports that wait on the device until they can be sent: files in a folder of their own, named by the time at which
// they were begun. One that is still being written has another extension than the finished ones.
//
// Lists are sorted by name, so the oldest file comes first. What fails throws like all file work. A folder with more
// files than the game ever writes is emptied.
class SpoolFolder {
 public:
  constexpr SpoolFolder(std::string_view name, std::string_view unfinishedEnding)
      : m_name(name), m_unfinishedEnding(unfinishedEnding) {}

  std::string Path() const;
  bool Exists() const;

  // The path for a new file, named by the given local time in ticks, or by now. It never names an existing file.
  std::string NameNew(int64_t time = -1) const;
  std::string FinishedPath(const std::string& unfinished) const;

  std::vector<std::string> Finished() const { return List(kFinishedEnding); }
  std::vector<std::string> Unfinished() const { return List(m_unfinishedEnding); }

 private:
  static constexpr std::string_view kFinishedEnding = ".txt";

  std::vector<std::string> List(std::string_view ending) const;
  bool IsCrowded() const;

  std::string_view m_name, m_unfinishedEnding;
};
