#pragma once

#include <cstdint>
#include <list>
#include <memory>
#include <string_view>

#include "net/protocol/NetReq.h"

// Where requests wait until the connection takes them, and which are in flight. Only some may be in flight at once.
// Those of low priority go when no other waits, and never take the last five slots, so that a tap is not held up by
// logs.
class NetReqQueue {
 public:
  using Request = std::shared_ptr<NetReq>;
  using Requests = std::list<Request>;

  static bool CanSendRequest();
  static bool CanWaitRequest();
  static bool HaveWaitRequest();

  // Scripts may pass nil, which throws here.
  static const Request& Checked(const Request& request);
  static void AddSendRequest(const Request& request);
  static void RemoveSendRequest(int32_t seq);
  static void AddWaitingRequest(const Request& request, bool is_low_priority);
  static void RemoveWaitingRequest();
  static void RemoveLowPriorityWaitingRequest();
  // Removes the request, whether it is waiting or in flight.
  static void Remove(const Request& request);

  // Moves the waiting requests that may go into flight; the other two move the first of a lane unconditionally.
  static void CheckWaitingList();
  static void CheckWaitingRequestLinkedList();
  static void CheckLowPriorityWaitingRequestLinkedList();

  static void ClearAllRequests();
  static void ClearRequestsByCommand(std::string_view command);

  static const Requests& Sending();
  // The longest that the queue has been since the last call.
  static int32_t GetAndClearMaxCount();
  static void SetMaxSendingListSize(int32_t size) { MAX_SENDING_LIST_SIZE = size; }
  static void SetMaxTotalListSize(int32_t size) { MAX_TOTAL_LIST_SIZE = size; }

  static constexpr int32_t kPlaces = 20;
  static constexpr int32_t kMostRequests = 100000;
  static inline int32_t MAX_SENDING_LIST_SIZE = kPlaces;
  static inline int32_t MAX_TOTAL_LIST_SIZE = kMostRequests;
  static inline int32_t MAX_REQUEST_QUEUE_COUNT = 0;
  static inline bool needNetReqQueueLock = false;  // for callers that fill the lanes from other threads

  static void Describe(Engine::TypeInfo<NetReqQueue>& type);
};
