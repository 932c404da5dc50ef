#include "engine/device/WebControl.h"

#include <mutex>

namespace Engine {
namespace {

std::mutex mutex;
std::vector<std::pair<std::string, WebControl::Fake>> fakes;

}  // namespace

void WebControl::SetFake(std::string addressBeginning, Fake fake) {
  std::lock_guard lock(mutex);
  fakes.emplace_back(std::move(addressBeginning), std::move(fake));
}

void WebControl::SetFake(std::string addressBeginning, WebAnswer answer) {
  SetFake(std::move(addressBeginning), [answer](const WebCall&) { return answer; });
}

std::optional<WebControl::Fake> WebControl::FindFake(const std::string& address) {
  std::lock_guard lock(mutex);
  for (auto fake = fakes.rbegin(); fake != fakes.rend(); ++fake) {
    if (address.starts_with(fake->first)) return fake->second;
  }
  return {};
}

void WebControl::Reset() {
  std::lock_guard lock(mutex);
  fakes.clear();
}

}  // namespace Engine
