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

  // Whether another request may go out now.
  static bool CanSendRequest();
  // Whether the queue takes another request.
  static bool CanWaitRequest();
  // Whether requests wait to be sent.
  static bool HaveWaitRequest();

  // Scripts may pass nil, which throws here.
  static const Request& Checked(const Request& request);
  // Counts the request as sent.
  static void AddSendRequest(const Request& request);
  // Forgets a sent request by its `m_seq_num`, without its callbacks.
  static void RemoveSendRequest(int32_t seq);
  // Puts a request into the queue. NetSocketProtocol.AddRequest does so, and also starts it afresh.
  static void AddWaitingRequest(const Request& request, bool is_low_priority);
  // Drops the first request that waits.
  static void RemoveWaitingRequest();
  // Drops the first request of low priority that waits.
  static void RemoveLowPriorityWaitingRequest();
  // Removes the request, whether it is waiting or in flight.
  static void Remove(const Request& request);

  // Sends the waiting requests that may go. The program does so in each frame.
  static void CheckWaitingList();
  // Sends the first waiting request, whether it may go or not.
  static void CheckWaitingRequestLinkedList();
  // Sends the first waiting request of low priority, whether it may go or not.
  static void CheckLowPriorityWaitingRequestLinkedList();

  // Drops all requests, waiting and sent, without their callbacks.
  static void ClearAllRequests();
  // Drops all requests of that command, waiting and sent, without their callbacks.
  static void ClearRequestsByCommand(std::string_view command);

  static const Requests& Sending();
  // The longest that the queue has been since the last call.
  static int32_t GetAndClearMaxCount();
  // How many requests may wait for their answers at once; 20 unless it is changed.
  static void SetMaxSendingListSize(int32_t size) { MAX_SENDING_LIST_SIZE = size; }
  // How many requests may exist at once; further ones fail. 100,000 unless it is changed.
  static void SetMaxTotalListSize(int32_t size) { MAX_TOTAL_LIST_SIZE = size; }

  static constexpr int32_t kPlaces = 20;
  static constexpr int32_t kMostRequests = 100000;
  // How many requests may wait for their answers at once.
  static inline int32_t MAX_SENDING_LIST_SIZE = kPlaces;
  // How many requests may exist at once.
  static inline int32_t MAX_TOTAL_LIST_SIZE = kMostRequests;
  // The most requests that have waited at once since the last GetAndClearMaxCount.
  static inline int32_t MAX_REQUEST_QUEUE_COUNT = 0;
  static inline bool needNetReqQueueLock = false;  // for callers that fill the lanes from other threads

  static void Describe(Engine::TypeInfo<NetReqQueue>& type);
};
