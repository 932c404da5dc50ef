#include "assets/update/FileDigests.h"

#include <algorithm>
#include <utility>

#include "assets/update/StoredFiles.h"
#include "core/cipher/Digests.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/values/Error.h"

namespace Assets {

FileDigests::~FileDigests() {
  m_isStopped = true;
  for (std::thread& thread : m_threads) thread.join();
}

void FileDigests::GoAhead(std::vector<File> files) {
  constexpr size_t kThreads = 3;
  m_ahead = std::move(files);
  while (m_threads.size() < std::min(kThreads, m_ahead.size())) {
    m_threads.emplace_back([this, isFirst = m_threads.empty()] {
      for (size_t index; !m_isStopped && (index = m_next++) < m_ahead.size();) {
        Of(m_ahead[index]);
        if (!isFirst && !m_ahead[index].isUrgent) return;
      }
    });
  }
}

std::string FileDigests::Find(const std::string& path, int64_t time) {
  const std::lock_guard lock(m_mutex);
  const auto known = m_digests.find(path);
  return known != m_digests.end() && known->second.time == time ? known->second.text : std::string();
}

bool FileDigests::Knows(const std::string& path) {
  return !Find(path, StoredTime(path)).empty();
}

std::string FileDigests::Of(const File& file) {
  const std::string& path = file.path;
  const int64_t time = StoredTime(path);
  std::string digest = Find(path, time);
  if (!digest.empty() || time == 0 || Engine::Files::FindSize(path) != file.size) return digest;
  try {
    digest = GetLargeFileMd5(path, [this] { return m_isStopped.load(); });
  } catch (const Engine::Error& error) {
    if (!m_isStopped) Engine::Log::Error(error.Message());
    return {};
  }
  const std::lock_guard lock(m_mutex);
  m_digests.insert_or_assign(path, Digest{time, digest});
  return digest;
}

}  // namespace Assets
