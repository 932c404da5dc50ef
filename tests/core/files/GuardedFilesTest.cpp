/*
 * Checks the wrappers around file work: an action that throws must come back as -1, be broadcast
 * where the player has to know, and reach the crash sink while the settings ask for it. The
 * fixture collects both outlets, so a test runs an action and then compares what arrived. The
 * later tests follow real contents through saving, appending, enciphering and reading, first as
 * plain files in the folder of the World, then as entries of a zip archive addressed by a jar
 * path.
 */
#include "core/files/GuardedFiles.h"

#include <gmock/gmock.h>
#include <zip.h>

#include <thread>

#include "core/bus/MsgManager.h"
#include "core/cipher/Secrets.h"
#include "core/files/CrashSink.h"
#include "core/files/MVFileUtil.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"
#include "support/Repository.h"
#include "support/ScopedPort.h"
#include "support/World.h"

using Engine::Files;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The fixture is its own crash sink: what the guarded code reports arrives in AddException and is
// kept as plain text in crashes, so a test can count it.
class FilesTest : public testing::Test, CrashSink {
 protected:
  FilesTest() {
    Secrets::Load(InRepository("content"));
    for (const char* action : {"file_unauthorized_error", "action_disk_full"}) {
      // The lambda copies the pointer, which stays valid because it points to a literal; it also
      // holds this, so it must not be called after the test object is gone.
      MsgManager::AddListener(MsgHelper::Action("system", action), [this, action] { broadcasts.push_back(action); });
    }
  }
  // The switch is shared by the whole program, so it is turned on again whatever a test did with
  // it. MissingFiles counts crashes and would find none with the switch off.
  ~FilesTest() override { reportsErrors = true; }

  void AddException(const std::exception& error) override { crashes.emplace_back(error.what()); }

  std::string PathOf(const std::string& name) const { return world.folder / name; }

  World world;
  // A reference, so assigning to it changes the setting that the guard reads, not a copy.
  bool& reportsErrors = Const::THROW_CATCHED_EXCEPTION;
  std::vector<std::string> broadcasts, crashes;
  // Declared last, so it is built after the vectors that AddException fills and is destroyed
  // before them.
  ScopedPort<CrashSink> plug{this};
};

// A full disk is recognised by kind and text together: an InputOutputError with a small "disk
// full" stays silent, and so does a FormatError with the right words.
TEST_F(FilesTest, TheGuardTellsWhatThePlayerMustSee) {
  struct Case {
    std::function<void()> action;
    std::vector<std::string> broadcasts;
  };
  const Case cases[] = {
      {[] { throw Engine::AccessDenied("no"); }, {"file_unauthorized_error"}},
      {[] { throw Engine::InputOutputError("Disk full: a.txt"); }, {"action_disk_full"}},
      {[] { throw Engine::InputOutputError("disk full"); }, {}},
      {[] { throw Engine::FormatError("Disk full"); }, {}},
      {[] { throw std::runtime_error("other"); }, {}},
  };
  for (const Case& each : cases) {
    // Two turns without a loop condition: the first has reporting off, the step turns it on, and
    // the break ends the second. Result and broadcasts must be the same in both; only the crash
    // report may differ.
    for (reportsErrors = false;; reportsErrors = true) {
      broadcasts.clear();
      crashes.clear();
      EXPECT_EQ(GuardedFiles::FileAction(each.action), -1);
      EXPECT_EQ(broadcasts, each.broadcasts);
      EXPECT_EQ(crashes.size(), reportsErrors ? 1u : 0u);
      if (reportsErrors) break;
    }
  }
  EXPECT_EQ(GuardedFiles::FileAction([] {}), 0);
}

TEST_F(FilesTest, WorkersTellOnTheMainThread) {
  // Joining first makes sure the action has failed before the broadcasts are looked at, so the
  // empty list proves that the message waits for the next step of the main thread.
  std::thread([] { GuardedFiles::FileAction([] { throw Engine::AccessDenied("no"); }); }).join();
  EXPECT_THAT(broadcasts, IsEmpty());
  world.Step();
  EXPECT_THAT(broadcasts, ElementsAre("file_unauthorized_error"));
}

TEST_F(FilesTest, ToolsGetTheErrorsThemselves) {
  // Outside of play the guard lets the exception through instead of turning it into -1.
  Engine::Application::current.isPlaying = false;
  EXPECT_THROW(GuardedFiles::FileAction([] { throw Engine::AccessDenied("no"); }), Engine::AccessDenied);
  EXPECT_THAT(broadcasts, IsEmpty());
}

TEST_F(FilesTest, TextsGetALineEnd) {
  std::string text;
  // Longer than the text saved next, so a save that didn't cut the old file would leave a visible
  // rest.
  EXPECT_EQ(MVFileUtil::SaveString(PathOf("a.txt"), "long first text"), 0);
  EXPECT_EQ(MVFileUtil::SaveString(PathOf("a.txt"), "é"), 0);
  EXPECT_EQ(MVFileUtil::AppendString(PathOf("a.txt"), "b"), 0);
  EXPECT_EQ(GuardedFiles::AppendFileSameLine(PathOf("a.txt"), "c"), 0);
  EXPECT_EQ(MVFileUtil::LoadString(PathOf("a.txt"), text), 0);
  // SaveString wrote "é" and a line end, AppendString "b" and another, while AppendFileSameLine
  // added "c" with none.
  EXPECT_EQ(text, "é\nb\nc");
  // The three leading bytes are the UTF-8 byte order mark, which must not turn up in the loaded
  // text.
  Files::Write(PathOf("marked.txt"), "\xEF\xBB\xBFtext");
  EXPECT_EQ(GuardedFiles::LoadFile(PathOf("marked.txt")), "text");
}

TEST_F(FilesTest, MissingFiles) {
  std::string text = "old";
  // Up to the first look at crashes, a missing file is an ordinary answer: deleting it succeeds,
  // bytes come back as nullopt, and the streaming reader returns 0 but empties the old text.
  EXPECT_EQ(MVFileUtil::DeleteFile(PathOf("none")), 0);
  EXPECT_EQ(MVFileUtil::LoadBytes(PathOf("none")), std::nullopt);
  EXPECT_EQ(MVFileUtil::LoadStreamingAssetsString(PathOf("none"), text), 0);
  EXPECT_EQ(text, "");
  EXPECT_THAT(crashes, IsEmpty());
  EXPECT_EQ(MVFileUtil::LoadString(PathOf("none"), text), -1);
  EXPECT_EQ(MVFileUtil::LoadEncryptString(PathOf("none"), text), -1);
  const std::vector<uint8_t> bytes = {1, 2};
  EXPECT_EQ(MVFileUtil::SaveBytes(PathOf("none/a.bytes"), bytes), -1);
  EXPECT_FALSE(MVFileUtil::ExistFile(PathOf("none/a.bytes")));
  // One report each from LoadString, LoadEncryptString and SaveBytes, whose target folder doesn't
  // exist and isn't created.
  EXPECT_EQ(crashes.size(), 3u);
  EXPECT_THAT(broadcasts, IsEmpty());
}

TEST_F(FilesTest, AFullDiskIsTold) {
  // On Linux this device refuses each write for lack of space, so the error comes from the system
  // and not from a made-up exception.
  EXPECT_EQ(MVFileUtil::AppendString("/dev/full", "text"), -1);
  EXPECT_THAT(broadcasts, ElementsAre("action_disk_full"));
}

TEST_F(FilesTest, EncipheredTexts) {
  std::string text;
  EXPECT_EQ(MVFileUtil::SaveEncryptString("hello", PathOf("a.txt")), 0);
  // Comparing the stored text itself catches a changed cipher or key, which saving and loading
  // again would hide as long as both changed alike.
  EXPECT_EQ(GuardedFiles::LoadFile(PathOf("a.txt")), "IhurfaKA29s=\n");
  EXPECT_EQ(MVFileUtil::LoadEncryptString(PathOf("a.txt"), text), 0);
  EXPECT_EQ(text, "hello");
  // An empty file is no damage: it loads as an empty text with result 0, while text that can't be
  // deciphered gives -1.
  Files::Write(PathOf("a.txt"), "");
  EXPECT_EQ(MVFileUtil::LoadEncryptString(PathOf("a.txt"), text), 0);
  EXPECT_EQ(text, "");
  Files::Write(PathOf("a.txt"), "damaged");
  EXPECT_EQ(MVFileUtil::LoadEncryptString(PathOf("a.txt"), text), -1);
}

TEST_F(FilesTest, FilesInsideTheArchiveOfTheApp) {
  zip_t* archive = zip_open(PathOf("app.zip").c_str(), ZIP_CREATE, nullptr);
  // The final 0 leaves the buffer with the caller, so it must live until zip_close, which is what
  // writes the archive; a literal does.
  zip_file_add(archive, "assets/a.txt", zip_source_buffer(archive, "text", 4, 0), 0);
  zip_close(archive);
  const std::string folder = "jar:file://" + PathOf("app.zip") + "!/assets/";

  std::string text;
  EXPECT_EQ(MVFileUtil::LoadStreamingAssetsString(folder + "a.txt", text), 0);
  EXPECT_EQ(text, "text");
  // The log names the path and then the length of the content, 4 for "text", not the content
  // itself.
  EXPECT_THAT(world.log.Texts(), ElementsAre("[FILE Path]" + folder + "a.txt", "[FILE Content]4"));
  EXPECT_EQ(MVFileUtil::LoadStreamingAssetsBytes(folder + "a.txt"), (std::vector<uint8_t>{'t', 'e', 'x', 't'}));
  EXPECT_EQ(GuardedFiles::LoadDecryptString(folder + "a.txt"), "text");

  world.log.Clear();
  EXPECT_EQ(MVFileUtil::LoadStreamingAssetsString(folder + "none", text), 0);
  EXPECT_EQ(text, "");
  const auto errors = world.log.Texts(Engine::LogType::Error);
  // One missing entry logs three errors, yet the call still returns 0 with an empty text, so a
  // caller can't tell it from an empty file by the result.
  EXPECT_EQ(errors.size(), 3u);
  EXPECT_THAT(errors, testing::Each(testing::StartsWith("[WWW Error]read streaming file error!  ")));
  EXPECT_EQ(MVFileUtil::LoadStreamingAssetsBytes(folder + "none"), std::nullopt);
}

}  // namespace
