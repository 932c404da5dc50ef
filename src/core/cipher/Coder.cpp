/*
 * Packs and unpacks gzip, reads the first file of a zip archive and enciphers bytes with RC4. The
 * reading and writing methods run their work in Attempt, which turns an exception into a log entry
 * and false; Fill does the same for work that yields bytes. SetBytes and Compress have no such
 * guard when called directly, so their exceptions reach the caller.
 */
#include "core/cipher/Coder.h"

#include <zlib.h>

#include <bit>
#include <cstring>

#include "core/cipher/Deflate.h"
#include "core/cipher/RC4.h"
#include "core/cipher/Secrets.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"

using Engine::Files;

decltype(Coder::OnLogTrack) Coder::OnLogTrack;

namespace {

// 256 * 2^20 = 268435456 bytes, the limit handed to each Unpack.
constexpr size_t kMostBytes = 256 << 20;
constexpr const char* kGzipBytesFailure = "[Coder.GzipRead]Decompress by bytes error";
constexpr const char* kGzipFileFailure = "[Coder.GzipRead]Decompress by filePath error";
constexpr const char* kGzipWriteFailure = "[Coder.GzipWrite]Compress bytes error";
constexpr const char* kZipFailure = "[CFileUtil.DecompressBytesByZipInternal]Decompress Error";

template <class Work>
bool Attempt(const char* failure, const Work& work) {
  try {
    work();
    return true;
  } catch (const std::exception& error) {
    Coder::LogException(error.what(), failure);
    return false;
  }
}

template <class Work>
bool Fill(Coder::Output& output, const char* failure, const Work& work) {
  // Emptied first, so that a failure doesn't leave an earlier result behind. The input must
  // therefore not point into the same output.
  output.reset();
  return Attempt(failure, [&] { output = work(); });
}

// The local file header of a zip archive.
#pragma pack(push, 1)
struct ZipEntry {
  static constexpr uint32_t kMark = 0x04034B50;
  static constexpr uint16_t kEnciphered = 1, kSizeFollows = 8;
  static constexpr uint16_t kStored = 0, kDeflated = 8;
  uint32_t mark;
  uint16_t version, flags, method, time, date;
  uint32_t checksum, packedSize, size;
  uint16_t nameLength, extraLength;
};
#pragma pack(pop)
// The header is copied as raw bytes, so the layout must match: 4 + 5 * 2 + 3 * 4 + 2 * 2 = 30.
// Without packing, `checksum` would move from offset 14 to 16.
static_assert(sizeof(ZipEntry) == 30 && std::endian::native == std::endian::little);

Coder::Bytes FirstFileOfZip(std::span<const uint8_t> bytes) {
  ZipEntry entry;
  if (bytes.size() < sizeof entry) throw Engine::FormatError("Not a zip archive");
  std::memcpy(&entry, bytes.data(), sizeof entry);
  if (entry.mark != ZipEntry::kMark) throw Engine::FormatError("Not a zip archive, or an empty one");
  // If the sizes follow the data, `packedSize` can't tell where the data ends.
  if (entry.flags & (ZipEntry::kEnciphered | ZipEntry::kSizeFollows)) {
    throw Engine::FormatError("A zip archive whose file is enciphered or doesn't say its size");
  }
  // With a name of 8 bytes and 4 extra ones, the data begins at 30 + 8 + 4 = 42.
  const size_t begin = sizeof entry + entry.nameLength + entry.extraLength;
  if (begin + entry.packedSize > bytes.size()) throw Engine::FormatError("A zip archive that ends too early");
  const auto packed = bytes.subspan(begin, entry.packedSize);

  Coder::Bytes content;
  if (entry.method == ZipEntry::kStored) {
    content.assign(packed.begin(), packed.end());
  } else if (entry.method == ZipEntry::kDeflated) {
    content = Core::Unpack(packed, Core::Packing::Bare, kMostBytes);
  } else {
    throw Engine::FormatError("A zip archive packed in an unknown way");
  }
  // Stored and deflated content are both checked. For an empty file the checksum is 0.
  if (content.size() != entry.size || crc32_z(0, content.data(), content.size()) != entry.checksum) {
    throw Engine::FormatError("A zip archive with a damaged file");
  }
  return content;
}

}  // namespace

Coder::Bytes Coder::SetBytes(std::span<const uint8_t> bytes) {
  // The key is fetched once, on the first call. If that throws, the next call tries again.
  static const Libraries::RC4 cipher(Secrets::Get("ciphers.staticFiles"));
  return cipher.EncryptByte(bytes);
}

// An empty result means failure, which is already logged.
Coder::Output Coder::GzipRead(std::span<const uint8_t> bytes) {
  Output output;
  GzipRead(bytes, output);
  return output;
}

bool Coder::GzipRead(std::span<const uint8_t> bytes, Output& output) {
  return Fill(output, kGzipBytesFailure, [&] { return Core::Unpack(bytes, Core::Packing::Gzip, kMostBytes); });
}

bool Coder::GzipRead(const std::string& path, Output& output) {
  return Fill(output, kGzipFileFailure,
              [&] { return Core::Unpack(Files::ReadBytes(path), Core::Packing::Gzip, kMostBytes); });
}

bool Coder::GzipWrite(std::span<const uint8_t> bytes, const std::string& path) {
  // Compress finishes before WriteSafely starts, so if it throws, the file isn't touched.
  return Attempt(kGzipWriteFailure, [&] { Files::WriteSafely(path, Compress(bytes)); });
}

bool Coder::GzipWrite(std::span<const uint8_t> bytes, Output& output) {
  return Fill(output, kGzipWriteFailure, [&] { return Compress(bytes); });
}

Coder::Bytes Coder::Compress(std::span<const uint8_t> bytes) {
  return Core::Pack(bytes, Core::Packing::Gzip);
}

bool Coder::ZipRead(std::span<const uint8_t> bytes, Output& output) {
  return Fill(output, kZipFailure, [&] { return FirstFileOfZip(bytes); });
}

bool Coder::ZipRead(const std::string& path, Output& output) {
  return Fill(output, kZipFailure, [&] { return FirstFileOfZip(Files::ReadBytes(path)); });
}

void Coder::LogException(const std::string& error, const std::string& text) {
  // The exception's message goes first, the text that names the failed step second.
  OnLogTrack(error, text);
}
