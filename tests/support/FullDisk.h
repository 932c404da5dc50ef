/*
 * Lowers the process's own file size limit to zero for a scope, then puts it back.
 */
#pragma once

#include <sys/resource.h>

#include <csignal>

// While it lives, no file can grow.
class FullDisk {
 public:
  FullDisk() {
    getrlimit(RLIMIT_FSIZE, &m_before);
    // The hard limit stays as it was, so that the destructor may raise the soft one again.
    const rlimit none = {0, m_before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &m_before);
    std::signal(SIGXFSZ, m_handler);
  }
  FullDisk(const FullDisk&) = delete;
  FullDisk& operator=(const FullDisk&) = delete;

 private:
  // Growing a file past the limit raises SIGXFSZ, which by default ends the process; ignored, the
  // write fails with EFBIG.
  void (*m_handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
  rlimit m_before;
};
