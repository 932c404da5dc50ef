#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>
#include <vector>

namespace Assets {

// The digests of the store's files, each computed once after a start or a reload: by threads that go ahead, or by
// whoever needs one before. A file that has been written anew gets another one.
class FileDigests {
 public:
  ~FileDigests();

  struct File {
    std::string path;
    int64_t size;
    bool isUrgent = false;
  };
  // Lets the threads go through these files in this order. One goes on alone when the urgent ones are done. Once.
  void GoAhead(std::vector<File> files);

  // Any thread. Empty for a file that is missing, cannot be read or has another size, which may be without measure.
  std::string Of(const File& file);
  bool Knows(const std::string& path);  // the next call of `Of` doesn't read the file

 private:
  struct Digest {
    int64_t time;  // StoredTime of the file that has it
    std::string text;
  };
  std::string Find(const std::string& path, int64_t time);

  std::mutex m_mutex;
  std::unordered_map<std::string, Digest> m_digests;  // by path
  std::atomic<bool> m_isStopped = false;
  std::vector<File> m_ahead;
  std::atomic<size_t> m_next = 0;  // of those
  std::vector<std::thread> m_threads;
};

}  // namespace Assets
