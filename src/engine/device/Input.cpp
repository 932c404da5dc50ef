#include "engine/device/Input.h"

#include <algorithm>
#include <bitset>
#include <deque>
#include <string>
#include <utility>

#include "engine/device/InputControl.h"
#include "engine/device/Keystrokes.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

struct Event {
  enum class Kind { Key, Keystroke, Mouse, Scroll, Touch };
  Kind kind;
  Key key = Key::None;
  bool isHeld = false;
  float notches = 0;
  Touch touch = {};  // a movement of the mouse has its position here
  Keystroke keystroke = {};

  bool IsTap() const { return kind == Kind::Touch || (kind == Kind::Key && key >= Key::MouseLeft); }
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
  std::vector<Keystroke> keystrokes;
  std::deque<Event> waiting;
  std::bitset<Keys::kCount> reported;  // the keys that are held once nothing waits any more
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

// A press and a release count where they happened, so what the mouse does afterwards waits.
bool HasClicked() {
  const Keys& keys = Inputs().keys;
  return ((keys.wentDown | keys.wentUp) >> IndexOf(Key::MouseLeft)).any();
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
    // A finger counts where it came down, so its first movement waits as well.
    if (touch->phase != TouchPhase::Moved && touch->phase != TouchPhase::Stationary) return false;
    touch->position = change.position;
    touch->phase = change.phase;
  }
  if (touch == touches.begin()) MoveMouse(change.position, begins);
  return true;
}

// Whether something was typed in this frame: a key that modifies taps and others is no typing.
bool HasTyped() {
  return std::ranges::any_of(Inputs().keystrokes, [](const Keystroke& stroke) {
    return stroke.key != Key::Shift && stroke.key != Key::Control && stroke.key != Key::Alt;
  });
}

bool Take(const Event& event) {
  // What was typed before a tap may belong to another field than what was typed after it.
  const bool isPress = event.kind == Event::Kind::Touch ? event.touch.phase == TouchPhase::Began : event.isHeld;
  if (event.IsTap() && isPress && HasTyped()) return false;
  switch (event.kind) {
    case Event::Kind::Key:
      return ChangeKey(event);
    case Event::Kind::Keystroke:
      Inputs().keystrokes.push_back(event.keystroke);
      return true;
    case Event::Kind::Mouse:
      if (HasClicked()) return false;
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
  Inputs().keystrokes.clear();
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
const std::vector<Keystroke>& Keystrokes::Now() {
  return Inputs().keystrokes;
}
void Keystrokes::Leave(std::vector<Keystroke> rest) {
  Inputs().keystrokes = std::move(rest);
}

float Input::Axis(std::string_view name) {
  if (name == "Mouse X") return Inputs().mouseMovement.x;
  if (name == "Mouse Y") return Inputs().mouseMovement.y;
  if (name == "Mouse ScrollWheel") return Inputs().scroll;
  throw ArgumentError("There is no input axis " + std::string(name));
}

void InputControl::SetKey(Key key, bool isHeld) {
  auto& reported = Inputs().reported;
  const size_t index = IndexOf(key);
  Inputs().waiting.push_back({.kind = Event::Kind::Key, .key = key, .isHeld = isHeld});
  if (isHeld && key < Key::MouseLeft) {
    const Keystroke keystroke{.text = {},
                              .key = key,
                              .isRepeat = reported[index],
                              .withShift = reported[IndexOf(Key::Shift)],
                              .withControl = reported[IndexOf(Key::Control)]};
    Inputs().waiting.push_back({.kind = Event::Kind::Keystroke, .keystroke = keystroke});
  }
  reported[index] = isHeld;
}
void Keystrokes::Type(std::string_view text) {
  Inputs().waiting.push_back({.kind = Event::Kind::Keystroke, .keystroke = {.text = std::string(text)}});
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
  // What is typed overtakes keys that wait for a frame of their own, or fast typing would lag behind, but no taps.
  std::deque<Event> later;
  bool hasTap = false;
  for (Event& event : std::exchange(Inputs().waiting, {})) {
    const bool mayBeTaken = later.empty() || (event.kind == Event::Kind::Keystroke && !hasTap);
    if (mayBeTaken && Take(event)) continue;
    hasTap |= event.IsTap();
    later.push_back(std::move(event));
  }
  Inputs().waiting = std::move(later);
}

}  // namespace Engine
