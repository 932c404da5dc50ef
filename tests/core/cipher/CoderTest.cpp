#include "core/cipher/Coder.h"

#include <gmock/gmock.h>
#include <zip.h>

#include "core/cipher/Deflate.h"
#include "core/cipher/Secrets.h"
#include "core/cipher/TextFileCipher.h"
#include "engine/device/Files.h"
#include "engine/values/Call.h"
#include "engine/values/Error.h"
#include "engine/values/TypeInfo.h"
#include "support/Repository.h"
#include "support/TemporaryFolder.h"

using Engine::Files;
using testing::ElementsAre;

namespace {

using Bytes = std::vector<uint8_t>;

Bytes BytesOf(std::string_view text) {
  return {text.begin(), text.end()};
}

class CoderTest : public testing::Test {
 protected:
  CoderTest() {
    Secrets::Load(InRepository("content"));
    Coder::OnLogTrack = [this](std::string, std::string text) { failures.push_back(text); };
  }
  ~CoderTest() override { Coder::OnLogTrack = nullptr; }

  std::string PathOf(const std::string& name) const { return folder / name; }

  // With as many files as texts.
  std::string MakeZip(std::initializer_list<std::string_view> texts) const {
    zip_t* archive = zip_open(PathOf("a.zip").c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const std::string_view text : texts) {
      const std::string name = "file" + std::to_string(zip_get_num_entries(archive, 0));
      zip_file_add(archive, name.c_str(), zip_source_buffer(archive, text.data(), text.size(), 0), 0);
    }
    zip_close(archive);
    return PathOf("a.zip");
  }

  TemporaryFolder folder;
  std::vector<std::string> failures;
  Coder::Output output;
};

TEST_F(CoderTest, StaticFilesAreDeciphered) {
  EXPECT_THAT(Coder::SetBytes(BytesOf("abc")), ElementsAre(0x84, 0x93, 0x21));
  EXPECT_EQ(Coder::SetBytes(Coder::SetBytes(BytesOf("abc"))), BytesOf("abc"));
  EXPECT_TRUE(Coder::SetBytes({}).empty());
}

TEST_F(CoderTest, GzipInMemoryAndInFiles) {
  const Bytes data(100'000, 'x');
  ASSERT_TRUE(Coder::GzipWrite(data, output));
  EXPECT_EQ(Coder::GzipRead(*output), data);
  EXPECT_TRUE(Coder::GzipWrite(data, PathOf("a.gz")));
  EXPECT_TRUE(Coder::GzipWrite(BytesOf("short"), PathOf("a.gz")));
  EXPECT_TRUE(Coder::GzipRead(PathOf("a.gz"), output));
  EXPECT_EQ(output, BytesOf("short"));
  EXPECT_EQ(Coder::GzipRead(Coder::Compress({})), Bytes());
  EXPECT_THAT(failures, ElementsAre());
}

TEST_F(CoderTest, FirstFileOfAZip) {
  const std::string path = MakeZip({"the first text, the first text", "second"});
  EXPECT_TRUE(Coder::ZipRead(path, output));
  EXPECT_EQ(output, BytesOf("the first text, the first text"));
  Bytes bytes = Files::ReadBytes(path);
  EXPECT_TRUE(Coder::ZipRead(bytes, output));
  // A size that only the archive's directory tells.
  bytes[6] |= 8;
  EXPECT_FALSE(Coder::ZipRead(bytes, output));
  EXPECT_EQ(output, std::nullopt);
}

TEST_F(CoderTest, FailuresAreTold) {
  const char* const gzipBytes = "[Coder.GzipRead]Decompress by bytes error";
  const char* const zip = "[CFileUtil.DecompressBytesByZipInternal]Decompress Error";
  output = BytesOf("old");
  EXPECT_FALSE(Coder::GzipRead(BytesOf("no gzip"), output));
  EXPECT_EQ(output, std::nullopt);
  EXPECT_EQ(Coder::GzipRead(BytesOf("no gzip")), std::nullopt);
  EXPECT_FALSE(Coder::GzipRead(PathOf("missing"), output));
  EXPECT_FALSE(Coder::GzipWrite(BytesOf("a"), PathOf("missing/a.gz")));
  EXPECT_FALSE(Coder::ZipRead(PathOf("missing"), output));
  EXPECT_FALSE(Coder::ZipRead(BytesOf({"PK\5\6\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0", 22}), output));
  EXPECT_THAT(failures, ElementsAre(gzipBytes, gzipBytes, "[Coder.GzipRead]Decompress by filePath error",
                                    "[Coder.GzipWrite]Compress bytes error", zip, zip));
}

TEST(Deflate, BombsAndUnfinishedStreamsAreRefused) {
  const Bytes packed = Core::Pack(Bytes(10 << 20), Core::Packing::Gzip);
  EXPECT_EQ(Core::Unpack(packed, Core::Packing::Gzip, 10 << 20).size(), size_t{10} << 20);
  EXPECT_THROW(Core::Unpack(packed, Core::Packing::Gzip, (10 << 20) - 1), Engine::FormatError);
  EXPECT_THROW(Core::Unpack(packed, Core::Packing::Gzip, 1000), Engine::FormatError);
  EXPECT_THROW(Core::Unpack(std::span(packed).first(1000), Core::Packing::Gzip, 1 << 30), Engine::FormatError);
}

TEST_F(CoderTest, ScriptsGiveDataOrAPath) {
  const auto call = [](const char* name, std::vector<Engine::Value> arguments) {
    return Engine::CallMethod(Engine::ClassOf<Coder>(), nullptr, name, arguments);
  };
  const Engine::Value path = PathOf("a.gz"), text = "data";
  EXPECT_THAT(call("GzipWrite", {text, path}), ElementsAre(true));
  EXPECT_THAT(call("GzipRead", {path}), ElementsAre(BytesOf("data")));
  EXPECT_THAT(call("GzipRead", {path, nullptr}), ElementsAre(true, BytesOf("data")));
  const Engine::Value packed = Coder::Compress(BytesOf("data"));
  EXPECT_THAT(call("GzipRead", {packed}), ElementsAre(BytesOf("data")));
  EXPECT_THAT(call("GzipRead", {"none"}), ElementsAre(Engine::Value()));
  EXPECT_THAT(call("ZipRead", {MakeZip({"zipped"})}), ElementsAre(true, BytesOf("zipped")));
}

TEST_F(CoderTest, TextFiles) {
  for (const char* text : {"", "1234567", "12345678", "a longer text"}) {
    EXPECT_EQ(DecryptTextFile(EncryptTextFile(BytesOf(text)) + "\n"), BytesOf(text));
  }
  // Made with another library: DES, blocks chained, key and first link the same.
  EXPECT_EQ(EncryptTextFile(BytesOf("hello")), "IhurfaKA29s=");
  for (const char* text : {"", "abc", "AAAAAAAAAAA=", "a*"}) {
    EXPECT_THROW(DecryptTextFile(text), Engine::FormatError) << text;
  }
}

TEST(SecretsFile, MissingSettingsAreNamed) {
  EXPECT_THROW(Secrets::Load("/nowhere"), Engine::InputOutputError);
  Secrets::Load(InRepository("content"));
  EXPECT_EQ(Secrets::Get("ciphers.urlSignature").size(), 20u);
  EXPECT_THROW(Secrets::Get("ciphers"), Engine::KeyMissing);
  EXPECT_THROW(Secrets::Get("ciphers.none"), Engine::KeyMissing);
}

}  // namespace
