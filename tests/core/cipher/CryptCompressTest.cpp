#include "core/cipher/CryptCompress.h"

#include <gmock/gmock.h>

#include "core/cipher/RC4.h"
#include "core/cipher/Secrets.h"
#include "engine/values/Error.h"
#include "support/LogCapture.h"
#include "support/Repository.h"

namespace {

using Bytes = std::vector<uint8_t>;

Bytes AsBytes(std::string_view text) {
  return {text.begin(), text.end()};
}

class TextCipher : public testing::Test {
 protected:
  TextCipher() { Secrets::Load(InRepository("content")); }
};

TEST_F(TextCipher, ContentFormIsKnownToTheServers) {
  EXPECT_EQ(CryptCompress::EncryptString("online"), "6iGuWIOWkdnu1KYZYkY=");
  EXPECT_EQ(CryptCompress::DecryptString("6iGuWIOWkdnu1KYZYkY="), "online");
  // As it comes from a file with a line end, or without its padding.
  EXPECT_EQ(CryptCompress::DecryptString("6iGuWIOWkdnu1KYZYkY= \r\n"), "online");
  EXPECT_EQ(CryptCompress::DecryptString("6iGuWIOWkdnu1KYZYkY"), "online");
  EXPECT_EQ(CryptCompress::EncryptString("online \n"), CryptCompress::EncryptString("online"));
  EXPECT_EQ(CryptCompress::EncryptString(" \n"), "");
  EXPECT_EQ(CryptCompress::DecryptString(""), "");
}

TEST_F(TextCipher, DamageReachesTheCaller) {
  std::string output;
  for (const char* text : {"abcde", "a*bc", "6iGuWIOWkdnu1KYZ", "AAAA"}) {
    EXPECT_THROW(CryptCompress::DecryptContent(text, output), Engine::FormatError) << text;
  }
  EXPECT_THROW(CryptCompress::EncryptContent(std::string((1 << 20) + 1, 'a'), output), Engine::RangeError);
}

TEST_F(TextCipher, LongTextsComeBackCut) {
  std::string output, back;
  EXPECT_EQ(CryptCompress::EncryptContent(std::string(1 << 20, 'a'), output), 0);
  EXPECT_EQ(CryptCompress::DecryptContent(output, back), 1 << 20);
  EXPECT_EQ(back, std::string(1 << 20, 'a'));
}

TEST_F(TextCipher, BytesOfAContentText) {
  const Bytes text = AsBytes("6iGuWIOWkdnu1KYZYkY=");
  CryptCompress::Output output;
  EXPECT_EQ(CryptCompress::DecryptContent(text, output), 6);
  EXPECT_EQ(output, AsBytes("online"));
  output = AsBytes("########");
  EXPECT_EQ(CryptCompress::DecryptContent(text, output), 6);
  EXPECT_EQ(output, AsBytes({"online\0#", 8}));
}

TEST_F(TextCipher, UrlFormCarriesASignature) {
  const std::string url = "uid=5&name=é😀";
  std::string text, back;
  const int32_t length = CryptCompress::EncryptUrl(url, text);
  EXPECT_EQ(text.size(), static_cast<size_t>(length));
  EXPECT_EQ(CryptCompress::DecryptUrl(text, back), 14);  // the last character counts two
  EXPECT_EQ(back, url);

  Bytes bytes = CryptCompress::FromBase64String(text);
  CryptCompressRC4 cipher;
  cipher.Init(Secrets::Get("ciphers.text"));
  cipher.Decode(bytes);
  EXPECT_EQ(std::string(bytes.begin(), bytes.end()),
            url + "&md5str=" + std::to_string(CryptCompress::Md5(url + Secrets::Get("ciphers.urlSignature"))));
  EXPECT_EQ(CryptCompress::EncryptUrl("", text), 0);
  EXPECT_EQ(text, "");
}

TEST_F(TextCipher, DigestAsANumber) {
  // MD5 of "abc" is 900150983cd24fb0 d6963f7d28e17f72.
  EXPECT_EQ(CryptCompress::Md5("abc"), 0xB04FD23C98500190u);
  EXPECT_EQ(CryptCompress::Md5(""), 0u);
}

TEST_F(TextCipher, BytesForTheLog) {
  LogCapture log;
  CryptCompress::PrintByte("sent", AsBytes("ab"), 2);
  CryptCompress::PrintByte("sent", AsBytes("ab"), 5);
  EXPECT_THAT(log.Texts(), testing::ElementsAre("sent len=2, content = 97 98 ", "sent len=5, content = 97 98 "));
}

TEST(StreamCiphers, PublishedVectors) {
  const std::tuple<const char*, const char*, Bytes> cases[] = {
      {"Key", "Plaintext", {0xBB, 0xF3, 0x16, 0xE8, 0xD9, 0x40, 0xAF, 0x0A, 0xD3}},
      {"Wiki", "pedia", {0x10, 0x21, 0xBF, 0x04, 0x20}},
  };
  for (const auto& [key, text, expected] : cases) {
    const Libraries::RC4 cipher{std::string_view(key)};
    EXPECT_EQ(cipher.EncryptByte(AsBytes(text)), expected);
    EXPECT_EQ(cipher.DecryptByte(expected), AsBytes(text));
  }
  EXPECT_THROW(Libraries::RC4(""), Engine::ArgumentError);
}

TEST(Compression, OutputsAreFilledOrReplaced) {
  const Bytes raw(100, 'a');
  CryptCompress::Output packed;
  const int32_t length = CryptCompressFileTool::CompressByte(raw, packed);
  EXPECT_EQ(packed->size(), static_cast<size_t>(length));
  for (const int extra : {-1, 0, 3}) {
    CryptCompress::Output output = Bytes(length + extra, '#');
    EXPECT_EQ(CryptCompressFileTool::CompressByte(raw, output), length);
    Bytes expected = *packed;
    if (extra > 0) expected.insert(expected.end(), {0, '#', '#'});
    EXPECT_EQ(output, expected);
  }
  CryptCompress::Output cut = Bytes(16, '#'), none = Bytes(), large = Bytes(102, '#'), fresh;
  EXPECT_EQ(CryptCompressFileTool::GetDecompressByte(*packed, cut), 16);
  EXPECT_EQ(cut, Bytes(16, 'a'));
  EXPECT_EQ(CryptCompressFileTool::GetDecompressByte(*packed, none), 0);
  EXPECT_EQ(CryptCompressFileTool::GetDecompressByte(*packed, large), 100);
  EXPECT_EQ((*large)[100], 0);
  EXPECT_EQ((*large)[101], '#');
  EXPECT_EQ(CryptCompressFileTool::GetDecompressByte(*packed, fresh), 100);
  EXPECT_EQ(fresh, raw);
  EXPECT_THROW(CryptCompressFileTool::GetDecompressByte(*packed, fresh, 1000), Engine::RangeError);
}

TEST(Compression, LimitsAndText) {
  CryptCompress::Output packed, output;
  CryptCompressFileTool::CompressByte(Bytes((1 << 20) + 1, 'a'), packed);
  EXPECT_THROW(CryptCompressFileTool::GetDecompressByte(*packed, output), Engine::FormatError);
  EXPECT_EQ(CryptCompressFileTool::GetDecompressStr(*packed).size(), size_t{1} << 20);
  CryptCompressFileTool::CompressByte(AsBytes({"a\0b\0\0", 5}), packed);
  EXPECT_EQ(CryptCompressFileTool::GetDecompressStr(*packed), std::string("a\0b", 3));
  EXPECT_EQ(CryptCompressFileTool::CompressByte(Bytes(9), packed = std::nullopt, 0), 8);
}

}  // namespace
