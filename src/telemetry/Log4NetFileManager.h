#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/json/JSONObject.h"

// Two files of the exception reports: those that were not delivered yet, a line for each, and the table of keywords
// that the scripts send. Any thread may use the first one; a caller that cannot lock it within three seconds gives up.
//
// A delivered report is overwritten by line feeds where it stands, because rewriting the file for each one takes
// minutes after a long outage. A file that grows too large is written anew, without those gaps and the oldest reports.
class Log4NetFileManager {
 public:
  static void Init() {}
  static void UnInit() {}

  static void WriteLine(std::string_view text);
  static void RemoveLine(std::string_view text);                  // throws when there is no file
  static std::optional<std::vector<std::string>> GetCachedLog();  // without empty lines

  static JSONObject GetLog4netConfig();  // no document without a file
  static void SaveLog4netConfig(std::string_view text);
};
