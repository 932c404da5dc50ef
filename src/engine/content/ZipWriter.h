#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/values/DateTime.h"

namespace Engine {

struct ZipEntry {
  std::string path;
  std::vector<uint8_t> bytes;
};

struct ZipOptions {
  int32_t level = 9;  // of deflate, from 1 to 9
  // The time stamp of all entries. Without one it is the earliest that the format holds, 1 January 1980, so that the
  // same content gives the same archive.
  std::optional<DateTime> date = {};
};

// The bytes of a zip archive with these entries, in this order. Throws InputOutputError, also for a path that comes
// twice.
std::vector<uint8_t> WriteZip(std::span<const ZipEntry> entries, const ZipOptions& options = {});

// The same archive as a file, from entries that are files themselves: they are read piece by piece.
struct ZipFileEntry {
  std::string path, file;
};
void WriteZipFile(const std::string& target, std::span<const ZipFileEntry> entries, const ZipOptions& options = {});

}  // namespace Engine
