/*
 * Lists the unwanted files once with their times and then deletes them from the end of that list,
 * so that an interrupted Run can be called again and goes on where it stopped.
 */
#include "assets/update/StoreSweep.h"

#include "assets/files/AssetNames.h"
#include "assets/update/StoredFiles.h"
#include "core/files/GuardedFiles.h"
#include "engine/device/Files.h"

using Engine::Files;

namespace Assets {

bool StoreSweep::IsUnwanted(const std::string& package, const std::string& name) const {
  const bool isTemporary = name.ends_with(PERSIST_EXP);
  // Without kept names only temporary files go. With them temporary files stay, and a package that
  // isn't in m_kept loses all others.
  if (!m_kept || isTemporary) return !m_kept && isTemporary;
  const auto names = m_kept->find(package);
  return names == m_kept->end() || !names->second.contains(name);
}

void StoreSweep::FindFiles() {
  m_files.emplace();
  GuardedFiles::FileAction([this] {
    for (const std::string& package : Files::ListFolders(m_root)) {
      const std::string folder = m_root + "/" + package + "/";
      for (const std::string& name : Files::ListFiles(folder)) {
        if (IsUnwanted(package, name)) m_files->push_back({folder + name, StoredTime(folder + name)});
      }
    }
  });
}

bool StoreSweep::Run(const std::function<bool()>& isInterrupted) {
  if (!m_files) FindFiles();
  while (!m_files->empty()) {
    if (isInterrupted()) return false;
    const File file = std::move(m_files->back());
    // It leaves the list before the deletion, so a file that can't be deleted isn't tried forever.
    m_files->pop_back();
    if (StoredTime(file.path) == file.time) GuardedFiles::DeleteFile(file.path);
  }
  return true;
}

}  // namespace Assets
