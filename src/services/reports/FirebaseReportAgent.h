#pragma once

#include <deque>
#include <functional>
#include <mutex>

#include "services/reports/ReportAgent.h"

// The agent of Engine::CrashReports. It holds all calls back until FirebaseUtil's check has ended, and then replays or
// drops them: first the last 200 lines and reports, then the user id and the keys.
//
// The service is always called outside the lock, so it may call the facade itself.
class FirebaseReportAgent final : public ReportAgent {
 public:
  enum class FirebaseStatus { WaitingInit, Available, Fail };
  static constexpr size_t DelayLogMaxCount = 200;

  FirebaseReportAgent();

  void SetUserId(const std::string& userId) override;
  void PrintLog(const std::string& message) override;
  void SetCustomKey(const std::string& key, const std::string& value) override;
  void ReportException(const std::exception& error, const std::string& title) override;
  void ReportException(const std::string& title, const std::string& message, const std::string& stackTrace) override;

 private:
  using Actions = std::deque<std::function<void()>>;

  void Dispatch(Actions& held, std::function<void()> action);
  void HandleFirebaseInitFinished();
  Actions TakeHeldOrFinish(FirebaseStatus status);

  std::mutex m_mutex;  // guards the three below
  Actions _listDelayLog, _listDelayInit;
  FirebaseStatus _firebaseStatus = FirebaseStatus::WaitingInit;
};
