#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct zip;

namespace Engine {

// A zip archive that is only read: a file, a part of a larger file, or bytes in memory. Any thread may have its own.
// It may come from outside: names that lead out of their folder, and sizes that its bytes cannot hold, are refused.
class Archive {
 public:
  static constexpr int64_t kToTheEnd = -1;

  // Throws InputOutputError for a file that cannot be read, FormatError for a damaged one.
  explicit Archive(const std::string& path, int64_t offset = 0, int64_t length = kToTheEnd);
  explicit Archive(std::vector<uint8_t> bytes);
  ~Archive();
  Archive(const Archive&) = delete;
  Archive& operator=(const Archive&) = delete;

  // Files in stored order; folders are left out.
  const std::vector<std::string>& Names() const { return m_names; }
  std::optional<size_t> Find(std::string_view name) const;  // the index in Names
  // Throws FormatError for a damaged file, and before anything is unpacked for one of more than `most` bytes.
  std::vector<uint8_t> Read(size_t place, int64_t most = INT64_MAX);

 private:
  struct Source;
  void Take(Source source);
  void ReadNames();

  std::vector<uint8_t> m_bytes;
  uint64_t m_length;
  zip* m_zip = nullptr;
  std::vector<std::string> m_names;
  std::vector<uint64_t> m_indices;
  std::unordered_map<std::string_view, size_t> m_places;
};

}  // namespace Engine
