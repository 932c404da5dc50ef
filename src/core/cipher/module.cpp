#include "core/module.h"

#include "core/cipher/Coder.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"

namespace {

// Scripts use strings for both bytes and paths: a string that begins with the format's signature is the data.
using Read = bool (*)(std::span<const uint8_t>, Coder::Output&);
using ReadFile = bool (*)(const std::string&, Coder::Output&);
bool ReadEither(std::string_view mark, Read read, ReadFile readFile, const std::string& given, Coder::Output& output) {
  if (!given.starts_with(mark)) return readFile(given, output);
  return read(Engine::BytesOf(given), output);
}

bool GzipRead(const std::string& given, Coder::Output& output) {
  return ReadEither("\x1F\x8B", &Coder::GzipRead, &Coder::GzipRead, given, output);
}
Coder::Output GzipReadAlone(const std::string& given) {
  Coder::Output output;
  GzipRead(given, output);
  return output;
}
bool ZipRead(const std::string& given, Coder::Output& output) {
  return ReadEither("PK", &Coder::ZipRead, &Coder::ZipRead, given, output);
}

}  // namespace

void Coder::Describe(Engine::TypeInfo<Coder>& type) {
  type.Field<&Coder::OnLogTrack>("OnLogTrack")
      .Method<&Coder::LogException>("LogException")
      .Method<[](const Bytes& bytes) { return SetBytes(bytes); }>("SetBytes")
      .Method<[](const Bytes& bytes) { return Compress(bytes); }>("Compress")
      // The decompressed content of a file, or of the packed bytes themselves; nil when they can't be read.
      .Method<&GzipReadAlone>("GzipRead")
      // Only with a second argument, as in GzipRead(path, nil): true and the decompressed content; false when it can't
      // be read.
      .Method<&::GzipRead>("GzipRead")
      .Method<&::ZipRead>("ZipRead")
      .Method<[](const Bytes& bytes, const std::string& path) { return GzipWrite(bytes, path); }>("GzipWrite")
      .Method<[](const Bytes& bytes, Output& output) { return GzipWrite(bytes, output); }>("GzipWrite");
}

void DescribeCipher(Engine::ClassRegistry& registry) {
  registry.Add<Coder>();
}
