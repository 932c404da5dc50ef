/*
 * Runs the game as a child of a shell, with its standard output on a pipe for the test to read and
 * its standard error in a file of the temporary folder. ReadLine and ReadAll take from the same
 * pipe and can be used until Wait closes it. Wait also clears the pointer, so the destructor does
 * not close the pipe twice.
 */
#include "app/GameProcess.h"

#include <sys/wait.h>

#include <filesystem>
#include <utility>

#include "engine/device/Files.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"

GameProcess::GameProcess(std::string_view script, std::string_view options) {
  Engine::Files::Write(m_folder / "script.lua", script);
  const std::string game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "bin/game";
  const std::string command = Engine::Format("timeout 600 '{0}' {1} --log - --data '{2}' --script '{3}' 2>'{4}'", game,
                                             options, m_folder / "data", m_folder / "script.lua", m_folder / "log");
  m_output = popen(command.c_str(), "r");
}

GameProcess::~GameProcess() {
  if (m_output) pclose(m_output);
}

std::string GameProcess::ReadLine() {
  // fgets takes at most 255 characters here, so a longer line comes back in several pieces.
  char line[256];
  return fgets(line, sizeof line, m_output) ? std::string(Engine::Trim(line)) : "";
}

std::vector<std::string> GameProcess::ReadAll() {
  std::vector<std::string> lines;
  // ReadLine gives an empty string for a blank line too, so reading stops there as it does at the
  // end.
  for (std::string line; !(line = ReadLine()).empty();) lines.push_back(line);
  return lines;
}

// Reading on to the end lets the game finish its writing; a pipe closed earlier could end it with
// SIGPIPE.
int GameProcess::Wait() {
  while (fgetc(m_output) != EOF) continue;
  const int status = pclose(std::exchange(m_output, nullptr));
  return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

std::string GameProcess::Log() const {
  return Engine::Files::ReadText(m_folder / "log");
}
