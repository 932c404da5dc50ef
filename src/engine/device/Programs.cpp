#include "engine/device/Programs.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <thread>

namespace Engine {

bool StartProgram(const std::string& path, const std::vector<std::string>& arguments) {
  std::vector<const char*> words{path.c_str()};
  for (const std::string& argument : arguments) words.push_back(argument.c_str());
  words.push_back(nullptr);

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  for (const int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) {
    posix_spawn_file_actions_addopen(&files, stream, "/dev/null", O_RDWR, 0);
  }
  // The process may outlive the game, and would keep its sockets open.
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  pid_t child;
  const int error = posix_spawn(&child, words[0], &files, nullptr, const_cast<char**>(words.data()), environ);
  posix_spawn_file_actions_destroy(&files);
  if (error != 0) return false;

  // Reaps the process. The thread holds nothing but its id, so the game may end before it.
  std::thread([child] {
    while (waitpid(child, nullptr, 0) < 0 && errno == EINTR) continue;
  }).detach();
  return true;
}

}  // namespace Engine
