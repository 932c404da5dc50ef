#include "net/driver/ServerProcesses.h"

#include <algorithm>

#include "engine/scene/FreshState.h"

namespace {

// Never begins again while the program runs, since the tables remember the counts that they have come with.
int32_t NextCount() {
  struct State {
    int32_t last = 0;
  };
  return ++Engine::FreshState<State>().last;
}

}  // namespace

void ServerProcesses::Connect(const std::string& address) {
  if (address != m_address) m_service_seq_cache.Clear();
  m_address = address;
  m_connectionCount = NextCount();
}

ServerProcesses::Sender ServerProcesses::Hear(const std::string& key, int64_t starts) {
  Process* known = m_service_seq_cache.Find(key);
  if (!known || known->starts != starts) {
    const std::optional<int64_t> before = known ? std::optional(known->starts) : std::nullopt;
    m_service_seq_cache.Set(key, {starts, NextCount()});
    return {m_service_seq_cache.At(key).count, before};
  }
  return {std::max(known->count, m_connectionCount)};
}
