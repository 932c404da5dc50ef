/*
 * Checks that a routine waiting on a request goes on when the request ends, whether by success,
 * refusal or clearing, and that stopping the routine withdraws the request. The asker component
 * runs the routine, and its note carries the error code it found afterwards.
 */
#include "net/driver/Ask.h"

#include <gmock/gmock.h>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"
#include "net/driver/DriverWorld.h"
#include "net/driver/NetReqQueue.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Asker : Engine::Component {
  static void Describe(Engine::TypeInfo<Asker>&) {}
};

struct AskedRequests : testing::Test, DriverWorld {
  // Takes the request by value, because the routine outlives the call that starts it and a
  // reference could dangle across the wait.
  static Engine::Routine Use(Request request) {
    co_await ::Ask(request);
    World::Note("went on with " + std::to_string(request->m_err_code));
  }
  Engine::RoutineHandle Start(const Request& request) {
    return world.Make("asker")->Add<Asker>()->StartRoutine(Use(request));
  }
};

TEST_F(AskedRequests, LetTheirRoutineGoOnWhenTheyEnd) {
  LogIn();
  TakeTrace();
  Start(Make("good", "sample_answer"));
  ASSERT_TRUE(UntilNoted("went on with 0"));
  Start(Make("refused", "sample_answer", R"({"ret_code":5})"));
  ASSERT_TRUE(UntilNoted("went on with 5"));
  Start(Make("dropped", "sample_answer", R"({"silent":true})"));
  world.Step(1, 0);
  // Ends the unanswered request with code 10000, so its routine is not left waiting.
  NetSocketProtocol::ClearRequest();
  ASSERT_TRUE(UntilNoted("went on with 10000"));
  EXPECT_THAT(TakeTrace(),
              ElementsAre("good ok", "went on with 0", "refused failed 5", "went on with 5", "went on with 10000"));
}

TEST_F(AskedRequests, AreWithdrawnWithTheirRoutine) {
  LogIn();
  TakeTrace();
  const Engine::RoutineHandle sent = Start(Make("sent", "sample_answer", R"({"hold":true})"));
  const size_t before = server.Received().size();
  ASSERT_TRUE(Until([&] { return server.Received().size() > before; }));
  const Request waiting = Make("waiting", "never_sent");
  const Engine::RoutineHandle second = Start(waiting);
  sent.Stop();
  second.Stop();
  EXPECT_THAT(NetReqQueue::Sending(), IsEmpty());
  Ask("last", "{}");  // which brings the held answer along
  ASSERT_TRUE(UntilNoted("last ok"));
  world.Step(200, 0.1);
  EXPECT_THAT(TakeTrace(), ElementsAre("last ok"));
  // The entry right after the held request is "last", so "never_sent" did not reach the server.
  EXPECT_EQ(server.Received()[before + 1].message.request_list(0).cmd(), "sample_answer");
}

}  // namespace
