// The sample's content in the real program, as a process of its own.
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/ptrace.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "assets/publish/Publisher.h"
#include "core/cipher/Secrets.h"
#include "engine/device/Files.h"
#include "server/GameServer.h"
#include "support/Repository.h"
#include "support/World.h"

using Engine::Files;
using testing::HasSubstr;

namespace {

bool IsAboutToRename(pid_t thread) {
  __ptrace_syscall_info call{};
  ptrace(PTRACE_GET_SYSCALL_INFO, thread, sizeof call, &call);
  if (call.op != PTRACE_SYSCALL_INFO_ENTRY) return false;
#ifdef SYS_rename
  if (call.entry.nr == SYS_rename) return true;
#endif
  return call.entry.nr == SYS_renameat || call.entry.nr == SYS_renameat2;
}

// Follows all threads of a traced child until it has ended. Every file gets its final name by a rename, so killing it
// before each one in turn leaves every state that a sudden end can leave. Gives the child's status.
int FollowAndKill(pid_t child, int renames) {
  for (int status;;) {
    const pid_t thread = waitpid(-child, &status, __WALL);
    if (thread < 0 || (thread == child && !WIFSTOPPED(status))) return status;
    if (!WIFSTOPPED(status)) continue;
    const int signal = WSTOPSIG(status);
    if (signal == SIGTRAP)
      ptrace(PTRACE_SETOPTIONS, thread, 0, PTRACE_O_TRACECLONE | PTRACE_O_TRACESYSGOOD | PTRACE_O_EXITKILL);
    const bool isCall = signal == (SIGTRAP | 0x80);
    if (isCall && IsAboutToRename(thread) && --renames == 0) kill(child, SIGKILL);
    ptrace(PTRACE_SYSCALL, thread, 0, isCall || signal == SIGTRAP || signal == SIGSTOP ? 0 : signal);
  }
}

class ContentUpdateTest : public testing::Test {
 protected:
  ContentUpdateTest() {
    Secrets::Load(InRepository("content"));
    world.Write("server/answers.json", Files::ReadText(InRepository("server/answers.json")));
    server.emplace(world.folder / "server");
    address = "127.0.0.1:" + std::to_string(server->Port());
    const std::string url = "http://" + address + "/content";
    Assets::Publisher{{InRepository("content/packages"), InRepository("content/updates")}, url, url}.Serve(
        world.folder / "server/http/content");
  }

  // What the script printed; "killed" when the game was, before that rename.
  std::string RunGame(const std::string& script, bool isOnline, int killedAtRename = 0) {
    const std::string game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "bin/game";
    const std::string output = world.folder / "output", log = world.folder / "log";
    std::vector<const char*> words = {
        game.c_str(), "--content", content.c_str(), "--data", data.c_str(), "--script", script.c_str(),
        "--frames",   "60000",     "--step",        "0.001",  "--log",      "-"};
    words.insert(words.end(), {isOnline ? "--server" : "--offline", isOnline ? address.c_str() : nullptr, nullptr});
    const char* const environment[] = {"ASAN_OPTIONS=detect_leaks=0",
                                       nullptr};  // no display; the leak check needs ptrace itself
    const pid_t child = fork();
    if (child == 0) {
      setpgid(0, 0);
      dup2(open(output.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600), STDOUT_FILENO);
      dup2(open(log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600), STDERR_FILENO);
      if (killedAtRename > 0) ptrace(PTRACE_TRACEME, 0, 0, 0);
      execve(words[0], const_cast<char**>(words.data()), const_cast<char**>(environment));
      _exit(127);
    }
    setpgid(child, child);
    const int status = FollowAndKill(child, killedAtRename);
    if (WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) return "killed";
    EXPECT_EQ(status, 0) << Files::ReadText(log);
    return Files::ReadText(output);
  }
  std::string RunUpdate(int killedAtRename = 0) {
    return RunGame(InRepository("content/examples/update.lua"), true, killedAtRename);
  }
  std::string RunOffline(std::string_view script) {
    world.Write("try.lua", script);
    return RunGame(world.folder / "try.lua", false);
  }

  World world;
  std::optional<GameServer> server;
  std::string address;
  std::string content = InRepository("content");
  const std::string data = world.folder / "data";
};

TEST_F(ContentUpdateTest, TheExampleFetchesTheUpdateOnce) {
  const char* const greet = "print(require('sample.Greeting').words) Engine.Application.Quit()";
  EXPECT_EQ(RunOffline(greet), "Hello from the shipped module\n");
  EXPECT_THAT(RunUpdate(), HasSubstr("Hello from the updated module\n"));
  EXPECT_EQ(RunUpdate(), "packages: 0 bytes to fetch\nforced files: 0 bytes to fetch\nHello from the updated module\n");
  EXPECT_EQ(RunOffline(greet), "Hello from the updated module\n");
}

TEST_F(ContentUpdateTest, KilledAtAnyStepTheNextStartFinishesTheUpdate) {
  int kills = 0;
  for (; RunUpdate(kills + 1) == "killed"; Files::Delete(data)) {
    ++kills;
    ASSERT_THAT(RunUpdate(), HasSubstr("Hello from the updated module\n")) << "killed before rename " << kills;
    EXPECT_TRUE(Files::Exists(data + "/AssetBundles/Android/online/notices/news.txt")) << kills;
  }
  if (kills == 0) GTEST_SKIP() << "This system doesn't let a process trace its child.";
  EXPECT_GE(kills, 9);  // four records at the start, two files, three records at the end
}

TEST_F(ContentUpdateTest, AStartWithoutAServerTakesTheContentOfANewerBuild) {
  const char* const greet = "print(require('sample.Greeting').words) Engine.Application.Quit()";
  RunOffline(greet);
  content = world.folder / "content";
  std::filesystem::copy(InRepository("content"), content, std::filesystem::copy_options::recursive);
  Assets::Publisher{{content + "/packages", content + "/updates"}, "", ""}.Ship(content +
                                                                                "/streaming/AssetSvr/Android");
  EXPECT_EQ(RunOffline(greet), "Hello from the updated module\n");
}

}  // namespace
