/*
 * Plays the two sample graphs from start to end as a player would, by tapping whatever screen is
 * up. PlayMoves repeats Move and records which nodes run before each one, which gives a list of
 * all the points where a story can be interrupted. The tests then break off at each of these
 * points and look for leftovers, and check which of several overlapping screens receives a tap.
 */
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "StoryTest.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/controls/Button.h"
#include "engine/pointer/Receivers.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/NodeRectangle.h"
#include "ui/root/windows/MVUIManager.h"

namespace {

// Counts the given nodes and everything below them, so one root with two children gives 3.
int CountWithDescendants(const std::vector<Engine::Node*>& nodes) {
  int count = 0;
  for (const Engine::Node* node : nodes) count += 1 + CountWithDescendants(node->Children());
  return count;
}

// Plays the two sample graphs with a finger.
class SampleStories : public StoryTest {
 protected:
  // Notes what runs before each move. False when the story has ended before that many.
  bool PlayMoves(const std::string& path, int moves, Texts& seen) {
    // The state is noted before the move, so seen[i] is what move i acts on, and a run of the same
    // number of moves ends in that state.
    Start(path);
    for (int move = 0; move < moves && Player().curGraph; ++move) {
      seen.push_back(Running());
      Move();
    }
    return Player().curGraph;
  }
  // Taps the first screen of the list that exists, so the order decides when several are up.
  // Without any, the upgrade hint asks for a tap on the house, and otherwise three frames pass.
  void Move() {
    for (const char* node :
         {"Welcome(Clone)", "Choice(Clone)/sneak", "Sneak(Clone)", "Gate(Clone)", "buttons/confirm"}) {
      if (Find(node)) return TapNode(node);
    }
    Find("UpgradeHint(Clone)") ? Tap(OnGround(2, 5)) : Step(3);
  }
};

// A first full run lists the states. For each state and each interruption the story is played
// again up to there and broken off.
TEST_F(SampleStories, AnInterruptionAtAnyNodeLeavesNothingBehind) {
  WriteGraph("Story/Empty", "", "start>end");
  Start("Story/Empty");
  // Taken after an empty story has ended, this is the size of the scene with a player that has
  // nothing to do.
  const int nodesOfIdlePlayer = CountWithDescendants(Engine::Scene::Roots());
  const auto skip = [&] {
    Player().ShowSkipBtn();
    Step();
    // The story may end by itself in the frame before, and then there is no button left to tap.
    if (Player().curGraph) TapNode("skip_root/skip");
  };
  const std::function<void()> interruptions[] = {skip, [&] { Start("Story/Empty"); }, StoryGameMgr::UnInit};

  std::set<std::string> interrupted;
  for (const std::string path : {"Story/StoryGraph", "Story/Tutorial"}) {
    Texts first, last;
    ASSERT_FALSE(PlayMoves(path, 100, first)) << Running();
    for (int moves = 0; moves < std::ssize(first); ++moves) {
      for (const auto& interrupt : interruptions) {
        SCOPED_TRACE(path + " at " + first[moves]);
        Texts seen;
        ASSERT_TRUE(PlayMoves(path, moves, seen));
        interrupted.insert(Running());
        // Only completions caused by the interruption may count, not those of starting or playing.
        completions.clear();
        interrupt();
        Step();
        // UnInit removes the player, so nothing reports a completion and a single node remains.
        // Starting the empty story gives one completion in all, not one for each story.
        EXPECT_EQ(completions.size(), StoryGameMgr::instance ? 1u : 0u);
        EXPECT_EQ(ListenerCount(), 0);
        EXPECT_EQ(CountWithDescendants(Engine::Scene::Roots()), StoryGameMgr::instance ? nodesOfIdlePlayer : 1);
        EXPECT_EQ(World::CountOf<StoryGraph>(), 0);
        EXPECT_EQ(Engine::RenderTexture::TemporaryCount(), 0);
      }
    }
    // A last full run must match the first, which shows that none of the interruptions changed how
    // the story plays.
    PlayMoves(path, 100, last);
    EXPECT_EQ(last, first);
  }
  // Makes sure that the loop really met these states, so it can't pass by interrupting too little.
  EXPECT_THAT(interrupted, testing::IsSupersetOf({"welcome", "choice", "sneak", "arrival keeper", "arrival fanfare",
                                                  "arrival", "settle", "build_hint build", "admire"}));
  // A building that goes before it was registered says so.
  EXPECT_THAT(TakeErrors(), testing::Each(testing::StartsWith("未注册的物体进行销毁:")));
}

TEST_F(SampleStories, WindowsLieOverTheVillageAndItsPopUps) {
  MVUIManager::Init();
  Start("Story/Tutorial");
  Step(5);
  // The button's place on the screen is kept, because the taps below aim at the point and not at
  // whatever covers it.
  const Engine::Vector3 ok = MVUIManager::uiCamera()->WorldToScreen(Find("buttons/confirm")->Position());

  Engine::Node* window = Engine::Node::Make("window", MVUIManager::root());
  window->SetLayer(MVUIManager::root()->Layer());
  window->MakeRect().SetSize({3000, 3000});
  auto* canvas = window->Add<Engine::Canvas>();
  canvas->SetOwnSorting(true);
  // Its own high sorting order lifts the window above the story's pop-ups, so the first tap
  // reaches only the window.
  canvas->SetSortingOrder(1000);
  window->Add<Engine::CanvasReceiver>();
  window->Add<Engine::Image>();
  int32_t taps = 0;
  window->Add<Engine::Button>()->clicked.Add([&] { ++taps; });
  Tap({ok.x, ok.y});
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(Running(), "build_hint build");

  // Destroyed at once, without waiting for a frame, so the next tap at the same point already
  // reaches the button.
  Engine::DestroyNow(window);
  Tap({ok.x, ok.y});
  Step();
  EXPECT_EQ(Running(), "upgrade upgrade_hint");
  Tap(OnGround(2, 5));
  EXPECT_TRUE(Find("Confirm(Clone)"));
}

// The bar is created before the story and stays up, and the skip button has to receive the tap all
// the same.
TEST_F(SampleStories, ThePlayerCanSkipThemBelowTheSamplesBar) {
  Engine::Instantiate(*Engine::Resources::Load<Engine::Template>("UI/Home/Bar"));
  Start("Story/StoryGraph");
  Player().ShowSkipBtn();
  Step();
  TapNode("skip_root/skip");
  EXPECT_EQ(Running(), "no graph");
}

}  // namespace
