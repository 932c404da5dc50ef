/*
 * Collects exceptions from any thread and hands them on at a steady pace. AddException filters and
 * queues them under a lock; CrashReportHelper, a component on the manager's node, takes out the
 * oldest at intervals and passes it to CrashReportAgentManager.
 */
#include "services/reports/CrashReportManager.h"

#include <deque>
#include <mutex>

#include "core/bus/Manager.h"
#include "engine/device/Clock.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfo.h"
#include "services/reports/CrashReportAgentManager.h"

namespace {

constexpr size_t kMostWaitingExceptions = 6;
constexpr int64_t kCooldownSeconds = 30;
constexpr int32_t kFramesBetweenReports = 30;

struct InboxState {
  std::mutex _exceptionLock;
  Engine::Dictionary<std::string, int64_t> _dictCooldown;  // by type: when the last one was taken, in real seconds
  std::deque<Services::CaughtException> _listException;
};

InboxState& Inbox() {
  return Engine::FreshState<InboxState>();
}

}  // namespace

// Clearing the cooldowns too lets every type be taken again at once. GetOrAdd keeps a repeated
// call from adding a second helper, which would double the pace.
void CrashReportManager::Init() {
  {
    const std::scoped_lock lock(Inbox()._exceptionLock);
    Inbox()._listException.clear();
    Inbox()._dictCooldown.Clear();
  }
  Engine::Node* host = Manager::GetManagerObj();
  if (host) host->GetOrAdd<CrashReportHelper>();
}

bool CrashReportManager::NeedReportException(const std::exception& error) {
  return std::string_view(error.what()).find("WebConnectionStream") == std::string_view::npos;
}

void CrashReportManager::AddException(const std::exception& error) {
  if (!NeedReportException(error)) return;
  // The exception is copied because the original ends with its handler. This happens before the
  // lock, to keep the lock short.
  Services::CaughtException caught(error);
  const auto now = static_cast<int64_t>(Engine::Clock::PreciseRealTime());

  InboxState& inbox = Inbox();
  const std::scoped_lock lock(inbox._exceptionLock);
  // The limit is checked first, so an exception that finds the inbox full starts no cooldown for
  // its type.
  if (inbox._listException.size() >= kMostWaitingExceptions) return;
  const int64_t* last = inbox._dictCooldown.Find(caught.typeName);
  // If a type was taken at second 100, one at 129 is dropped and one at 130 is taken. Dropped ones
  // don't extend the wait.
  if (last && now - *last < kCooldownSeconds) return;
  inbox._dictCooldown.Set(caught.typeName, now);
  inbox._listException.push_back(std::move(caught));
}

void CrashReportManager::ReportException() {
  InboxState& inbox = Inbox();
  std::unique_lock lock(inbox._exceptionLock);
  if (inbox._listException.empty()) return;
  const Services::CaughtException oldest = std::move(inbox._listException.front());
  inbox._listException.pop_front();
  // The agents run without the lock, so workers can go on adding exceptions meanwhile.
  lock.unlock();
  CrashReportAgentManager::ReportException(oldest, "catch a exception in new thread");
}

void CrashReportHelper::OnFrame() {
  // Six waiting exceptions thus need up to 180 frames.
  if (Engine::Clock::FrameNumber() % kFramesBetweenReports == 0) CrashReportManager::ReportException();
}
