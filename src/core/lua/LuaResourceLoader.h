#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/TypeInfoFwd.h"

// Finds the source of a script module: in the content package "lua", downloaded or shipped, where "ui.login.view" is
// the asset ui%login%view.lua, else among the built-in resources, as Lua/ui/login/view.lua.
class LuaResourceLoader {
 public:
  using Bytes = std::optional<std::vector<uint8_t>>;
  using Text = std::optional<std::string>;

  // The only one.
  static LuaResourceLoader& Instance();

  // The bytes of a module, as in ReadFile("ui.login.view"), from the content package or the built-in resources; nil
  // when there is none. Also gives the name with slashes in place of dots.
  Bytes ReadFile(std::string& fileName) const;
  // Looks only into the content package, for a name with slashes.
  Bytes ReadDownLoadFile(std::string_view fileName) const;
  // Looks only into the built-in resources, for a name with slashes.
  Bytes ReadResourceFile(std::string_view fileName) const;
  // As ReadFile, as text.
  Text ReadFileStr(std::string& fileName) const;
  // Looks only into the content package, for a name with slashes.
  Text ReadDownLoadFileStr(std::string_view fileName) const;
  // Looks only into the built-in resources, for a name with slashes.
  Text ReadResourceFileStr(std::string_view fileName) const;

  // Lets FindFile and ReadLocalFile look into a folder, by a pattern such as "/data/Lua/?.lua". `require` doesn't.
  // False when the pattern was added before.
  bool AddSearchPath(const std::string& path, bool front);
  // False for a pattern that was not added.
  bool RemoveSearchPath(const std::string& path);
  // The path of a module such as "ui/login/view" in the first folder that has it; nil when none has. An absolute path
  // comes back unchecked.
  Text FindFile(const std::string& fileName) const;
  // The bytes of the file that FindFile finds; nil when there is none.
  Bytes ReadLocalFile(const std::string& fileName) const;
  // The text of the file that FindFile finds; nil when there is none.
  Text ReadLocalFileStr(const std::string& fileName) const;

  static void Describe(Engine::TypeInfo<LuaResourceLoader>& type);

 private:
  std::vector<std::string> _searchPaths;
};
