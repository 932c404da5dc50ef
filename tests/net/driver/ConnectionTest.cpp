/*
 * Drives the client's connection frame by frame against a local game server and checks what
 * becomes of requests when it breaks, moves or ends. Tests begin with a finished login, queue
 * requests whose parameters describe the server's answer, and compare the notes left by callbacks
 * and status messages. Two ways of passing frames matter: Step moves the game's clock by tenths of
 * a second, while Until and UntilNoted run frames of no time. Deadlines therefore depend on
 * counted frames alone, however long the server's threads take. TakeTrace empties the notes, so
 * its place decides which events an expectation sees.
 */
#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "core/bus/Manager.h"
#include "engine/device/Application.h"
#include "engine/device/ClockControl.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "net/driver/DriverWorld.h"
#include "net/driver/NetReqQueue.h"

using testing::Contains;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

struct ConnectionLife : testing::Test, DriverWorld {
  // Returns what was noted since the last TakeTrace, including notes made before these frames, so
  // take the trace first when only the frames matter.
  std::vector<std::string> Step(int frames = 1) {
    world.Step(frames, 0.1);
    return TakeTrace();
  }
};

TEST_F(ConnectionLife, BeginsAnewWhenARequestExpires) {
  LogIn();
  // The round without a network comes last, because nothing sets the reachability back.
  for (const bool hasNetwork : {true, false}) {
    Engine::ClockControl::SetRealTime(10);
    Ask("first", R"({"silent":true})");
    Ask("second", R"({"silent":true})");
    TakeTrace();
    // 150 frames of 0.1 bring the clock from 10 to 25.0, which is exactly 15 seconds of waiting
    // and not yet too long.
    EXPECT_THAT(Step(150), IsEmpty());
    // Leaves only this round's lines, or the second round would count the first one's as well.
    world.log.Clear();
    // At 25.1 one expires, and the other fails with it.
    EXPECT_THAT(Step(), UnorderedElementsAre("first failed 10000", "second failed 10000"));
    EXPECT_THAT(world.log.Texts(), Contains(HasSubstr("Force Time out before reconnect")).Times(1));
    EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "[NET_TRACK]: Request timeout to reconnect"));
    if (!hasNetwork) Engine::Application::current.reachability = Engine::Reachability::None;
    // With a network the new attempt comes two frames after the failure. Without one it comes
    // after 30 frames, so 29 of them have to stay quiet.
    EXPECT_THAT(Step(hasNetwork ? 1 : 29), IsEmpty());
    EXPECT_THAT(Step(), ElementsAre("endpoint"));  // at 25.3, or at 28.1
    ASSERT_TRUE(UntilNoted("status 2"));
    EXPECT_THAT(TakeTrace(), ElementsAre("status 2"));
    // The login used connection 1, and each round adds one.
    const int32_t connection = hasNetwork ? 2 : 3;
    ASSERT_TRUE(Until([&] { return !CommandsOf(connection).empty(); }));
    const auto heartbeat = server.Received().back();
    EXPECT_EQ(heartbeat.message.request_list(0).cmd(), "heart_beat");
    EXPECT_EQ(heartbeat.message.common_header_inc_flag(), 0);
    // Waiting for the heartbeat's answer leaves nothing under way when the next round sets the
    // clock again.
    const auto number = static_cast<int32_t>(heartbeat.message.seq());
    ASSERT_TRUE(Until([&] { return NetSocketProtocol::HasRequestFinish(number); }));
  }
}

// Neither eight hours of sleep nor a frame of 60 seconds during a pause uses up the 15 seconds
// that a request has. The silent one still lasts 149 frames afterwards.
TEST_F(ConnectionLife, DoesNotCountTheTimeAway) {
  LogIn();
  Ask("slow", R"({"silent":true})");
  const Request answered = Ask("answered", "{}");
  // The four are init, the heartbeat and the two requests. Both have to be on their way before the
  // clock jumps.
  ASSERT_TRUE(Until([&] { return server.Received().size() == 4; }));
  TakeTrace();
  Engine::ClockControl::Sleep(8 * 3600);
  world.Step(1, 0);
  Engine::FrameLoop::SetPaused(true);
  world.Step(1, 60);
  Engine::FrameLoop::SetPaused(false);
  ASSERT_TRUE(Until([&] { return IsDone(answered); }));
  EXPECT_THAT(TakeTrace(), ElementsAre("answered ok"));
  EXPECT_THAT(Step(149), IsEmpty());
  world.Step(2, 0.1);
  EXPECT_TRUE(UntilNoted("slow failed 10000"));  // a heartbeat's answer may have to be read first
}

// One frame of 20 seconds exceeds the limit of 15, yet answers that already lie in the socket have
// to win over the expiry.
TEST_F(ConnectionLife, ReadsWhatHasComeBeforeARequestExpires) {
  LogIn();
  // More than one frame reads.
  for (int count = 0; count < 15; ++count) Ask("request", "{}");
  world.Step(1, 0);
  // Init and the heartbeat precede the 15 requests, which makes 17.
  ASSERT_EQ(server.WaitFor(17).size(), 17u);
  std::this_thread::sleep_for(std::chrono::seconds(1));  // the answers arrive on another thread, which tells nobody
  TakeTrace();
  world.Step(1, 20);
  // These frames take no time. They only let the rest of the answers be read.
  for (int frame = 0; frame < 5; ++frame) world.Step(1, 0);
  EXPECT_THAT(TakeTrace(), ElementsAreArray(std::vector<std::string>(15, "request ok")));
}

// A single frame of 18 seconds must not fail what had no chance to be answered. "waiting" and
// "silent" are still queued when it begins.
TEST_F(ConnectionLife, GivesRequestsTimeAfterAStandstill) {
  LogIn();
  Ask("sent", "{}");
  world.Step(1, 0);
  Ask("waiting", "{}");
  Ask("silent", R"({"silent":true})");
  TakeTrace();
  world.Step(1, 18);
  for (const char* end : {"sent ok", "waiting ok"}) ASSERT_TRUE(UntilNoted(end));
  EXPECT_THAT(TakeTrace(), UnorderedElementsAre("sent ok", "waiting ok"));
  // The silent request outlives the long frame by about four seconds: 39 frames pass quietly, and
  // it fails in one of the next two.
  EXPECT_THAT(Step(39), IsEmpty());
  EXPECT_THAT(Step(2), ElementsAre("silent failed 10000"));
}

TEST_F(ConnectionLife, SteadyPushesKeepNoRequestOpen) {
  LogIn();
  Ask("silent", R"({"silent":true})");
  TakeTrace();
  int frames = 0;
  // The bound of 1000 ends the loop if the request stays open, and the check against 202 then
  // reports it.
  while (frames < 1000 && TakeTrace().empty()) {
    for (int push = 0; push < 10; ++push) server.Push({2008, {{"news", "x"}}});  // more than a frame delivers
    world.Step(1, 0.1);
    ++frames;
  }
  EXPECT_GE(frames, 150);
  EXPECT_LE(frames, 202);
}

// A request that the old server has received fails when the address changes, since its answer
// can't come any more. One that is still queued goes to the new server.
TEST_F(ConnectionLife, ANewServerGetsOnlyWhatStillWaits) {
  LogIn();
  Ask("sent", R"({"silent":true})");
  // Makes sure that "sent" has left the queue, as the third message after init and the heartbeat.
  ASSERT_TRUE(Until([&] { return server.Received().size() == 3; }));
  TakeTrace();
  GameServer other{InRepository("server")};
  other.RecordRequests();
  Ask("waiting", "{}");
  NetSocketProtocol::Connect("127.0.0.1", other.Port());
  // No frame has run since Connect, so the failure is reported within that call.
  EXPECT_THAT(TakeTrace(), ElementsAre("sent failed 10000"));
  ASSERT_TRUE(UntilNoted("waiting ok"));
  EXPECT_THAT(TakeTrace(), UnorderedElementsAre("status 2", "waiting ok"));
  // Twenty quiet seconds show that the failed request isn't repeated and that the new connection
  // lasts.
  EXPECT_THAT(Step(200), IsEmpty());
  EXPECT_TRUE(NetSocketProtocol::IsConnected());
  // The same address again is no new connection.
  Ask("open", R"({"silent":true})");
  world.Step(1, 0);
  NetSocketProtocol::Connect("127.0.0.1", other.Port());
  // Had Connect begun anew, "open" would have failed or a status would have been noted.
  EXPECT_THAT(Step(), IsEmpty());
}

// The server closes the connection after its answer to "last". All that follows "status 3" happens
// in the same frame: an answer that was already there is still delivered, and only then does the
// unanswered request fail.
TEST_F(ConnectionLife, KeepsAnswersThatCameBeforeItsEnd) {
  LogIn();
  TakeTrace();
  const Request waiting = Ask("waiting", R"({"hold":true,"tables":[{"name":"hero"}]})");
  waiting->m_wait_time = 100;
  Ask("silent", R"({"silent":true})");
  Ask("last", R"({"then":"close"})");
  ASSERT_TRUE(UntilNoted("status 3"));
  EXPECT_THAT(TakeTrace(), ElementsAre("last ok", "status 3", "waiting ok", "silent failed 10000"));
}

// The code 32010 makes the client connect anew. The request that got it keeps this code, while the
// others that were open fail with 10000.
TEST_F(ConnectionLife, BeginsAnewWhenTheServerWantsIt) {
  LogIn();
  Ask("silent", R"({"silent":true})");
  Ask("moved", R"({"ret_code":32010})");
  TakeTrace();
  ASSERT_TRUE(UntilNoted("moved failed 32010"));
  EXPECT_THAT(TakeTrace(), ElementsAre("moved failed 32010", "silent failed 10000"));
  EXPECT_THAT(Step(2), ElementsAre("endpoint"));
  EXPECT_TRUE(UntilNoted("status 2"));
}

// The callback reconnects in the middle of a batch of answers. Those that have arrived must keep
// their own results, so "after" fails with 32010 and not with 10000.
TEST_F(ConnectionLife, LeavesAnsweredRequestsAloneWhenACallbackConnectsAnew) {
  LogIn();
  Ask("silent", R"({"silent":true})");
  Ask("before", R"({"hold":true})");
  const Request request = Ask("request", R"({"hold":true})");
  // Replaces the callback that Make has set, which is why the trace has "anew" and no "request
  // ok".
  request->m_suc_callback = [](const Request&) {
    World::Note("anew");
    NetSocketProtocol::Reconnect();
  };
  Ask("after", R"({"ret_code":32010})");
  TakeTrace();
  ASSERT_TRUE(UntilNoted("anew"));
  EXPECT_THAT(TakeTrace(), UnorderedElementsAre("before ok", "anew", "after failed 32010", "silent failed 10000"));
  // Both the callback and the code 32010 ask for a new connection, but only one endpoint is taken.
  EXPECT_THAT(Step(2), ElementsAre("endpoint"));
  EXPECT_TRUE(UntilNoted("status 2"));
}

// Failure callbacks run while the connection is being taken down, and they may queue the same
// request or a new one. These must survive the cleanup and go out on the next connection.
TEST_F(ConnectionLife, CarriesWhatIsQueuedWhileItBreaks) {
  LogIn();
  const Request again = Ask("again", R"({"silent":true})");
  const Request other = Ask("other", R"({"silent":true})");
  again->m_fail_callback = [&](const Request& request) {
    // The empty parameters replace "silent", so that the server answers this time.
    request->AddJsonParam("{}");
    NetSocketProtocol::AddRequest(request);
    Ask("new", "{}");
    // An exception in one callback is logged and must not keep the other request's callback from
    // running.
    throw Engine::ArgumentError("broken callback");
  };
  other->m_fail_callback = [&](const Request& request) {
    request->AddJsonParam("{}");
    NetSocketProtocol::AddRequest(request);
  };
  world.Step(151, 0.1);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), ElementsAre(HasSubstr("broken callback")));
  world.Step(2, 0.1);
  for (const char* end : {"again ok", "new ok", "other ok"}) ASSERT_TRUE(UntilNoted(end));
  // The first "status 2" is from LogIn, as no trace was taken since. No "failed" appears because
  // both failure callbacks were replaced.
  EXPECT_THAT(TakeTrace(), UnorderedElementsAre("status 2", "endpoint", "status 2", "again ok", "new ok", "other ok"));
  EXPECT_TRUE(Until([] { return NetReqQueue::Sending().empty(); }));
}

// No frame runs between AddRequest and Reconnect, so the log hasn't been sent on connection 1. It
// has to reach the server on connection 2, beside the new heartbeat.
TEST_F(ConnectionLife, KeepsTheLogsThatWait) {
  LogIn();
  const Request log = Make("log", "operate_log");
  log->m_need_response = false;
  NetSocketProtocol::AddRequest(log);
  NetSocketProtocol::Reconnect();
  Step(2);
  ASSERT_TRUE(Until([&] { return CommandsOf(2).size() == 2; }));
  EXPECT_THAT(CommandsOf(2), UnorderedElementsAre("heart_beat", "operate_log"));
}

// A request object can be used again. Its earlier code 7, its message "full" and its responses
// must not pass for the result of the second attempt, and no frame runs before this is checked.
TEST_F(ConnectionLife, ForgetsTheAnswerOfARequestThatIsSentAgain) {
  LogIn();
  const Request request = Ask("request", R"({"ret_code":7,"err_msg":"full"})");
  ASSERT_TRUE(UntilNoted("request failed 7"));
  EXPECT_EQ(request->m_err_msg, "full");
  request->AddJsonParam(R"({"silent":true})");
  NetSocketProtocol::AddRequest(request);
  NetSocketProtocol::Reconnect();
  EXPECT_EQ(request->m_err_code, NetSocketProtocol::NET_ERR);
  EXPECT_EQ(request->m_err_msg, std::nullopt);
  EXPECT_THAT(request->m_socket_response_list, IsEmpty());
}

// A Disconnect from within the failure callback wins over the Reconnect that caused it: five
// seconds pass without a new endpoint or status.
TEST_F(ConnectionLife, EndsWhenSomebodyWantsItMeanwhile) {
  LogIn();
  const Request request = Ask("request", R"({"silent":true})");
  request->m_fail_callback = [](const Request&) { NetSocketProtocol::Disconnect(); };
  TakeTrace();
  NetSocketProtocol::Reconnect();
  EXPECT_THAT(Step(50), IsEmpty());
  EXPECT_FALSE(NetSocketProtocol::IsConnected());
}

// A callback may shut down the whole protocol while its answer is being handled. The manager then
// has no components left.
TEST_F(ConnectionLife, SurvivesItsEndInACallback) {
  LogIn();
  const Request request = Ask("request", "{}");
  request->m_suc_callback = [](const Request&) {
    World::Note("end");
    NetSocketProtocol::UnInit();
  };
  TakeTrace();
  ASSERT_TRUE(UntilNoted("end"));
  EXPECT_EQ(Manager::GetManagerObj()->Components().size(), 0u);
  Ask("left", "{}");
  // "end" is the note that UntilNoted has already seen. In 20 seconds "left" is neither sent nor
  // failed, because nothing handles the queue.
  EXPECT_THAT(Step(200), ElementsAre("end"));
  NetSocketProtocol::Init();
  // Init fails what was left over at once, before any frame runs.
  EXPECT_THAT(TakeTrace(), ElementsAre("left failed 10000"));
  EXPECT_THAT(Step(50), IsEmpty());
}

// The first argument switches the heartbeat off. LogIn isn't used here, since it waits for one.
TEST_F(ConnectionLife, HasNoHeartbeatUnlessItIsWanted) {
  NetSocketProtocol::Connect(false, "127.0.0.1", server.Port());
  Ask("login", "{}");
  ASSERT_TRUE(UntilNoted("login ok"));
  Ask("next", "{}");
  ASSERT_TRUE(UntilNoted("next ok"));
  EXPECT_THAT(CommandsOf(1), ElementsAre("sample_answer", "sample_answer"));
}

// Silent requests occupy all places. UntilNoted lets no time pass, so "next" can only get its
// place from SetAllReqTimeOut and not from an expiry.
TEST_F(ConnectionLife, HasPlacesAgainWhenAllRequestsWereTimedOut) {
  LogIn();
  for (int32_t place = 0; place < NetReqQueue::kPlaces; ++place) Ask("open", R"({"silent":true})");
  Step();
  NetSocketProtocol::SetAllReqTimeOut();
  Ask("next", "{}");
  EXPECT_TRUE(UntilNoted("next ok"));
}

TEST_F(ConnectionLife, FailsRequestsThatFindNoPlace) {
  LogIn();
  TakeTrace();
  // A queue takes requests as long as no more wait than the limit says, so a limit of -1 refuses
  // even the first. It is set back right after Ask because it is shared by all requests.
  NetReqQueue::SetMaxTotalListSize(-1);
  const Request request = Ask("request", "{}");
  NetReqQueue::SetMaxTotalListSize(NetReqQueue::kMostRequests);
  EXPECT_THAT(Step(), ElementsAre("request failed 10000"));
}

}  // namespace
