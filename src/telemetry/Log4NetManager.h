#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/device/Log.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class TextBuilder;
}  // namespace Engine

// The behaviour records that go through the loggers.
enum class LOG4Net_CB_TYPE : int32_t { SDK = 1, SYSTEMINFO, PERFORMANCESTARTINFO, PERFORMANCEDATA };

// A kind of behaviour records that go through the loggers.
struct CBTypeInfo {
  int32_t Index = 0;  // of the last record
  std::string StrValue;

  static void Describe(Engine::TypeInfo<CBTypeInfo>& type);
};

// Reports exceptions to the developers. Every exception in the log is compared with a table of keywords that the
// scripts send; the first entry that matches says which part of the game it came from and whether anybody wants to
// know. Purchases and the like report their failures directly. Of each part one report goes out in half a minute.
//
// A report is kept on the device until it was delivered. Behaviour records can go the same way, in place of
// LogManager's.
class Log4NetManager {
 public:
  static inline std::atomic<bool> needReportUnhandled = false;  // also exceptions that match no keyword

  // Begins to report. The program leaves that to the scripts.
  static void Init();
  // Exceptions in the log aren't reported any more, until the next Init.
  static void UnInit();
  static void InitLogExceptionPrefix();  // who plays, with which build; as it is now
  // Sends all reports that were not delivered yet.
  static void SendUnfinishedReport();

  // From any thread.
  static void Handler(std::string_view message, std::string_view stack, Engine::LogType type);
  // From any thread.
  static void LogSDKException(std::string_view sdk, std::string_view process, std::string_view text);

  // Reads the stored table of keywords. Until this or UpdateLog4NetConf, no exception in the log is reported.
  static void UpdateConf();
  // Stores another table of keywords, and takes it.
  static void UpdateLog4NetConf(std::string_view json);
  // Whether exceptions that match no keyword are reported, too.
  static void SetNeedReportUnhandledStatus(bool isNeeded) { needReportUnhandled = isNeeded; }
  // Whether the text has the part.
  static bool StringContains(std::string_view source, std::string_view target, bool ignoresCase);

  // Writes a line of that level to the report's logger.
  static void Debug(const std::string& text);
  // Writes a line of that level to the report's logger.
  static void Info(const std::string& text);
  // Writes a line of that level to the report's logger.
  static void Warn(const std::string& text);
  // Writes a line of that level to the report's logger.
  static void Error(const std::string& text);
  // Writes a line of that level to the report's logger.
  static void Fatal(const std::string& text);
  // Sends a behaviour record to the collector for released builds.
  static void CBFatal(const std::string& text);
  // Sends a behaviour record to the collector for builds that are not released.
  static void CBFatalOffline(const std::string& text);

  // From any thread.
  static void CBLog4Net(LOG4Net_CB_TYPE kind, std::string_view content, std::string_view parameters = {},
                        bool isImmediate = false, bool isDeviceIdOnly = false);
  // The record as it would be sent: enciphered, in a JSON envelope. Sends nothing.
  static std::string GenCBLogString(LOG4Net_CB_TYPE kind, std::string_view content, std::string_view parameters,
                                    bool isDeviceIdOnly);
  // Writes into a record what all records have: player, device and build.
  static void InitCbLogCommonData(Engine::TextBuilder& record, bool isDeviceIdOnly);
  static const std::string& GetCBRandomID();  // of this run
  // The name of a kind of record, and how many there were.
  static CBTypeInfo& GetCbTypeInfo(LOG4Net_CB_TYPE kind);
  // The text, which is JSON itself, as a list with that one entry.
  static std::string AppendAsList(std::string_view text) { return "[" + std::string(text) + "]"; }

  static void Describe(Engine::TypeInfo<Log4NetManager>& type);
};
