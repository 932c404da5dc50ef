/*
 * Checks that zip archives can be read from a part of a larger file, and that bad ones are refused
 * with the right kind of error. MakeZip writes real archives with libzip, which the tests then
 * embed, cut or damage.
 */
#include "engine/content/Archive.h"

#include <gtest/gtest.h>
#include <zip.h>

#include "engine/device/Files.h"
#include "engine/values/Error.h"
#include "support/TemporaryFolder.h"

namespace Engine {
namespace {

using Entries = std::vector<std::pair<std::string, std::string>>;

std::string MakeZip(const std::string& path, const Entries& entries) {
  zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  for (const auto& [name, text] : entries) {
    // The source refers to the text without copying it, so the entries must live until zip_close
    // has written them.
    zip_file_add(archive, name.c_str(), zip_source_buffer(archive, text.data(), text.size(), 0), 0);
  }
  // EXPECT, as ASSERT can't be used in a function that returns a value.
  EXPECT_EQ(zip_close(archive), 0);
  return path;
}

std::string Text(const std::vector<uint8_t>& bytes) {
  return {bytes.begin(), bytes.end()};
}

TEST(Archive, ReadsASliceOfALargerFile) {
  TemporaryFolder folder;
  const auto bytes = Files::ReadBytes(MakeZip(folder / "plain.zip", {{"a/b.txt", "first"}, {"c.txt", "second"}}));
  const std::string large = folder / "large";
  Files::Write(large, std::string(1000, 'x'));
  Files::Append(large, bytes);
  Files::Append(large, std::string(500, 'y'));

  Archive archive(large, 1000, static_cast<int64_t>(bytes.size()));
  EXPECT_EQ(archive.Names(), (std::vector<std::string>{"a/b.txt", "c.txt"}));
  EXPECT_EQ(Text(archive.Read(*archive.Find("c.txt"))), "second");
  // Names are whole paths, so the last part of "a/b.txt" finds nothing.
  EXPECT_FALSE(archive.Find("b.txt"));
}

TEST(Archive, RefusesHostileNamesAndDamage) {
  TemporaryFolder folder;
  // Names are judged on opening, before an entry is read.
  for (const std::string name : {"../outside", "a/../../b", "/absolute", "a\\..\\b"}) {
    EXPECT_THROW(Archive(MakeZip(folder / "hostile.zip", {{name, "x"}})), FormatError) << name;
  }
  const std::string path = MakeZip(folder / "good.zip", {{"a.txt", std::string(100, 'a')}});
  std::vector<uint8_t> bytes = Files::ReadBytes(path);
  // This cuts into the closing record of 22 bytes, without which the directory can't be found.
  std::vector<uint8_t> cut(bytes.begin(), bytes.end() - 20);
  EXPECT_THROW(Archive(std::move(cut)), FormatError);
  EXPECT_THROW(Archive(path, 50, 1000000), FormatError);
  EXPECT_THROW(Archive(folder / "missing.zip"), InputOutputError);

  // The header of 30 bytes and the name of 5 come before it. The directory stays whole, so the
  // archive opens and the damage shows on reading.
  bytes[36] ^= 0xff;  // inside the packed data
  Archive damaged(std::move(bytes));
  EXPECT_THROW(damaged.Read(0), FormatError);
}

}  // namespace
}  // namespace Engine
