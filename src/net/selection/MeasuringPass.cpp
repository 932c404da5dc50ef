/*
 * Times the connection and the answer to a ping for a list of endpoints, then has the ranking
 * updated. Start runs the work on a detached thread, which uses the copies made by the constructor
 * and hands its results over through Post. End may come at any moment: the thread notices it by
 * the socket, and work already posted notices it by m_isOver. The pass has to be held by a
 * shared_ptr before Start or Run, because both rely on shared_from_this.
 */
#include "net/selection/MeasuringPass.h"

#include <chrono>
#include <future>
#include <thread>

#include "base/runtime/Debuger.h"
#include "core/files/CrashSink.h"
#include "engine/device/Work.h"
#include "engine/values/Error.h"
#include "net/selection/NetSelectionMgr.h"

namespace MV::NetSelection {

namespace {

constexpr int32_t kLongest = 5000;  // the timeout of each step, in milliseconds
constexpr int32_t kPause = 1000;
constexpr int32_t kLookInterval = 100;

// Finer than the quickest answer, so that no endpoint seems to take no time.
int64_t Now() {
  using Moments = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
  // One millisecond is 10,000 of these ticks. CalculateNetTime divides by the same number, so the
  // two must change together.
  return std::chrono::duration_cast<Moments>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

// Copies the ping's packet, so InitPingPackage must have run before a pass is made.
MeasuringPass::MeasuringPass(ThreadParameter parameter)
    : m_parameter(std::move(parameter)), m_ping(NetSelectionMgr::m_send_byte) {}

void MeasuringPass::Start() {
  try {
    // The captured pointer keeps the pass alive until Run returns, even when its owner has let go
    // of it. The constructor of std::thread throws when no thread can be started.
    std::thread([self = shared_from_this()] { self->Run(); }).detach();
  } catch (const std::exception&) {
    Finish(std::current_exception());
  }
}

void MeasuringPass::End() {
  // Ending a pass that is already over must not set has_finish, since another one may be under way
  // by then.
  if (m_isOver) return;
  m_isOver = true;
  m_socket.End();
  NetSelectionMgr::has_finish = true;
}

void MeasuringPass::Post(std::function<void()> work) {
  if (m_socket.IsEnded()) return;
  // Checked a second time when the work runs, because End may come between the posting and the
  // running.
  Engine::Post([self = shared_from_this(), work = std::move(work)] {
    if (!self->m_isOver) work();
  });
}

void MeasuringPass::Run() {
  std::exception_ptr failure;
  try {
    for (const NetSelectionResult& endPoint : m_parameter.result_list) {
      if (m_socket.IsEnded()) return;
      Measure(endPoint);
    }
  } catch (const std::exception&) {
    // Carried to the main thread, where Finish throws it again to report it. The endpoints that
    // are left are not measured.
    failure = std::current_exception();
  }
  Post([this, failure] { Finish(failure); });
}

void MeasuringPass::Finish(const std::exception_ptr& failure) {
  try {
    if (failure) std::rethrow_exception(failure);
    NetSelectionMgr::TakeRanking();
  } catch (const std::exception& error) {
    constexpr const char* kMessage = "[NetSelection.CheckNetWorkThread] Error";
    CrashSink::Current().ReportException(error, kMessage);
    Debuger::LogError(kMessage);
  }
  // Reached after a failure too, or the helper would wait for this pass forever.
  m_isOver = true;
  NetSelectionMgr::has_finish = true;
}

// ---- One endpoint ----

void MeasuringPass::Measure(const NetSelectionResult& endPoint) {
  const std::vector<HostAddress> addresses = Resolve(endPoint.m_domain);
  if (addresses.empty()) {
    Post([] { Debuger::LogError("[Error IPAddress]"); });
    return;
  }
  // Collects the sum of all attempts, not their mean: connections of 20, 22 and 18 ms give 60.
  // When one attempt fails, nothing is posted for the endpoint.
  NetSelectionResult measured = {endPoint.m_net_name, endPoint.m_domain, endPoint.m_port};
  for (int32_t attempt = 0; attempt < m_parameter.config.m_req_count; ++attempt) {
    const bool hasAnswered = Attempt(addresses.front(), measured);
    m_socket.Close();
    if (!hasAnswered) return;
    m_socket.Wait(Socket::ToRead, kPause);  // only the socket's shutdown can end this wait early
  }
  Post([measured] { NetSelectionMgr::TakeTimes(measured); });
}

std::vector<HostAddress> MeasuringPass::Resolve(const std::string& host) const {
  // A DNS lookup cannot be cancelled, so it runs on a thread that can be abandoned.
  std::promise<std::vector<HostAddress>> promise;
  // Taken before the promise moves into the thread. Unlike the future of std::async, this one does
  // not block when it is destroyed, so the function can leave a slow lookup behind.
  std::future<std::vector<HostAddress>> addresses = promise.get_future();
  std::thread([host, promise = std::move(promise)]() mutable {
    try {
      promise.set_value(ResolveHost(host));
    } catch (const Engine::Error&) {
      promise.set_value({});
    }
  }).detach();
  // Looks at most 5000 / 100 = 50 times, so an ended pass is noticed after about a tenth of a
  // second.
  for (int32_t waited = 0; waited < kLongest && !m_socket.IsEnded(); waited += kLookInterval) {
    if (addresses.wait_for(std::chrono::milliseconds(kLookInterval)) == std::future_status::ready) {
      return addresses.get();
    }
  }
  return {};
}

bool MeasuringPass::Attempt(const HostAddress& address, NetSelectionResult& measured) {
  try {
    m_socket.Open(address, {});
    const int64_t begin = Now();
    if (!m_socket.Connect(measured.m_port, kLongest)) return false;
    const int64_t connected = Now();
    if (!Ping()) return false;
    // Added after the answer has come, so that a failed attempt changes neither sum. With begin at
    // 0, the connection at tick 200,000 and the answer at 500,000, this adds 20 ms and 30 ms.
    measured.m_socket_connect_time += NetSelectionMgr::CalculateNetTime(begin, connected);
    measured.m_socket_send_time += NetSelectionMgr::CalculateNetTime(connected, Now());
    return true;
  } catch (const Engine::InputOutputError&) {
    return false;
  }
}

bool MeasuringPass::Ping() {
  for (std::span<const uint8_t> left = m_ping; !left.empty();) {
    if (!m_socket.Wait(Socket::ToReadAndWrite, kLongest).canWrite) return false;
    // A write may take a part of the packet: if 60 of 100 bytes go out, the loop waits again and
    // sends the other 40.
    left = left.subspan(m_socket.Write(left));
  }
  uint8_t answer[8192];
  // A peer that closes without answering is not the server.
  return m_socket.Wait(Socket::ToRead, kLongest).canRead && m_socket.Read(answer).value_or(0) > 0;
}

}  // namespace MV::NetSelection
