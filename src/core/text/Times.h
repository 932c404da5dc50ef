#pragma once

#include <cstdint>
#include <string>

#include "engine/values/DateTime.h"

// Durations. Below zero they read as 0.

// Two digits: 7 is "07".
std::string TimeFormat(int32_t number);
std::string SecToHMS(int32_t seconds);     // "25:01:01"
std::string SecToHM(int32_t seconds);      // "25:01"
std::string SecToDHMS(int64_t seconds);    // "1d 01:01:01"; hours that are 0 are left out
std::string SecToString(int64_t seconds);  // "1h1m1s"; all parts that are 0 are left out

// The moment of a Unix timestamp in seconds, in UTC. Outside the years 1 to 9999 it is an error.
Engine::DateTime UnixTimeToDateTime(int64_t seconds);
// "12/31/2025 23:59:59", in UTC.
inline std::string SecToYMDHMS(int64_t seconds) {
  return UnixTimeToDateTime(seconds).Text("MM/dd/yyyy HH:mm:ss");
}
// "23:59", in UTC.
inline std::string SecTo24HM(int64_t seconds) {
  return UnixTimeToDateTime(seconds).Text("HH:mm");
}
// "23:59", in UTC.
inline std::string GetHourTime(int64_t seconds) {
  return SecTo24HM(seconds);
}
// "23:59:59", in UTC.
inline std::string SecTo24HMS(int64_t seconds) {
  return UnixTimeToDateTime(seconds).Text("HH:mm:ss");
}
// "12-31 23:59:59", in UTC.
inline std::string GetMonthDayTime(int64_t seconds) {
  return UnixTimeToDateTime(seconds).Text("MM-dd HH:mm:ss");
}
// "2025.12.31 23:59:59", in UTC.
inline std::string GetYearMonthDayTime(int64_t seconds) {
  return UnixTimeToDateTime(seconds).Text("yyyy.MM.dd HH:mm:ss");
}
// "Dec 31,11:59 PM", in UTC.
inline std::string GetMonthDayTimeTelve(int64_t seconds) {
  return UnixTimeToDateTime(seconds).Text("MMM dd,hh:mm tt");
}
// "2025-12-31 11:59 PM", in UTC.
inline std::string GetFormatTime(int64_t seconds) {
  return UnixTimeToDateTime(seconds).Text("yyyy-MM-dd hh:mm tt");
}
// "December 31,23:59 PM" for seconds since 1970, in UTC.
inline std::string GetTimeString(int64_t seconds) {
  return UnixTimeToDateTime(seconds).Text("MMMM dd,HH:mm tt");
}
