/*
 * Drives the social service through Lua scripts against a faked network and compares what the
 * scripts note with the expected texts. A request's path goes into `paths`, and its answer comes
 * from `answers`, or from `text` when that path has no entry. Answers are posted rather than given
 * at once, so they reach the script callbacks during the frames that NotesAfter steps through.
 * Tests therefore set `text`, `answers` or the network's functions before they run the script that
 * depends on them.
 */
#include "services/social/FacebookSDKManager.h"

#include <gmock/gmock.h>

#include "engine/phone/FriendlyServices.h"
#include "engine/script/ScriptState.h"
#include "engine/values/TypeInfo.h"
#include "services/ServiceWorld.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

struct SocialTest : testing::Test {
  SocialTest() {
    Engine::UseFriendlyServices();
    // Each answer comes twice.
    network.askGraph = [this](Engine::GraphMethod, const std::string& path, const auto& done) {
      paths.push_back(path);
      const Engine::SocialAnswer* own = answers.Find(path);
      // The answer is copied when the request is made, so a later change of `text` does not reach
      // a request under way. The second delivery has to stay without effect: a callback that ran
      // again would add a note and break the exact lists below.
      for (int i = 0; i < 2; ++i)
        Engine::Post([done, answer = own ? *own : Engine::SocialAnswer{.text = text}] { done(answer); });
    };
    // `heard` unpacks the table that a callback gets, so "false 2 gone" is the success flag, the
    // state and the error text. An empty error text leaves the trailing space seen in "true 0 ".
    world.Run("social = FacebookSDKManager.GetInstance() function heard(values) note(table.unpack(values)) end");
  }
  std::vector<std::string> NotesAfter(const std::string& script) {
    world.Run(script);
    world.Step(6);
    return world.TakeNotes();
  }

  ServiceWorld world;
  Engine::SocialNetwork& network = Engine::SocialNetwork::Current();
  std::string text = "{}";
  Engine::Dictionary<std::string, Engine::SocialAnswer> answers;  // by path
  std::vector<std::string> paths;
};

TEST_F(SocialTest, TheAutomaticLoginReadsTheWholeProfile) {
  // Mixes good and bad values. The number 5 as first_name reads as nil, the friend without a name
  // and the bare 7 are dropped, and of the two friends with id 1 the later one, Bo, stays, which
  // makes a count of 1. The empty app request is dropped too, and the time keeps its 12:26:40
  // despite the +0800.
  text = R"({"id":"10001","name":"Ann","first_name":5,"email":"ann@example.com","picture":{"data":{"url":"me.png"}},
             "friends":{"data":[{"id":"1","name":"Old"},{"id":"2"},7,{"id":"1","name":"Bo","first_name":"B","picture":{"data":{"url":"b.png"}}}]},
             "apprequests":{"data":[{},{"id":"r","created_time":"2020-09-13T12:26:40+0800","from":{"id":"1","name":"Bo"}}]}})";
  EXPECT_THAT(NotesAfter("social:LoginAutomatically(heard)"), ElementsAre("true 0 "));
  EXPECT_THAT(paths,
              ElementsAre("/me?fields=id,first_name,last_name,middle_name,name,name_format,short_name,email,picture,"
                          "friends{id,name,first_name,picture},apprequests.limit(100)"));
  EXPECT_THAT(NotesAfter(R"(note(social.Id, social.Name, social.FirstName, social.PictureUrl, #social.ValidPermissions)
                            note(social.FriendList.Count, social.Friends[1])
                            note(#social.InviteRequests, social.InviteRequests[1].FromName, social.InviteRequests[1].CreatedDateTime))"),
              ElementsAre("10001 Ann nil me.png 3", "1 id : 1 , name : Bo\nurl : b.png", "1 Bo 09/13/2020 12:26:40"));
  EXPECT_THAT(world.log.Texts(),
              Contains(StartsWith("FacebookSDKManager : name or id is not exist in friends , result : {")));
  EXPECT_THAT(world.EverythingLogged(), Not(HasSubstr("ann@")));

  // An empty base profile clears the name but leaves the friends, which that call does not read.
  // Logout clears both.
  text = "{}";
  EXPECT_THAT(NotesAfter("social:UpdateBaseProfile(function() note(social.Name, #social.Friends) end)"),
              ElementsAre("nil 1"));
  EXPECT_THAT(NotesAfter("social:Logout() note(social.Token, #social.Friends, social.IsLogined)"),
              ElementsAre("nil 0 false"));
}

// A missing friends field is ambiguous, so the player's id decides: for the same player the known
// list stays, for another one it is emptied.
TEST_F(SocialTest, TheNextPlayerHasNoFriendsOfTheOneBefore) {
  const std::string friends = R"({"friends":{"data":[{"id":"1","name":"Bo"}]}})";
  std::string player = "10001";
  network.isLoggedIn = [] { return true; };
  network.accessToken = [&] { return Engine::AccessToken{"token", player, {}}; };
  const std::string read = "social:UpdateAllProfile(function(values) note(values[1], social.Id, #social.Friends) end)";
  text = friends;
  EXPECT_THAT(NotesAfter(read), ElementsAre("true 10001 1"));
  text = "{}";  // he may have hidden them only now
  EXPECT_THAT(NotesAfter(read), ElementsAre("true 10001 1"));
  player = "10002";
  EXPECT_THAT(NotesAfter(read), ElementsAre("true 10002 0"));

  // The request starts as player 10002 and is answered after the switch to 10003. The callback
  // reports failure, and the friends in that answer are not given to the new player.
  text = friends;
  world.Run(read);
  player = "10003";  // before the answer
  EXPECT_THAT(NotesAfter("return"), ElementsAre("false 10003 0"));
}

// Tokens can enter the log by three ways: a paging link in an answer, a JSON field in an error and
// the path that an error quotes. The friend without a name makes the service log the whole answer.
// Masking has to stop at the `&`, so that the rest of the link stays readable.
TEST_F(SocialTest, NoLineHasTheAccessToken) {
  text = R"({"data":[{"id":"2"}],"paging":{"next":"https://graph/me/friends?access_token=secret-1&after=x"}})";
  answers["/r"] = {.error = R"({"access_token":"secret-2"} for /r?access_token=secret-3)"};
  NotesAfter("social:UpdateFriendsProfileOnly(heard) social:DeleteInviteRequest('r', heard)");
  EXPECT_THAT(world.EverythingLogged(), HasSubstr("friends?access_token=***&after=x"));
  EXPECT_THAT(world.EverythingLogged(), HasSubstr("delete invite request failed"));
  EXPECT_THAT(world.EverythingLogged(), Not(HasSubstr("secret-")));
}

TEST_F(SocialTest, FailuresHaveTheirStates) {
  text = "";
  // An empty answer makes the automatic login report twice, first with state 4 and then with state
  // 2.
  EXPECT_THAT(NotesAfter("social:LoginAutomatically(heard)"), ElementsAre("false 4 ", "false 2 "));
  text = "[1]";
  EXPECT_THAT(NotesAfter("social:UpdateAllProfile(heard)"), ElementsAre("false 2 "));
  answers["/r"] = {.error = "gone"};
  EXPECT_THAT(NotesAfter("social:DeleteInviteRequest('r', heard) social:ShareLink('x', heard)"),
              ElementsAre("false 2 gone", "false 3 "));

  // This login calls back at once and without a value, which gives state 1. None of the calls from
  // here on may ask the graph, hence the cleared `paths` and the check that it is still empty.
  network.logIn = [](const auto&, const auto& done) { done(std::nullopt); };
  paths.clear();
  EXPECT_THAT(NotesAfter("social:Logout() social:Login(heard) social:LoginAutomatically(heard, {'email'})"),
              ElementsAre("false 1 ", "false 2 "));
  EXPECT_THAT(NotesAfter("social:Disable() social:InviteFriends('hi', heard) social:GetFriendsPicture(note)"),
              ElementsAre("false 2  0", "false nil"));
  EXPECT_THAT(paths, IsEmpty());
}

// One failed picture turns the overall result to false, but the other two are still handed over
// under their friends' ids. No friends were loaded before, so GetFriendsPicture has to read the
// list itself.
TEST_F(SocialTest, OfThreePicturesOneFails) {
  text = R"({"friends":{"data":[{"id":"1","name":"A"},{"id":"2","name":"B"},{"id":"3","name":"C"}]}})";
  answers["/1/picture"] = answers["/3/picture"] = {.text = "png", .picture = Engine::New<Engine::Texture2D>(1, 1)};
  // A picture can fail with an error, or with an answer that has text but no texture. Both have to
  // count as failures.
  for (const Engine::SocialAnswer& failure : {Engine::SocialAnswer{.error = "private"}, {.text = "no picture"}}) {
    answers["/2/picture"] = failure;
    EXPECT_THAT(NotesAfter("social:GetFriendsPicture(function(ok, all) note(ok, all.Count, all['3'].width) end)"),
                ElementsAre("false 2 1"));
  }
}

// Friend 1 counts although its first_name is null, because the key is there. Friend 2 has no
// picture key and is left out, as are the 20,000 bare numbers.
TEST_F(SocialTest, TheListOfFriendsNeedsWholeEntriesAndTakesLinearTime) {
  text =
      R"({"data":[{"id":"1","name":"A","first_name":null,"picture":{"data":{"url":"a"}}},{"id":"2","name":"B","first_name":"B"})";
  for (int i = 0; i < 20000; ++i) text += ",1";
  text += "]}";
  EXPECT_THAT(NotesAfter("social:UpdateFriendsProfileOnly(function(ok, state) note(ok, state, #social.Friends) end)"),
              ElementsAre("true normal 1"));
  EXPECT_THAT(world.log.Texts()[0],
              StartsWith("FacebookSDKManagerdecode friends profile failed by a missing key, result : {"));
  // The answer has about 40,000 characters. Logging it once for each bad entry would take some 800
  // million characters, while the limit here is about 8 million.
  EXPECT_LT(world.EverythingLogged().size(), 200 * text.size());
}

TEST_F(SocialTest, AppRequestsTellTheirRecipients) {
  network.sendAppRequest = [this](const auto&, const auto& done) { done(Engine::SocialAnswer{.text = text}); };
  world.Run("function sent(values) note(values[4], table.concat(values[5], '|')) end");
  Engine::ServiceRecord record;
  // The recipients are split at commas and empty parts are kept, so "1,,2" gives three. A comma at
  // the very front does not split: ",1" stays one recipient.
  for (const auto& [to, ids] : {std::pair("1,,2", "r 1||2"), {"1", "r 1"}, {",1", "r ,1"}}) {
    text = std::string(R"({"request":"r","to":")") + to + "\"}";
    EXPECT_THAT(NotesAfter("social:NotifyGameFriends('hi', sent, nil, 'T', 'D')"), ElementsAre(ids));
  }
  // Without recipients the request is filtered to users of the app. With a named recipient, as
  // below, the filters are empty.
  EXPECT_THAT(record.Take(), Contains(HasSubstr(R"("recipients":[],"filters":["app_users"])")));
  world.Run("social:InviteFriends('hi', nil, {'7'}, 'T', 'D')");
  EXPECT_THAT(record.Take(), Contains(HasSubstr(R"("recipients":["7"],"filters":[])")));
}

// CancelAllTask silences the two requests before it but not the share that follows, so a single
// note is left.
TEST_F(SocialTest, CancelledTasksAndDeadScriptsHearNothing) {
  EXPECT_THAT(NotesAfter("social:LoginAutomatically(heard) social:UpdateAllProfile(heard) social:CancelAllTask() "
                         "social:ShareLink('x', heard)"),
              ElementsAre("false 3 "));
  // The script state closes while the answer is still due. The callback then has to end in a
  // warning and not in an exception.
  world.Run("social:UpdateAllProfile(heard)");
  world.Scripts().Close();
  world.Step();
  EXPECT_THAT(world.log.Texts(Engine::LogType::Warning),
              Contains(HasSubstr("lua state is destroyed , execute callback failed")));
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), IsEmpty());
}

}  // namespace
