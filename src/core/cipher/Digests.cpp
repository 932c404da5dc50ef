/*
 * Computes MD5 digests as hexadecimal text. Bytes in memory are hashed at once, while files and
 * streams go through DigestOf, which pulls pieces from a reader function until that returns 0. The
 * reader of a file also returns 0 when it is interrupted, so GetLargeFileMd5 must tell this from
 * the real end afterwards.
 */
#include "core/cipher/Digests.h"

#include <nettle/md5.h>

#include <cerrno>
#include <cstring>
#include <fstream>
#include <memory>
#include <span>

#include "base/containers/Stream.h"
#include "base/containers/StringHelper.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

namespace {

// Hashes in chunks: packages are larger than the memory that a phone can spare. `read` fills a buffer and returns the
// count.
template <class Read>
std::string DigestOf(const Read& read) {
  md5_ctx context;
  md5_init(&context);
  constexpr size_t kLongestPiece = 1 << 16;
  // Can stay uninitialised, as md5_update sees just the `size` bytes that were read.
  const auto buffer = std::make_unique_for_overwrite<uint8_t[]>(kLongestPiece);
  const std::span piece(buffer.get(), kLongestPiece);
  while (const size_t size = read(piece)) md5_update(&context, size, piece.data());
  uint8_t digest[MD5_DIGEST_SIZE];
  md5_digest(&context, sizeof digest, digest);
  return Engine::ToHexadecimal(digest);
}

[[noreturn]] void Fail(const std::string& reason) {
  throw Engine::InputOutputError("GetMD5HashFromFile() fail,error:" + reason);
}

}  // namespace

std::string GetMd5(std::span<const uint8_t> bytes) {
  return Engine::ToHexadecimal(MavoGame::StringHelper::GetMD5(bytes));
}

std::string GetMd5(std::string_view text) {
  return GetMd5(Engine::BytesOf(text));
}

std::string GetFileMd5(const std::string& path) {
  return GetLargeFileMd5(path, [] { return false; });
}

std::string GetLargeFileMd5(const std::string& path, const std::function<bool()>& isInterrupted) {
  std::ifstream file(path, std::ios::binary);
  const auto read = [&](std::span<uint8_t> piece) {
    if (isInterrupted()) return size_t{0};
    file.read(reinterpret_cast<char*>(piece.data()), static_cast<std::streamsize>(piece.size()));
    return static_cast<size_t>(file.gcount());
  };
  errno = 0;
  const std::string digest = file ? DigestOf(read) : "";
  // The end-of-file flag is set when a read runs into the end, so a file that didn't open, a read
  // error and an interruption before the end all fail here. A file of exactly 65536 bytes needs a
  // second read, of 0 bytes, to set it.
  if (!file.eof()) Fail(path + ": " + (errno ? std::strerror(errno) : "cannot be read"));
  return digest;
}

std::string GetStreamMd5(MavoGame::Stream& stream) {
  try {
    return DigestOf([&](std::span<uint8_t> piece) { return static_cast<size_t>(stream.Read(piece)); });
  } catch (const std::exception& error) {
    Fail(error.what());
  }
}
