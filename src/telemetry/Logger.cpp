#include "telemetry/Logger.h"

#include <map>
#include <mutex>

namespace {

// Held only briefly: a writer copies the route and unlocks.
std::mutex mutex;

}  // namespace

Logger& Logger::Get(std::string_view name) {
  static std::map<std::string, Logger, std::less<>> loggers;
  std::lock_guard lock(mutex);
  const auto found = loggers.find(name);
  return found != loggers.end() ? found->second : loggers[std::string(name)];
}

std::shared_ptr<const Logger::Route> Logger::GetRoute() const {
  std::lock_guard lock(mutex);
  return m_route;
}

void Logger::Write(LogLevel level, const std::string& text) const {
  const std::shared_ptr<const Route> route = GetRoute();
  if (!route || level < route->lowest) return;
  for (const std::shared_ptr<Appender>& appender : route->appenders) appender->Append(text);
}

void Logger::Configure(LogLevel lowest, Appenders appenders) {
  auto route = std::make_shared<const Route>(Route{lowest, std::move(appenders)});
  // The old appenders are destroyed outside the lock; their threads may be in the middle of something.
  std::unique_lock lock(mutex);
  m_route.swap(route);
}
