#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Keeps what the game asked of outside services and of the phone's Java side while it lives, for tests: one line for
// each call, in order, "Store.purchase gems_100". It holds keys and tokens as they were sent, so it never goes to a
// log.
class ServiceRecord {
 public:
  ServiceRecord();
  ~ServiceRecord();
  ServiceRecord(const ServiceRecord&) = delete;
  ServiceRecord& operator=(const ServiceRecord&) = delete;

  // Takes the lines recorded since the last call.
  std::vector<std::string> Take();

  static bool IsWanted();
  static void Note(std::string_view name, const std::vector<std::string>& arguments);

 private:
  std::vector<std::string> m_calls;
};

}  // namespace Engine
