/*
 * Keeps MD5 digests by path, each with the time of the file it was computed from, so that a file
 * with another time is read again. Of serves outside callers and the threads of GoAhead alike
 * through one table, whose mutex isn't held while a file is read.
 */
#include "assets/update/FileDigests.h"

#include <algorithm>
#include <utility>

#include "assets/update/StoredFiles.h"
#include "core/cipher/Digests.h"
#include "engine/device/Log.h"
#include "engine/values/Error.h"

namespace Assets {

FileDigests::~FileDigests() {
  // Set before the joins, because the threads and a digest in work look at it to end early.
  m_isStopped = true;
  for (std::thread& thread : m_threads) thread.join();
}

void FileDigests::GoAhead(std::vector<File> files) {
  constexpr size_t kThreads = 3;
  m_ahead = std::move(files);
  while (m_threads.size() < std::min(kThreads, m_ahead.size())) {
    m_threads.emplace_back([this, isFirst = m_threads.empty()] {
      for (size_t index; !m_isStopped && (index = m_next++) < m_ahead.size();) {
        const File& file = m_ahead[index];
        const StoredStamp stamp = StampOf(file.path);
        if (stamp.time != 0 && stamp.size == file.size) Of(file.path, stamp);
        // A thread other than the first ends after the first file it draws that isn't urgent.
        if (!isFirst && !file.isUrgent) return;
      }
    });
  }
}

std::string FileDigests::Of(const std::string& path, const StoredStamp& stamp) {
  {
    const std::lock_guard lock(m_mutex);
    const auto known = m_digests.find(path);
    if (known != m_digests.end() && known->second.time == stamp.time) return known->second.text;
  }
  try {
    // Two threads may compute the same file at once; the later result replaces the earlier.
    std::string digest = GetLargeFileMd5(path, [this] { return m_isStopped.load(); });
    const std::lock_guard lock(m_mutex);
    return m_digests.insert_or_assign(path, Digest{stamp.time, std::move(digest)}).first->second.text;
  } catch (const Engine::Error& error) {
    if (!m_isStopped) Engine::Log::Error(error.Message());
    return {};
  }
}

bool FileDigests::Knows(const std::string& path, const StoredStamp& stamp) {
  const std::lock_guard lock(m_mutex);
  const auto known = m_digests.find(path);
  return known != m_digests.end() && known->second.time == stamp.time;
}

}  // namespace Assets
