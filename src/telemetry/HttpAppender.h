#pragma once

#include <condition_variable>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "telemetry/Collectors.h"
#include "telemetry/Logger.h"
#include "telemetry/WaitingReports.h"

namespace Engine {
class WebRequest;
}

// Posts each line as JSON and tries again until the server has taken it, on a thread of its own. Only refusals count as
// attempts, and the pause doubles after each: while the server can't be reached, all lines wait for the end of the
// outage (Collectors). When more than a thousand wait, the oldest go.
class HttpAppender : public Appender {
 public:
  std::string HttpEndpoint;
  int32_t ErrorMaxRetries = 10;  // attempts for a line; there is always one
  int32_t ErrorSleepTime = 100;  // milliseconds between the first two
  bool UseLocalCache = false;    // a delivered line leaves the file of cached reports

  ~HttpAppender() override;
  void Append(const std::string& text) override { EnqueueAsync(text); }
  void EnqueueAsync(const std::string& text);
  // Blocks until the text was delivered or refused too often, and returns whether it was delivered.
  bool SendEvents(const std::string& text);

 private:
  void Run();
  using Outcome = Collectors::Outcome;
  Outcome Attempt(const std::string& text, std::string& answer);
  // These two return false when the thread is to stop.
  bool Sleep(int32_t milliseconds);
  bool WaitForTurn();

  std::mutex m_mutex;
  std::condition_variable m_changed;
  WaitingReports m_waiting;
  std::shared_ptr<Engine::WebRequest> m_request;
  bool m_isEnding = false;
  std::thread m_thread;
};

// Lines go to the console of development builds.
class ConsoleDebugAppender : public Appender {
 public:
  void Append(const std::string& text) override;
};
