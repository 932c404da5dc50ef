#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/TypeInfoFwd.h"

// Finds the source of a script module: in the downloaded content package "lua", where "ui.login.view" is the asset
// ui%login%view.lua, else among the built-in resources, as Lua/ui/login/view.lua.
class LuaResourceLoader {
 public:
  using Bytes = std::optional<std::vector<uint8_t>>;
  using Text = std::optional<std::string>;

  static LuaResourceLoader& Instance();

  // Turns the dots of the name into slashes: that is what the chunk is called.
  Bytes ReadFile(std::string& fileName) const;
  Bytes ReadDownLoadFile(std::string_view fileName) const;
  Bytes ReadResourceFile(std::string_view fileName) const;
  Text ReadFileStr(std::string& fileName) const;
  Text ReadDownLoadFileStr(std::string_view fileName) const;
  Text ReadResourceFileStr(std::string_view fileName) const;

  // Scripts also look into folders, by patterns such as "/data/Lua/?.lua".
  bool AddSearchPath(const std::string& path, bool front);
  bool RemoveSearchPath(const std::string& path);
  Text FindFile(const std::string& fileName) const;
  Bytes ReadLocalFile(const std::string& fileName) const;
  Text ReadLocalFileStr(const std::string& fileName) const;

  static void Describe(Engine::TypeInfo<LuaResourceLoader>& type);

 private:
  std::vector<std::string> _searchPaths;
};
