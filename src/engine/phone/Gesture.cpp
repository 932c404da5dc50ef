/*
 * Update hands each touch of the frame to the listed recognisers, and See ties a recogniser to the
 * first finger it accepts, then passes that finger's touches to Follow. Follow picks the next
 * state, and Tell stores it and calls the listener. Ended or Failed frees the recogniser for a new
 * finger. No touches are handed out until the first Add has set the frame task.
 */
#include "engine/phone/Gesture.h"

#include <algorithm>

#include "engine/device/Clock.h"
#include "engine/device/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

constexpr double kTapSeconds = 0.5;
constexpr float kTapReach = 0.05f;  // of the screen's shorter side

struct GestureList {
  std::vector<std::shared_ptr<Gesture>> gestures;
  bool hasBegun = false;
};
GestureList& RunningGestures() {
  return FreshState<GestureList>();
}

void Update() {
  // The copied pointers also keep a recogniser alive while its own callback removes it.
  const auto gestures = RunningGestures().gestures;  // their owners may change the list
  for (const Touch& touch : Input::Touches()) {
    for (const auto& gesture : gestures) gesture->See(touch);
  }
}

}  // namespace

Vector3 PointAt(Vector2 pixel, const Node& node) {
  const Camera* camera = Camera::ForLayer(node.Layer());
  if (!camera) return pixel;
  // A pixel alone stands for a whole line of points, so the node's screen depth picks one of them.
  return camera->ScreenToWorld({pixel.x, pixel.y, camera->WorldToScreen(node.Position()).z});
}

void Gesture::See(const Touch& touch) {
  if (touch.phase == TouchPhase::Began && !m_finger) {
    // Without an area every finger counts, but with one that was set and is now null none does.
    if (area.WasSet() && (!area || !area->Contains(PointAt(touch.position, area->GetNode())))) return;
    m_finger = touch.id;
    m_state = GestureState::Possible;
    m_start = touch.position;
    m_startTime = Clock::PreciseUnscaledTime();
  }
  // An empty m_finger equals no id, so touches of fingers that were not accepted stop here.
  if (m_finger != touch.id) return;
  m_position = touch.position;
  Follow(touch);
  if (m_state == GestureState::Ended || m_state == GestureState::Failed) m_finger.reset();
}

void Gesture::Cancel() {
  m_finger.reset();
  if (IsUnderWay()) Tell(GestureState::Failed);
}

void Gesture::Tell(GestureState state) {
  // Stored before the call, so that a listener that asks for State() gets the new one.
  m_state = state;
  updated(this);
}

void Gesture::TellUnlessOthers(GestureState state) {
  Tell(Gestures::AllowOthers(*this) ? state : GestureState::Failed);
}

double Gesture::Age() const {
  return Clock::PreciseUnscaledTime() - m_startTime;
}

void TapGesture::Follow(const Touch& touch) {
  // On a screen of 1920 by 1080 the reach is 0.05 * 1080 = 54 pixels.
  const float reach = kTapReach * static_cast<float>(std::min(Screen::current.width, Screen::current.height));
  const bool isTooFar = (Position() - StartPosition()).Length() > reach;
  // Tested before the end, so a finger that goes up after 0.6 seconds fails.
  if (touch.phase == TouchPhase::Cancelled || isTooFar || Age() > kTapSeconds) {
    Tell(GestureState::Failed);
  } else if (touch.phase == TouchPhase::Ended) {
    TellUnlessOthers(GestureState::Ended);
  }
}

void PanGesture::Follow(const Touch& touch) {
  const bool isUp = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
  if (IsUnderWay()) {
    // A cancelled touch also ends a pan that is under way, while one that has not begun fails.
    Tell(isUp ? GestureState::Ended : GestureState::Executing);
  } else if (isUp) {
    Tell(GestureState::Failed);
  } else if (touch.phase == TouchPhase::Moved) {
    TellUnlessOthers(GestureState::Began);
  }
}

void Gestures::Add(const std::shared_ptr<Gesture>& gesture) {
  if (!RunningGestures().hasBegun) {
    RunningGestures().hasBegun = true;
    FrameLoop::Set(FrameTask::Gestures, Update);
  }
  if (gesture && std::ranges::find(RunningGestures().gestures, gesture) == RunningGestures().gestures.end()) {
    RunningGestures().gestures.push_back(gesture);
  }
}

void Gestures::Remove(const std::shared_ptr<Gesture>& gesture) {
  // Only a recogniser that was in the list is cancelled, which also keeps null out, as Add never
  // stores it.
  if (std::erase(RunningGestures().gestures, gesture) > 0) gesture->Cancel();
}

bool Gestures::IsRunning() {
  return RunningGestures().hasBegun;
}

bool Gestures::AllowOthers(const Gesture& gesture) {
  return std::ranges::none_of(RunningGestures().gestures, [&](const auto& other) {
    // One of the two having runsWithOthers is enough to let both run.
    return other.get() != &gesture && other->IsUnderWay() && !other->runsWithOthers && !gesture.runsWithOthers;
  });
}

}  // namespace Engine
