#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/values/Dictionary.h"

// Tells since when the numbers of the server's tables can be compared, and which of its processes have restarted.
//
// The server numbers its tables, so that a late one never replaces a newer one. Each connection begins a new count,
// because nobody knows which machine answers at an address by now. So does a login to another server over the same
// connection. Processes that send the same table have to number it together; what a restart of one of them changes is
// BinDatabase's business, which knows who has sent a table.
class ServerProcesses {
 public:
  // A connection to that address begins.
  void Connect(const std::string& address);
  // The player is on the server of that number.
  void LogIn(int32_t server);
  int32_t Count() const { return m_count; }

  // Something has come from the process of that key, which says how often it has started. When it has restarted, this
  // is the number of its starts until now. A lower number is that of an answer which has come late.
  std::optional<int64_t> Hear(const std::string& key, int64_t starts);

 private:
  Engine::Dictionary<std::string, int64_t> m_service_seq_cache;  // the starts of those heard at this address
  std::string m_address;
  std::optional<int32_t> m_server;
  int32_t m_count = 0;
};
