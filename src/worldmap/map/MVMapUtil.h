#pragma once

#include <string>
#include <string_view>

// The helpers of the world map's scripts.
class MVMapUtil {
 public:
  // The file path + ".txt" of the package "static_files"; empty when it is missing.
  static std::string GetMapDataText(std::string_view path);
};
