#pragma once

#include <string>

// Sends the log to a file instead of standard error. The terminal then shows only what somebody should act on:
// exceptions with their stack, and mistakes in content files.
//
// The log of the run before is kept beside the new one, with ".1" after its name. Only the user can read the two,
// because they name his account and his device. A log that has grown too long loses its older half.
class RunLog {
 public:
  // From now on, until the program has ended. Throws when the file can't be written.
  static void WriteTo(const std::string& path);
};
