#pragma once

#include <atomic>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/device/WebControl.h"
#include "engine/device/WebRequest.h"

namespace Engine {

// What a request and the thread that serves it share. The request fills the first part in before it starts; then the
// thread reports what arrives, until one of the two ends the transfer.
class WebTransfer {
 public:
  WebCall call;
  double timeout = 0;
  int64_t longest = 1 << 20;  // what may be held in memory of an answer that comes over the network
  std::shared_ptr<const WebRequest::Receiver> receiver;

  // False when a fake answers instead of the network.
  bool Start();
  void Wait();
  void Abort();
  bool IsDone();

  int64_t Received() const { return m_received; }
  int64_t Expected() const { return m_expected; }
  // Fixed once it is done.
  int32_t Status() const { return m_status; }
  const std::string& Error() const { return m_error; }
  const std::vector<uint8_t>& Data() const { return m_data; }

  // For the thread.
  void Expect(int64_t bytes);
  // False when the transfer has ended in the meantime.
  bool Receive(std::span<const uint8_t> piece, int32_t status);
  void Finish(int32_t status);
  void Fail(std::string error) { End(0, std::move(error)); }

 private:
  void AskFake();
  bool End(int32_t status, std::string error);

  // Held while the receiver runs, which may itself abort.
  std::recursive_mutex m_mutex;
  std::condition_variable_any m_ended;
  std::atomic<bool> m_isDone{false};
  std::atomic<int64_t> m_received{0};
  std::atomic<int64_t> m_expected{0};
  int32_t m_status = 0;
  std::string m_error;
  std::vector<uint8_t> m_data;
  std::optional<WebControl::Fake> m_fake;
  double m_start = 0;
};

// Hands a transfer to the thread that serves all of them.
void Serve(std::shared_ptr<WebTransfer> transfer);
// Lets the thread see that a transfer was aborted.
void WakeServer();

// File URLs, which are served synchronously.
bool IsFileAddress(std::string_view address);
void ServeFile(WebTransfer& transfer);

}  // namespace Engine
