/*
 * Checks the queue between callers and the socket without any connection. Requests wait in a
 * normal or a low-priority list until CheckWaitingList moves them to the sending ones, as far as
 * there are places. The queue is static, so tests call it directly and read its state back through
 * Sending and HaveWaitRequest.
 */
#include "net/driver/NetReqQueue.h"

#include <gtest/gtest.h>

#include <ctime>

#include "engine/values/Error.h"
#include "net/driver/NetSocketProtocol.h"
#include "support/World.h"

namespace {

struct RequestQueue : testing::Test {
  // Skips NetSocketProtocol and adds to the queue itself, so that a test can choose the priority.
  static NetReqQueue::Request Wait(const char* command, bool isLowPriority = false) {
    const auto request = std::make_shared<NetReq>(command, 2003, 0);
    NetReqQueue::AddWaitingRequest(request, isLowPriority);
    return request;
  }
  // Joins the commands in sending order. With commands of one letter, "lln" means two low ones
  // before a normal one.
  static std::string Sending() {
    std::string commands;
    for (const auto& request : NetReqQueue::Sending()) commands += request->m_command;
    return commands;
  }
  World world;
};

// Low priority may take only 15 of the 20 places. Of 20 low requests five keep waiting, and five
// of the six normal ones get the rest.
TEST_F(RequestQueue, KeepsPlacesForWhatMatters) {
  for (int i = 0; i < 20; ++i) Wait("l", true);
  NetReqQueue::CheckWaitingList();
  EXPECT_EQ(Sending(), std::string(15, 'l'));
  for (int i = 0; i < 6; ++i) Wait("n");
  NetReqQueue::CheckWaitingList();
  EXPECT_EQ(Sending(), std::string(15, 'l') + "nnnnn");
  EXPECT_TRUE(NetReqQueue::HaveWaitRequest());
}

TEST_F(RequestQueue, RemembersTheMostThatWaited) {
  for (const char* command : {"a", "b", "c", "d", "e"}) Wait(command);
  NetReqQueue::RemoveWaitingRequest();
  NetReqQueue::RemoveWaitingRequest();
  EXPECT_EQ(NetReqQueue::GetAndClearMaxCount(), 5);
  // Clearing sets the maximum to what waits now and not to 0: five were added, two removed, so
  // three remain.
  EXPECT_EQ(NetReqQueue::GetAndClearMaxCount(), 3);
}

// "a" stands among the sending, the waiting and the low-priority requests. Clearing it has to
// reach all three.
TEST_F(RequestQueue, RemovesWhereverSomethingStands) {
  Wait("a");
  const auto sent = Wait("b");
  NetReqQueue::CheckWaitingList();
  Wait("a");
  Wait("a", true);
  const auto left = Wait("c");
  NetReqQueue::ClearRequestsByCommand("a");
  EXPECT_EQ(Sending(), "b");
  NetReqQueue::RemoveSendRequest(left->m_seq_num);  // it isn't there
  EXPECT_EQ(Sending(), "b");
  NetReqQueue::RemoveSendRequest(sent->m_seq_num);
  NetReqQueue::CheckWaitingList();
  EXPECT_EQ(Sending(), "c");
  // Were one of the two waiting "a" left, it would have been moved beside "c" or would still wait.
  EXPECT_FALSE(NetReqQueue::HaveWaitRequest());
}

// A search through all that wait would take seconds here.
TEST_F(RequestQueue, TakesThousandsAtOnce) {
  NetReqQueue::Request last;
  const std::clock_t begin = std::clock();  // of the processor, which may be busy with others
  for (int count = 0; count < 20000; ++count) {
    last = std::make_shared<NetReq>("a", 2003, 0);
    NetSocketProtocol::AddRequest(last);
  }
  EXPECT_LT(std::clock() - begin, CLOCKS_PER_SEC);
  // A request that already waits must not be queued twice, so the count stays at 20000 and doesn't
  // become 20001.
  NetSocketProtocol::AddRequest(last);  // it moves
  EXPECT_EQ(NetReqQueue::GetAndClearMaxCount(), 20000);
}

// The limit is compared with what waits before the addition: with two waiting and a limit of 2 a
// third still fits. Both priorities count together.
TEST_F(RequestQueue, TakesOneMoreThanItsLimit) {
  NetReqQueue::SetMaxTotalListSize(2);
  Wait("a");
  Wait("b", true);
  EXPECT_TRUE(NetReqQueue::CanWaitRequest());
  Wait("c");
  EXPECT_FALSE(NetReqQueue::CanWaitRequest());
}

// A null request is refused with an exception before the queue changes.
TEST_F(RequestQueue, RefusesNone) {
  EXPECT_THROW(NetReqQueue::AddWaitingRequest(nullptr, false), Engine::NullReference);
  EXPECT_THROW(NetReqQueue::AddSendRequest(nullptr), Engine::NullReference);
  EXPECT_THROW(NetSocketProtocol::SetSession(nullptr), Engine::NullReference);
  EXPECT_THROW(NetSocketProtocol::AddRequest(nullptr), Engine::NullReference);
  EXPECT_FALSE(NetReqQueue::HaveWaitRequest());
}

TEST_F(RequestQueue, GivesOnlyTheRequestThatIsTakenBack) {
  const auto make = [] {
    const auto request = std::make_shared<NetReq>("buy", 2003, 0);
    NetSocketProtocol::AddRequest(request);
    return request;
  };
  // The three are made from left to right, which gives their order in the queue.
  const auto first = make(), second = make(), third = make();
  // The oldest of the same command is taken, and it leaves the queue.
  EXPECT_EQ(NetSocketProtocol::PopWaitRequestByCommand("buy"), first);
  NetSocketProtocol::RemoveRequest(third->m_seq_num);
  // Removal ends the request as failed, so whoever holds it sees that it is done.
  EXPECT_EQ(third->m_err_code, 10000);
  EXPECT_TRUE(third->isDone());
  NetReqQueue::CheckWaitingList();
  EXPECT_EQ(NetReqQueue::Sending(), NetReqQueue::Requests{second});
  // The lookup still finds the request after it has moved to the sending ones.
  EXPECT_EQ(NetSocketProtocol::GetWaitRequestByCommand("buy"), second);
  EXPECT_EQ(NetSocketProtocol::PopWaitRequestByCommand("sell"), nullptr);
}

}  // namespace
