#include "telemetry/Log4NetManager.h"

#include <memory>
#include <mutex>
#include <vector>

#include "core/account/ServerState.h"
#include "core/account/UrlReplaceModel.h"
#include "core/account/UtilUserData.h"
#include "core/clocks/TimerManager.h"
#include "core/device/DeviceTexts.h"
#include "core/json/JsonText.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Work.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Text.h"
#include "telemetry/Log4NetFileManager.h"
#include "telemetry/Logger.h"

namespace {

constexpr int32_t REPORT_INTERVAL = 30;

struct Keyword {
  std::string text;  // in lower case
  bool isReported;
  std::string sdk, process;
};
using Keywords = std::vector<Keyword>;

struct Reports {
  // Re-entrant: a report whose file cannot be written causes an exception of its own.
  std::recursive_mutex mutex;
  std::string prefix;
  Engine::Dictionary<std::string, int32_t> lastTimes;
  std::shared_ptr<const Keywords> keywords;  // null until the scripts have sent some

  std::atomic<bool> isInited = false;
  std::atomic<int32_t> seconds = 0;  // the game's time in this frame
  int listener = 0;

  void ResetForTests() {
    Log4NetManager::UnInit();
    std::lock_guard lock(mutex);
    isInited = false;
    lastTimes.Clear();
    keywords.reset();
    Log4NetManager::needReportUnhandled = false;
  }
};

Reports& GetReports() {
  return Engine::FreshState<Reports>();
}

void NoteTime() {
  GetReports().seconds = static_cast<int32_t>(Engine::Clock::Time());
}

void Hear(const Engine::LogLine& line) {
  try {
    Log4NetManager::Handler(line.text, line.stack, line.type);
  } catch (const std::exception& error) {
    Engine::Log::Error(error.what());
  }
}

// Half a minute must lie between two reports of one part of the game.
bool IsDue(Reports& reports, const std::string& part) {
  if (Engine::IsMainThread()) NoteTime();
  const int32_t now = reports.seconds;
  const int32_t* last = reports.lastTimes.Find(part);
  if (last && now < *last + REPORT_INTERVAL) return false;
  reports.lastTimes[part] = now;
  return true;
}

}  // namespace

// ---- Start and end ----

void Log4NetManager::Init() {
  Reports& reports = GetReports();
  InitLogExceptionPrefix();
  if (reports.listener == 0) reports.listener = Engine::Log::AddThreadListener(&Hear);
  if (reports.isInited.exchange(true)) return;
  Engine::FrameLoop::Set(Engine::FrameTask::LogClock, &NoteTime);
  SendUnfinishedReport();
}

void Log4NetManager::UnInit() {
  int& listener = GetReports().listener;
  if (listener != 0) Engine::Log::RemoveListener(listener);
  listener = 0;
}

void Log4NetManager::InitLogExceptionPrefix() {
  std::string prefix = "{";
  AddJsonString(prefix, "type", "SDK Exception");
  AddJsonString(prefix, "application", "MV5");
  AddJsonString(prefix, "version", Engine::Application::current.version);
  AddJsonLong(prefix, "uid", UtilUserData::NumberOnServer(ServerState::Current().UserId()));
  AddJsonString(prefix, "did", GetAdvertiseId());
  AddJsonString(prefix, "platform", GetPlatform());
  AddJsonLong(prefix, "build_time", Const::BUILD_VERSION_TIME());
  AddJsonString(prefix, "device", GetDevice());
  AddJsonString(prefix, "env", Const::IS_RELEASE ? "online" : UrlReplaceModel::GetEnvName());
  AddJsonString(prefix, "ip", UtilUserData::ip);
  std::lock_guard lock(GetReports().mutex);
  GetReports().prefix = std::move(prefix);
}

void Log4NetManager::SendUnfinishedReport() {
  if (!GetReports().isInited) return;
  const auto lines = Log4NetFileManager::GetCachedLog();
  if (!lines) return;
  for (const std::string& line : *lines) {
    if (!line.empty()) Fatal(line);
  }
}

// ---- Exceptions ----

void Log4NetManager::Handler(std::string_view message, std::string_view stack, Engine::LogType type) {
  if (type != Engine::LogType::Exception && type != Engine::LogType::Assert) return;
  Reports& reports = GetReports();
  std::shared_ptr<const Keywords> keywords;
  {
    std::lock_guard lock(reports.mutex);
    keywords = reports.keywords;
  }
  if (!reports.isInited || !keywords) return;

  const auto text = [&] { return std::string(message) + "\n" + std::string(stack); };
  const std::string places[] = {Engine::ToLower(message), Engine::ToLower(stack)};
  for (const Keyword& keyword : *keywords) {
    if (places[0].find(keyword.text) == std::string::npos && places[1].find(keyword.text) == std::string::npos)
      continue;
    if (keyword.isReported) LogSDKException(keyword.sdk, keyword.process, text());
    return;
  }
  if (needReportUnhandled) LogSDKException("UnhandledSDK", "UnhandledProcess", text());
}

void Log4NetManager::LogSDKException(std::string_view sdk, std::string_view process, std::string_view text) {
  Reports& reports = GetReports();
  if (!reports.isInited) return;
  std::lock_guard lock(reports.mutex);
  if (!IsDue(reports, std::string(sdk) + "_" + std::string(process))) return;

  std::string report = reports.prefix;
  AddJsonStringBetter(report, "sdk_name", sdk);
  AddJsonStringBetter(report, "sdk_process", process);
  AddJsonLong(report, "time", TimerManager::UnixTime());
  AddJsonStringBetter(report, "exception", text);
  DropLastComma(report);
  report += '}';
  Log4NetFileManager::WriteLine(report);
  Fatal(report);
}

bool Log4NetManager::StringContains(std::string_view source, std::string_view target, bool ignoresCase) {
  if (!ignoresCase) return source.find(target) != source.npos;
  return Engine::ToLower(source).find(Engine::ToLower(target)) != std::string::npos;
}

// ---- Keywords ----

void Log4NetManager::UpdateConf() {
  const JSONObject file = Log4NetFileManager::GetLog4netConfig();
  if (!file) return;
  auto keywords = std::make_shared<Keywords>();
  const JSONObject entries = file.GetField("log4net_config");
  for (int32_t i = 0; entries.IsArray() && i < entries.list_count(); ++i) {
    const JSONObject entry = entries.GetListAt(i);
    const std::string word = entry.GetField("key_word").TextOr("");
    const JSONObject isReported = entry.GetField("report");
    if (word.empty()) continue;
    keywords->push_back({Engine::ToLower(word), isReported.IsBool() && isReported.AsBool(),
                         entry.GetField("sdk_name").TextOr(""), entry.GetField("sdk_process").TextOr("")});
  }
  std::lock_guard lock(GetReports().mutex);
  GetReports().keywords = std::move(keywords);
}

void Log4NetManager::UpdateLog4NetConf(std::string_view json) {
  Log4NetFileManager::SaveLog4netConfig(json);
  UpdateConf();
}

// ---- Loggers ----

void Log4NetManager::Debug(const std::string& text) {
  Logger::Get("ExceptionLogger").Write(LogLevel::Debug, text);
}
void Log4NetManager::Info(const std::string& text) {
  Logger::Get("ExceptionLogger").Write(LogLevel::Info, text);
}
void Log4NetManager::Warn(const std::string& text) {
  Logger::Get("ExceptionLogger").Write(LogLevel::Warn, text);
}
void Log4NetManager::Error(const std::string& text) {
  Logger::Get("ExceptionLogger").Write(LogLevel::Error, text);
}
void Log4NetManager::Fatal(const std::string& text) {
  Logger::Get("ExceptionLogger").Write(LogLevel::Fatal, text);
}
void Log4NetManager::CBFatal(const std::string& text) {
  Logger::Get("CBLogger").Write(LogLevel::Fatal, text);
}
void Log4NetManager::CBFatalOffline(const std::string& text) {
  Logger::Get("CBLoggerOffline").Write(LogLevel::Fatal, text);
}
