/*
 * Packs and unpacks zlib streams and settles where the result goes. The input is first cut by
 * FirstBytes, which rejects a length beyond its end. When unpacking to bytes, the caller's array
 * decides the way: without one, content above kMostBytes throws, while a given array is filled as
 * far as it reaches.
 */
#include "core/cipher/CryptCompressFileTool.h"

#include <algorithm>

#include "core/cipher/Deflate.h"
#include "engine/values/Characters.h"
#include "engine/values/Error.h"

namespace {

std::span<const uint8_t> FirstBytes(std::span<const uint8_t> bytes, int32_t length) {
  if (length < 0) return bytes;
  if (static_cast<size_t>(length) > bytes.size()) throw Engine::RangeError("A length beyond the end of the bytes");
  return bytes.first(length);
}

}  // namespace

int32_t CryptCompressFileTool::CompressByte(std::span<const uint8_t> raw, Output& output, int32_t rawLength) {
  std::vector<uint8_t> packed = Core::Pack(FirstBytes(raw, rawLength), Core::Packing::Zlib);
  const size_t length = packed.size();
  if (length > kMostBytes) throw Engine::FormatError("More than 1 MiB of packed bytes");
  if (output && output->size() >= length) {
    std::ranges::copy(packed, output->begin());
    // With an array of 10 bytes and 7 packed ones, index 7 becomes 0 and the last two keep their
    // old values.
    if (output->size() > length) (*output)[length] = 0;
  } else {
    output = std::move(packed);
  }
  return static_cast<int32_t>(length);
}

int32_t CryptCompressFileTool::GetDecompressByte(std::span<const uint8_t> input, Output& output, int32_t inputLength) {
  input = FirstBytes(input, inputLength);
  if (!output) {
    output = Core::Unpack(input, Core::Packing::Zlib, kMostBytes);
    return static_cast<int32_t>(output->size());
  }
  const size_t length = Core::UnpackInto(input, *output);
  if (length < output->size()) (*output)[length] = 0;
  return static_cast<int32_t>(length);
}

std::string CryptCompressFileTool::GetDecompressStr(std::span<const uint8_t> input, int32_t inputLength) {
  // One buffer per thread spares an allocation of 1 MiB per call. It keeps bytes of earlier texts,
  // so nothing beyond `length` may be read.
  thread_local std::string buffer(kMostBytes, '\0');
  const size_t length =
      Core::UnpackInto(FirstBytes(input, inputLength), {reinterpret_cast<uint8_t*>(buffer.data()), buffer.size()});
  const std::string_view text = std::string_view(buffer).substr(0, length);
  return Engine::RepairText(text.substr(0, text.find_last_not_of('\0') + 1));
}
