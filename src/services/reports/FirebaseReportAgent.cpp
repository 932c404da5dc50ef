/*
 * Turns agent calls into actions for the crash service. Dispatch holds them in two queues while
 * the availability check runs, calls them directly once it has succeeded, and drops them once it
 * has failed. The constructor registers for the end of the check, and HandleFirebaseInitFinished
 * then empties the queues before it lets the status change.
 */
#include "services/reports/FirebaseReportAgent.h"

#include <cctype>

#include "engine/device/Guarded.h"
#include "engine/phone/CrashReports.h"
#include "services/CaughtException.h"
#include "services/reports/FirebaseUtil.h"

using Engine::CrashReports;

namespace {

// The service groups reports by their first frame, so the title becomes one.
std::string WithTitleFrame(std::string_view title, const std::string& stack) {
  // The title "Lua error: x_1" becomes the frame "Ex.Ex_Lua_error_x_1": spaces turn into
  // underscores and other signs are dropped. The limit counts kept characters, without the prefix.
  // If nothing is left, as with a title wholly outside ASCII, the stack stays unchanged.
  constexpr size_t kLongestTitle = 100;
  std::string name;
  for (const char character : title) {
    if (name.size() == kLongestTitle) break;
    if (character == ' ' || character == '_') {
      name += '_';
    } else if (isascii(character) && std::isalnum(character)) {
      name += character;
    }
  }
  return name.empty() ? stack : "Ex.Ex_" + name + "\n" + stack;
}

}  // namespace

FirebaseReportAgent::FirebaseReportAgent() : ReportAgent(ReportAgentType::FirebaseCrashlytics) {
  // The callback holds a bare pointer, so the agent must live until the check has ended. If it has
  // ended already, the handler runs right here, inside the constructor.
  FirebaseUtil::SetReportAgentCallback({this, &FirebaseReportAgent::HandleFirebaseInitFinished});
}

void FirebaseReportAgent::SetUserId(const std::string& userId) {
  Dispatch(_listDelayInit, [userId] { CrashReports::Current().setUserId(userId); });
}

void FirebaseReportAgent::SetCustomKey(const std::string& key, const std::string& value) {
  Dispatch(_listDelayInit, [key, value] { CrashReports::Current().setCustomKey(key, value); });
}

void FirebaseReportAgent::PrintLog(const std::string& message) {
  Dispatch(_listDelayLog, [message] { CrashReports::Current().log(message); });
}

void FirebaseReportAgent::ReportException(const std::exception& error, const std::string& title) {
  // The texts are taken out now, since the exception may be gone when a held action runs.
  const Services::CaughtException caught(error);
  ReportException(title, caught.message, caught.stack);
}

void FirebaseReportAgent::ReportException(const std::string& title, const std::string& message,
                                          const std::string& stackTrace) {
  // Reports share the queue of the log lines, so a replay keeps each report behind the lines that
  // led to it.
  Dispatch(_listDelayLog,
           [message, stack = WithTitleFrame(title, stackTrace)] { CrashReports::Current().report(message, stack); });
}

void FirebaseReportAgent::Dispatch(Actions& held, std::function<void()> action) {
  {
    const std::scoped_lock lock(m_mutex);
    if (_firebaseStatus == FirebaseStatus::Fail) return;
    if (_firebaseStatus == FirebaseStatus::WaitingInit) {
      held.push_back(std::move(action));
      // The 201st entry pushes out the oldest. Only the log queue is cut; the user id and the keys
      // are held without a limit.
      if (_listDelayLog.size() > DelayLogMaxCount) _listDelayLog.pop_front();
      return;
    }
  }
  action();
}

void FirebaseReportAgent::HandleFirebaseInitFinished() {
  const FirebaseStatus status = FirebaseUtil::IsAvailable() ? FirebaseStatus::Available : FirebaseStatus::Fail;
  if (status == FirebaseStatus::Available) {
    CrashReports::Current().start();
    CrashReports::Current().setUncaughtAreFatal(true);
  }
  // Calls that arrive during the replay are still held and picked up by the next round. After a
  // failure each round is thrown away, but the loop must still go on until the queues are empty,
  // for only then is the status set.
  for (Actions held = TakeHeldOrFinish(status); !held.empty(); held = TakeHeldOrFinish(status)) {
    if (status == FirebaseStatus::Fail) continue;
    // Each action is guarded by itself, so an error in one doesn't lose the rest.
    for (const auto& action : held) Engine::Guarded(action);
  }
}

// The status changes only when nothing is held any more: else a thread's new call could overtake its held ones.
FirebaseReportAgent::Actions FirebaseReportAgent::TakeHeldOrFinish(FirebaseStatus status) {
  const std::scoped_lock lock(m_mutex);
  Actions held = std::exchange(_listDelayLog, {});
  for (auto& action : std::exchange(_listDelayInit, {})) held.push_back(std::move(action));
  if (held.empty()) _firebaseStatus = status;
  return held;
}
