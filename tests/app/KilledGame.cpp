/*
 * Runs the game in a child process and can kill it just before its n-th rename of a file. The
 * child asks to be traced before it becomes the game, and the parent then follows its threads from
 * one system call to the next and counts the renames. With a count of 0 nothing is traced, and the
 * parent only waits for the end. Output and log go to files in a temporary folder, which are read
 * before that folder is removed.
 */
#include "app/KilledGame.h"

#include <fcntl.h>
#include <sys/ptrace.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "engine/device/Files.h"
#include "support/TemporaryFolder.h"

namespace {

// Each call stops the thread twice, at its entry and at its exit. Only the entry counts; otherwise
// a rename would be counted twice and the kill could come after it.
bool IsAboutToRename(pid_t thread) {
  __ptrace_syscall_info call{};
  ptrace(PTRACE_GET_SYSCALL_INFO, thread, sizeof call, &call);
  if (call.op != PTRACE_SYSCALL_INFO_ENTRY) return false;
#ifdef SYS_rename
  if (call.entry.nr == SYS_rename) return true;
#endif
  return call.entry.nr == SYS_renameat || call.entry.nr == SYS_renameat2;
}

// Follows all threads of a traced child until it has ended. Gives the child's status.
int FollowAndKill(pid_t child, int renames) {
  for (int status;;) {
    // The negative number waits for the whole process group, and __WALL includes threads made by
    // clone.
    const pid_t thread = waitpid(-child, &status, __WALL);
    if (thread < 0 || (thread == child && !WIFSTOPPED(status))) return status;
    if (!WIFSTOPPED(status)) continue;
    const int signal = WSTOPSIG(status);
    // The first such stop comes from execve, and the options have to be set there, before the game
    // makes threads. Later ones come from clone, where setting them again changes nothing.
    if (signal == SIGTRAP)
      ptrace(PTRACE_SETOPTIONS, thread, 0, PTRACE_O_TRACECLONE | PTRACE_O_TRACESYSGOOD | PTRACE_O_EXITKILL);
    // PTRACE_O_TRACESYSGOOD adds 0x80 to the stops at system calls, which tells them from other
    // traps.
    const bool isCall = signal == (SIGTRAP | 0x80);
    // With 2, the first rename brings the count to 1 and goes on; the second brings it to 0 and is
    // not carried out.
    if (isCall && IsAboutToRename(thread) && --renames == 0) kill(child, SIGKILL);
    // Stops that belong to the tracing are swallowed; any other signal is passed on, so the game
    // meets it as it would without a tracer.
    ptrace(PTRACE_SYSCALL, thread, 0, isCall || signal == SIGTRAP || signal == SIGSTOP ? 0 : signal);
  }
}

}  // namespace

GameRun RunGameUntil(int killedAtRename, std::vector<std::string> options) {
  const TemporaryFolder folder;
  const std::string game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "bin/game";
  const std::string output = folder / "output", log = folder / "log";
  // These pointers lead into `game` and `options`, which must stay unchanged until execve.
  std::vector<const char*> words = {game.c_str()};
  for (const std::string& option : options) words.push_back(option.c_str());
  words.insert(words.end(), {"--log", "-", nullptr});
  // No display; the leak check needs ptrace itself.
  const std::string home = "HOME=" + folder.Path().string();
  const char* const environment[] = {"ASAN_OPTIONS=detect_leaks=0", home.c_str(), nullptr};
  const pid_t child = fork();
  if (child == 0) {
    setpgid(0, 0);
    dup2(open(output.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600), STDOUT_FILENO);
    dup2(open(log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600), STDERR_FILENO);
    if (killedAtRename > 0) ptrace(PTRACE_TRACEME, 0, 0, 0);
    execve(words[0], const_cast<char**>(words.data()), const_cast<char**>(environment));
    _exit(127);
  }
  // Parent and child both set the group, because either may run first and waitpid needs the group
  // to exist.
  setpgid(child, child);
  const int status = FollowAndKill(child, killedAtRename);
  return {WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL, WIFEXITED(status) ? WEXITSTATUS(status) : -1,
          Engine::Files::ReadText(output), Engine::Files::ReadText(log)};
}
