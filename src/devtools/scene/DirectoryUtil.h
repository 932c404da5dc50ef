#pragma once

#include <string>

#include "engine/values/TypeInfoFwd.h"

// Shows a directory in the file manager of the developer's machine, through the shipped script "sh/openDir.sh".
class DirectoryUtil {
 public:
  static void Describe(Engine::TypeInfo<DirectoryUtil>& type);
  static void OpenDirectory(const std::string& path);  // doesn't wait

  static inline std::string shellPath;  // the script that was to be run last
};
