#include <fcntl.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>

#include "app/MemberCalls.h"
#include "app/ProgramRun.h"
#include "app/SetUp.h"
#include "core/lua/LuaManager.h"
#include "engine/device/Files.h"
#include "engine/device/WriteLimit.h"
#include "engine/values/ClassInfo.h"
#include "support/World.h"

// Calls every member that scripts reach in the real program with nil, a destroyed object and a wrong type. Any Lua
// error is a good answer; a crash or a hang is not. New classes are covered by being registered.
//
// The calls are made in a child process, which notes each one before it makes it, so a failure names the call and the
// walk goes on behind it. Each class gets a game of its own. To debug one, run this test with WALK_CLASS=Engine.Node:
// it then walks that class alone, without a child.
namespace {

// The numbers of a class in the registry and of a member in it.
struct WalkPosition {
  size_t type = 0, member = 0;
};

void EndWalkAfter(int processorSeconds, int realSeconds) {
  const itimerval timer = {{}, {processorSeconds, 0}};
  setitimer(ITIMER_PROF, &timer, nullptr);
  alarm(realSeconds);
}

void StartWalkedGame(World& world) {
  StartProgram(world);
  for (int frame = 0; frame < 100 && !LuaManager::GameLua(); ++frame) world.Step();
}

void WalkClass(const Engine::ClassInfo& info, WalkPosition position, int noteFile) {
  const std::vector<MemberCalls::Member> members = MemberCalls::Of(info);
  if (position.member >= members.size()) return;
  const auto note = [&](const std::string& step) {
    const std::string line = std::to_string(position.type) + " " + std::to_string(position.member) + " " + step + "\n";
    ASSERT_GT(pwrite(noteFile, line.data(), line.size(), 0), 0);
  };
  EndWalkAfter(20, 120);
  note("starting a game for " + std::string(info.FullName()));
  World world;
  StartWalkedGame(world);
  MemberCalls calls;
  for (; position.member < members.size(); ++position.member) {
    const MemberCalls::Member& member = members[position.member];
    EndWalkAfter(20, 120);
    for (const std::string& chunk : member.chunks) {
      note(member.name + " in: " + chunk);
      calls.Run(chunk);
    }
    note("the two frames after the calls of " + member.name);
    world.Step(2);
  }
  note("ending the game after the calls of all members of " + std::string(info.FullName()));
}

void Walk(const std::string& folder, WalkPosition from, const char* onlyClass) {
  const int noteFile = open((folder + "/note").c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
  ASSERT_TRUE(Engine::AllowWritesOnlyIn({&folder, 1}));
  ASSERT_EQ(chdir(folder.c_str()), 0);
  setenv("TMPDIR", folder.c_str(), 1);
  SetUpGame();
  const auto classes = Engine::ClassRegistry::Instance().Classes();
  for (; from.type < classes.size(); from = {from.type + 1, 0}) {
    if (!onlyClass || classes[from.type]->FullName() == onlyClass) WalkClass(*classes[from.type], from, noteFile);
  }
  EndWalkAfter(0, 0);
  close(noteFile);
}

// Runs this test in a child, and returns its wait status.
int WalkInChild(const std::string& folder, WalkPosition from) {
  std::vector<std::string> settings = {"WALK_FOLDER=" + folder,
                                       "WALK_FROM=" + std::to_string(from.type) + " " + std::to_string(from.member)};
  std::vector<char*> environment = {settings[0].data(), settings[1].data()};
  for (char** setting = environ; *setting; ++setting) {
    if (!std::string_view(*setting).starts_with("GTEST_")) environment.push_back(*setting);
  }
  environment.push_back(nullptr);
  std::string program = "/proc/self/exe", filter = "--gtest_filter=EveryMember.*";
  char* const arguments[] = {program.data(), filter.data(), nullptr};

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, (folder + "/output").c_str(), O_WRONLY | O_CREAT | O_TRUNC,
                                   0600);
  posix_spawn_file_actions_adddup2(&files, STDOUT_FILENO, STDERR_FILENO);
  pid_t child;
  int status = -1;
  if (posix_spawn(&child, program.c_str(), &files, nullptr, arguments, environment.data()) == 0)
    waitpid(child, &status, 0);
  posix_spawn_file_actions_destroy(&files);
  return status;
}

std::string HowWalkEnded(int status) {
  if (!WIFSIGNALED(status)) return "Exit code " + std::to_string(WEXITSTATUS(status));
  return WTERMSIG(status) == SIGPROF || WTERMSIG(status) == SIGALRM ? "A hang" : strsignal(WTERMSIG(status));
}

WalkPosition ReadWalkPosition(const char* text) {
  WalkPosition position;
  std::sscanf(text, "%zu %zu", &position.type, &position.member);
  return position;
}

TEST(EveryMember, SurvivesNilADestroyedObjectAndAWrongType) {
  if (!Engine::CanLimitWrites())
    GTEST_SKIP() << "Without Landlock a member that deletes files could reach beyond the test.";
  if (const char* from = getenv("WALK_FROM")) return Walk(getenv("WALK_FOLDER"), ReadWalkPosition(from), nullptr);
  const TemporaryFolder folder;
  if (const char* name = getenv("WALK_CLASS")) return Walk(folder.Path(), {}, name);

  constexpr int kMostFailures = 30;
  WalkPosition from;
  for (int failures = 0; failures < kMostFailures; ++failures) {
    Engine::Files::Write(folder / "note", "");
    const int status = WalkInChild(folder.Path(), from);
    const std::string note = Engine::Files::ReadText(folder / "note"),
                      output = Engine::Files::ReadText(folder / "output");
    ASSERT_FALSE(note.empty()) << "The walk did not start.\n" << output;
    if (status == 0) return;
    const std::string line = note.substr(0, note.find('\n'));
    ADD_FAILURE() << HowWalkEnded(status) << ": " << line.substr(line.find(' ', line.find(' ') + 1) + 1)
                  << "\nRepeat it with WALK_CLASS=<full name> test_app --gtest_filter=EveryMember.*\n"
                  << output.substr(std::min(output.rfind("The game runs"), output.size()), 4000);
    from = ReadWalkPosition(line.c_str());
    ++from.member;
  }
}

}  // namespace
