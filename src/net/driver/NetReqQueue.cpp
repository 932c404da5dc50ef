/*
 * Keeps requests in three lists: those being sent, those that wait, and those that wait with low
 * priority. CheckWaitingList moves them from the waiting lanes to the sending list while there is
 * room, the normal lane first. A request's m_queued always equals the number of places it holds in
 * these lists, so each way in or out must adjust it. All lists live in one QueueState, reached
 * through Queue().
 */
#include "net/driver/NetReqQueue.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"

namespace {

using Request = NetReqQueue::Request;
using Requests = NetReqQueue::Requests;

// Low priority requests must leave this many places free. If the limit were 20, they would go out
// only while fewer than 15 are being sent.
constexpr int32_t kReservedPlaces = 5;

// Whatever enters or leaves a list is counted, so that nobody searches them for a request that is in none.
void Append(Requests& requests, const Request& request) {
  ++request->m_queued;
  requests.push_back(request);
}

template <class Condition>
void RemoveFrom(Requests& requests, const Condition& condition) {
  requests.remove_if([&](const Request& request) {
    if (!condition(request)) return false;
    --request->m_queued;
    return true;
  });
}

// Requests that wait, first in, first out.
struct Lane {
  std::unique_lock<std::mutex> Lock() {
    // With the flag off this returns a lock that holds no mutex, so callers can treat both cases
    // alike.
    return NetReqQueue::needNetReqQueueLock ? std::unique_lock(mutex) : std::unique_lock<std::mutex>();
  }
  void Add(const Request& request) {
    const auto lock = Lock();
    Append(requests, request);
  }
  Request Take() {  // or null
    const auto lock = Lock();
    if (requests.empty()) return nullptr;
    // Moved out before pop_front destroys the element, so the request survives its removal.
    Request first = std::move(requests.front());
    requests.pop_front();
    --first->m_queued;
    return first;
  }
  template <class Condition>
  void RemoveIf(const Condition& condition) {
    const auto lock = Lock();
    RemoveFrom(requests, condition);
  }

  std::mutex mutex;
  Requests requests;
};

struct QueueState {
  Requests sending;
  Lane waiting, lowPriorityWaiting;
};

QueueState& Queue() {
  return Engine::FreshState<QueueState>();
}

int32_t WaitingCount() {
  return static_cast<int32_t>(Queue().waiting.requests.size() + Queue().lowPriorityWaiting.requests.size());
}

void Move(Lane& lane) {
  // In between, the request is in no list, and its count goes from 1 to 0 and back. An empty lane
  // moves nothing.
  if (const Request first = lane.Take()) NetReqQueue::AddSendRequest(first);
}

template <class Condition>
void RemoveIf(const Condition& condition) {
  RemoveFrom(Queue().sending, condition);
  Queue().waiting.RemoveIf(condition);
  Queue().lowPriorityWaiting.RemoveIf(condition);
}

}  // namespace

bool NetReqQueue::CanSendRequest() {
  // The places are held back only while no normal request waits, which is when the next one to go
  // would have low priority.
  const int32_t reserved = Queue().waiting.requests.empty() ? kReservedPlaces : 0;
  return static_cast<int32_t>(Queue().sending.size()) + reserved < MAX_SENDING_LIST_SIZE;
}

bool NetReqQueue::CanWaitRequest() {
  return static_cast<int32_t>(Queue().sending.size()) + WaitingCount() <= MAX_TOTAL_LIST_SIZE;
}

bool NetReqQueue::HaveWaitRequest() {
  return WaitingCount() > 0;
}

const NetReqQueue::Request& NetReqQueue::Checked(const Request& request) {
  // Thrown before a list is touched, so a null request never gets into one.
  if (!request) throw Engine::NullReference("there is no request to add");
  return request;
}

void NetReqQueue::AddSendRequest(const Request& request) {
  Append(Queue().sending, Checked(request));
}

void NetReqQueue::AddWaitingRequest(const Request& request, bool is_low_priority) {
  (is_low_priority ? Queue().lowPriorityWaiting : Queue().waiting).Add(Checked(request));
  // Remembers the highest number of waiting requests, both lanes together, until
  // GetAndClearMaxCount.
  MAX_REQUEST_QUEUE_COUNT = std::max(MAX_REQUEST_QUEUE_COUNT, WaitingCount());
}

void NetReqQueue::RemoveSendRequest(int32_t seq) {
  Requests& sending = Queue().sending;
  const auto request = std::ranges::find(sending, seq, &NetReq::m_seq_num);
  // An unknown number changes nothing, so removing twice does no harm.
  if (request == sending.end()) return;
  --(*request)->m_queued;
  sending.erase(request);
}

void NetReqQueue::RemoveWaitingRequest() {
  // Drops the oldest request without sending it. An empty lane stays as it is.
  Queue().waiting.Take();
}

void NetReqQueue::RemoveLowPriorityWaitingRequest() {
  Queue().lowPriorityWaiting.Take();
}

void NetReqQueue::Remove(const Request& request) {
  const auto isSame = [&](const Request& other) { return other == request; };
  // Few are in flight, but thousands may wait.
  if (request->m_queued > 0) RemoveFrom(Queue().sending, isSame);
  // Asked again, because the count falls to 0 if the sending list held the only place. Then the
  // long lanes aren't searched.
  if (request->m_queued > 0) RemoveIf(isSame);
}

void NetReqQueue::CheckWaitingList() {
  // Both conditions are checked anew after each move: once the normal lane runs empty, the reserve
  // applies and may end the loop with low priority requests left.
  while (HaveWaitRequest() && CanSendRequest()) {
    Move(Queue().waiting.requests.empty() ? Queue().lowPriorityWaiting : Queue().waiting);
  }
}

void NetReqQueue::CheckWaitingRequestLinkedList() {
  Move(Queue().waiting);
}

void NetReqQueue::CheckLowPriorityWaitingRequestLinkedList() {
  Move(Queue().lowPriorityWaiting);
}

void NetReqQueue::ClearAllRequests() {
  RemoveIf([](const Request&) { return true; });
}

void NetReqQueue::ClearRequestsByCommand(std::string_view command) {
  RemoveIf([&](const Request& request) { return request->m_command == command; });
}

void NetReqQueue::ClearRequestsWithResponse() {
  RemoveIf([](const Request& request) { return request->m_need_response; });
}

const NetReqQueue::Requests& NetReqQueue::Sending() {
  return Queue().sending;
}

int32_t NetReqQueue::GetAndClearMaxCount() {
  // Starts again from the present number, not from 0: with a peak of 40 and 3 still waiting, it
  // returns 40 and goes on from 3.
  return std::exchange(MAX_REQUEST_QUEUE_COUNT, WaitingCount());
}
