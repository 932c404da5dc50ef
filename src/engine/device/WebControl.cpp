/*
 * Keeps the fakes in one list that a mutex guards, oldest first, and looks up the one whose prefix
 * fits an address.
 */
#include "engine/device/WebControl.h"

#include <mutex>

#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

struct WebFakes {
  std::mutex mutex;
  std::vector<std::pair<std::string, WebControl::Fake>> entries;
};
WebFakes& Fakes() {
  return FreshState<WebFakes>();
}

}  // namespace

void WebControl::SetFake(std::string addressBeginning, Fake fake) {
  std::lock_guard lock(Fakes().mutex);
  Fakes().entries.emplace_back(std::move(addressBeginning), std::move(fake));
}

void WebControl::SetFake(std::string addressBeginning, WebAnswer answer) {
  SetFake(std::move(addressBeginning), [answer](const WebCall&) { return answer; });
}

// Searches from the newest entry back. It returns a copy, so the fake runs after the lock is
// released and may set fakes itself.
std::optional<WebControl::Fake> WebControl::FindFake(const std::string& address) {
  std::lock_guard lock(Fakes().mutex);
  for (auto fake = Fakes().entries.rbegin(); fake != Fakes().entries.rend(); ++fake) {
    if (address.starts_with(fake->first)) return fake->second;
  }
  return {};
}

}  // namespace Engine
