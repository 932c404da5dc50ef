#pragma once

#include <string_view>

// Which collectors of reports can't be reached at the moment. An outage is the state of a collector, not of a report,
// so everybody who sends to the same host shares it.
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
  static void NoteAnswer(std::string_view url);
  static void NoteFailure(std::string_view url, std::string_view error);  // nobody has answered
};
