/*
 * Cuts a text to a fixed limit and hands it to the current server log.
 */
#include "telemetry/LogUtil.h"

#include "engine/values/Characters.h"
#include "telemetry/ServerLog.h"

void LogUtil::OperateLog(std::string_view text) {
  constexpr int32_t kMostCharacters = 102400;
  constexpr int32_t kSeconds = 60;
  ServerLog::Current().Send(Engine::CutToUnits(text, kMostCharacters), kSeconds);
}
