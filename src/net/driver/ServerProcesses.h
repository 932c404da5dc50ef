#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/values/Dictionary.h"

// Tells which numbers of the server's tables can be compared.
//
// A process of the server numbers its tables, so that a late one never replaces a newer one. Another process may count
// from anywhere, and its tables would all look late. So the tables of a process begin a new count
//
//   - with each connection, because nobody knows which machine answers at an address by now,
//   - when the process hasn't sent anything yet since the game connected to this address,
//   - when the process has restarted.
//
// A table follows the latest count that it has come with (BinDatabase). Processes that send the same table therefore
// have to number it together.
class ServerProcesses {
 public:
  struct Sender {
    int32_t count = 0;                      // for the tables that it sends now
    std::optional<int64_t> startsBefore{};  // when it has restarted: the number of its starts until now
  };

  // A connection to that address begins.
  void Connect(const std::string& address);
  // Something has come from the process of that key. It says how often it has started.
  Sender Hear(const std::string& key, int64_t starts);

 private:
  struct Process {
    int64_t starts;
    int32_t count;
  };
  Engine::Dictionary<std::string, Process> m_service_seq_cache;  // those heard since the game connected to the address
  std::string m_address;
  int32_t m_connectionCount = 0;
};
