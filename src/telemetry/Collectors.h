#pragma once

#include <cstdint>
#include <string_view>

namespace Engine {
class WebRequest;
}

// Which collectors of reports can't be reached at the moment, or can take nothing. An outage is the state of a
// collector, not of a report, so everybody who sends to the same host shares it.
//
// It is logged when it begins and when it ends. In between only one sender at a time tries again, after pauses that
// grow from a second to five minutes. They are measured in awake time, so a simulated day has as few tries as a real
// one.
//
//   if (Collectors::MaySend(url)) ...
class Collectors {
 public:
  // From any thread. During an outage a true answer gives the caller this turn; the next one comes after a pause.
  static bool MaySend(std::string_view url);

  // What has come of a report: it was taken or refused, the collector has failed at it, or nobody has looked at it,
  // since the collector is silent, overloaded or being restarted. After the last two, an outage, it is sent again.
  enum class Outcome : uint8_t { Taken, Refused, Failed, Missed };
  // From any thread, once the request is done.
  static Outcome NoteEnd(std::string_view url, const Engine::WebRequest& request);

  // A report at which the collector has failed so many times is dropped: it may be the reason, and hold up the others.
  static constexpr int32_t kMostFailures = 5;
};
