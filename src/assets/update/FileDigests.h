#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>
#include <vector>

namespace Assets {

struct StoredStamp;

// The digests of the store's files, each computed once after a start or a reload: by threads that go ahead, or by
// whoever needs one before. A file that has been written anew gets another one.
class FileDigests {
 public:
  ~FileDigests();

  struct File {
    std::string path;
    int64_t size;  // as it is listed. One of another size isn't read, which may be without measure
    bool isUrgent;
  };
  // Lets the threads go through these files in this order. One goes on alone when the urgent ones are done. Once.
  void GoAhead(std::vector<File> files);

  // Any thread. The stamp is that of the file by now. Empty for a file that cannot be read.
  std::string Of(const std::string& path, const StoredStamp& stamp);
  bool Knows(const std::string& path, const StoredStamp& stamp);  // the next call of `Of` doesn't read the file

 private:
  struct Digest {
    int64_t time;  // StoredTime of the file that has it
    std::string text;
  };

  std::mutex m_mutex;
  std::unordered_map<std::string, Digest> m_digests;  // by path
  std::atomic<bool> m_isStopped = false;
  std::vector<File> m_ahead;
  std::atomic<size_t> m_next = 0;  // of those
  std::vector<std::thread> m_threads;
};

}  // namespace Assets
