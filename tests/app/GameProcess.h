#pragma once

#include <cstdio>
#include <string>
#include <string_view>
#include <vector>

#include "support/TemporaryFolder.h"

// The real `game` in a process of its own, which runs a script on a new data folder.
class GameProcess {
 public:
  explicit GameProcess(std::string_view script, std::string_view options = "--offline --step 0.063");
  ~GameProcess();
  GameProcess(const GameProcess&) = delete;
  GameProcess& operator=(const GameProcess&) = delete;

  std::string ReadLine();  // without its line feed; empty when the process has ended
  std::vector<std::string> ReadAll();
  // Drops the rest of the output and waits for the end. Gives the exit code, or -1 after a signal.
  int Wait();
  std::string Log() const;

 private:
  TemporaryFolder m_folder;
  FILE* m_output;
};
