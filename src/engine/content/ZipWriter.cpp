/*
 * Packs entries into a zip archive with libzip, either in memory or straight into a file. Both
 * ways open an archive, add each entry through AddZipEntry and then close it, which is when libzip
 * reads the contents and writes the result. The contents or files must therefore stay in place
 * until zip_close returns. Each failure that is checked ends in an InputOutputError.
 */
#include "engine/content/ZipWriter.h"

#include <zip.h>

#include <algorithm>
#include <memory>

#include "engine/values/Error.h"

namespace Engine {
namespace {

[[noreturn]] void ThrowCannotPack(const char* reason) {
  throw InputOutputError(std::string("Cannot pack: ") + reason);
}

zip_int64_t AddZipEntry(zip_t* archive, const std::string& path, zip_source_t* source, const ZipOptions& options) {
  // A successful add hands the source over to the archive. After a failed one it still belongs to
  // this function, which has to free it before throwing.
  const zip_int64_t index = source ? zip_file_add(archive, path.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
  if (index < 0) {
    zip_source_free(source);
    ThrowCannotPack(zip_strerror(archive));
  }
  static const DateTime earliest = *DateTime::From(1980, 1, 1);
  const DateTime date = std::max(options.date.value_or(earliest), earliest);
  // The format packs time and date into 16 bits each, with seconds in steps of two and years
  // counted from 1980. 13:45:30 becomes 13 << 11 | 45 << 5 | 15 = 28079. An earlier year would
  // turn negative, hence the std::max above.
  zip_file_set_dostime(archive, index, date.Hour() << 11 | date.Minute() << 5 | date.Second() / 2,
                       (date.Year() - 1980) << 9 | date.Month() << 5 | date.Day(), 0);
  zip_set_file_compression(archive, index, ZIP_CM_DEFLATE, options.level);
  return index;
}

std::vector<uint8_t> BytesOfZipSource(zip_source_t* source) {
  if (zip_source_open(source) != 0) ThrowCannotPack(zip_error_strerror(zip_source_error(source)));
  zip_source_seek(source, 0, SEEK_END);
  std::vector<uint8_t> bytes(zip_source_tell(source));
  zip_source_seek(source, 0, SEEK_SET);
  zip_source_read(source, bytes.data(), bytes.size());
  zip_source_close(source);
  return bytes;
}

}  // namespace

std::vector<uint8_t> WriteZip(std::span<const ZipEntry> entries, const ZipOptions& options) {
  if (entries.empty()) {
    // libzip writes no archive without entries: this is the end record alone.
    std::vector<uint8_t> bytes = {'P', 'K', 5, 6};
    // The added zeros say that there are no entries and no comment.
    bytes.resize(22);
    return bytes;
  }
  const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> target(zip_source_buffer_create(nullptr, 0, 0, nullptr),
                                                                      zip_source_free);
  std::unique_ptr<zip_t, void (*)(zip_t*)> archive(
      target ? zip_open_from_source(target.get(), ZIP_TRUNCATE, nullptr) : nullptr, zip_discard);
  if (!archive) ThrowCannotPack("out of memory");
  zip_source_keep(target.get());  // the archive frees it once, too

  for (const auto& [path, content] : entries) {
    AddZipEntry(archive.get(), path, zip_source_buffer(archive.get(), content.data(), content.size(), 0), options);
  }
  if (zip_close(archive.get()) != 0) ThrowCannotPack(zip_strerror(archive.get()));
  // A successful zip_close has already freed the archive, so the pointer must not discard it
  // again. After a failure it is still owned, and zip_discard cleans up.
  static_cast<void>(archive.release());
  return BytesOfZipSource(target.get());
}

void WriteZipFile(const std::string& target, std::span<const ZipFileEntry> entries, const ZipOptions& options) {
  std::unique_ptr<zip_t, void (*)(zip_t*)> archive(zip_open(target.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr),
                                                   zip_discard);
  if (!archive) ThrowCannotPack(("\"" + target + "\" cannot be written").c_str());
  constexpr zip_int64_t toTheEnd = -1;
  for (const auto& [path, file] : entries) {
    const zip_int64_t index =
        AddZipEntry(archive.get(), path, zip_source_file(archive.get(), file.c_str(), 0, toTheEnd), options);
    constexpr zip_uint32_t ordinaryFile = 0100644u << 16;  // else the archive would depend on the file's permissions
    zip_file_set_external_attributes(archive.get(), index, 0, ZIP_OPSYS_UNIX, ordinaryFile);
  }
  if (zip_close(archive.get()) != 0) ThrowCannotPack(zip_strerror(archive.get()));
  static_cast<void>(archive.release());
}

}  // namespace Engine
