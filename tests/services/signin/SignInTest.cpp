#include <gmock/gmock.h>

#include <thread>

#include "engine/device/Application.h"
#include "engine/device/Screen.h"
#include "engine/device/WebControl.h"
#include "engine/phone/AccountSignIn.h"
#include "engine/phone/AppleServices.h"
#include "engine/phone/FriendlyServices.h"
#include "engine/phone/SocialNetwork.h"
#include "engine/script/ScriptState.h"
#include "engine/values/TypeInfo.h"
#include "services/ServiceWorld.h"
#include "services/signin/LoginUtils.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

struct SignInTest : testing::Test {
  SignInTest() {
    Engine::UseFriendlyServices();
    world.StartReporting();
    // An empty graph means no answer yet: the call stays open and is put to the fake again. Only
    // answered calls are noted, or asked would grow with every repetition.
    Engine::WebControl::SetFake("http://127.0.0.1:27500/graph/", [this](const Engine::WebCall& call) {
      if (graph) asked.push_back(call.address);
      return graph;
    });
    // heard notes just these four errors; another one leaves no note. A success reads like "None
    // 10001:Ann", and a missing info reads nil.
    world.Run(R"(Manager, Type = MVLoginService.LoginManager, MVLoginService.AuthType
                 function heard(error, info)
                   for _, name in ipairs({'None', 'Unknown', 'Uninitialized', 'GameCenterDisable'}) do
                     if error == MVLoginService.AuthError[name] then note(name, info and info.userId .. ':' .. info.displayName) end
                   end
                 end)");
  }
  // Returns every note since the last look. With an empty script it simply lets time pass, so that
  // open calls can end.
  std::vector<std::string> NotesAfter(const std::string& script) {
    world.Run(script);
    world.Step(6);
    return world.TakeNotes();
  }

  ServiceWorld world;
  std::optional<Engine::WebAnswer> graph = Engine::WebAnswer{200, R"({"name":"Ann"})"};
  std::vector<std::string> asked;
};

TEST_F(SignInTest, InitWaitsForTheSocialNetworkAndAnswersAllWhoAsked) {
  EXPECT_THAT(NotesAfter("Manager.Init(note) Manager.Init(note) Manager.Login(Type.Facebook, heard)"),
              ElementsAre("Uninitialized nil"));
  // Both callbacks were held until the social network started, and each gets its own answer.
  EXPECT_THAT(NotesAfter("StatFacebook.Init()"), ElementsAre("true", "true"));
  EXPECT_THAT(
      NotesAfter(
          "note(Manager.inited) Manager.Login(Type.Apple, heard) Manager.Login(5, heard) Manager.Login(0, heard)"),
      ElementsAre("true", "Uninitialized nil"));
}

// The script's own login callback and a direct start of the SDK manager must neither replace nor
// trigger the listener that Init has set.
TEST_F(SignInTest, InitDoesNotMindWhoElseUsesTheSocialNetwork) {
  EXPECT_THAT(NotesAfter("Manager.Init(note) StatFacebook.SetFBLoginCallback(function() note('script') end) "
                         "FacebookSDKManager.GetInstance():Init()"),
              IsEmpty());
  EXPECT_THAT(NotesAfter("StatFacebook.Init()"), ElementsAre("true", "script"));
}

TEST_F(SignInTest, InTheEditorNothingIsStarted) {
  Engine::Application::current.isEditor = true;
  // Init reports true although no login was started, which is why the login that follows is
  // Uninitialized.
  EXPECT_THAT(NotesAfter("Manager.Init(note) Manager.Login(Type.Google, heard)"),
              ElementsAre("true", "Uninitialized nil"));
}

TEST_F(SignInTest, FacebookWorksWithoutGoogleAndWithoutAName) {
  // Without a Google client id Init answers false, yet Facebook can be used afterwards.
  EXPECT_THAT(NotesAfter("MVLoginService.LoginSettings.GoogleWebClientId = '' StatFacebook.Init() Manager.Init(note)"),
              ElementsAre("false"));
  EXPECT_THAT(NotesAfter("Manager.Login(Type.Facebook, heard)"), ElementsAre("None 10001:Ann"));
  const std::string token = Engine::SocialNetwork::Current().accessToken()->text;
  EXPECT_THAT(asked, ElementsAre("http://127.0.0.1:27500/graph/10001?fields=name&access_token=" + token));
  EXPECT_THAT(world.EverythingLogged(), Not(HasSubstr(token)));

  graph = {500, "broken"};
  EXPECT_THAT(NotesAfter("Manager.Login(Type.Facebook, heard)"), ElementsAre("None 10001:"));
  // One call for the first login and two for this one: a failed request for the name is tried once
  // more, and then the login succeeds with an empty name.
  EXPECT_THAT(asked, SizeIs(3));
  // Deeply nested brackets could exhaust the stack of a recursive parser. They have to count as an
  // answer without a name.
  graph = {200, std::string(200000, '[')};
  EXPECT_THAT(NotesAfter("Manager.Login(Type.Facebook, heard)"), ElementsAre("None 10001:"));

  // Of two attempts at once, both end.
  graph.reset();
  EXPECT_THAT(NotesAfter("Manager.Login(Type.Facebook, heard)"), IsEmpty());
  EXPECT_THAT(NotesAfter("Manager.Login(Type.Facebook, heard)"), IsEmpty());
  graph = {200, R"({"name":"Bo"})"};
  EXPECT_THAT(NotesAfter(""), ElementsAre("None 10001:Bo", "None 10001:Bo"));
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), IsEmpty());
}

TEST_F(SignInTest, GoogleAnswersOnceFromAnyThread) {
  std::optional<Engine::SignInTask> task;
  Engine::AccountSignIn::Current().signIn = [&](const auto& ended) {
    // Both answers come from another thread, which is joined before signIn returns. One note per
    // login shows that the second answer is ignored.
    std::thread([&] { ended(task), ended(task); }).join();
  };
  world.Run("Manager.Init() MVLoginService.GoogleLogin.EmailGetCallback = note");
  const char* login = "Manager.Login(Type.Google, heard)";
  // No task at all, a cancelled one that still carries a user, and a completed one without a user:
  // each must end as Unknown.
  for (const auto& failure : {task, {{.isCancelled = true, .user = {"1"}}}, {{.isCompleted = true}}}) {
    task = failure;
    EXPECT_THAT(NotesAfter(login), ElementsAre("Unknown nil"));
  }
  task = {.isCompleted = true, .user = {"1", "Ann", "ann@example.com", "secret-code", "secret-token"}};
  EXPECT_THAT(NotesAfter(login), ElementsAre("ann@example.com Google", "None 1:Ann"));
  Engine::ServiceRecord record;
  world.Run(login);
  // Signing out comes first, before the new sign-in is asked for.
  EXPECT_THAT(record.Take(), ElementsAre("AccountSignIn.signOut", "AccountSignIn.signIn"));
  // The last login has been answered, but its callback has not run when the scripts close. The
  // manager must log this instead of calling into a closed script state.
  world.Scripts().Close();
  world.Step(3);
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "[LoginManager]Lua func has been disposed"));
  EXPECT_THAT(world.EverythingLogged(), Not(testing::ContainsRegex("secret-|ann@")));
}

TEST_F(SignInTest, AppleRemembersTheNameAndHashesTheNonce) {
  Engine::AppleSignIn& apple = Engine::AppleSignIn::Current();
  Engine::AppleAnswer answer{.credential = Engine::CredentialKind::AppleId,
                             .userId = "a",
                             .email = "ann@example.com",
                             .idToken = "secret-token"};
  std::string nonce;
  apple.isSupported = [] { return true; };
  apple.logIn = [&](const std::string& hash, const auto& done) { nonce = hash, done(answer); };
  world.Run(
      "apple = MVLoginService.AppleLogin() apple:Init() apple:SetAuthRevokedCallback(function(type) note(type == "
      "Type.Apple) end)");
  // The order of the pairs matters: no name is known at first, so stars are shown; then Ann is
  // given, and the last login, again without a name, shows the remembered one.
  for (const auto& [given, shown] : {std::pair("", "****"), {"Ann", "Ann"}, {"", "Ann"}}) {
    answer.givenName = given;
    EXPECT_THAT(NotesAfter("apple:Login(heard)"), ElementsAre(std::string("None a:") + shown));
  }
  // The callback runs inside Login, so raw is already set when the script returns it.
  const std::string raw = world.Run("local raw apple:Login(function(_, result) raw = result.rawNonce end) return raw");
  EXPECT_THAT(raw, testing::MatchesRegex("[0-9A-VX-Za-z._-]{32}"));
  // The service gets the hash alone, while the script receives the raw text that belongs to it.
  EXPECT_EQ(MVLoginService::LoginUtils::SHA256(raw), nonce);
  EXPECT_THAT(world.EverythingLogged(),
              Not(testing::AnyOf(HasSubstr(raw), HasSubstr(nonce), testing::ContainsRegex("secret-|ann@"))));

  // The note of the revocation is collected by NotesAfter below, hence the leading "true".
  apple.revoked("gone");
  answer.errorCode = "Canceled";
  EXPECT_THAT(NotesAfter("apple:Login(heard) apple:CheckCredentialRevoked('a', note)"),
              ElementsAre("true", "Unknown nil", "false"));
  // Lua frees an object with a finalizer only in the cycle after the one that finalizes it, so it
  // takes two collections. The revocation afterwards must not reach the dead object.
  world.Run("apple = nil collectgarbage() collectgarbage()");
  world.Step(2);
  apple.revoked("nobody listens");
}

TEST_F(SignInTest, GameCenterNoticesALostPlayer) {
  Engine::GameCentre& centre = Engine::GameCentre::Current();
  // The id "0" counts as nobody, so the first login fails although authentication reports success.
  Engine::LocalPlayer player{"0", "Ann", true};
  centre.localPlayer = [&] { return player; };
  centre.authenticate = [](const auto& done) { done(true, ""); };
  EXPECT_THAT(NotesAfter("centre = MVLoginService.GameCenterLogin() centre:Init(note) centre:Login(heard)"),
              ElementsAre("true", "Unknown nil"));
  player.id = "G:1";
  EXPECT_THAT(
      NotesAfter(
          "centre:Login(heard) CGameCenter.LogIn() note(CGameCenter.IsLogInDone(), CGameCenter.IsUserChanged())"),
      ElementsAre("None G:1:Ann", "true false"));
  // Sets the id alone and puts the other fields back to their defaults. The login is refused, and
  // the step from G:1 to G:2 shows up as a changed user.
  player = {"G:2"};
  EXPECT_THAT(NotesAfter("centre:Login(heard) note(CGameCenter.IsUserChanged(), CGameCenter.OpenAchievement()) "
                         "CGameCenter.ReportScore(5)"),
              ElementsAre("GameCenterDisable nil", "true false"));
  EXPECT_TRUE(world.log.Has(Engine::LogType::Log, "report score 5 of sample_leaderboard fail"));
  EXPECT_FALSE(Engine::Screen::current.canTurnToLandscapeLeft);
}

TEST_F(SignInTest, Utilities) {
  // This is the well-known SHA-256 test value for "abc".
  EXPECT_EQ(world.Run("return MVLoginService.LoginUtils.SHA256('abc')"),
            "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  // A space becomes %20 and not a plus, the tilde stays, and the Chinese character is written as
  // its three UTF-8 bytes.
  EXPECT_EQ(world.Run("return MVLoginService.LoginUtils.UrlEncode('a ~中')"), "a%20~%E4%B8%AD");
  EXPECT_EQ(world.Run("return MVLoginService.LoginUtils.RandomString(-1)"), "");
}

}  // namespace
