#include "telemetry/Log4NetFileManager.h"

#include <mutex>

#include "core/files/GuardedFiles.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/values/Text.h"

using Engine::Files;

namespace {

// Re-entrant: the handler of a full disk may cause another report.
std::recursive_timed_mutex mutex;

std::unique_lock<std::recursive_timed_mutex> Lock() {
  return std::unique_lock(mutex, std::chrono::seconds(3));
}

std::string PathOf(const char* name) {
  return Engine::Application::current.persistentDataPath + "/" + name;
}
std::string CachePath() {
  return PathOf("log4net.txt");
}
std::string ConfigPath() {
  return PathOf("log4net_config.txt");
}

}  // namespace

void Log4NetFileManager::WriteLine(std::string_view text) {
  if (const auto lock = Lock()) GuardedFiles::AppendFile(CachePath(), text);
}

void Log4NetFileManager::RemoveLine(std::string_view text) {
  const auto lock = Lock();
  if (!lock) return;
  std::string kept;
  const std::string content = Files::ReadText(CachePath());
  for (const std::string_view line : Engine::Split(content, "\n")) {
    if (!line.empty() && line != text) kept.append(line).append("\n");
  }
  Files::WriteSafely(CachePath(), kept + "\n");
}

std::optional<std::vector<std::string>> Log4NetFileManager::GetCachedLog() {
  const auto lock = Lock();
  if (!lock || !Files::Exists(CachePath())) return {};
  const std::string content = GuardedFiles::LoadFile(CachePath());
  const std::vector<std::string_view> lines = Engine::Split(content, "\n");
  return std::vector<std::string>(lines.begin(), lines.end());
}

JSONObject Log4NetFileManager::GetLog4netConfig() {
  std::string text;
  if (!Files::Exists(ConfigPath()) || GuardedFiles::LoadText(ConfigPath(), text) != 0) return nullptr;
  return Engine::Trim(text).empty() ? JSONObject(nullptr) : JSONObject(text);
}

void Log4NetFileManager::SaveLog4netConfig(std::string_view text) {
  GuardedFiles::SaveFile(ConfigPath(), text);
}
