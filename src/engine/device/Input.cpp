#include "engine/device/Input.h"

#include <algorithm>
#include <bitset>
#include <deque>
#include <string>

#include "engine/device/InputControl.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

struct Event {
  enum class Kind { Key, Mouse, Scroll, Touch };
  Kind kind;
  Key key = Key::None;
  bool isHeld = false;
  float notches = 0;
  Touch touch = {};  // a movement of the mouse has its position here
};

struct Keys {
  static constexpr size_t kCount = 512;
  std::bitset<kCount> held, wentDown, wentUp;
};

struct InputState {
  Keys keys;
  Vector2 mousePosition;
  Vector2 mouseMovement;
  float scroll = 0;
  std::vector<Touch> touches;
  std::deque<Event> waiting;
};
InputState& Inputs() {
  return FreshState<InputState>();
}

size_t IndexOf(Key key) {
  const auto index = static_cast<size_t>(key);
  if (index >= Keys::kCount) throw RangeError("No key has the code " + std::to_string(static_cast<int32_t>(key)));
  return index;
}

// Each of these returns false when the event has to wait for the next frame.
bool ChangeKey(const Event& event) {
  Keys& keys = Inputs().keys;
  const size_t key = IndexOf(event.key);
  if (keys.held[key] == event.isHeld) return true;  // the system repeats keys that are held
  if (keys.wentDown[key] || keys.wentUp[key]) return false;
  (event.isHeld ? keys.wentDown : keys.wentUp).set(key);
  keys.held[key] = event.isHeld;
  return true;
}

void MoveMouse(Vector2 position, bool isJump) {
  if (!isJump) Inputs().mouseMovement = Inputs().mouseMovement + position - Inputs().mousePosition;
  Inputs().mousePosition = position;
}

bool ChangeTouch(const Touch& change) {
  std::vector<Touch>& touches = Inputs().touches;
  auto touch = std::find_if(touches.begin(), touches.end(), [&](const Touch& t) { return t.id == change.id; });
  const bool begins = change.phase == TouchPhase::Began;
  if (touch == touches.end()) {
    if (!begins) return true;  // a finger whose touch-down was never seen
    touch = touches.insert(touch, change);
  } else {
    const bool isNew = touch->phase == TouchPhase::Began;
    const bool hasEnded = touch->phase == TouchPhase::Ended || touch->phase == TouchPhase::Cancelled;
    if (hasEnded || (isNew && change.phase != TouchPhase::Moved)) return false;
    touch->position = change.position;
    if (!isNew) touch->phase = change.phase;
  }
  if (touch == touches.begin()) MoveMouse(change.position, begins);
  return true;
}

bool Take(const Event& event) {
  switch (event.kind) {
    case Event::Kind::Key:
      return ChangeKey(event);
    case Event::Kind::Mouse:
      MoveMouse(event.touch.position, false);
      return true;
    case Event::Kind::Scroll:
      Inputs().scroll += event.notches;
      return true;
    case Event::Kind::Touch:
      return ChangeTouch(event.touch);
  }
  return true;
}

void ForgetLastFrame() {
  Inputs().keys.wentDown.reset();
  Inputs().keys.wentUp.reset();
  Inputs().mouseMovement = {};
  Inputs().scroll = 0;
  std::erase_if(Inputs().touches, [](const Touch& touch) { return touch.phase >= TouchPhase::Ended; });
  for (Touch& touch : Inputs().touches) touch.phase = TouchPhase::Stationary;
}

}  // namespace

bool Input::IsHeld(Key key) {
  return Inputs().keys.held[IndexOf(key)];
}
bool Input::WentDown(Key key) {
  return Inputs().keys.wentDown[IndexOf(key)];
}
bool Input::WentUp(Key key) {
  return Inputs().keys.wentUp[IndexOf(key)];
}
Vector2 Input::MousePosition() {
  return Inputs().mousePosition;
}
const std::vector<Touch>& Input::Touches() {
  return Inputs().touches;
}

float Input::Axis(std::string_view name) {
  if (name == "Mouse X") return Inputs().mouseMovement.x;
  if (name == "Mouse Y") return Inputs().mouseMovement.y;
  if (name == "Mouse ScrollWheel") return Inputs().scroll;
  throw ArgumentError("There is no input axis " + std::string(name));
}

void InputControl::SetKey(Key key, bool isHeld) {
  IndexOf(key);
  Inputs().waiting.push_back({.kind = Event::Kind::Key, .key = key, .isHeld = isHeld});
}
void InputControl::MoveMouse(Vector2 position) {
  Inputs().waiting.push_back({.kind = Event::Kind::Mouse, .touch = {.position = position}});
}
void InputControl::Scroll(float notches) {
  Inputs().waiting.push_back({.kind = Event::Kind::Scroll, .notches = notches});
}
void InputControl::SetTouch(int32_t id, TouchPhase phase, Vector2 position, int32_t tapCount) {
  Inputs().waiting.push_back({.kind = Event::Kind::Touch, .touch = {id, phase, position, tapCount}});
}

void InputControl::BeginFrame() {
  ForgetLastFrame();
  while (!Inputs().waiting.empty() && Take(Inputs().waiting.front())) Inputs().waiting.pop_front();
}

}  // namespace Engine
