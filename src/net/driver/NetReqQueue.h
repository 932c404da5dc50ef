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

  // Whether the next waiting request may go out now. The last five slots count only while one of normal priority waits.
  static bool CanSendRequest();
  // Whether the queue takes another request.
  static bool CanWaitRequest();
  // Whether requests wait to be sent.
  static bool HaveWaitRequest();

  // Scripts may pass nil, which throws here.
  static const Request& Checked(const Request& request);
  // Gives the request a slot on the connection, which sends it in the next frame.
  static void AddSendRequest(const Request& request);
  // Frees the slot of a request, by its `m_seq_num`. Its answer still comes to its callbacks.
  static void RemoveSendRequest(int32_t seq);
  // Puts a request into the queue. NetSocketProtocol.AddRequest does so, too, but also keeps the request for its
  // answer; without that, no callback runs.
  static void AddWaitingRequest(const Request& request, bool is_low_priority);
  // Takes the first waiting request of normal priority out of the queue. It is never sent, and fails when its time is
  // over.
  static void RemoveWaitingRequest();
  // Takes the first waiting request of low priority out of the queue, as RemoveWaitingRequest does.
  static void RemoveLowPriorityWaitingRequest();
  // Removes the request, whether it is waiting or in flight.
  static void Remove(const Request& request);

  // Gives slots to the waiting requests that may go. The program does so in each frame.
  static void CheckWaitingList();
  // Gives the first waiting request of normal priority a slot, even if none is free.
  static void CheckWaitingRequestLinkedList();
  // Gives the first waiting request of low priority a slot, even if none is free.
  static void CheckLowPriorityWaitingRequestLinkedList();

  // Empties the queue and frees all slots. NetSocketProtocol still holds the requests: they get their answers, or fail
  // when their time is over. NetSocketProtocol::ClearRequest drops them whole.
  static void ClearAllRequests();
  // The same as ClearAllRequests for the requests of one command.
  static void ClearRequestsByCommand(std::string_view command);
  // Leaves only the requests that need no response, such as logs: nobody would send them again.
  static void ClearRequestsWithResponse();

  static const Requests& Sending();
  // The longest that the queue has been since the last call.
  static int32_t GetAndClearMaxCount();
  // How many requests may wait for their answers at once; 20 unless it is changed.
  static void SetMaxSendingListSize(int32_t size) { MAX_SENDING_LIST_SIZE = size; }
  // While more requests than this exist, further ones fail. 100,000 unless it is changed.
  static void SetMaxTotalListSize(int32_t size) { MAX_TOTAL_LIST_SIZE = size; }

  static constexpr int32_t kPlaces = 20;
  static constexpr int32_t kMostRequests = 100000;
  // How many requests may wait for their answers at once.
  static inline int32_t MAX_SENDING_LIST_SIZE = kPlaces;
  // While more requests than this exist, further ones fail.
  static inline int32_t MAX_TOTAL_LIST_SIZE = kMostRequests;
  // The most requests that have waited at once since the last GetAndClearMaxCount.
  static inline int32_t MAX_REQUEST_QUEUE_COUNT = 0;
  static inline bool needNetReqQueueLock = false;  // for callers that fill the lanes from other threads

  static void Describe(Engine::TypeInfo<NetReqQueue>& type);
};
