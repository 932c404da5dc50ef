#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The records of what the game and its player do, as the collectors read them. Each is a JSON object that begins with
// who it is about, where and when. What is sent is the sealed record: enciphered, in an envelope.
//
// Each sender numbers its records from the start in every second, so that the collectors can sort them.
class BehaviourRecords {
 public:
  // "{" and the members that all have. With `isDeviceIdOnly` the player stays unnamed.
  std::string Begin(bool isDeviceIdOnly);
  void AddHeader(std::string& record, bool isDeviceIdOnly);
  // Takes the members of a JSON object over and ends the record.
  static void End(std::string& record, std::string_view parameters);
  static std::string Seal(std::string_view record);

 private:
  std::string NextNumber(int64_t second);

  int32_t m_count = 0;
  int64_t m_lastSecond = 0;
};
