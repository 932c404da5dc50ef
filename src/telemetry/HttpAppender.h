#pragma once

#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "telemetry/Logger.h"

namespace Engine {
class WebRequest;
}

// Posts each line as JSON and tries again until the server has taken it. It waits between the attempts on a thread of its
// own, so that a dead server holds up nobody else. When more than a thousand lines wait, the oldest go.
class HttpAppender : public Appender {
 public:
  std::string HttpEndpoint;
  int32_t ErrorMaxRetries = 100;  // attempts for a line; there is always one
  int32_t ErrorSleepTime = 100;   // milliseconds between them
  bool UseLocalCache = false;     // a delivered line leaves the file of cached reports

  ~HttpAppender() override;
  void Append(const std::string& text) override { EnqueueAsync(text); }
  void EnqueueAsync(const std::string& text);
  // Blocks until the attempt is over, and returns whether the text was delivered.
  bool SendEvents(const std::string& text);

 private:
  void Run();
  bool Attempt(const std::string& text, std::string& answer);
  bool Sleep();  // false when the thread is to stop

  std::mutex m_mutex;
  std::condition_variable m_changed;
  std::deque<std::string> m_waiting;
  std::shared_ptr<Engine::WebRequest> m_request;
  bool m_isEnding = false;
  std::thread m_thread;
};

// Lines go to the console of development builds.
class ConsoleDebugAppender : public Appender {
 public:
  void Append(const std::string& text) override;
};
