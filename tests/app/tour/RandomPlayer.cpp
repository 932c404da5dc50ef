/*
 * Plays at random by drawing moves from weighted lots and making them through the finger, the
 * input control, messages and the stagehand. Play makes such moves for a number of frames, while
 * LeaveInTheMiddle stirs up a running scene and then heads home. A move can leave a held finger or
 * forgiven script errors to the moves after it, until Play lifts the finger at its end or GoHome
 * ends the forgiveness.
 */
#include "app/tour/RandomPlayer.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

#include "app/tour/SampleGame.h"
#include "core/bus/MsgManager.h"
#include "engine/canvas/Graphic.h"
#include "engine/device/Clock.h"
#include "engine/device/InputControl.h"
#include "engine/scene/Scene.h"

using Engine::InputControl;
using Engine::TouchPhase;
using Engine::Vector2;

namespace {

std::string ShownRoots() {
  std::string names;
  for (const Engine::Node* root : Engine::Scene::Roots()) {
    if (root->IsActive()) names += root->Name() + " ";
  }
  return names;
}

}  // namespace

void RandomPlayer::Play(double seconds) {
  struct Move {
    int weight;
    void (RandomPlayer::*make)();
  };
  static constexpr Move kMoves[] = {
      {110, &RandomPlayer::Tap},          {45, &RandomPlayer::Drag},          {10, &RandomPlayer::Hold},
      {12, &RandomPlayer::UseTwoFingers}, {16, &RandomPlayer::Wait},          {1, &RandomPlayer::Reload},
      {3, &RandomPlayer::Pause},          {3, &RandomPlayer::LoseConnection}, {20, &RandomPlayer::Direct},
      {5, &RandomPlayer::Fail},
  };
  std::vector<const Move*> lots;
  // Each move gets as many entries as its weight. Of the 225 lots 110 are taps and one is a
  // reload.
  for (const Move& move : kMoves) lots.insert(lots.end(), move.weight, &move);

  // Counted in frames, because a pause moves the clocks on without any.
  const int32_t end = Engine::Clock::FrameNumber() + static_cast<int32_t>(seconds / SampleGame::kFrameSeconds);
  while (Engine::Clock::FrameNumber() < end) (this->*lots[Below(static_cast<int>(lots.size()))]->make)();
  m_finger.Release();
}

void RandomPlayer::LeaveInTheMiddle() {
  m_game.Step(Below(400));
  // Counts down to 0 inclusive, which makes one to six rounds.
  for (int more = Below(6); more >= 0; --more) {
    Below(4) == 0 ? Fail() : Direct();
    if (Below(3) == 0) Tap();
    m_game.Step(Below(40));
  }
  if (Below(4) == 0) Reload();
  GoHome();
}

void RandomPlayer::GoHome() {
  SampleGame::AskStagehand("Close");
  // Scripts that failed may have left the game in any state, so it starts afresh before the way
  // home is sought.
  if (m_game.forgivesScripts) Reload();
  // Home may already be shown beneath the loading window, so both are checked. Each try waits
  // once, and the hundred and first fails with the names of the active roots.
  for (int tries = 0; !SampleGame::Shown("Home_uiwindow") || SampleGame::Shown("Loading_uiwindow"); ++tries) {
    m_game.Require("there is a way home from " + ShownRoots(), tries < 100);
    for (const char* path : {"one_button_tab/center_btn", "two_button_tab/right_btn", "SceneBar/back"}) {
      // Looked up anew for each path, because the tap before may have closed or opened something.
      if (const Engine::Node* button = SampleGame::Shown(path)) m_finger.Tap(Finger::PointOf(*button));
    }
    m_game.Wait(1);
  }
  m_game.forgivesScripts = false;
}

Vector2 RandomPlayer::AnyPoint() {
  return Finger::OnScreen(static_cast<float>(Below(1001)) / 1000, static_cast<float>(Below(1001)) / 1000);
}

// Half of the time the middle of a picture or label, since blind taps rarely hit a button. The back button is mostly
// spared, so that the scenes get far.
Vector2 RandomPlayer::AnyTarget() {
  const Vector2 anywhere = AnyPoint();
  // Drawn before the early return, as is mayLeave, so that a target uses up the same random
  // numbers whatever the screen shows.
  const uint32_t choice = m_random();
  const bool mayLeave = Below(6) == 0;
  if (Below(2) == 0) return anywhere;

  const Engine::Node* back = SampleGame::Shown("SceneBar/back");
  const Vector2 size = Finger::OnScreen(1, 1);
  std::vector<Vector2> points;
  for (const Engine::Graphic* graphic : Engine::Scene::FindAll<Engine::Graphic>()) {
    const Engine::Node& node = graphic->GetNode();
    // The graphic may sit on the button's own node or on a direct child.
    if (!mayLeave && back && (&node == back || node.Parent() == back)) continue;
    const Vector2 point = Finger::PointOf(node);
    if (point.x >= 0 && point.y >= 0 && point.x <= size.x && point.y <= size.y) points.push_back(point);
  }
  // Sorting makes the pick independent of the order in which the scene lists its graphics, and
  // lets unique drop stacked ones. (5,1), (3,2), (5,1) become (3,2), (5,1), and a choice of 7
  // takes the second.
  std::ranges::sort(points, {}, [](Vector2 point) { return std::pair(point.x, point.y); });
  points.erase(std::unique(points.begin(), points.end()), points.end());
  return points.empty() ? anywhere : points[choice % points.size()];
}

void RandomPlayer::Tap() {
  m_finger.Press(AnyTarget());
  m_finger.Release();
  m_game.Step(Below(4));
}

void RandomPlayer::Drag() {
  const Vector2 from = AnyTarget(), to = AnyPoint();
  // One to 15 frames, so there is at least one step between press and release.
  m_finger.Drag(from, to, 1 + Below(15));
}

// The finger stays down for the next move, which may be a reload or a pause.
void RandomPlayer::Hold() {
  m_finger.Press(AnyTarget());
  if (Below(2) == 0) m_finger.MoveTo(AnyPoint());
  m_game.Step(Below(30));
}

// Two taps in one frame, or a pinch; the system may take the second finger away.
void RandomPlayer::UseTwoFingers() {
  if (m_finger.isMouse) return Tap();
  // A finger still held is lifted here. Otherwise Press would do it and spend a frame on it, and
  // the second finger would begin a frame before the first.
  m_finger.Release();
  const Vector2 first = AnyTarget();
  Vector2 second = AnyTarget();
  InputControl::SetTouch(1, TouchPhase::Began, second);
  m_finger.Press(first);
  for (int moves = Below(2) * 5; moves > 0; --moves) {
    // A fifth of the way to a new random point: from x 100 towards 600 it goes to 200.
    second = second + (AnyPoint() - second) * 0.2f;
    InputControl::SetTouch(1, TouchPhase::Moved, second);
    m_finger.MoveTo(first);
  }
  // Set before Release, whose step then shows the game the end of both fingers in one frame.
  InputControl::SetTouch(1, Below(4) == 0 ? TouchPhase::Cancelled : TouchPhase::Ended, second);
  m_finger.Release();
}

void RandomPlayer::Wait() {
  m_game.Step(Below(60));
}

void RandomPlayer::Reload() {
  MsgManager::Broadcast("system:reload");
  m_game.Step();
}

// From a glance at another app to a night's sleep.
void RandomPlayer::Pause() {
  constexpr double kAbsences[] = {0.1, 3, 40, 400, 30'000};
  m_game.Pause(kAbsences[Below(std::size(kAbsences))]);
}

void RandomPlayer::LoseConnection() {
  m_game.Server().CloseAll();
  m_game.Step();
}

void RandomPlayer::Direct() {
  // Two of the six entries tell a story, which doubles its chance.
  constexpr const char* kWishes[] = {"PlayMusic", "Shake", "OpenList", "CloseList", "TellStory", "TellStory"};
  const char* wish = kWishes[Below(std::size(kWishes))];
  SampleGame::AskStagehand(wish, Below(1000));
  m_game.Step();
}

void RandomPlayer::Fail() {
  if (!raisesErrors) return;
  // Set before the script fails, and kept until GoHome has reloaded the game and reached home.
  m_game.forgivesScripts = true;
  SampleGame::AskStagehand("Fail", Below(1000));
  m_game.Step();
}
