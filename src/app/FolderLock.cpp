/*
 * Makes the data folder if need be, opens the folder itself and holds an exclusive flock on it
 * until the destructor closes the descriptor.
 */
#include "app/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <stdexcept>

#include "engine/device/Files.h"
#include "engine/values/Error.h"

FolderLock::FolderLock(const std::string& folder) {
  try {
    Engine::Files::CreateFolder(folder);
  } catch (const Engine::Error& error) {
    throw std::runtime_error("The data folder can't be made: " + error.Message() +
                             ". Name one that can be written: --data DIR");
  }
  // O_CLOEXEC keeps a program that the game executes from inheriting the descriptor, and the lock
  // with it.
  m_file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  // Some file systems know no locks: the game runs there all the same.
  if (m_file < 0 || flock(m_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  // A constructor that throws gets no destructor call, so the descriptor is closed here.
  close(m_file);
  throw std::runtime_error("Another copy of the game uses the data folder " + folder +
                           ". Give this one a folder of its own: --data DIR");
}

FolderLock::~FolderLock() {
  if (m_file >= 0) close(m_file);
}
