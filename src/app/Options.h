#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

// What the command line of the game asks for.
struct Options {
  std::string content;     // built-in resources
  std::string data;        // writable folder
  std::string server;      // HOST:PORT; empty: a server of our own
  std::string script;      // Lua file to run once the scripts are up
  std::string screenshot;  // PNG file for the last frame
  std::string log;         // file for the log; "-", or nothing: standard error
  bool offline = false;
  bool window = false;  // the command line asks for one unless it says otherwise
  // Scripts write only in the data folder. The command line asks for it unless it names a script, which is the user's.
  bool keepsToOwnFiles = false;
  bool help = false;
  int battleHash = 0;          // log a shown battle's hash every so many frames
  std::optional<int> frames;   // end after so many
  std::optional<double> step;  // seconds that each frame counts; without it frames run in real time
};

extern const char* const kUsage;

// Wrong use of the command line; the message says what is wrong.
struct UsageError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

Options ParseOptions(const std::vector<std::string>& arguments);
