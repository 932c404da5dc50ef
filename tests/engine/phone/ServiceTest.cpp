/*
 * Checks the rules shared by the outside services of a game, whose functions are slots that a test
 * fills with its own answers. A request passes a callback, the slot answers whenever it likes, and
 * an answer from a worker thread is held until a later frame brings it to the main thread. Texts
 * coming in are checked on the way, and a ServiceRecord logs what goes out. The last test uses the
 * ready-made services that answer on a desktop.
 */
#include <gtest/gtest.h>

#include "engine/device/WorkControl.h"
#include "engine/phone/AccountSignIn.h"
#include "engine/phone/AdMediation.h"
#include "engine/phone/Analytics.h"
#include "engine/phone/AppleServices.h"
#include "engine/phone/Attribution.h"
#include "engine/phone/ConsentDialog.h"
#include "engine/phone/DeepLinks.h"
#include "engine/phone/FriendlyServices.h"
#include "engine/phone/Notifications.h"
#include "engine/phone/SocialNetwork.h"
#include "engine/phone/Support.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;

namespace {

using Answer = Callback<void(std::string)>;
using Lines = std::vector<std::string>;

// Whoever stands in for a service answers when and as often as he likes; the game hears it on its own thread.
TEST(Services, AnswerWhenTheyLike) {
  World world;
  Lines heard;
  const auto ask = [&] {
    Notifications::Current().askToken([&](const std::string& token) {
      EXPECT_TRUE(IsMainThread());
      heard.push_back(token);
    });
  };
  // This refers to the slot inside the service, so assigning to it changes what the next ask()
  // meets.
  auto& askToken = Notifications::Current().askToken;

  // The slot as it comes does not answer, just like the empty one set next. A request may stay
  // open for good, and the game must not depend on an answer.
  ask();
  askToken = [](const Answer&) {};
  ask();
  world.Step(3);
  EXPECT_EQ(heard, Lines());

  askToken = [](const Answer& answer) {
    answer("once");
    answer("twice");
  };
  ask();
  // Answers given on the main thread arrive at once, without a frame, and one callback may be
  // called more than once.
  EXPECT_EQ(heard, Lines({"once", "twice"}));

  // The answer is copied into the job, because the reference is no longer valid once the request
  // has returned.
  askToken = [](const Answer& answer) { RunOnWorker([answer] { answer("from elsewhere"); }); };
  ask();
  WorkControl::WaitForWorkers();
  // The worker has finished, but its answer is still waiting for a frame, so the count has not
  // changed.
  EXPECT_EQ(heard.size(), 2u);
  world.Step(2);
  EXPECT_EQ(heard.size(), 3u);
}

struct Listener : Component {
  // It notes into the world's trace instead of a field, since the listener is gone by the time of
  // the check.
  void Hear(std::string) { World::Note("heard"); }
};

TEST(Services, ALateAnswerFindsNobody) {
  World world;
  Answer late;
  Notifications::Current().askToken = [&](const Answer& answer) { late = answer; };
  auto* listener = world.Make("listener")->Add<Listener>();
  // The callback is bound to a component and one of its methods, so its life can be checked when
  // it is called.
  Notifications::Current().askToken({listener, &Listener::Hear});
  Support::Current().messageArrived.Add(listener, &Listener::Hear);
  // This answer is sent while the listener lives and would be delivered after its end. Whether the
  // listener is there must therefore be checked at delivery.
  RunOnWorker([late] { late("token"); });
  WorkControl::WaitForWorkers();
  DestroyNow(listener);
  // The stored callback and the event both outlive the listener, and calling either must do
  // nothing.
  late("token");
  Support::Current().messageArrived("1");
  world.Step(2);
  EXPECT_EQ(world.TakeTrace(), Lines());
}

TEST(Services, BrokenTextsFromOutsideAreEmpty) {
  World world;
  // Three kinds of bad text: too long, not valid UTF-8, and with a zero inside. The last needs its
  // length given, or the string would end at the zero.
  const std::string tooLong(300'000, 'x'), broken = "a\xff", withZero("a\0b", 3);

  Dictionary<std::string, std::string> link;
  DeepLinks::Current().activated.AddOnce([&](const auto& parameters) { link = parameters; });
  DeepLinks::Current().activated({{"action", "shop"}, {"id", broken}, {tooLong, "1"}, {"name", "Zoë"}});
  // Of four entries three remain. A bad value becomes an empty text under its key, while an entry
  // with a bad key is left out.
  EXPECT_EQ(link.Count(), 3);
  EXPECT_EQ(link.At("action") + link.At("id") + link.At("name"), "shopZoë");

  AccessToken token{.text = withZero, .userId = "7", .permissions = {"email", tooLong}};
  SocialNetwork::Current().accessToken = [&] { return token; };
  const auto read = SocialNetwork::Current().accessToken();
  EXPECT_EQ(read->text, "");
  EXPECT_EQ(read->userId, "7");
  // In a list the bad text leaves an empty one in its place, so the number of entries stays the
  // same.
  EXPECT_EQ(read->permissions, Lines({"email", ""}));
}

TEST(Services, TheRecordShowsWhatWasSent) {
  World world;
  ServiceRecord record;
  Attribution::Current().track({.token = "abc123", .parameters = {{"uid", "7"}}, .revenue = 4.99, .currency = "EUR"});
  Analytics::Current().setConsent({{AnalyticsConsent::AdStorage, ConsentStatus::Granted}});
  Analytics::Current().logEvent("level", {{"number", 3}});
  // Without an amount the record line ends after the name; with one it is added, as 2.5 in the
  // call after this.
  SocialNetwork::Current().logEvent("cancelled", std::nullopt);
  SocialNetwork::Current().logEvent("bought", 2.5f);
  // Asking for a state sends nothing, so this call has no line in the record.
  EXPECT_FALSE(SocialNetwork::Current().isInitialised());
  EXPECT_EQ(record.Take(), Lines({R"(Attribution.track {"token":"abc123","parameters":[{"name":"uid","value":"7"}],)"
                                  R"("revenue":4.99,"currency":"EUR","transactionId":""})",
                                  R"(Analytics.setConsent {"AdStorage":1})",
                                  R"(Analytics.logEvent level [{"name":"number","value":3}])",
                                  "SocialNetwork.logEvent cancelled", "SocialNetwork.logEvent bought 2.5"}));
}

// What the start of the game waits for comes on a desktop, too.
TEST(Services, FriendlyOnesAnswer) {
  World world;
  UseFriendlyServices();
  Lines heard;
  // The inner function takes whatever arguments a service passes, so it fits each signature used
  // here. It copies the pointer, as the parameter is gone when an answer comes.
  const auto note = [&](const char* what) { return [&heard, what](const auto&...) { heard.push_back(what); }; };
  AdMediation::Current().initialised.Add(note("ads"));
  AdMediation::Current().initialise();
  ConsentDialog::Current().initialise({}, note("consent"), note("no consent"));
  Analytics::Current().checkDependencies([&](DependencyStatus status) {
    EXPECT_EQ(status, DependencyStatus::Available);
    heard.push_back("analytics");
  });
  AccountSignIn::Current().signIn([&](const std::optional<SignInTask>& task) {
    EXPECT_EQ(task->user.displayName, "Player");
    heard.push_back("account");
  });
  GameCentre::Current().authenticate([&](bool hasSucceeded, const std::string& error) {
    EXPECT_FALSE(hasSucceeded);
    heard.push_back(error);
  });
  // Even the friendly services do not answer within the call. Code that relies on being called
  // back before the next line would break.
  EXPECT_EQ(heard, Lines());
  world.Step(2);
  // The answers keep the order of the requests. "no consent" is missing because one of the two
  // callbacks is called, and the game centre reports a failure with its reason instead of staying
  // silent.
  EXPECT_EQ(heard, Lines({"ads", "consent", "analytics", "account", "unsupported"}));
  EXPECT_EQ(AdMediation::Current().region(), ConsentRegion::Other);
  EXPECT_FALSE(AppleSignIn::Current().isSupported());
}

}  // namespace
