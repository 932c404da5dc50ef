/*
 * Checks a web view without a browser: the test plays the browser by following links and finishing
 * pages. Links of a registered scheme become messages for the game, while web links load as pages.
 * The other tests cover the frame on the screen, the report at the end of a page and the question
 * before closing.
 */
#include "engine/phone/WebView.h"

#include <gtest/gtest.h>

#include "engine/scene/NodeRectangle.h"
#include "support/World.h"

using namespace Engine;

namespace {

struct WebViewTest : testing::Test {
  World world;
  // The view is made from the world, so the world has to be declared before it.
  WebView* view = world.Make("page")->Add<WebView>();
  std::vector<std::string> heard;

  WebViewTest() {
    view->AddScheme("help");
    view->messageReceived.Add([this](const std::string& path, const WebView::Arguments& arguments) {
      heard.push_back(path);
      // Each message becomes one line, the path followed by its arguments in their order, so path
      // and arguments can be compared together.
      for (const auto& [name, value] : arguments) heard.back() += " " + name + "=" + value;
    });
  }
};

TEST_F(WebViewTest, LinksOfAKnownSchemeAreMessages) {
  view->Load("https://example.com/");
  view->FollowLink("help://jump?key=a+b%20c&page=2&empty");
  view->FollowLink("help://open_url/");
  view->FollowLink("help://\xff");
  view->FollowLink("no link");
  // Values stay encoded as they came, a name without a value gets an empty one, and the slash at
  // the end of the path is dropped. The link with broken UTF-8 and the text that is no link are
  // passed over.
  EXPECT_EQ(heard, std::vector<std::string>({"jump key=a+b%20c page=2 empty=", "open_url"}));
  // Messages leave the page where it is.
  EXPECT_EQ(view->Address(), "https://example.com/");
  view->FollowLink("https://example.com/next?key=1");
  EXPECT_EQ(view->Address(), "https://example.com/next?key=1");
  EXPECT_EQ(heard.size(), 2u);
}

TEST_F(WebViewTest, LiesWhereARectangleIs) {
  view->SetFrame({10, 20, 300, 200});
  EXPECT_EQ(view->Frame(), Rectangle(10, 20, 300, 200));
  Node* panel = world.Make("panel");
  panel->MakeRect().SetSize({400, 100});
  panel->SetPosition({640, 360, 0});
  view->Follow(panel);
  // The panel's position is its middle and counts from the bottom, the frame counts from the top
  // left. On a screen 720 high that gives 640 - 200 = 440 and 720 - 360 - 50 = 310.
  EXPECT_EQ(view->Frame(), Rectangle(440, 310, 400, 100));
  panel->SetPosition({640, 660, 0});
  // The view goes on following: the panel's move shows in the frame without another call of
  // Follow() or a step.
  EXPECT_EQ(view->Frame(), Rectangle(440, 10, 400, 100));
}

TEST_F(WebViewTest, TellsTheEndOfEachPage) {
  view->pageFinished.Add(
      [&](int32_t status, const std::string& address) { heard.push_back(address + " " + std::to_string(status)); });
  view->Load("https://example.com/");
  EXPECT_TRUE(view->IsLoading());
  // Loading lasts until the page is reported finished, whatever its status; the 404 below is
  // reported in the same way.
  view->FinishPage(200);
  EXPECT_FALSE(view->IsLoading());
  view->Reload();
  view->FinishPage(404);
  EXPECT_EQ(heard, std::vector<std::string>({"https://example.com/ 200", "https://example.com/ 404"}));
}

TEST_F(WebViewTest, ClosesWhenItMay) {
  // The reference turns empty when the view is gone, which the plain pointer cannot show.
  const Ref<WebView> page = view;
  bool mayClose = false;
  view->shouldClose = [&] { return mayClose; };
  view->Close();
  // The step gives a pending removal the chance to happen, so the view's survival proves that the
  // refusal was heeded.
  world.Step();
  EXPECT_TRUE(page);
  mayClose = true;
  page->Close();
  world.Step();
  EXPECT_FALSE(page);
}

}  // namespace
