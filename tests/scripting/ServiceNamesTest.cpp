/*
 * Starts the phone services by name from a script, sends events through them and searches the
 * recorded calls for the converted arguments. Record.Take is called once after the start and once
 * after the events, with world steps in between for what is answered later.
 */
#include <gmock/gmock.h>

#include "core/account/UtilUserData.h"
#include "engine/phone/FriendlyServices.h"
#include "engine/phone/ServiceRecord.h"
#include "support/GameWorld.h"

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

TEST(ServiceNames, ScriptsStartTheServicesThatTheyNameAndSendEvents) {
  GameWorld world;
  Engine::UseFriendlyServices();
  Engine::ServiceRecord record;
  world.Run("MVUtil.InitSdk({'firebase', 'facebook', 'google_ad', 'Ai_help'})");
  EXPECT_THAT(record.Take(), testing::ElementsAre("SocialNetwork.initialise", "Analytics.checkDependencies"));
  // Ads leave no call in the record at this point, so their start shows in a flag.
  EXPECT_TRUE(UtilUserData::can_init_google_ad);
  EXPECT_FALSE(UtilUserData::can_init_audience_network);

  world.Step(2);
  world.Run(R"(MVUtil.TrackFaceBookEvent('level', 'many')
               MVUtil.TrackFacebookPurchase(0.5, 'USD', 7)
               MVUtil.SetFirebaseCanLogEvent(true)
               MVUtil.LogFirebaseEvent('step', {number = 2})
               MVUtil.TrackAdjustEvent('tok001', {count = '3', skipped = 4})
               MVUtil.TrackAdjustEvent({custom = 5})
               MVUtil.ServerNotification(function(token) pushToken = token end))");
  world.Step(2);
  const std::vector<std::string> calls = record.Take();
  // 'many' is no number and arrives as 0. Firebase keeps the number 2 as a number, whereas the
  // Adjust table given without a token turns 5 into the text "5".
  for (const char* part :
       {"SocialNetwork.logEvent level 0", R"(logPurchase 0.5 USD {"gems":7})", R"(step [{"name":"number","value":2}])",
        R"({"name":"count","value":"3"}])", R"({"name":"custom","value":"5"})"}) {
    EXPECT_THAT(calls, Contains(HasSubstr(part)));
  }
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "[AdjustHourTrack]luaTable.count = 3"));
  EXPECT_NE(world.Run("return pushToken"), "");
}
