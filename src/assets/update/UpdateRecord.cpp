/*
 * Changes wait in a list under m_noting, and whoever holds m_saving moves them into the files.
 * Noting a change therefore never waits for a file to be written. The locks are taken in one
 * order, m_saving before m_noting.
 */
#include "assets/update/UpdateRecord.h"

#include <utility>

#include "assets/files/AssetNames.h"
#include "assets/update/StorePaths.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"

namespace Assets {

void UpdateRecord::Set(std::string_view package, std::string_view key, StoredFileItem item) {
  Note({std::string(package), std::string(key), std::move(item)});
}

void UpdateRecord::Remove(std::string_view package, std::string_view key) {
  Note({std::string(package), std::string(key), std::nullopt});
}

void UpdateRecord::Note(Change change) {
  const std::lock_guard lock(m_noting);
  m_changes.push_back(std::move(change));
}

bool UpdateRecord::IsDue() {
  const std::lock_guard lock(m_noting);
  return m_isDue || !m_changes.empty();
}

// The caller holds m_saving. Notes are applied in the order they came, so a Set followed by a
// Remove of the same key leaves nothing.
void UpdateRecord::EnterChanges() {
  std::vector<Change> changes;
  {
    const std::lock_guard lock(m_noting);
    changes.swap(m_changes);
    // Raised under the lock that empties the list, so IsDue cannot miss changes between the two.
    if (!changes.empty()) m_isDue = true;
  }
  for (Change& change : changes) {
    StoredPackage& files = m_files[change.package];
    change.item ? files.Set(change.key, *std::move(change.item)) : files.Remove(NameOfKey(change.key));
  }
}

void UpdateRecord::MergeInto(StoredFiles& other) {
  const std::lock_guard lock(m_saving);
  EnterChanges();
  m_files.MergeInto(other);
}

bool UpdateRecord::Save(const std::string& path) {
  const std::lock_guard lock(m_saving);
  EnterChanges();
  // A failed write leaves the flag up, and the next call tries again.
  if (m_isDue && SaveRecord(path, Engine::ToJson(m_files.ToSave()))) m_isDue = false;
  return !m_isDue;
}

}  // namespace Assets
