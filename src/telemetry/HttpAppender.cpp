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

constexpr size_t kMostWaiting = 1000;
constexpr double kSecondsForAnAttempt = 60;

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
    if (m_request) m_request->Abort();
  }
  m_changed.notify_all();
  if (m_thread.joinable()) m_thread.join();
}

void HttpAppender::EnqueueAsync(const std::string& text) {
  std::lock_guard lock(m_mutex);
  m_waiting.push_back(text);
  if (m_waiting.size() > kMostWaiting) m_waiting.pop_front();
  if (!m_thread.joinable()) m_thread = std::thread([this] { Run(); });
  m_changed.notify_all();
}

void HttpAppender::Run() {
  std::unique_lock lock(m_mutex);
  for (;;) {
    m_changed.wait(lock, [this] { return m_isEnding || !m_waiting.empty(); });
    if (m_isEnding) return;
    const std::string text = std::move(m_waiting.front());
    m_waiting.pop_front();
    lock.unlock();
    SendEvents(text);
    lock.lock();
  }
}

bool HttpAppender::SendEvents(const std::string& text) {
  if (text.empty()) return true;
  std::string answer;
  for (int32_t attempts = 1;; ++attempts) {
    if (Attempt(text, answer)) {
      if (UseLocalCache) RemoveFromCache(text);
      return true;
    }
    if (attempts >= ErrorMaxRetries) {
      if (!answer.empty()) Engine::Log::Error(answer);
      return false;
    }
    if (!Sleep()) return false;
  }
}

// `answer` gets the server's response, if there is one.
bool HttpAppender::Attempt(const std::string& text, std::string& answer) {
  const auto request = std::make_shared<WebRequest>(WebRequest::Post(HttpEndpoint, text));
  request->SetHeader("Content-Type", "application/json; charset=utf-8");
  request->SetTimeout(kSecondsForAnAttempt);
  {
    std::lock_guard lock(m_mutex);
    if (m_isEnding) return false;
    m_request = request;
    request->Send();
  }
  // At exit the loggers must stop before the web thread does. That thread exists from the first request on, and exit
  // handlers run in reverse order of registration.
  static const int isRegistered = std::atexit(&LoggingConfiguration::Close);
  static_cast<void>(isRegistered);
  request->Wait();
  std::lock_guard lock(m_mutex);
  m_request.reset();
  if (m_isEnding || !request->HasFailed()) return !request->HasFailed();
  if (request->IsConnectionError()) Engine::Log::Info(request->ErrorText());
  answer = request->Text();
  return false;
}

bool HttpAppender::Sleep() {
  std::unique_lock lock(m_mutex);
  const auto time = std::chrono::milliseconds(std::max(0, ErrorSleepTime));
  return !m_changed.wait_for(lock, time, [this] { return m_isEnding; });
}

void ConsoleDebugAppender::Append(const std::string& text) {
  if (!Const::IS_RELEASE) Engine::Log::Info(text);
}
