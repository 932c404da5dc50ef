#pragma once

#include <atomic>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "assets/update/StoredFiles.h"

namespace Assets {

// The record of the files that have come since the start, "update_info_file_utility.json". It is written whole, which
// takes long for tens of thousands of files. So the main thread only notes what changes, and whoever saves the record
// enters the notes first: the save worker while the game runs and after a package with zipped files, the main thread
// where something has to follow the save.
class UpdateRecord {
 public:
  explicit UpdateRecord(StoredFiles saved = {}) : m_files(std::move(saved)) {}

  // Any thread.
  void Set(std::string_view package, std::string_view key, StoredFileItem item);
  void Remove(std::string_view package, std::string_view key);
  bool IsDue();  // something has changed since the last save that succeeded
  void MergeInto(StoredFiles& other);
  // Writes the record unless it is saved already, and says whether it is saved now.
  bool Save(const std::string& path);

 private:
  struct Change {
    std::string package, key;
    std::optional<StoredFileItem> item;  // nothing removes the key
  };
  void Note(Change change);
  void EnterChanges();

  std::mutex m_noting;  // guards the notes, and is never held for long
  std::vector<Change> m_changes;

  std::mutex m_saving;  // guards the files
  StoredFiles m_files;
  std::atomic<bool> m_isDue = false;
};

}  // namespace Assets
