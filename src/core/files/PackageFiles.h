#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/PluggedIn.h"

// The assets of the content packages: the downloaded copy, else the shipped one, else nothing.
class PackageFiles : public Engine::PluggedIn<PackageFiles> {
 public:
  virtual ~PackageFiles() = default;
  virtual std::optional<std::vector<uint8_t>> LoadBytes(std::string_view, std::string_view) { return {}; }
  virtual std::optional<std::string> LoadText(std::string_view, std::string_view) { return {}; }
};
