/*
 * Reads small files only after checking what stands at the path, and gets whatever fails the check
 * out of the way. Both readers share one routine and differ in the function that removes a
 * rejected file.
 */
#include "engine/device/KeptFiles.h"

#include <filesystem>

#include "engine/device/Discard.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"

namespace Engine {
namespace {

namespace fs = std::filesystem;

std::optional<std::string> ReadUpTo(const std::string& path, int64_t mostBytes, void (*remove)(const std::string&)) {
  std::error_code ignored;
  const fs::file_status status = fs::status(path, ignored);
  // A status that could not be found out has the type none and counts as missing too. A rejected
  // file gives an empty text instead, so callers can tell the two apart.
  if (!fs::exists(status)) return std::nullopt;
  if (fs::is_regular_file(status) && Files::Size(path) <= mostBytes) return Files::ReadText(path);
  Log::Warning("The game has never written this, so it isn't read: " + path);
  remove(path);
  return "";
}

}  // namespace

std::optional<std::string> KeptFiles::Read(const std::string& path, int64_t mostBytes) {
  return ReadUpTo(path, mostBytes, &SetAside);
}

std::optional<std::string> KeptFiles::ReadLog(const std::string& path, int64_t mostBytes) {
  return ReadUpTo(path, mostBytes, &Discard);
}

void KeptFiles::SetAside(const std::string& path) {
  // This looks at a link itself, so one whose target is gone still counts as there.
  const auto isThere = [](const std::string& file) {
    std::error_code ignored;
    return fs::exists(fs::symlink_status(file, ignored));
  };
  if (!isThere(path)) return;
  const std::string aside = path + ".damaged";
  if (isThere(aside)) Discard(aside);  // a file and a folder can't replace each other
  Files::Move(path, aside);
}

}  // namespace Engine
