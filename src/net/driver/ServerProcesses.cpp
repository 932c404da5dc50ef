#include "net/driver/ServerProcesses.h"

#include <utility>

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
  m_count = NextCount();
}

void ServerProcesses::LogIn(int32_t server) {
  const std::optional<int32_t> before = std::exchange(m_server, server);
  if (before && before != server) m_count = NextCount();
}

std::optional<int64_t> ServerProcesses::Hear(const std::string& key, int64_t starts) {
  int64_t* known = m_service_seq_cache.Find(key);
  if (!known) m_service_seq_cache.Set(key, starts);
  if (!known || starts <= *known) return std::nullopt;
  return std::exchange(*known, starts);
}
