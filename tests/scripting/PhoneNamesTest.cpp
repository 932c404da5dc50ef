/*
 * Runs MVUtil script calls and checks on the C++ side which phone services and which web view they
 * reach. The fixture puts a page node and two callbacks into a script world, and both callbacks
 * append to the script global `heard`, so that one string shows who was called, with what and in
 * which order. Service calls are read from a ServiceRecord instead.
 */
#include <gmock/gmock.h>

#include "core/settings/ConfigUtil.h"
#include "engine/device/Screen.h"
#include "engine/phone/Analytics.h"
#include "engine/phone/ServiceRecord.h"
#include "engine/phone/WebView.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/TypeInfo.h"
#include "services/reports/CrashReportAgentManager.h"
#include "support/GameWorld.h"

using testing::ElementsAre;

namespace {

struct PhoneNamesTest : testing::Test {
  PhoneNamesTest() {
    world.SetGlobal("page", page);
    world.Run(
        "heard = '' "
        "function message(path, value) heard = heard .. path .. '(' .. value .. ')' end "
        "function finished(isThere, url) heard = heard .. tostring(isThere) .. url end");
  }
  void Run(const std::string& script) { world.Run(script); }
  std::string Heard() { return world.Run("return heard"); }

  GameWorld world;
  Engine::Node* page = World::Make("page");
};

TEST_F(PhoneNamesTest, OutsideServicesHearScripts) {
  ConfigUtil::ModifyField(ConfigType::LanguageId, 4);
  Engine::Analytics::Current().checkDependencies = [](const auto& answer) {
    answer(Engine::DependencyStatus::Available);
  };
  CrashReportAgentManager::InitWithInfo({{ReportAgentType::FirebaseCrashlytics}});
  Run("MVUtil.InitSdk({'firebase'})");
  // Made after InitSdk, so the exact list below holds just what the next script causes.
  Engine::ServiceRecord record;
  Run("MVUtil.BuglyLog('step 3') MVUtil.BuglyInitParam() "
      "MVUtil.UpdateAIHelpSupportLanguage('es') MVUtil.OpenAdMediationDebugger()");
  EXPECT_THAT(record.Take(), ElementsAre("CrashReports.log step 3", "CrashReports.setCustomKey Language spain",
                                         "Support.setLanguage es", "AdMediation.showDebugger"));
}

TEST_F(PhoneNamesTest, PagesTalkToTheScriptThatCameFirst) {
  // The second call passes other callbacks but must return the same view; `heard` then proves that
  // the first pair stayed in place.
  Run("local view = MVUtil.TryGetWebView(page, message, finished, nil) "
      "assert(MVUtil.TryGetWebView(page, print, print, nil) == view)");
  auto* view = page->Get<Engine::WebView>();
  ASSERT_TRUE(view);
  // For the same key, "jump" turns the plus into a space while "open_url" keeps it. A missing key
  // and an unknown path both give an empty value.
  for (const char* link : {"jump?key=a+b%20c", "open_url?key=a+b%20c", "jump", "other?key=1"}) {
    view->FollowLink("help://" + std::string(link));
  }
  view->Load("https://example.com/");
  view->FinishPage(200);
  view->FinishPage(404);
  EXPECT_EQ(Heard(), "jump(a b c)open_url(a+b c)jump()other()truehttps://example.com/falsehttps://example.com/");
}

TEST_F(PhoneNamesTest, PagesLieOverARectangleOrBetweenTwoNodes) {
  Engine::Screen::current.width = 720;
  Engine::Screen::current.height = 1280;
  Engine::Node* top = World::Make("top");
  Engine::Node* bottom = World::Make("bottom");
  top->SetPosition({0, 1100.7f, 0});
  bottom->SetPosition({0, 200.2f, 0});
  world.SetGlobal("top", top);
  world.SetGlobal("bottom", bottom);
  Run("MVUtil.GetWebView(page, top, bottom, 'https://example.com/', message, finished, nil)");
  auto* view = page->Get<Engine::WebView>();
  ASSERT_TRUE(view);
  // Node heights count from the bottom and the frame from the top: 1280 - 1100 = 180 down, and
  // 1100 - 200 = 900 high, with fractions dropped.
  EXPECT_EQ(view->Frame(), Engine::Rectangle(0, 180, 720, 900));
  EXPECT_EQ(view->Address(), "https://example.com/");
  EXPECT_FALSE(view->hasSpinner);
  EXPECT_EQ(view->background.a, 0);

  top->MakeRect().SetSize({400, 100});
  // One node instead of two makes the page's existing view follow that node's rectangle, which is
  // why `view` is still valid here.
  Run("MVUtil.GetWebView(page, top, 'https://example.com/2', message, finished, nil)");
  EXPECT_EQ(view->Followed(), top);
  EXPECT_EQ(view->Address(), "https://example.com/2");
}

}  // namespace
