/*
 * Starts programs with posix_spawnp, on the calling thread or, after StartProgramsFreely, on one
 * lasting thread. In the second case StartProgram wraps the start in a task, StartingThread queues
 * and runs it, and the caller waits for the result. Both ways end in Start, which leaves a small
 * thread behind to wait for the child.
 */
#include "engine/device/Programs.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

namespace Engine {
namespace {

class StartingThread {
 public:
  StartingThread() {
    std::thread([this] { Serve(); }).detach();
  }

  // Blocks until the serving thread has run the task. The future must be taken first, because the
  // task is moved into the queue.
  bool Run(std::packaged_task<bool()> start) {
    std::future<bool> result = start.get_future();
    {
      const std::lock_guard lock(m_mutex);
      m_waiting.push_back(std::move(start));
    }
    m_wake.notify_one();
    return result.get();
  }

 private:
  [[noreturn]] void Serve() {
    std::unique_lock lock(m_mutex);
    for (;;) {
      m_wake.wait(lock, [this] { return !m_waiting.empty(); });
      std::packaged_task<bool()> start = std::move(m_waiting.front());
      m_waiting.pop_front();
      // The lock is released while a task runs, so other callers can queue theirs meanwhile. The
      // tasks still run one after another.
      lock.unlock();
      start();
      lock.lock();
    }
  }

  std::mutex m_mutex;
  std::condition_variable m_wake;
  std::deque<std::packaged_task<bool()>> m_waiting;
};

// Never freed: its thread runs until the process ends.
StartingThread* g_startingThread = nullptr;

bool Start(const std::string& program, const std::vector<std::string>& arguments) {
  std::vector<const char*> words{program.c_str()};
  for (const std::string& argument : arguments) words.push_back(argument.c_str());
  // The argument list must end with a null pointer. The words point into the caller's strings,
  // which outlive the call.
  words.push_back(nullptr);

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  for (const int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) {
    posix_spawn_file_actions_addopen(&files, stream, "/dev/null", O_RDWR, 0);
  }
  // The process may outlive the game, and would keep its sockets open.
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  pid_t child;
  const int error = posix_spawnp(&child, words[0], &files, nullptr, const_cast<char**>(words.data()), environ);
  posix_spawn_file_actions_destroy(&files);
  if (error != 0) return false;

  // Reaps the process. The thread holds nothing but its id, so the game may end before it.
  std::thread([child] {
    while (waitpid(child, nullptr, 0) < 0 && errno == EINTR) continue;
  }).detach();
  return true;
}

}  // namespace

bool StartProgram(const std::string& program, const std::vector<std::string>& arguments) {
  if (!g_startingThread) return Start(program, arguments);
  // Capturing by reference works because Run doesn't return before the task has finished.
  return g_startingThread->Run(std::packaged_task<bool()>([&] { return Start(program, arguments); }));
}

void StartProgramsFreely() {
  if (!g_startingThread) g_startingThread = new StartingThread;
}

}  // namespace Engine
