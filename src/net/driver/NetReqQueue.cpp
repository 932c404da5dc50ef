#include "net/driver/NetReqQueue.h"

#include <algorithm>

#include "engine/values/Error.h"

namespace {

constexpr int32_t kReservedPlaces = 5;

}  // namespace

// ---- Lanes ----

std::unique_lock<std::mutex> NetReqQueue::Lane::Lock() {
  return needNetReqQueueLock ? std::unique_lock(mutex) : std::unique_lock<std::mutex>();
}

void NetReqQueue::Lane::Add(const Request& request) {
  const auto lock = Lock();
  requests.push_back(request);
}

NetReqQueue::Request NetReqQueue::Lane::Take() {
  const auto lock = Lock();
  if (requests.empty()) return nullptr;
  Request first = std::move(requests.front());
  requests.pop_front();
  return first;
}

template <class Condition>
void NetReqQueue::Lane::RemoveIf(const Condition& condition) {
  const auto lock = Lock();
  requests.remove_if(condition);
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

void NetReqQueue::AddWaitingRequest(const Request& request, bool is_low_priority) {
  (is_low_priority ? m_low_priority_waiting : m_waiting).Add(Checked(request));
  MAX_REQUEST_QUEUE_COUNT = std::max(MAX_REQUEST_QUEUE_COUNT, WaitingCount());
}

void NetReqQueue::RemoveSendRequest(int32_t seq) {
  const auto request = std::ranges::find(m_sending_request_linked_list, seq, &NetReq::m_seq_num);
  if (request != m_sending_request_linked_list.end()) m_sending_request_linked_list.erase(request);
}

void NetReqQueue::Move(Lane& lane) {
  if (const Request first = lane.Take()) AddSendRequest(first);
}

void NetReqQueue::CheckWaitingList() {
  while (HaveWaitRequest() && CanSendRequest()) Move(m_waiting.requests.empty() ? m_low_priority_waiting : m_waiting);
}

template <class Condition>
void NetReqQueue::RemoveIf(const Condition& condition) {
  m_sending_request_linked_list.remove_if(condition);
  m_waiting.RemoveIf(condition);
  m_low_priority_waiting.RemoveIf(condition);
}

void NetReqQueue::Remove(const Request& request) {
  RemoveIf([&](const Request& other) { return other == request; });
}

void NetReqQueue::ClearAllRequests() {
  RemoveIf([](const Request&) { return true; });
}

void NetReqQueue::ClearRequestsByCommand(std::string_view command) {
  RemoveIf([&](const Request& request) { return request->m_command == command; });
}
