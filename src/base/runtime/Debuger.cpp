#include "base/runtime/Debuger.h"

#include "engine/device/Log.h"

using Engine::LogType;

namespace {

void Write(const std::atomic<bool>& isClosed, LogType type, std::string_view message) {
  if (!isClosed) Engine::Log::Write(type, message, Engine::LogSource::Debuger);
}

}  // namespace

void Debuger::Log(std::string_view message) {
  Write(s_log_close, LogType::Log, message);
}

void Debuger::LogWarning(std::string_view message) {
  Write(s_logwarning_close, LogType::Warning, message);
}

void Debuger::LogError(std::string_view message) {
  Write(s_logerror_close, LogType::Error, message);
}
