#pragma once

#include <string>
#include <vector>

// How a run of the real `game` in a process of its own has ended.
struct GameRun {
  bool isKilled;
  int exitCode;        // unless it was killed
  std::string output;  // what its scripts have printed
  std::string log;
};

// Runs the game without a display. Every file gets its final name by a rename, so killing the game before each one in
// turn leaves every state that a sudden end can leave: `killedAtRename` counts from 1, and 0 lets it go on.
GameRun RunGameUntil(int killedAtRename, std::vector<std::string> options);
