/*
 * Reads zip archives through libzip, from a file, a stretch of a file or bytes in memory. Both
 * constructors make a libzip source and pass it to Take, which opens it and lists the files. Read
 * then unpacks one of them by its place in that list, checking the stated sizes before it
 * allocates anything.
 */
#include "engine/content/Archive.h"

#include <zip.h>

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/content/ReadPart.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// Deflate's maximum compression ratio.
constexpr uint64_t kMostGrowth = 1032;

// The text belongs to the error, so it is copied before the error is released.
std::string TakeMessage(zip_error_t& error) {
  std::string message = zip_error_strerror(&error);
  zip_error_fini(&error);
  return message;
}

// Compares whole steps of the path: "a/../b" is refused, while "a..b/c" passes.
bool StaysInside(std::string_view name) {
  if (name.starts_with('/') || name.find('\\') != name.npos || name.find('\0') != name.npos) return false;
  while (!name.empty()) {
    const std::string_view step = name.substr(0, name.find('/'));
    if (step == "..") return false;
    // The last step has no slash after it, hence the minimum.
    name.remove_prefix(std::min(name.size(), step.size() + 1));
  }
  return true;
}

}  // namespace

struct Archive::Source {
  zip_error_t error;
  zip_source_t* source;
};

Archive::Archive(const std::string& path, int64_t offset, int64_t length) {
  Source source;
  zip_error_init(&source.error);
  const int64_t size = Files::Size(path);
  // Subtracting avoids the overflow that offset + length could run into, and the offset is checked
  // first so that the difference can't be negative.
  if (offset < 0 || offset > size || length > size - offset) throw DamagedArchive("\"" + path + "\" is cut off");
  m_length = length < 0 ? size - offset : length;
  source.source = zip_source_file_create(path.c_str(), offset, static_cast<int64_t>(m_length), &source.error);
  Take(source);
}

// m_bytes is declared before m_length, so the size is taken from the vector after the move. The 0
// below tells libzip not to free the buffer, which stays ours and must outlive m_zip.
Archive::Archive(std::vector<uint8_t> bytes) : m_bytes(std::move(bytes)), m_length(m_bytes.size()) {
  Source source;
  zip_error_init(&source.error);
  source.source = zip_source_buffer_create(m_bytes.data(), m_bytes.size(), 0, &source.error);
  Take(source);
}

Archive::~Archive() {
  if (m_zip) zip_discard(m_zip);
}

void Archive::Take(Source source) {
  if (source.source) m_zip = zip_open_from_source(source.source, ZIP_RDONLY | ZIP_CHECKCONS, &source.error);
  if (!m_zip) {
    // libzip takes over the source only when opening succeeds; after a failure it is still ours to
    // free.
    if (source.source) zip_source_free(source.source);
    throw DamagedArchive("Damaged archive: " + TakeMessage(source.error));
  }
  zip_error_fini(&source.error);
  try {
    ReadNames();
  } catch (...) {
    // The destructor doesn't run for a constructor that throws, so the archive is closed here.
    zip_discard(m_zip);
    throw;
  }
}

void Archive::ReadNames() {
  const uint64_t count = zip_get_num_entries(m_zip, 0);
  for (uint64_t i = 0; i < count; ++i) {
    const char* name = zip_get_name(m_zip, i, ZIP_FL_ENC_RAW);
    if (!name || !StaysInside(name)) throw DamagedArchive("An entry's path points outside the archive");
    if (std::string_view(name).ends_with('/')) continue;
    // The two lists run in parallel. Entries "a/", "a/x" and "b" give the names "a/x" and "b" with
    // the indices 1 and 2.
    m_names.emplace_back(name);
    m_indices.push_back(i);
  }
  // The keys of m_places are views into m_names, so they are made only once that list has stopped
  // growing.
  for (size_t place = 0; place < m_names.size(); ++place) {
    if (!m_places.emplace(m_names[place], place).second) {
      throw DamagedArchive("Archive with two files \"" + m_names[place] + "\"");
    }
  }
}

std::optional<size_t> Archive::Find(std::string_view name) const {
  const auto place = m_places.find(name);
  if (place == m_places.end()) return std::nullopt;
  return place->second;
}

std::vector<uint8_t> Archive::Read(size_t place, int64_t most) {
  const auto damaged = [&](const char* why) {
    return DamagedArchive("Damaged file \"" + m_names[place] + "\" in an archive: " + why);
  };
  zip_stat_t stat;
  if (zip_stat_index(m_zip, m_indices[place], 0, &stat) != 0) throw damaged(zip_strerror(m_zip));
  // An entry of 10 packed bytes may claim at most 11 * 1032 = 11352 bytes. Checking this first
  // keeps a false size from causing a huge allocation.
  if (stat.comp_size > m_length || stat.size > (stat.comp_size + 1) * kMostGrowth) throw damaged("impossible size");
  if (std::cmp_greater(stat.size, most)) throw damaged("larger than expected");
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(m_zip, m_indices[place], 0), zip_fclose);
  if (!file) throw damaged(zip_strerror(m_zip));
  std::vector<uint8_t> bytes(stat.size);
  if (zip_fread(file.get(), bytes.data(), bytes.size()) != static_cast<zip_int64_t>(bytes.size())) {
    throw damaged(zip_file_strerror(file.get()));
  }
  // The checksum is verified only when a read reaches the end of the entry.
  uint8_t beyond;
  // A result of 1 would mean that the entry holds more than its stated size.
  if (zip_fread(file.get(), &beyond, 1) != 0) throw damaged(zip_file_strerror(file.get()));
  return bytes;
}

}  // namespace Engine
