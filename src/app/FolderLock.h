#pragma once

#include <string>

// Keeps a second copy of the game out of a data folder, where each would undo what the other saves. The lock ends with
// this object, and with the process however that ends.
class FolderLock {
 public:
  // Creates the folder when there is none. Throws when another copy has it.
  explicit FolderLock(const std::string& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int m_file = -1;
};
