/*
 * Tries reading, writing, listing, moving and deleting on real files in a temporary folder, and on
 * special files of Linux such as /dev/full and those in /proc. WriteSafely gets the closest look:
 * it renames a finished file into place, so the tests check what is left beside it, who may read
 * it and what happens when a step fails. The flag for fchmod and the limit of open files hold for
 * the whole process, so the tests that change them put them back.
 */
#include "engine/device/Files.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>

#include "engine/values/Error.h"
#include "support/TemporaryFolder.h"

using namespace Engine;
using Names = std::vector<std::string>;

namespace {

bool refusesPermissions = false;

}  // namespace

// Stands in for that of the system, to act like a network share that keeps no permissions.
extern "C" int fchmod(int file, mode_t mode) noexcept {
  // Goes to the kernel directly, since a call of fchmod would end up here again.
  if (!refusesPermissions) return static_cast<int>(syscall(SYS_fchmod, file, mode));
  errno = EPERM;
  return -1;
}

namespace {

class FilesTest : public testing::Test {
 protected:
  // Has to stand before file, whose path is built from it.
  TemporaryFolder folder;
  const std::string file = folder / "note.txt";
};

TEST_F(FilesTest, ReadsWhatWasWritten) {
  // The zeros must not end the content, and the 10, a line feed, must not be translated.
  const std::vector<uint8_t> bytes = {0, 255, 10, 0};
  Files::Write(file, bytes);
  EXPECT_EQ(Files::ReadBytes(file), bytes);

  Files::Write(file, "\xEF\xBB\xBFline\n");
  Files::Append(file, "another\n");
  EXPECT_EQ(Files::ReadText(file), "line\nanother\n");
  // The three bytes of the byte order mark are left out of the text but stay in the file: 3 + 5 +
  // 8 = 16.
  EXPECT_EQ(Files::Size(file), 16);

  const std::string large(1'000'000, 'x');
  Files::WriteSafely(file, large);
  EXPECT_EQ(Files::ReadText(file), large);
}

TEST_F(FilesTest, ReadsFilesThatTellNoSize) {
  // Files in /proc give their size as zero, so they have to be read until they end.
  EXPECT_TRUE(Files::ReadText("/proc/self/status").starts_with("Name:"));
}

TEST_F(FilesTest, SafeWritingLeavesNothingButTheNewFile) {
  Files::Write(file, "old");
  Files::WriteSafely(file, "new", FileReaders::OwnerOnly);
  EXPECT_EQ(Files::ReadText(file), "new");
  EXPECT_EQ(Files::ListFiles(folder.Path()), Names{"note.txt"});

  struct stat status;
  stat(file.c_str(), &status);
  EXPECT_EQ(status.st_mode & 0777, 0600);

  // Where the rename fails, nothing stays beside.
  Files::CreateFolder(folder / "taken/inner");
  // A file cannot be renamed over a folder, so the save fails at its last step, when the new
  // content is already written.
  EXPECT_THROW(Files::WriteSafely(folder / "taken", "new"), InputOutputError);
  EXPECT_EQ(Files::ListFiles(folder.Path()), Names{"note.txt"});
}

TEST_F(FilesTest, SavesWhereNobodyMaySetPermissions) {
  refusesPermissions = true;
  // Used for its deleter alone, which runs even for a null pointer and so resets the flag however
  // the test ends.
  const std::shared_ptr<void> restore(nullptr, [](void*) { refusesPermissions = false; });
  Files::WriteSafely(file, "new");
  EXPECT_EQ(Files::ReadText(file), "new");
}

TEST_F(FilesTest, ADeviceTakesTheContentItself) {
  std::filesystem::create_symlink("/dev/full", file);
  EXPECT_THROW(Files::WriteSafely(file, "lost"), InputOutputError);
  // The link must still lead to the device; a rename would have put an ordinary file in its place.
  EXPECT_TRUE(std::filesystem::is_character_file(file));
}

TEST_F(FilesTest, TheFirstSaveRemovesWhatAKilledOneLeft) {
  // The four endings are all six characters long. Only the mixed one is taken for a leftover,
  // while a plain word and plain digits stay, and so does the leftover of another file until that
  // file is saved.
  for (const char* name : {"note.txt.a3Xk9Q", "note.txt.backup", "note.txt.240131", "other.txt.a3Xk9Q"}) {
    Files::Write(folder / name, "left");
  }
  Files::WriteSafely(file, "new");
  EXPECT_EQ(Files::ListFiles(folder.Path()),
            (Names{"note.txt", "note.txt.240131", "note.txt.backup", "other.txt.a3Xk9Q"}));
  Files::WriteSafely(folder / "other.txt", "new");
  EXPECT_FALSE(Files::Exists(folder / "other.txt.a3Xk9Q"));
}

TEST_F(FilesTest, APathWithANulReachesNothing) {
  Files::Write(file, "mine");
  // The system reads a path only up to the NUL, so the first would reach note.txt itself and the
  // second the whole folder.
  const std::string longer = file + std::string(1, '\0') + "/x", below = folder.Path().string() + std::string(1, '\0');
  EXPECT_FALSE(Files::Exists(longer));
  EXPECT_THROW(Files::ReadText(longer), InputOutputError);
  EXPECT_THROW(Files::Delete(longer), InputOutputError);
  EXPECT_THROW(Files::ListFilesBelow(below), InputOutputError);
  EXPECT_EQ(Files::ReadText(file), "mine");
}

TEST_F(FilesTest, FailuresSayWhichKindTheyAre) {
  EXPECT_THROW(Files::ReadText(file), InputOutputError);
  EXPECT_THROW(Files::ListFiles(folder / "missing"), InputOutputError);
  EXPECT_THROW(Files::Write(folder / "missing/note.txt", ""), InputOutputError);
  EXPECT_THROW(Files::Write("/proc/sys/kernel/osrelease", "mine"), AccessDenied);
  try {
    // This device can be opened like any file but answers each write as a full disk does.
    Files::Write("/dev/full", "text");
    FAIL() << "a full disk took the text";
  } catch (const InputOutputError& error) {
    EXPECT_NE(error.Message().find("Disk full"), std::string::npos);
  }
}

// Folders in folders, whose names are as long as they can be. A path reaches 16 of them.
std::string MakeDeepFolder(const std::string& top, int depth) {
  // Linux takes names of up to 255 bytes and paths of up to 4096. With its slash a level needs
  // 251, so 16 levels make 4016 and a 17th no longer fits.
  const std::string name(250, 'x'), aside = top + ".aside";
  Files::CreateFolder(top);
  for (int i = 1; i < depth; ++i) {
    // The tree grows at its top: what exists is set aside and hung into a new folder. Built
    // downwards, its paths would soon be too long to use.
    Files::Move(top, aside);
    Files::CreateFolder(top);
    Files::Move(aside, top + "/" + name);
    Files::Write(top + "/note.txt", "");
    Files::CreateFolder(top + "/0/1/2");  // the names that deleting gives
  }
  return top;
}

TEST_F(FilesTest, DeletingNeedsFewOpenFilesHoweverDeepAFolderIs) {
  const std::string deep = MakeDeepFolder(folder / "deep", 50);
  rlimit usual;
  getrlimit(RLIMIT_NOFILE, &usual);
  const int next = dup(0);
  close(next);
  // dup gave the lowest free number, so this limit leaves room for two more open files, far fewer
  // than the 50 levels.
  const rlimit few = {static_cast<rlim_t>(next + 2), usual.rlim_max};
  setrlimit(RLIMIT_NOFILE, &few);
  EXPECT_NO_THROW(Files::Delete(deep));
  // Raised again before the next check, which may need files of its own. The expectation above
  // does not end the test, so this line is reached even if deleting throws.
  setrlimit(RLIMIT_NOFILE, &usual);
  EXPECT_FALSE(Files::FolderExists(deep));
}

TEST_F(FilesTest, CopiesMovesListsAndDeletes) {
  Files::CreateFolder(folder / "a/b");
  Files::CreateFolder(folder / "a/b");
  for (const char* name : {"a/2.txt", "a/1.txt", "a/1.txt_tmp"}) Files::Write(folder / name, name);
  // The names come sorted, and 1.txt_tmp is left out because the ending has to match at the very
  // end.
  EXPECT_EQ(Files::ListFiles(folder / "a", ".txt"), (Names{"1.txt", "2.txt"}));
  EXPECT_EQ(Files::ListFolders(folder / "a"), Names{"b"});

  // The target exists already and is overwritten.
  Files::Copy(folder / "a/1.txt", folder / "a/2.txt");
  Files::Move(folder / "a/1.txt", file);
  EXPECT_EQ(Files::ReadText(folder / "a/2.txt"), "a/1.txt");
  EXPECT_TRUE(Files::Exists(file));
  EXPECT_FALSE(Files::Exists(folder / "a/1.txt"));
  EXPECT_FALSE(Files::Exists(folder / "a"));  // a folder is no file

  Files::Delete(folder / "a");
  // Deleting what is already gone is no error.
  Files::Delete(folder / "a");
  EXPECT_FALSE(Files::FolderExists(folder / "a"));
}

TEST_F(FilesTest, NamesFromOutsideStayInTheirFolder) {
  // Dots are resolved before the path is judged, so going up and staying inside is allowed, and a
  // name that merely starts with two dots is an ordinary one.
  EXPECT_EQ(Files::PathInside("/data", "a/../b.txt"), "/data/b.txt");
  EXPECT_EQ(Files::PathInside("/data", "..hidden"), "/data/..hidden");
  using namespace std::string_view_literals;
  // The views keep their length, so the last name holds its NUL; as a plain C string it would end
  // after the a and be accepted.
  for (const std::string_view name : {"../b.txt"sv, "a/../../b.txt"sv, "/etc/passwd"sv, ".."sv, "a\0b"sv}) {
    EXPECT_THROW(Files::PathInside("/data", name), AccessDenied) << name;
  }
}

}  // namespace
