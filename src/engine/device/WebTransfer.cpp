/*
 * Carries a transfer from its start to a single end, whichever thread brings that about. The
 * serving thread, or a fake that is asked at each poll, reports through Expect, Receive and Finish
 * or Fail; each end passes through End, where the first one wins. A recursive mutex is held even
 * while the receiver runs, so an Abort from another thread waits for the receiver, and one from
 * inside it goes through.
 */
#include "engine/device/WebTransfer.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// A server may announce any length; memory for it is reserved only up to this size.
constexpr int64_t kMostInAdvance = 16 << 20;

bool IsSuccess(int32_t status) {
  return status >= 200 && status <= 299;
}

}  // namespace

bool WebTransfer::Start() {
  m_fake = WebControl::FindFake(call.address);
  m_start = Clock::AwakeTime();
  return !m_fake;
}

bool WebTransfer::IsDone() {
  if (!m_isDone && m_fake) AskFake();
  return m_isDone;
}

void WebTransfer::Wait() {
  std::unique_lock lock(m_mutex);
  // Checked under the lock, so that End cannot notify between the check and the wait.
  while (!IsDone()) {
    // A fake sends no notification, so it is polled.
    if (m_fake) {
      m_ended.wait_for(lock, std::chrono::milliseconds(1));
    } else {
      m_ended.wait(lock);
    }
  }
}

void WebTransfer::AskFake() {
  std::lock_guard lock(m_mutex);
  const std::optional<WebAnswer> answer = (*m_fake)(call);
  if (answer && answer->status == 0) {
    Fail(answer->content);
  } else if (answer) {
    const auto* content = reinterpret_cast<const uint8_t*>(answer->content.data());
    Receive({content, answer->content.size()}, answer->status);
    // Has no effect if Receive has already failed the transfer.
    Finish(answer->status);
  } else if (timeout > 0 && Clock::AwakeTime() - m_start >= timeout) {
    Fail("Timeout was reached");
  }
}

void WebTransfer::Abort() {
  std::lock_guard lock(m_mutex);
  // Otherwise the thread could sleep for up to a minute before it drops the job.
  if (End(0, "Aborted")) WakeServer();
  receiver = nullptr;
}

void WebTransfer::Expect(int64_t bytes) {
  if (bytes == m_expected) return;
  std::lock_guard lock(m_mutex);
  if (m_isDone) return;  // after an abort, the data and the receiver belong to the caller
  m_expected = bytes;
  if (!receiver && bytes > 0) m_data.reserve(std::min(bytes, kMostInAdvance));
}

bool WebTransfer::Receive(std::span<const uint8_t> piece, int32_t status) {
  std::lock_guard lock(m_mutex);
  if (m_isDone) return false;
  m_received += static_cast<int64_t>(piece.size());
  // Content with another status is kept even if there is a receiver, so the text of a 404 ends up
  // in Data.
  if (!receiver || !IsSuccess(status)) {
    // With 1000 bytes allowed and 900 held, a piece of 100 still fits and one of 101 fails.
    if (std::cmp_greater(m_data.size() + piece.size(), longest) && !IsFileAddress(call.address)) {
      m_data.clear();
      Fail("The answer is longer than the " + std::to_string(longest) + " bytes that were expected.");
      return false;
    }
    m_data.insert(m_data.end(), piece.begin(), piece.end());
    return true;
  }
  const auto called = receiver;  // a copy: the receiver may abort, and must live until it returns
  try {
    (*called)(piece, status);
  } catch (const std::exception& error) {
    Fail(error.what());
  }
  // False if the receiver threw or aborted, which tells the server to stop.
  return !m_isDone;
}

void WebTransfer::Finish(int32_t status) {
  End(status, IsSuccess(status) ? "" : "HTTP status " + std::to_string(status));
}

bool WebTransfer::End(int32_t status, std::string error) {
  std::lock_guard lock(m_mutex);
  if (m_isDone) return false;
  m_status = status;
  m_error = std::move(error);
  // Set after status and error, which are read without the lock once this is true.
  m_isDone = true;
  m_ended.notify_all();
  return true;
}

}  // namespace Engine
