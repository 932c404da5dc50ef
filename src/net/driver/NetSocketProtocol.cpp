/*
 * Carries requests from the queue to the connection, and ends those that get no answer. AddRequest
 * keeps a request that needs a response in a table by its number, besides queueing it, and SendPkg
 * sends those that have a slot. To end a request is to mark it FINISH, run its callbacks and take
 * it out of table and queue. Callbacks may change both, so loops that run them go over copies, and
 * IsHeld tells whether a request still counts. When one expires, all pending ones are taken out
 * before the reconnect, so that new ones stay apart.
 */
#include "net/driver/NetSocketProtocol.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "core/clocks/TimerManager.h"
#include "engine/device/Clock.h"
#include "engine/scene/FreshState.h"
#include "net/driver/NetReqQueue.h"
#include "net/protocol/PackageProtocol.h"
#include "net/transport/TrackNet.h"
#include "telemetry/ProfileMgr.h"

using Engine::Clock;

namespace {

constexpr double kRounding = 1e-7;  // of frame times that add up

// How many seconds a request may stay open beyond its time. A frame in which the game stood still counts for one.
constexpr float kMostLate = 5, kMostInFrame = 1;

}  // namespace

NetSocketProtocol::State& NetSocketProtocol::Current() {
  struct Instance : State {};
  return Engine::FreshState<Instance>();
}

bool NetSocketProtocol::IsConnected() {
  return Current().client.IsConnected(Main);
}

void NetSocketProtocol::SetDebugResponseReceiveCallback(Engine::Callback<void(std::string)> callback) {
  Current().debugCallback = std::move(callback);
}

// The order matters: heartbeats are queued before slots are given, so a due one can go out in the
// same frame, and time-outs come last, after the answers have been handled.
void NetSocketProtocol::OnUpdate() {
  Current().client.Update();
  const auto checkHeartbeat = [](const std::shared_ptr<NetSocketHeartbeat>& heartbeat, NetChannel channel) {
    if (heartbeat && Current().client.IsConnected(channel)) heartbeat->CheckSendHeartBeat(Clock::RealTime());
  };
  checkHeartbeat(m_main_heartbeat, Main);
  checkHeartbeat(m_push_heartbeat, Push);
  NetReqQueue::CheckWaitingList();
  SendPkg();
  HandleCanProcessReq();
  HandleReceivePkg();
  ProcessReqTimeOut();
}

// ---- Requests that wait ----

void NetSocketProtocol::AddRequest(const Request& request) {
  NetReqQueue::Remove(NetReqQueue::Checked(request));
  request->StartAfresh();
  request->m_begin_time = Clock::RealTime();
  request->m_queuedAt = Clock::AwakeTime();
  request->m_can_process_pkg = false;
  // Comes before the check for room, because FindExpired sees only what is in the table. A refused
  // request that needs no response is in neither table nor queue, and ends without a callback.
  SetSession(request);
  if (NetReqQueue::CanWaitRequest()) {
    NetReqQueue::AddWaitingRequest(request, request->m_is_low_priority);
  } else {
    // It expires in this very frame.
    request->m_queuedAt = request->m_begin_time = 0;
    // FindExpired then compares the whole awake time with 0, so the request is overdue at once.
    request->m_time_out = 0;
  }
}

int32_t NetSocketProtocol::SetSession(const Request& request) {
  if (!NetReqQueue::Checked(request)->m_need_response) return -1;
  Current().requests.Set(request->m_seq_num, request);
  return 0;
}

NetSocketProtocol::Request NetSocketProtocol::GetWaitRequestByCommand(std::string_view command) {
  for (const auto& [seq, request] : Current().requests) {
    if (request->m_status == WAIT_SEND && request->m_command == command) return request;
  }
  return nullptr;
}

NetSocketProtocol::Request NetSocketProtocol::PopWaitRequestByCommand(std::string_view command) {
  const Request request = GetWaitRequestByCommand(command);
  if (request) Withdraw(request);
  return request;
}

bool NetSocketProtocol::HasRequestFinish(int32_t seq) {
  const Request* request = Current().requests.Find(seq);
  return !request || (*request)->m_status == FINISH;
}

void NetSocketProtocol::RemoveRequest(int32_t seq) {
  if (HasRequestFinish(seq)) return;
  // A copy, not a reference: callbacks in Finish may remove the table entry while the request is
  // still used here.
  const Request request = Current().requests.At(seq);
  request->m_err_code = NET_ERR;
  request->m_status = FINISH;
  request->SetIsDone(true);
  request->Finish();
  Forget({request});
}

void NetSocketProtocol::Withdraw(const Request& request) {
  if (IsHeld(request)) Current().requests.Remove(request->m_seq_num);
  NetReqQueue::Remove(request);
}

// ---- Sending ----

void NetSocketProtocol::SendPkg() {
  if (!IsConnected()) return;
  // Copied because Remove below changes the queue's own list.
  const NetReqQueue::Requests sending = NetReqQueue::Sending();
  for (const Request& request : sending) {
    if (request->m_status == WAIT_SEND) Send(request);
    // Requests that expect no answer take no slot.
    if (!IsHeld(request)) NetReqQueue::Remove(request);
  }
}

void NetSocketProtocol::Send(const Request& request) {
  request->m_status = SENT;
  request->m_send_time = TimerManager::AccUnixTime();
  request->m_sentAt = Clock::PreciseRealTime();
  const auto bytes = PackageProtocol::encode(Package::GetTemporary(*request));
  // Nothing goes out, yet the request stays SENT: one in the table ends by its time-out, and
  // SendPkg drops any other right away.
  if (!bytes) return Debuger::LogError("加密数据包失败！！！");
  std::shared_ptr<NetPacket> packet = Current().client.NewPacket(Main);
  packet->WriteBytes(*bytes);
  Current().client.Send(Main, std::move(packet));
}

// ---- Requests that end without an answer ----

bool NetSocketProtocol::IsHeld(const Request& request) {
  const Request* held = Current().requests.Find(request->m_seq_num);
  // Compares the pointer too, so that another request under the same number is not taken for this
  // one.
  return held && *held == request;
}

// Empties the table before the caller runs callbacks, so that what these queue is not mixed with
// the requests taken.
NetSocketProtocol::Requests NetSocketProtocol::TakeAll() {
  Requests all = Current().requests.Values();
  Current().requests.Clear();
  NetReqQueue::ClearRequestsWithResponse();
  return all;
}

NetSocketProtocol::Requests NetSocketProtocol::TakeSent() {
  Requests sent = Current().requests.Values();
  std::erase_if(sent, [](const Request& request) { return request->m_status == WAIT_SEND; });
  for (const Request& request : sent) {
    Current().requests.Remove(request->m_seq_num);
    NetReqQueue::Remove(request);
  }
  return sent;
}

void NetSocketProtocol::ClearRequest() {
  Current().requests.Clear();
  NetReqQueue::ClearAllRequests();
}

// Removes the finished requests, except those that were queued again.
void NetSocketProtocol::Forget(const Requests& finished) {
  for (const Request& request : finished) {
    if (request->m_status != FINISH) continue;
    if (IsHeld(request)) Current().requests.Remove(request->m_seq_num);
    NetReqQueue::Remove(request);
  }
}

// Leaves the request in table and queue: callers take it out before, or call Forget afterwards.
void NetSocketProtocol::SetReqTimeOut(const Request& request) {
  request->m_status = FINISH;
  request->m_is_time_out = true;
  request->m_err_code = NET_ERR;
  request->SetIsDone(true);
  request->Finish();
  ProfileMgr::GetInstance().AddProtoData(request->m_command, request->m_time_cost * 1000, true);
}

void NetSocketProtocol::ForceTimeOut(const Request& request) {
  if (request->m_status == FINISH) return;
  SetReqTimeOut(request);
  Debuger::LogError("[NetSocketProtocol]Force Time out before reconnect, " + request->m_command +
                    " request timeout, now reconnect socket, seq:" + std::to_string(request->m_seq_num));
}

void NetSocketProtocol::SetAllReqTimeOut() {
  const Requests all = Current().requests.Values();
  for (const Request& request : all) {
    if (IsHeld(request)) ForceTimeOut(request);
  }
  Forget(all);  // they would keep their slots
}

void NetSocketProtocol::FailTaken(const Requests& requests) {
  for (const Request& request : requests) {
    // A request that is held now was queued again by another request's callback.
    if (!IsHeld(request)) ForceTimeOut(request);
  }
}

// Measures from queueing, so waiting for a slot counts: with a time-out of 10, a request queued at
// 100 is overdue just after 110. Gives the first match, not the one longest overdue.
NetSocketProtocol::Request NetSocketProtocol::FindExpired() {
  const double now = Clock::AwakeTime();
  for (const auto& [seq, request] : Current().requests) {
    const bool isOpen = request->m_status != RECEIVED && request->m_status != FINISH;
    if (isOpen && now - request->m_queuedAt > request->m_time_out + kRounding) return request;
  }
  return nullptr;
}

void NetSocketProtocol::ProcessReqTimeOut() {
  const Request expired = FindExpired();
  const float passed = Clock::UnscaledDelta();
  float& lateness = Current().lateness;
  bool& hasStoodStill = Current().hasStoodStill;
  // Adds up while some request is overdue, at most 1 a frame. From 0, a frame of 8 seconds adds 1
  // and sets hasStoodStill, which leaves about 4 more seconds for answers. With short frames and
  // nothing unread, an overdue request fails at once.
  lateness = expired ? lateness + std::min(passed, kMostInFrame) : 0;
  hasStoodStill = expired && (hasStoodStill || passed > kMostInFrame);
  // An answer that has come counts, even if a long frame has kept it from being read. After a standstill some requests
  // are only just being sent.
  if (!expired || (lateness < kMostLate && (hasStoodStill || Current().client.HasUnread()))) return;

  // What a callback queues belongs to the new connection.
  const Requests pending = TakeAll();
  // The expired request is in pending too; once it is FINISH, ForceTimeOut passes over it.
  SetReqTimeOut(expired);
  // Read once before the reconnect, so that both lines are written or neither.
  const bool isTracked = Current().client.IsTracked(Main);
  if (isTracked) {
    TrackNet("all", "[NetSocketProtocol]" + expired->m_command +
                        " request timeout, now reconnect socket, seq:" + std::to_string(expired->m_seq_num));
  }
  NetReq::SetLastNetCost(expired->m_time_out);
  Reconnect(pending);
  if (isTracked) TrackNet("all", "[NET_TRACK]: Request timeout to reconnect");
}
