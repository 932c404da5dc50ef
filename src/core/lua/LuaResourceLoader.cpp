/*
 * Turns module names into sources by two separate routes. ReadFile and ReadFileStr change dots to
 * slashes, ask the content package and then fall back to the built-in resources. FindFile and the
 * ReadLocalFile functions instead try the search patterns in order on the file system, and leave
 * dots alone. The patterns are the loader's one piece of state, and the first route ignores them.
 */
#include "core/lua/LuaResourceLoader.h"

#include <algorithm>
#include <filesystem>

#include "core/files/GuardedFiles.h"
#include "core/files/PackageFiles.h"
#include "engine/content/BasicAssets.h"
#include "engine/content/Resources.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Text.h"

namespace {

std::string WithLuaEnding(std::string_view name) {
  // Adds the ending once: "a/b" and "a/b.lua" both give "a/b.lua". Names for ReadFile must still
  // come without it, since its dot would turn into a slash first.
  return std::string(name) + (name.ends_with(".lua") ? "" : ".lua");
}

std::string PackagedName(std::string_view name) {
  // The package names its assets flat, with % for each slash: "ui/login" becomes "ui%login.lua".
  return Engine::Replace(WithLuaEnding(name), "/", "%");
}

// Calls `read` with the built-in source, which is unloaded afterwards.
template <class Result, class Read>
std::optional<Result> FromResource(std::string_view name, const Read& read) {
  auto* source = Engine::Resources::Load<Engine::TextAsset>("Lua/" + WithLuaEnding(name));
  if (!source) return {};
  // The result has to be a copy of the data, because the asset is unloaded before it is returned.
  Result result = read(*source);
  Engine::Resources::Unload(source);
  return result;
}

}  // namespace

LuaResourceLoader& LuaResourceLoader::Instance() {
  struct Single {
    LuaResourceLoader loader;
  };
  return Engine::FreshState<Single>().loader;
}

LuaResourceLoader::Bytes LuaResourceLoader::ReadFile(std::string& fileName) const {
  fileName = Engine::Replace(fileName, ".", "/");
  Bytes bytes = ReadDownLoadFile(fileName);
  // An empty file in the package counts as found here, whereas ReadFileStr goes on to the built-in
  // resources when the text is empty.
  return bytes ? bytes : ReadResourceFile(fileName);
}

LuaResourceLoader::Bytes LuaResourceLoader::ReadDownLoadFile(std::string_view fileName) const {
  return PackageFiles::Current().LoadBytes("lua", PackagedName(fileName));
}

LuaResourceLoader::Bytes LuaResourceLoader::ReadResourceFile(std::string_view fileName) const {
  return FromResource<std::vector<uint8_t>>(fileName, [](const Engine::TextAsset& source) { return source.Bytes(); });
}

LuaResourceLoader::Text LuaResourceLoader::ReadFileStr(std::string& fileName) const {
  Engine::Log::Info("ReadFileStr fileName = " + fileName);
  fileName = Engine::Replace(fileName, ".", "/");
  Text text = ReadDownLoadFileStr(fileName);
  return text && !text->empty() ? text : ReadResourceFileStr(fileName);
}

LuaResourceLoader::Text LuaResourceLoader::ReadDownLoadFileStr(std::string_view fileName) const {
  return PackageFiles::Current().LoadText("lua", PackagedName(fileName));
}

LuaResourceLoader::Text LuaResourceLoader::ReadResourceFileStr(std::string_view fileName) const {
  return FromResource<std::string>(fileName, [](const Engine::TextAsset& source) { return source.Text(); });
}

bool LuaResourceLoader::AddSearchPath(const std::string& path, bool front) {
  // A known pattern keeps its place, even when it is added again with `front` set.
  if (std::ranges::find(_searchPaths, path) != _searchPaths.end()) return false;
  _searchPaths.insert(front ? _searchPaths.begin() : _searchPaths.end(), path);
  return true;
}

bool LuaResourceLoader::RemoveSearchPath(const std::string& path) {
  return std::erase(_searchPaths, path) > 0;
}

LuaResourceLoader::Text LuaResourceLoader::FindFile(const std::string& fileName) const {
  // An empty name gives an empty path, not nil, so a result from here does not prove that a file
  // exists.
  if (fileName.empty()) return "";
  if (std::filesystem::path(fileName).is_absolute()) return WithLuaEnding(fileName);
  // The patterns bring their own ending: "ui/view.lua" is cut to "ui/view", and "/data/Lua/?.lua"
  // then gives "/data/Lua/ui/view.lua".
  const std::string name = fileName.ends_with(".lua") ? fileName.substr(0, fileName.size() - 4) : fileName;
  for (const std::string& pattern : _searchPaths) {
    const std::string path = Engine::Replace(pattern, "?", name);
    if (Engine::Files::Exists(path)) return path;
  }
  return {};
}

LuaResourceLoader::Bytes LuaResourceLoader::ReadLocalFile(const std::string& fileName) const {
  const Text path = FindFile(fileName);
  // Checked again because FindFile returns absolute and empty paths without looking at the disk.
  return path && Engine::Files::Exists(*path) ? GuardedFiles::LoadFileBytes(*path) : std::nullopt;
}

LuaResourceLoader::Text LuaResourceLoader::ReadLocalFileStr(const std::string& fileName) const {
  const Text path = FindFile(fileName);
  return path && Engine::Files::Exists(*path) ? Text(GuardedFiles::LoadFile(*path)) : std::nullopt;
}
