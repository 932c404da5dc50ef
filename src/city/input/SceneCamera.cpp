/*
 * Once a frame this turns the fingers or the mouse buttons into MouseOrTouch records and hands
 * them one at a time to PointerStep through ProcessTouch, which raises the events. Before that
 * call a pointer gets its position and its node from NodeUnder, then goes through Select and
 * KeepPressedCamera, because listeners read currentTouch, currentTouchID and currentCamera. Button
 * records stay in mMouse for good, finger records in m_fingers until the finger is lifted.
 * isDragging and isZooming carry over to the next frame, where they decide whether the UI holds
 * the input back.
 */
#include "city/input/SceneCamera.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitRoot.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "ui/root/windows/MVUIManager.h"

using City::ClickNotification;
using City::ControlScheme;
using City::MouseOrTouch;
using Engine::Clock;
using Engine::Input;
using Engine::Node;
using Engine::Screen;
using Engine::TellAll;
using Engine::TouchPhase;
using Engine::Vector2;

namespace {

constexpr int32_t kSceneMouseButtons = 3;
constexpr float kIdleRaycastSeconds = 0.02f;
// Compared with a squared length, so the mouse counts as moved beyond about 0.03 pixels.
constexpr float kLeastSquaredMouseMove = 0.001f;
constexpr float kLeastPinchPixels = 0.01f;

// Checks the width alone, both edges included: on a screen 1920 pixels wide x = 0 and x = 1920
// pass, whatever y is.
bool IsWithinScreenWidth(Vector2 point) {
  return point.x >= 0 && point.x <= static_cast<float>(Screen::current.width);
}

}  // namespace

// The button records exist from here on, so the other methods use the entries of mMouse without a
// null check. Finger records come later, from GetTouch.
SceneCamera::SceneCamera() : controller(std::make_shared<MouseOrTouch>()) {
  for (Pointer& button : mMouse) button = std::make_shared<MouseOrTouch>();
}

void SceneCamera::OnCreated() {
  mWidth = Screen::current.width;
  mHeight = Screen::current.height;
  const Engine::Platform platform = Engine::Application::current.platform;
  useMouse = platform == Engine::Platform::Editor || platform == Engine::Platform::Desktop;
  useTouch = !useMouse;
  curTouchPosition = Input::MousePosition();
  // Otherwise the first ProcessMouse would measure from the default position and take the
  // difference for a movement.
  for (const Pointer& button : mMouse) button->pos = curTouchPosition;
}

void SceneCamera::OnEnabled() {
  // A finger that is already down belongs to what was shown before.
  for (const Engine::Touch& touch : Input::Touches()) {
    // With touchBegan cleared, ProcessFinger takes this finger for a press only if its phase is
    // still Began. Both positions start at the finger, so the way to it doesn't count as movement.
    const Pointer pointer = GetTouch(IdOf(touch));
    pointer->touchBegan = false;
    pointer->pos = pointer->lastPos = touch.position;
  }
}

void SceneCamera::OnStart() {
  if (!Engine::Application::current.isPlaying) return;
  Node& node = GetNode();
  const auto* root = node.GetAbove<Engine::KitRoot>(true);
  if (root) mActiveHeight = root->ActiveHeight();
  if (!fallThrough) fallThrough = root ? &root->GetNode() : (node.Parent() ? node.Parent() : &node);
  if (Engine::Camera* camera = cachedCamera()) camera->eventMask = 0;
}

void SceneCamera::OnFrame() {
  // A drag or zoom goes on over the UI. A turned wheel leaves isZooming set, so the next frame
  // gets past this line too and ProcessWheel can reset it.
  if (!isDragging && !isZooming && MVUIManager::IsOverUI()) return LetReleasedPointersGo();
  if (useTouch) {
    ProcessTouches();
  } else if (useMouse) {
    ProcessMouse();
  }
  if (useMouse) ProcessWheel();
  lastTouchPosition = curTouchPosition;
  currentTouchID = kNoTouchId;
}

void SceneCamera::OnLateFrame() {
  if (mWidth == Screen::current.width && mHeight == Screen::current.height) return;
  mWidth = Screen::current.width;
  mHeight = Screen::current.height;
  TellAll(onScreenResize);
}

Engine::Camera* SceneCamera::cachedCamera() {
  if (!mCam && !IsDestroyed()) mCam = GetNode().Get<Engine::Camera>();
  return mCam;
}

Engine::Ray SceneCamera::currentRay() const {
  return currentCamera && currentTouch ? currentCamera->ScreenRay(currentTouch->pos) : Engine::Ray();
}

bool SceneCamera::Raycast(Engine::Vector3 screenPoint) {
  // currentCamera is set even if the ray then hits nothing, because a press on fallThrough needs a
  // camera for KeepPressedCamera as well. lastHit and lastWorldPosition keep their older values on
  // a miss.
  const Engine::Camera* camera = currentCamera = cachedCamera();
  if (!camera) return false;
  const Engine::Vector3 viewport = camera->ScreenToViewport(screenPoint);
  // Put as a negation so that a NaN coordinate is turned away too.
  if (!(viewport.x >= 0 && viewport.x <= 1 && viewport.y >= 0 && viewport.y <= 1)) return false;

  const Engine::RayHit hit =
      Engine::Rays::Nearest(camera->ScreenRay(screenPoint), camera->farPlane - camera->nearPlane, eventReceiverMask);
  if (!hit) return false;
  lastHit = hit;
  lastWorldPosition = hit.point;
  hoveredObject = hit.node;
  return true;
}

Node* SceneCamera::NodeUnder(Vector2 screenPoint) {
  if (!Raycast(screenPoint)) hoveredObject = fallThrough;
  return hoveredObject;
}

bool SceneCamera::IsPressed(const Node* node) const {
  const auto presses = [node](const Pointer& pointer) { return pointer && pointer->pressed.Get() == node; };
  // Without the test of `node`, null would match the pointers that hold nothing, as their
  // `pressed` is null too.
  return node && (std::ranges::any_of(mMouse, presses) || std::ranges::any_of(m_fingers, presses, &Finger::pointer) ||
                  presses(controller));
}

SceneCamera::Pointer SceneCamera::GetMouse(int32_t button) const {
  if (button < 0 || button >= kSceneMouseButtons) throw Engine::RangeError("The mouse has the buttons 0 to 2.");
  return mMouse[button];
}

SceneCamera::Pointer SceneCamera::GetTouch(int32_t id) {
  // Negative ids are mouse buttons: -1 is button 0 and -3 is button 2. From -4 down, kNoTouchId
  // included, GetMouse throws.
  if (id < 0) return GetMouse(-1 - id);
  const auto known = std::ranges::find(m_fingers, id, &Finger::id);
  if (known != m_fingers.end()) return known->pointer;
  const auto pointer = std::make_shared<MouseOrTouch>();
  pointer->pressTime = Clock::RealTime();
  m_fingers.push_back({id, pointer});
  return pointer;
}

void SceneCamera::RemoveTouch(int32_t id) {
  // The record itself lives on while somebody shares it, as ProcessFinger does until it returns.
  std::erase_if(m_fingers, [id](const Finger& finger) { return finger.id == id; });
}

void SceneCamera::Select(const Pointer& pointer, int32_t id) {
  currentTouch = pointer;
  currentTouchID = id;
}

// currentCamera is static and so shared by the SceneCameras. A press remembers it, and the later
// events of that press get it back even if another ray has changed it since. At a press, NodeUnder
// must have run before.
void SceneCamera::KeepPressedCamera(MouseOrTouch& pointer, bool isPressed) {
  if (isPressed) {
    pointer.pressedCam = currentCamera;
  } else if (pointer.pressed) {
    currentCamera = pointer.pressedCam;
  }
}

void SceneCamera::ProcessTouch(bool isPressed, bool isReleased) {
  const Pointer pointer = currentTouch;  // a listener may drop it
  if (!pointer) return;
  const bool isMouse = currentScheme == ControlScheme::Mouse;
  // The step holds references to the pointer and to this camera's events. Schemes other than the
  // mouse use the touch thresholds, and while two fingers are down mayStartDrag is false for both.
  City::PointerStep{.pointer = *pointer,
                    .events = *this,
                    .onClick = onClick,
                    .onPress = onPress,
                    .scheme = currentScheme,
                    .dragThreshold = isMouse ? mouseDragThreshold : touchDragThreshold,
                    .clickThreshold = isMouse ? mouseClickThreshold : touchClickThreshold,
                    .mayStartDrag = isMouse || Input::Touches().size() < 2,
                    .now = Clock::RealTime()}
      .Run(isPressed, isReleased);
}

void SceneCamera::ProcessTouches() {
  const std::vector<Engine::Touch>& touches = Input::Touches();
  const size_t count = touches.size();
  if (count != 1) isDragging = false;
  // This comes before the loop, because ProcessFinger raises no presses or releases during a zoom,
  // and the finger that is left should be handled again in this frame.
  if (count <= 1 && isZooming) {
    TellAll(onScaleEnd, nullptr);
    isZooming = false;
  }
  LetLiftedFingersGo();

  for (size_t index = 0; index < std::min<size_t>(count, 2); ++index) {
    if (!IsWithinScreenWidth(touches[index].position)) continue;
    ProcessFinger(touches[index]);
    // The step may have set it again, and with two fingers it would end the loop before the second
    // one and rule out the pinch.
    if (count != 1) isDragging = false;
    if (!allowMultiTouch || isDragging) break;
  }
  if (count > 1 && m_fingers.size() > 1 && !isDragging) ProcessPinch();
  // Comes last, because ProcessPinch needs the old lastPos next to the new pos.
  for (const Finger& finger : m_fingers) finger.pointer->lastPos = finger.pointer->pos;
}

void SceneCamera::LetReleasedPointersGo() {
  if (useTouch) {
    LetLiftedFingersGo();
  } else if (useMouse) {
    LetReleasedButtonsGo();
  }
}

// Ends the presses and drags of fingers that were lifted during a pinch or over the UI. They are no clicks.
void SceneCamera::LetLiftedFingersGo() {
  // Goes through a copy, since RemoveTouch erases from m_fingers and a listener may add or remove
  // fingers.
  for (const Finger& finger : std::vector(m_fingers)) {
    const auto isThis = [&](const Engine::Touch& touch) { return IdOf(touch) == finger.id; };
    if (std::ranges::any_of(Input::Touches(), isThis)) continue;
    currentScheme = ControlScheme::Touch;
    LetGo(finger.pointer, finger.id);
    RemoveTouch(finger.id);
  }
}

// The same for mouse buttons that were released over the UI or beside the window, where ProcessMouse sees no release.
void SceneCamera::LetReleasedButtonsGo() {
  for (int32_t button = 0; button < kSceneMouseButtons; ++button) {
    if (!mMouse[button]->pressed || Input::IsButtonHeld(button)) continue;
    currentScheme = ControlScheme::Mouse;
    LetGo(mMouse[button], -1 - button);
  }
}

void SceneCamera::LetGo(const Pointer& pointer, int32_t id) {
  Select(pointer, id);
  KeepPressedCamera(*pointer, false);
  // No ray is cast for a pointer that is let go; it ends on the node where it was last seen, so
  // there is no change of node to report.
  pointer->last = pointer->current;
  pointer->clickNotification = ClickNotification::None;
  ProcessTouch(false, true);
  currentTouch = nullptr;
}

void SceneCamera::ProcessFinger(const Engine::Touch& touch) {
  const int32_t id = IdOf(touch);
  const Pointer pointer = GetTouch(id);
  Select(pointer, id);
  currentScheme = ControlScheme::Touch;

  // A finger that went down over the UI is first seen in a later phase.
  const bool isReleased = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
  const bool isNew = std::exchange(pointer->touchBegan, false);
  // A finger first seen as moving is pressed now; one first seen as ended is only released.
  const bool isPressed = touch.phase == TouchPhase::Began || (isNew && !isReleased);
  // Must be worked out before pos is overwritten: from (100, 200) to (103, 204) it is (3, 4). A
  // press has no earlier place to measure from.
  pointer->delta = isPressed ? Vector2() : touch.position - pointer->pos;
  pointer->pos = curTouchPosition = touch.position;
  pointer->last = std::exchange(pointer->current, NodeUnder(touch.position));
  KeepPressedCamera(*pointer, isPressed);
  if (touch.tapCount > 1) pointer->clickTime = Clock::RealTime();

  // During a zoom a lifted finger stays in m_fingers until LetLiftedFingersGo no longer finds it
  // among the touches and ends its press without a click.
  if (!isZooming) {
    ProcessTouch(isPressed, isReleased);
    if (isReleased) RemoveTouch(id);
  }
  pointer->last = nullptr;
  currentTouch = nullptr;
}

void SceneCamera::ProcessPinch() {
  const Pointer first = m_fingers[0].pointer, second = m_fingers[1].pointer;
  // Positive when the fingers move apart: 100 pixels before and 106 now give 6, while 106 and then
  // 100 give -6.
  const float change = Vector2::Distance(first->pos, second->pos) - Vector2::Distance(first->lastPos, second->lastPos);
  if (!(std::abs(change) > kLeastPinchPixels)) return;
  first->clickNotification = second->clickNotification = ClickNotification::None;
  if (!isZooming) TellAll(onScaleStart, nullptr, (first->pos + second->pos) / 2);
  TellAll(onScale, first->pressed, change);
  isZooming = true;
}

void SceneCamera::ProcessMouse() {
  bool wentDown = false, isHeld = false;
  for (int32_t button = 0; button < kSceneMouseButtons; ++button) {
    wentDown |= Input::ButtonWentDown(button);
    isHeld |= wentDown || Input::IsButtonHeld(button);
  }
  if (isHeld) currentScheme = ControlScheme::Mouse;
  // After a finger the mouse stays silent until one of its buttons is held.
  if (currentScheme == ControlScheme::Touch) return;
  if (!IsWithinScreenWidth(Input::MousePosition())) return LetReleasedButtonsGo();

  MouseOrTouch& left = *mMouse[0];
  const bool hasMoved = (Input::MousePosition() - left.pos).SquaredLength() > kLeastSquaredMouseMove;
  // From the controller the mouse takes over once it moves or a button is held.
  if (currentScheme != ControlScheme::Mouse && !hasMoved) return;
  currentScheme = ControlScheme::Mouse;
  FollowMouse(isHeld || hasMoved);

  const bool isOverAnother = left.last.Get() != left.current.Get();
  Select(mMouse[0], -1);
  if (hasMoved) TellAll(onMouseMove, left.delta);
  // The old node is left before the buttons are handled, so it hears this ahead of a press on the
  // new one. With a button held since an earlier frame it hears nothing.
  if (isOverAnother && mHover && (!isHeld || wentDown)) {
    TellAll(onHover, mHover, false);
    mHover = nullptr;
  }
  for (int32_t button = 0; button < kSceneMouseButtons; ++button) ProcessButton(button);
  if (isOverAnother && !isHeld) {
    mHover = left.current;
    // ProcessButton has left the last button selected, but hovering is reported for the left one.
    Select(mMouse[0], -1);
    TellAll(onHover, mHover, true);
  }
  currentTouch = nullptr;
  // The steps above still need `last` as the node of the frame before; from here on it is the one
  // that the next frame compares with.
  for (const Pointer& button : mMouse) button->last = left.current;
}

// A mouse at rest casts its ray only now and then.
void SceneCamera::FollowMouse(bool isBusy) {
  curTouchPosition = Input::MousePosition();
  const Vector2 movement = curTouchPosition - mMouse[0]->pos;
  for (const Pointer& button : mMouse) {
    button->pos = curTouchPosition;
    button->delta = movement;
  }
  const float now = Clock::RealTime();
  // The ray is repeated at rest because nodes can move under the mouse. After one at 1.000 s, a
  // frame at 1.017 s skips it and one at 1.033 s casts again. In between `current` stays.
  if (!isBusy && now <= mNextRaycast) return;
  mNextRaycast = now + kIdleRaycastSeconds;
  Node* under = NodeUnder(curTouchPosition);
  for (const Pointer& button : mMouse) button->current = under;
}

void SceneCamera::ProcessButton(int32_t button) {
  const bool isPressed = Input::ButtonWentDown(button);
  Select(mMouse[button], -1 - button);
  currentKey = Input::KeyOfButton(button);
  KeepPressedCamera(*currentTouch, isPressed);
  // A finger gets this time in GetTouch, but button records are used again for press after press.
  if (isPressed) currentTouch->pressTime = Clock::RealTime();
  ProcessTouch(isPressed, Input::ButtonWentUp(button));
  currentKey = Engine::Key::None;
}

void SceneCamera::ProcessWheel() {
  const Vector2 mouse = Input::MousePosition();
  const Engine::Rectangle screen{0, 0, static_cast<float>(Screen::current.width),
                                 static_cast<float>(Screen::current.height)};
  if (!mHover || !screen.Contains(mouse)) return;
  const float notches = scrollAxisName.empty() ? 0 : Input::Axis(scrollAxisName);
  // isZooming still tells of the frame before, so a turn read as 0, 0.1, 0.1, 0 raises
  // onScaleStart once and onScroll twice. An empty axis name reads as 0.
  if (notches != 0 && !isZooming) TellAll(onScaleStart, nullptr, mouse);
  isZooming = notches != 0;
  if (isZooming) TellAll(onScroll, mHover, notches);
}
