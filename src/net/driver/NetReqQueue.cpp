#include "net/driver/NetReqQueue.h"

#include <algorithm>

#include "engine/values/Error.h"

namespace {

constexpr int32_t kReservedPlaces = 5;

// Whatever enters or leaves a list is counted, so that nobody searches them for a request that is in none.
void Append(NetReqQueue::Requests& requests, const NetReqQueue::Request& request) {
  ++request->m_queued;
  requests.push_back(request);
}

template <class Condition>
void RemoveFrom(NetReqQueue::Requests& requests, const Condition& condition) {
  requests.remove_if([&](const NetReqQueue::Request& request) {
    if (!condition(request)) return false;
    --request->m_queued;
    return true;
  });
}

}  // namespace

// ---- Lanes ----

std::unique_lock<std::mutex> NetReqQueue::Lane::Lock() {
  return needNetReqQueueLock ? std::unique_lock(mutex) : std::unique_lock<std::mutex>();
}

void NetReqQueue::Lane::Add(const Request& request) {
  const auto lock = Lock();
  Append(requests, request);
}

NetReqQueue::Request NetReqQueue::Lane::Take() {
  const auto lock = Lock();
  if (requests.empty()) return nullptr;
  Request first = std::move(requests.front());
  requests.pop_front();
  --first->m_queued;
  return first;
}

template <class Condition>
void NetReqQueue::Lane::RemoveIf(const Condition& condition) {
  const auto lock = Lock();
  RemoveFrom(requests, condition);
}

// ---- The queue ----

bool NetReqQueue::CanSendRequest() {
  const int32_t reserved = m_waiting.requests.empty() ? kReservedPlaces : 0;
  return static_cast<int32_t>(m_sending_request_linked_list.size()) + reserved < MAX_SENDING_LIST_SIZE;
}

int32_t NetReqQueue::WaitingCount() {
  return static_cast<int32_t>(m_waiting.requests.size() + m_low_priority_waiting.requests.size());
}

bool NetReqQueue::CanWaitRequest() {
  return static_cast<int32_t>(m_sending_request_linked_list.size()) + WaitingCount() <= MAX_TOTAL_LIST_SIZE;
}

const NetReqQueue::Request& NetReqQueue::Checked(const Request& request) {
  if (!request) throw Engine::NullReference("there is no request to add");
  return request;
}

void NetReqQueue::AddSendRequest(const Request& request) {
  Append(m_sending_request_linked_list, Checked(request));
}

void NetReqQueue::AddWaitingRequest(const Request& request, bool is_low_priority) {
  (is_low_priority ? m_low_priority_waiting : m_waiting).Add(Checked(request));
  MAX_REQUEST_QUEUE_COUNT = std::max(MAX_REQUEST_QUEUE_COUNT, WaitingCount());
}

void NetReqQueue::RemoveSendRequest(int32_t seq) {
  const auto request = std::ranges::find(m_sending_request_linked_list, seq, &NetReq::m_seq_num);
  if (request == m_sending_request_linked_list.end()) return;
  --(*request)->m_queued;
  m_sending_request_linked_list.erase(request);
}

void NetReqQueue::Move(Lane& lane) {
  if (const Request first = lane.Take()) AddSendRequest(first);
}

void NetReqQueue::CheckWaitingList() {
  while (HaveWaitRequest() && CanSendRequest()) Move(m_waiting.requests.empty() ? m_low_priority_waiting : m_waiting);
}

template <class Condition>
void NetReqQueue::RemoveIf(const Condition& condition) {
  RemoveFrom(m_sending_request_linked_list, condition);
  m_waiting.RemoveIf(condition);
  m_low_priority_waiting.RemoveIf(condition);
}

void NetReqQueue::Remove(const Request& request) {
  const auto isSame = [&](const Request& other) { return other == request; };
  // Few are in flight, but thousands may wait.
  if (request->m_queued > 0) RemoveFrom(m_sending_request_linked_list, isSame);
  if (request->m_queued > 0) RemoveIf(isSame);
}

void NetReqQueue::ClearAllRequests() {
  RemoveIf([](const Request&) { return true; });
}

void NetReqQueue::ClearRequestsByCommand(std::string_view command) {
  RemoveIf([&](const Request& request) { return request->m_command == command; });
}
