/*
 * Makes a uniquely named folder below the system's temporary one and deletes it with all its
 * content.
 */
#include "support/TemporaryFolder.h"

#include <cstdlib>
#include <stdexcept>

TemporaryFolder::TemporaryFolder() {
  std::string pattern = std::filesystem::temp_directory_path() / "game-test-XXXXXX";
  // mkdtemp replaces the X's in place, so afterwards `pattern` is the real path.
  if (!mkdtemp(pattern.data())) throw std::runtime_error("cannot make a folder at " + pattern);
  m_path = pattern;
}

TemporaryFolder::~TemporaryFolder() {
  // With an error code remove_all reports failures without throwing, which a destructor must not
  // do.
  std::error_code ignored;
  std::filesystem::remove_all(m_path, ignored);
}
