/*
 * Keeps one table of outages by host, shared by all senders and guarded by one mutex. NoteEnd
 * sorts the result of a request and opens, prolongs or closes the outage, and MaySend reads the
 * table to let a sender through or hold it back. A host without an entry counts as reachable.
 */
#include "telemetry/Collectors.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <string>

#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/FreshState.h"

namespace {

constexpr double kFirstPause = 1, kLongestPause = 300;

struct Outage {
  double begin;
  double pause;
  double nextTry;
};

struct Outages {
  std::mutex mutex;
  // The transparent comparison lets find take a string_view without building a string.
  std::map<std::string, Outage, std::less<>> byHost;

  void ResetForTests() {
    std::lock_guard lock(mutex);
    byHost.clear();
  }
};

Outages& GetOutages() {
  return Engine::FreshState<Outages>();
}

// "http://host:80" of "http://host:80/reports"
std::string_view HostOf(std::string_view url) {
  const size_t host = url.find("//");
  // The search starts behind the "//", or its slashes would count as the end of the host. Without
  // a path the whole text is returned.
  return url.substr(0, url.find('/', host == url.npos ? 0 : host + 2));
}

void NoteFailure(std::string_view url, std::string_view error) {
  const double now = Engine::Clock::AwakeTime();
  {
    std::lock_guard lock(GetOutages().mutex);
    // An existing entry is left as it is, so begin keeps the time of the first failure. Its pause
    // doubles instead: 1, 2, 4 and so on to 256, then 300 seconds.
    const auto [entry, isNew] =
        GetOutages().byHost.try_emplace(std::string(HostOf(url)), Outage{now, kFirstPause, now + kFirstPause});
    if (!isNew) {
      Outage& outage = entry->second;
      outage.pause = std::min(outage.pause * 2, kLongestPause);
      outage.nextTry = now + outage.pause;
      return;
    }
  }
  // Outside the lock, because whoever hears the line may have something to report. Addresses are never logged.
  Engine::Log::Info("A collector of reports can't be reached: " + std::string(error) +
                    ". Reports wait and are tried again.");
}

void NoteAnswer(std::string_view url) {
  double seconds = 0;
  {
    std::lock_guard lock(GetOutages().mutex);
    const auto found = GetOutages().byHost.find(HostOf(url));
    // The usual case: there was no outage, so nothing is logged.
    if (found == GetOutages().byHost.end()) return;
    seconds = Engine::Clock::AwakeTime() - found->second.begin;
    GetOutages().byHost.erase(found);
  }
  Engine::Log::Info("The collector of reports is back after " + std::to_string(static_cast<int64_t>(seconds)) + " s.");
}

}  // namespace

bool Collectors::MaySend(std::string_view url) {
  std::lock_guard lock(GetOutages().mutex);
  const auto found = GetOutages().byHost.find(HostOf(url));
  if (found == GetOutages().byHost.end()) return true;
  const double now = Engine::Clock::AwakeTime();
  if (now < found->second.nextTry) return false;
  // Moving the next try forward under the same lock holds the other senders back while this one
  // tries. If it never reports a result, the turn comes round again after the pause.
  found->second.nextTry = now + found->second.pause;
  return true;
}

Collectors::Outcome Collectors::NoteEnd(std::string_view url, const Engine::WebRequest& request) {
  constexpr int32_t kAway[] = {0, 429, 502, 503, 504}, kFirstServerError = 500;  // 0 is no answer
  const int32_t status = request.Status();
  const bool isAway = std::ranges::count(kAway, status) > 0;
  // A 429 or 503 gives Missed and a 500 gives Failed, but both count as an outage. A 404 goes on
  // below: the host has answered, so the outage ends although the report is refused.
  if (isAway || status >= kFirstServerError) {
    NoteFailure(url, request.ErrorText());
    return isAway ? Outcome::Missed : Outcome::Failed;
  }
  NoteAnswer(url);
  return request.HasFailed() ? Outcome::Refused : Outcome::Taken;
}
