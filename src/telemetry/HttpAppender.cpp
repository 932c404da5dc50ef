/*
 * Delivers lines in the background, one after another. EnqueueAsync puts them into a bounded queue
 * and starts the thread with the first; Run takes them out, and SendEvents repeats Attempt until a
 * line is delivered or given up. The mutex guards the queue, the request under way and the flag
 * that ends the thread, and is released during every wait and request.
 */
#include "telemetry/HttpAppender.h"

#include <algorithm>
#include <cstdlib>

#include "core/settings/Const.h"
#include "engine/device/Log.h"
#include "engine/device/WebRequest.h"
#include "telemetry/Log4NetFileManager.h"
#include "telemetry/LoggingConfiguration.h"

using Engine::WebRequest;

namespace {

constexpr double kSecondsForAnAttempt = 60;
constexpr int32_t kLongestSleep = 60'000;  // milliseconds
constexpr int32_t kLookInterval = 50;      // milliseconds; an outage is measured by a clock that no thread can wait for

void RemoveFromCache(const std::string& text) {
  try {
    Log4NetFileManager::RemoveLine(text);
  } catch (const std::exception& error) {
    Engine::Log::Info(error.what());
  }
}

}  // namespace

HttpAppender::~HttpAppender() {
  {
    std::lock_guard lock(m_mutex);
    m_isEnding = true;
    // Aborting ends the Wait in Attempt early, so the join below needn't sit out the request's
    // timeout. The join comes after the lock is released, because the thread needs the mutex to
    // finish.
    if (m_request) m_request->Abort();
  }
  m_changed.notify_all();
  if (m_thread.joinable()) m_thread.join();
}

void HttpAppender::EnqueueAsync(const std::string& text) {
  std::lock_guard lock(m_mutex);
  m_waiting.Add(text);
  if (!m_thread.joinable()) m_thread = std::thread([this] { Run(); });
  m_changed.notify_all();
}

void HttpAppender::Run() {
  std::unique_lock lock(m_mutex);
  for (;;) {
    m_changed.wait(lock, [this] { return m_isEnding || !m_waiting.empty(); });
    if (m_isEnding) return;
    lock.unlock();
    // The turn is awaited before a line is taken, so that during an outage lines stay in the
    // queue, where its limit applies.
    const bool mayGoOn = WaitForTurn();  // meanwhile the oldest lines may have gone
    lock.lock();
    if (!mayGoOn) return;
    const std::string text = m_waiting.Take();
    const size_t lost = m_waiting.TakeLostCount();
    lock.unlock();
    SendEvents(text);
    if (lost > 0) Engine::Log::Warning(std::to_string(lost) + " reports were dropped, the oldest that waited.");
    lock.lock();
  }
}

bool HttpAppender::SendEvents(const std::string& text) {
  if (text.empty()) return true;
  std::string answer;
  // Only refusals lengthen the pause: with the defaults it goes 100, 200, 400 and so on to 25,600
  // ms, about 51 seconds in all before the tenth refusal drops the line. Missed attempts count
  // towards neither limit.
  int32_t refusals = 0, failures = 0, pause = ErrorSleepTime;
  for (;;) {
    const Outcome outcome = Attempt(text, answer);
    if (outcome == Outcome::Taken) {
      if (UseLocalCache) RemoveFromCache(text);
      return true;
    }
    if (outcome == Outcome::Refused) ++refusals;
    if (outcome == Outcome::Failed) ++failures;
    // Without the lower bound of 1, a setting of 0 would drop the line after a Missed attempt,
    // with no refusal at all.
    if (refusals >= std::max(1, ErrorMaxRetries) || failures == Collectors::kMostFailures) {
      Engine::Log::Error("A report was dropped, since its collector refuses it: " + answer);
      return false;
    }
    if (!(outcome == Outcome::Refused ? Sleep(pause) : WaitForTurn())) return false;
    if (outcome == Outcome::Refused) pause = std::min(2 * pause, kLongestSleep);
  }
}

// `answer` gets the reason of a failure.
HttpAppender::Outcome HttpAppender::Attempt(const std::string& text, std::string& answer) {
  const auto request = std::make_shared<WebRequest>(WebRequest::Post(HttpEndpoint, text));
  request->SetHeader("Content-Type", "application/json; charset=utf-8");
  request->SetTimeout(kSecondsForAnAttempt);
  {
    std::lock_guard lock(m_mutex);
    // The flag is checked and the request published and sent under one lock. So the destructor
    // either finds a request to abort or has set the flag before anything is sent.
    if (m_isEnding) return Outcome::Missed;
    m_request = request;
    request->Send();
  }
  // At exit the loggers must stop before the web thread does. That thread exists from the first request on, and exit
  // handlers run in reverse order of registration.
  static const int isRegistered = std::atexit(&LoggingConfiguration::Close);
  static_cast<void>(isRegistered);
  request->Wait();
  {
    std::lock_guard lock(m_mutex);
    m_request.reset();
    // A request aborted by the destructor says nothing about the collector, so it isn't noted as
    // an outage.
    if (m_isEnding && request->HasFailed()) return Outcome::Missed;
  }
  answer = request->ErrorText() + " " + request->Text();
  return Collectors::NoteEnd(HttpEndpoint, *request);
}

bool HttpAppender::Sleep(int32_t milliseconds) {
  std::unique_lock lock(m_mutex);
  const auto time = std::chrono::milliseconds(std::max(0, milliseconds));
  // The predicate's result is negated: true means the time has passed, false that the destructor
  // has set the flag. With 0 milliseconds this is just a look at the flag.
  return !m_changed.wait_for(lock, time, [this] { return m_isEnding; });
}

bool HttpAppender::WaitForTurn() {
  while (Sleep(0)) {
    if (Collectors::MaySend(HttpEndpoint)) return true;
    if (!Sleep(kLookInterval)) break;
  }
  return false;
}

void ConsoleDebugAppender::Append(const std::string& text) {
  if (!Const::IS_RELEASE) Engine::Log::Info(text);
}
