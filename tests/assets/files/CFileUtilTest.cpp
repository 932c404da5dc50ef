/*
 * Checks the file helpers and the publisher by what they leave on disk, in archives and in script
 * results. Each test gets its own GameWorld, whose folder is also the script global folder, so Lua
 * and C++ work on the same files. Helper tests write or pack something, read it back through
 * Files, Archive or a script, and compare names as well as contents. The publishing tests build a
 * source tree first, let a Publisher turn it into another folder, and then examine that folder.
 */
#include "assets/files/CFileUtil.h"

#include <filesystem>
#include <future>

#include "assets/TestContent.h"
#include "assets/publish/InstallPackSet.h"
#include "core/cipher/Coder.h"
#include "core/cipher/Digests.h"
#include "core/files/MVFileUtil.h"
#include "engine/content/Archive.h"

using Engine::Files;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class CFileUtilTest : public testing::Test {
 protected:
  // The initializer of folder has already run when this body starts, so scripts get the finished
  // path.
  CFileUtilTest() { world.SetGlobal("folder", folder); }
  static Engine::Bytes BytesOf(std::string_view text) { return {text.begin(), text.end()}; }

  // The world must stay declared before folder, because members are initialized in this order and
  // folder is read out of the world.
  GameWorld world;
  const std::string folder = world.folder.Path();
};

TEST_F(CFileUtilTest, AScriptIsScrambledByTheNameWithoutItsFeatures) {
  world.Run("CFileUtil.SaveEncryptLua('return 1', folder .. '/ui%a.lua---.force')");
  Engine::Archive archive(folder + "/ui%a.lua---.force");
  ASSERT_THAT(archive.Names(), ElementsAre("main.bytes"));
  // The stored bytes are pinned, not just the round trip. A changed scramble that still undid
  // itself would pass the other checks, but could no longer read files written earlier.
  EXPECT_EQ(archive.Read(0), BytesOf("zm|}zf(9"));
  EXPECT_EQ(world.Run("return CFileUtil.LoadEncryptBytes(folder .. '/ui%a.lua---.force')"), "return 1");
  // The move drops "---.force" from the name and leaves the bytes alone. The script can still be
  // read, so whatever the scramble takes from the name must come from the part before the
  // features.
  Files::Move(folder + "/ui%a.lua---.force", folder + "/ui%a.lua");
  EXPECT_EQ(world.Run("return CFileUtil.LoadEncryptBytes(folder .. '/ui%a.lua')"), "return 1");
}

TEST_F(CFileUtilTest, ScriptsGetWhatIsFilledOrScrambledAsResults) {
  // The second text of each pair is what Run gives back, so a Lua true is compared as "True". The
  // first case shows where the scramble of a bundle ends: of 52 letters the 50th changes, the last
  // two stay, and a second pass restores the whole. A name of 256 characters leaves the script
  // text of EncryptLua as it was. For SkipLastSymble, "abc12;" becomes "abc" and "123" becomes
  // empty, so the joined result is "abc".
  const std::pair<const char*, const char*> cases[] = {
      {"local head = ('a'):rep(52) local once = CFileUtil.EncryptAssetBundle(head) "
       "return once:sub(50, 50) ~= 'a' and once:sub(51) == 'aa' and CFileUtil.EncryptAssetBundle(once) == head",
       "True"},
      {"return CFileUtil.EncryptAssetBundle(nil) == nil and not pcall(CFileUtil.EncryptAssetBundle, 'short')", "True"},
      {"return CFileUtil.EncryptLua('abc', ('n'):rep(256))", "abc"},
      {"local ok, files = CFileUtil.UnCompressBytesList(CFileUtil.CompressBytesList({['a/b'] = 'one'})) "
       "return ok and files['a/b']",
       "one"},
      {"return CFileUtil.UnCompressBytes(CFileUtil.CompressBytes('text'))", "text"},
      {"return CFileUtil.UnCompressBytes('no archive') == nil", "True"},
      {"return CFileUtil.UnCompressBytes(CFileUtil.CompressBytesList({})) == nil", "True"},
      {"return CFileUtil.Decrypt(MVFileUtil.Encrypt('secret'))", "secret"},
      {"return CFileUtil.GetSubPath('a/b/c', '/') .. CFileUtil.GetSubPath('xy', '/')", "cxy"},
      {"return CFileUtil.SkipLastSymble('abc12;') .. CFileUtil.SkipLastSymble('123')", "abc"},
      {"CFileUtil.WriteByteFile({'x', '', 'y', 'x', 'x'}, folder, 'lines') local seen = {} "
       "CFileUtil.ReadFileInLine(folder .. '/lines', seen) return seen.x .. seen.y",
       "xy"},
  };
  // The script is printed on a mismatch, since the cases share this one line.
  for (const auto& [script, result] : cases) EXPECT_EQ(world.Run(script), result) << script;
  // The last case wrote "x" three times, and the repeats are expected to leave a single message
  // for it.
  EXPECT_EQ(CountLines(world, "[]:x"), 1);
}

TEST_F(CFileUtilTest, TheOldFileSurvivesAFailedSaveOrUnzip) {
  const std::string path = folder + "/kept";
  Files::Write(path, "old");
  // Four bytes are asked for where "new" has only three, so the save must fail before it touches
  // the old file.
  EXPECT_FALSE(CFileUtil::SaveObject(BytesOf("new"), 4, path));
  EXPECT_EQ(CountLines(world, "SAVE_FILE_FAIL:["), 1);
  Engine::Bytes damaged = CFileUtil::CompressBytes(BytesOf(std::string(1000, 'x') + "tail"));
  // XOR with 0xFF flips all eight bits, so this byte is certain to differ from the packed one.
  damaged[44] ^= 0xFF;
  EXPECT_FALSE(CFileUtil::UnCompressBytes(damaged, path));
  // An empty text writes nothing here; it does not truncate the file.
  CFileUtil::WriteStringFile(folder, "kept", "");
  EXPECT_EQ(Files::ReadText(path), "old");

  // No object at all means deletion, and that counts as success, unlike the empty text above.
  EXPECT_TRUE(CFileUtil::SaveObject(std::nullopt, path));
  EXPECT_FALSE(Files::Exists(path));
}

TEST_F(CFileUtilTest, FoldersAreZippedAndCopiedByRelativeNames) {
  world.Write("tree/a.txt", "a");
  world.Write("tree/a.meta.txt", "m");
  world.Write("tree/inner/b.txt", "b");
  world.Write("tree/inner/b.meta", "m");
  // The filter also leaves out "a.meta.txt", where ".meta" stands in the middle of the name.
  CFileUtil::CompressDirectory(folder + "/tree", folder + "/deep.zip", ".meta");
  EXPECT_THAT(Engine::Archive(folder + "/deep.zip").Names(), ElementsAre("a.txt", "inner/b.txt"));
  // With the last argument true, names lose their folders, so "inner/b.txt" is stored as "b.txt".
  // The slash at the end of the source path makes no difference to the names.
  CFileUtil::CompressDirectory(folder + "/tree/", folder + "/flat.zip", ".meta", true);
  EXPECT_THAT(Engine::Archive(folder + "/flat.zip").Names(), ElementsAre("a.txt", "b.txt"));

  // The target folder does not exist yet, and CopyDirectory does not create it.
  EXPECT_FALSE(CFileUtil::CopyDirectory(folder + "/tree", folder + "/copy"));
  Files::CreateFolder(folder + "/copy");
  EXPECT_FALSE(CFileUtil::CopyDirectory(folder + "/tree", folder + "/copy", ".meta"));  // "inner" is not created
  EXPECT_TRUE(CFileUtil::CopyDirectory(folder + "/tree", folder + "/copy", ".meta", true));
  // Copying filters differently from zipping: "a.meta.txt" is taken along and only "b.meta" stays
  // behind.
  EXPECT_THAT(Files::ListFilesBelow(folder + "/copy"), ElementsAre("a.meta.txt", "a.txt", "b.txt"));
}

TEST_F(CFileUtilTest, APackageArchiveIsStagedUnderItsAssetNames) {
  TestContent content(world);
  content.Restart();
  Files::CreateFolder(AssetUpdateManager::GetAssetPath() + "ui");
  // The entry "x/a.txt---.force" loses its folder in the returned list, and on disk it also loses
  // its feature and gains ".cdel". The package name ".." is refused below, as it would lead out of
  // the package's folder.
  Files::Write(folder + "/ui.zip", CFileUtil::CompressBytesList({{"x/a.txt---.force", BytesOf("a")}}));
  EXPECT_EQ(
      world.Run("local ok, names = CFileUtil.UnCompressForceZip(folder .. '/ui.zip', 'ui') return ok and names[0]"),
      "a.txt---.force");
  EXPECT_EQ(Files::ReadText(AssetUpdateManager::GetAssetFullName("ui", "a.txt.cdel")), "a");
  EXPECT_EQ(world.Run("return CFileUtil.UnCompressForceZip(folder .. '/ui.zip', '..')"), "False");
}

TEST_F(CFileUtilTest, PublishingTheSameSourceGivesTheSameBytes) {
  world.Write("source/ui/UI/Shop.assetbundle---.force/parts/Row.template", "<Node/>");
  world.Write("source/ui/Big.txt---.zip.option", "large");
  const Assets::Publisher publisher{{folder + "/source"}, "http://a", "http://b"};
  publisher.Serve(folder + "/one");
  // Only the time stamp changes between the two runs, so a time that found its way into a zip or
  // into meta.json would make the bytes differ.
  std::filesystem::last_write_time(folder + "/source/ui/Big.txt---.zip.option", {});
  publisher.Serve(folder + "/two");
  const std::vector<std::string> files = Files::ListFilesBelow(folder + "/one");
  // This has to be an ASSERT, because the indexes 2 and 3 used below rely on exactly these four
  // files in this order.
  ASSERT_THAT(files, ElementsAre("meta.json", HasSubstr("ui/big.txt---.zip.option."),
                                 HasSubstr("ui/ui%shop.assetbundle---.force."), HasSubstr("ui/ui.1.zip.")));
  for (const std::string& file : files) {
    EXPECT_EQ(Files::ReadBytes(folder + "/one/" + file), Files::ReadBytes(folder + "/two/" + file)) << file;
  }
  // The package zip takes in the ".force" bundle beside its op_ui.json, while the ".option" file
  // is only published on its own.
  EXPECT_THAT(Engine::Archive(folder + "/one/" + files[3]).Names(),
              ElementsAre("op_ui.json", "ui%shop.assetbundle---.force"));
  EXPECT_THAT(Engine::Bundle::Open(folder + "/one/" + files[2])->AssetNames(), ElementsAre("UI/parts/Row.template"));

  // "big.TXT" and "Big.txt" both become "big.txt" in lower case, so the publisher must throw.
  // Neither the target nor its ".publishing" folder may remain afterwards.
  world.Write("source/ui/big.TXT", "the same name");
  EXPECT_THROW(publisher.Ship(folder + "/three"), Engine::FormatError);
  EXPECT_FALSE(Files::FolderExists(folder + "/three") || Files::FolderExists(folder + "/three.publishing"));
}

TEST_F(CFileUtilTest, TwoWhoPublishIntoOneFolderTakeTurns) {
  const auto publish = [&](const std::string& source) {
    Assets::Publisher{{folder + "/" + source}, "http://a", "http://b"}.Serve(folder + "/served");
  };
  for (int file = 0; file < 50; ++file) {
    const std::string number = std::to_string(file);
    world.Write("first/texts/" + number, "first " + number);
    world.Write("second/texts/" + number, "second " + number);
  }
  for (int round = 0; round < 5; ++round) {
    // launch::async forces a second thread; with the default policy the task might wait until
    // get() and nothing would overlap. The get() also passes on an exception from that thread.
    auto first = std::async(std::launch::async, publish, "first");
    publish("second");
    first.get();
    for (const std::string& file : Files::ListFiles(folder + "/served/texts")) {
      // A published name ends in the first eight hex digits of the file's MD5, written in decimal:
      // a digest that starts with 0000001f gives ".31". Both sources use the same file names with
      // different texts, so a file of one run under a name of the other shows up here. Eight hex
      // digits reach 4294967295, hence stoll.
      const std::string digest = GetFileMd5(folder + "/served/texts/" + file).substr(0, 8);
      EXPECT_EQ(file.substr(file.rfind('.') + 1), std::to_string(std::stoll(digest, nullptr, 16))) << file;
    }
    Files::Delete(folder + "/served");
  }
}

TEST_F(CFileUtilTest, StaticFilesForScriptsArePublishedGzippedAndEnciphered) {
  world.Write("source/static_files/rules.json---.coded", "rules");
  Assets::Publisher{{folder + "/source"}, "http://a", "http://b"}.Ship(folder + "/shipped");
  // Undoing the steps from the outside in shows their order: the text is gzipped first and
  // enciphered afterwards. The published name has lost its "---.coded".
  EXPECT_EQ(Coder::GzipRead(Coder::SetBytes(Files::ReadBytes(folder + "/shipped/static_files/rules.json"))),
            BytesOf("rules"));
}

TEST_F(CFileUtilTest, AnInstallPackHoldsAllLargePackagesThatAreShipped) {
  for (const char* package : {"ui", "dyn_resource_icon", "lua"}) Files::CreateFolder(folder + "/shipped/" + package);
  std::vector<Engine::Packer::Pack> packs = {{"ui", folder + "/shipped/ui/"}};
  // Only the icon package is asked for, although "lua" is shipped and missing from the packs too.
  // The message spells the name without underscores, and the same spelling satisfies the check
  // below.
  EXPECT_THAT([&] { Assets::CheckInstallPacks(packs); },
              testing::ThrowsMessage<Engine::FormatError>(
                  testing::EndsWith("Add: dynresourceicon=" + folder + "/shipped/dyn_resource_icon")));
  packs.push_back({"dynresourceicon", folder + "/shipped/dyn_resource_icon"});
  EXPECT_NO_THROW(Assets::CheckInstallPacks(packs));
}

}  // namespace
