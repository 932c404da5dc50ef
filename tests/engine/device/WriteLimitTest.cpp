/*
 * Checks the limit that confines a process to writing in a few places and reading in a few more.
 * TryLimit prepares files, sets the limit and then probes it step by step, returning the name of
 * the first step that goes wrong or "nothing". The limit cannot be lifted, so the test runs this
 * in a child process and reads the verdict from its error output.
 */
#include "engine/device/WriteLimit.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "engine/device/Files.h"
#include "engine/device/Programs.h"
#include "engine/values/Error.h"
#include "support/TemporaryFolder.h"

using namespace Engine;

namespace {

// Leaves the text in the file when it succeeds, which CanRead later needs, as it takes an empty
// file for unreadable. Errors other than a denied access pass through.
bool CanWrite(const std::string& path) {
  try {
    Files::Write(path, "written");
    return true;
  } catch (const AccessDenied&) {
    return false;
  }
}

// Polls without a deadline, because the program that creates the file runs on its own.
void Wait(const std::string& path) {
  while (!Files::Exists(path)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

bool CanRead(const std::string& path) {
  try {
    return !Files::ReadText(path).empty();
  } catch (const AccessDenied&) {
    return false;
  }
}

// Gives the first thing that is wrong.
const char* TryLimit(const std::string& folder) {
  const std::string inside = folder + "/inside", outside = folder + "/outside", named = outside + "/named";
  Files::CreateFolder(inside);
  Files::CreateFolder(outside);
  Files::Write(named, "");
  Files::Write(outside + "/letter", "private");
  Files::CreateFolder(folder + "/content");
  Files::Write(folder + "/content/text", "read");
  // Has to come before the limit: processes started later from a limited one inherit its
  // restrictions.
  StartProgramsFreely();
  // A path that does not exist may be listed; it neither makes the limit fail nor becomes
  // writable.
  const std::string allowed[] = {inside, named, folder + "/missing"};
  const std::string readable[] = {folder + "/content"};
  if (!AllowWritesOnlyIn(allowed, readable)) return "the limit";
  if (!CanWrite(inside + "/new") || !CanWrite(named)) return "the allowed files";
  if (CanWrite(outside + "/new") || CanWrite(folder + "/missing")) return "the other files";
  if (!CanRead(inside + "/new") || !CanRead(named) || !CanRead(folder + "/content/text")) return "the readable files";
  // Content that is only readable must refuse writes, and files outside both lists must refuse
  // even reading.
  if (CanRead(outside + "/letter") || CanWrite(folder + "/content/text")) return "reading";
  // Even in the writable folder no link may be made, here one that leads outside.
  if (symlink(outside.c_str(), (inside + "/link").c_str()) == 0) return "a link";
  bool canThreadWrite = true;
  std::thread([&] { canThreadWrite = CanWrite(outside + "/new"); }).join();
  if (canThreadWrite) return "a later thread";
  // For "sh -c" the argument after the command becomes $0, so the program writes to a path that is
  // closed to this process.
  if (!StartProgram("sh", {"-c", "echo saved > \"$0\"", outside + "/saved"})) return "a program";
  Wait(outside + "/saved");
  return "nothing";
}

// In a process of its own, since nothing lifts the limit.
TEST(WriteLimit, HoldsForEverythingButTheProgramsThatStartFreely) {
  if (!CanLimitWrites()) GTEST_SKIP() << "The kernel has no Landlock.";
  const TemporaryFolder folder;
  // This style runs the test program anew for the child instead of merely forking, so no threads
  // of earlier tests are involved.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto run = [&] {
    std::cerr << "wrong: " << TryLimit(folder.Path()) << "\n";
    // Ends the child at once, without destructors or exit handlers.
    _exit(0);
  };
  EXPECT_EXIT(run(), testing::ExitedWithCode(0), "wrong: nothing");
}

}  // namespace
