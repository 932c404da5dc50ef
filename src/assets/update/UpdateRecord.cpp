#include "assets/update/UpdateRecord.h"

#include <utility>

#include "assets/files/CFileUtil.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"

namespace Assets {

void UpdateRecord::Set(std::string_view package, std::string_view key, LocalFileItem item) {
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

void UpdateRecord::EnterChanges() {
  std::vector<Change> changes;
  {
    const std::lock_guard lock(m_noting);
    changes.swap(m_changes);
    if (!changes.empty()) m_isDue = true;
  }
  for (Change& change : changes) {
    auto& files = m_files._Dict()[change.package]._Dict();
    change.item ? void(files.Set(change.key, *std::move(change.item))) : void(files.Remove(change.key));
  }
}

void UpdateRecord::MergeInto(LocalPkgDict& other) {
  const std::lock_guard lock(m_saving);
  EnterChanges();
  for (const auto& [package, files] : m_files._Dict()) {
    auto& known = other._Dict()[package]._Dict();
    for (const auto& [key, item] : files._Dict()) known.Set(key, item);
  }
}

bool UpdateRecord::Save(const std::string& path) {
  const std::lock_guard lock(m_saving);
  EnterChanges();
  if (m_isDue && CFileUtil::SaveDecryptString(Engine::ToJson(m_files), path)) m_isDue = false;
  return !m_isDue;
}

}  // namespace Assets
