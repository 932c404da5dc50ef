/*
 * Flushes the C++ and the C output stream and turns success into failure when either reports an
 * error.
 */
#include "engine/device/StandardOutput.h"

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <iostream>

namespace Engine {

int EndOutput(int exitCode) {
  // Cleared so that the message names no older, unrelated error.
  errno = 0;
  const bool isWritten = std::cout.flush() && std::fflush(stdout) == 0 && std::ferror(stdout) == 0;
  if (isWritten) return exitCode;
  std::cerr << "Standard output could not be written whole" << (errno ? ": " : "")
            << (errno ? std::strerror(errno) : "") << "\n";
  return exitCode == 0 ? 1 : exitCode;
}

}  // namespace Engine
