/*
 * Turns an XML text into routes for the named loggers. The appenders are built first and kept by
 * name, then each logger gets a level and the appenders it refers to, which several loggers may
 * share. The text applied last is remembered: the same text again changes nothing, and closing
 * forgets it so that it can be applied anew.
 */
#include "telemetry/LoggingConfiguration.h"

#include <map>
#include <pugixml.hpp>

#include "core/cipher/Secrets.h"
#include "engine/content/BasicAssets.h"
#include "engine/content/Resources.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Text.h"
#include "telemetry/HttpAppender.h"

namespace {

// Close resets just these names, so a logger added to the configuration has to be listed here for
// its appenders to be let go.
constexpr const char* kLoggers[] = {"ExceptionLogger", "CBLogger", "CBLoggerOffline"};

// Replaces each name in braces by its setting: with "host" set to "abc", "{host}/log" becomes
// "abc/log". An opening brace without a closing one ends the work, and the rest stays as it is.
std::string FillSettings(std::string text) {
  for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at)) {
    const size_t end = text.find('}', at);
    if (end == text.npos) break;
    const std::string setting = Secrets::Get(text.substr(at + 1, end - at - 1));
    text.replace(at, end + 1 - at, setting);
    // Goes on behind the inserted value, so braces inside a setting are not filled in turn and
    // cannot cause an endless loop.
    at += setting.size();
  }
  return text;
}

// Returns null for an unknown type. The numeric and boolean options fall back to the appender's
// own defaults when their element is absent; the endpoint has no fallback and becomes empty.
std::shared_ptr<Appender> MakeAppender(const pugi::xml_node& node) {
  const std::string_view type = node.attribute("type").value();
  if (type == "ConsoleDebugAppender") return std::make_shared<ConsoleDebugAppender>();
  if (type != "HttpAppender") return nullptr;
  const auto option = [&](const char* name) { return node.child(name).attribute("value"); };
  auto appender = std::make_shared<HttpAppender>();
  appender->HttpEndpoint = FillSettings(option("HttpEndpoint").value());
  appender->ErrorMaxRetries = option("ErrorMaxRetries").as_int(appender->ErrorMaxRetries);
  appender->ErrorSleepTime = option("ErrorSleepTime").as_int(appender->ErrorSleepTime);
  appender->UseLocalCache = option("UseLocalCache").as_bool(appender->UseLocalCache);
  return appender;
}

// Upper and lower case are the same here. An unknown or absent level gives Debug, the lowest, so
// that nothing is filtered out by mistake.
LogLevel ReadLevel(std::string_view name) {
  for (const Engine::EnumMember& level : Engine::EnumOf<LogLevel>().Members()) {
    if (Engine::EqualsIgnoringCase(level.name, name)) return static_cast<LogLevel>(level.number);
  }
  return LogLevel::Debug;
}

// The text that the loggers follow now; empty is none.
std::string& UsedConfiguration() {
  struct Configured {
    std::string xml;
    // The appenders' threads must not outlive the test that has started them.
    void ResetForTests() { LoggingConfiguration::Close(); }
  };
  return Engine::FreshState<Configured>().xml;
}

}  // namespace

void LoggingConfiguration::Configure() {
  auto* text = Engine::Resources::Load<Engine::TextAsset>("log4net");
  if (!text) return Engine::Log::Error("The built-in text \"log4net\" is missing");
  Configure(text->Text());
  // The text can go now, because what must last of it has been copied.
  Engine::Resources::Unload(text);
}

void LoggingConfiguration::Configure(std::string_view xml) {
  // After a restart in place the appenders go on with what waits for its collector.
  if (xml == UsedConfiguration()) return;
  pugi::xml_document document;
  // A text that cannot be parsed is given up before any logger is touched, so the former routes
  // stay in force.
  if (const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size()); !result) {
    return Engine::Log::Error(std::string("log4net: ") + result.description());
  }
  const pugi::xml_node root = document.document_element();
  std::map<std::string, std::shared_ptr<Appender>> appenders;
  for (const pugi::xml_node& node : root.children("appender")) {
    const char* name = node.attribute("name").value();
    // An unknown kind stays in the map as null, and the loggers below pass over it.
    appenders[name] = MakeAppender(node);
    if (!appenders[name]) Engine::Log::Error(std::string("log4net: no such kind of appender: ") + name);
  }
  for (const pugi::xml_node& node : root.children("logger")) {
    Logger::Appenders used;
    for (const pugi::xml_node& reference : node.children("appender-ref")) {
      // A reference to an undeclared name yields null as well and is skipped. An appender that no
      // logger takes is released when the map goes at the end.
      const auto appender = appenders[reference.attribute("ref").value()];
      if (appender) used.push_back(appender);
    }
    Logger::Get(node.attribute("name").value()).Configure(ReadLevel(node.attribute("level").value()), std::move(used));
  }
  // Remembered last, once all the loggers in the text have their routes.
  UsedConfiguration() = xml;
}

void LoggingConfiguration::Close() {
  UsedConfiguration().clear();
  // The empty list drops the loggers' hold on their appenders. One that is being written to lives
  // on until that write lets go of its route.
  for (const char* name : kLoggers) Logger::Get(name).Configure(LogLevel::Fatal, {});
}
