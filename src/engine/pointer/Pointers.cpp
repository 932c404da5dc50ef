#include "engine/pointer/Pointers.h"

#include "engine/device/Input.h"
#include "engine/pointer/PointerKind.h"
#include "engine/pointer/PointerSteps.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Node.h"
#include "engine/scene/SceneControl.h"

namespace Engine {
namespace {

struct State {
  Dictionary<int32_t, PointerEvent> pointers;
  Ref<Node> selected;
  bool hasFocus = true;
  // A phone has no mouse, but Input lets one follow the first finger: it hovers only once it moves by itself.
  bool isMouseHere = false;
  Vector2 mouseRest;
};
State g_state;

constexpr int32_t kButtons = 3;
constexpr int32_t IdOfButton(int32_t button) {
  return -1 - button;
}

PointerEvent& Reach(int32_t id, PointerButton button, Vector2 position) {
  if (PointerEvent* known = g_state.pointers.Find(id)) return *known;
  PointerEvent event;
  event.pointerId = id;
  event.button = button;
  event.position = position;
  return g_state.pointers.Set(id, std::move(event));
}

void Drop(int32_t id, bool isCancelled) {
  PointerEvent* event = g_state.pointers.Find(id);
  if (!event) return;
  PointerSteps::Release(*event, isCancelled);
  PointerSteps::Leave(*event);
  g_state.pointers.Remove(id);
}

void DropAll() {
  for (const int32_t id : g_state.pointers.Keys()) Drop(id, true);
}

void StepFinger(const Touch& touch) {
  const bool begins = touch.phase == TouchPhase::Began;
  // One that was down when the attention came back begins nothing.
  if (!begins && !g_state.pointers.Find(touch.id)) return;
  PointerEvent& event = Reach(touch.id, PointerButton::Left, touch.position);
  PointerSteps::Move(event, touch.position);
  if (begins) PointerSteps::Press(event);
  PointerSteps::Drag(event);
  if (touch.phase >= TouchPhase::Ended) Drop(touch.id, touch.phase == TouchPhase::Cancelled);
}

bool IsMouseUsed() {
  for (int32_t button = 0; button < kButtons; ++button) {
    if (Input::ButtonWentDown(button)) return true;
  }
  return Input::MousePosition() != g_state.mouseRest || Input::Axis("Mouse ScrollWheel") != 0;
}

void StepButton(int32_t button) {
  const int32_t id = IdOfButton(button);
  const bool goesDown = Input::ButtonWentDown(button);
  // The left one is there without being pressed, too: it hovers and scrolls.
  if (button != 0 && !goesDown && !g_state.pointers.Find(id)) return;
  PointerEvent& event = Reach(id, static_cast<PointerButton>(button), Input::MousePosition());
  PointerSteps::Move(event, Input::MousePosition());
  if (goesDown) PointerSteps::Press(event);
  PointerSteps::Drag(event);
  if (Input::ButtonWentUp(button)) {
    if (button != 0) return Drop(id, false);
    PointerSteps::Release(event, false);
  }
  event.scroll = button == 0 ? Input::Axis("Mouse ScrollWheel") : 0;
  if (event.scroll != 0) RunEvent(FindHandler(event.hit.node, PointerKind::Scroll), PointerKind::Scroll, event);
}

void StepMouse(bool hasFingers) {
  if (hasFingers) {
    for (int32_t button = 0; button < kButtons; ++button) Drop(IdOfButton(button), true);
    g_state.isMouseHere = false;
    g_state.mouseRest = Input::MousePosition();
    return;
  }
  g_state.isMouseHere = g_state.isMouseHere || IsMouseUsed();
  if (!g_state.isMouseHere) return;
  for (int32_t button = 0; button < kButtons; ++button) StepButton(button);
}

void StepKeys() {
  PointerEvent event;
  if (Input::WentDown(Key::Return)) RunEvent(g_state.selected, PointerKind::Submit, event);
  if (Input::WentDown(Key::Escape)) RunEvent(g_state.selected, PointerKind::Cancel, event);
}

}  // namespace

float Pointers::dragDistance = 10;

void Pointers::Join() {
  FrameLoop::Add(FrameStage::Input, RunFrame);
  SceneControl::AtReset(Reset);
}

void Pointers::Reset() {
  g_state = {};
  dragDistance = 10;
}

Dictionary<int32_t, PointerEvent>& Pointers::All() {
  return g_state.pointers;
}

Node* Pointers::Selected() {
  return g_state.selected;
}

void Pointers::Select(Node* node) {
  Join();
  if (node == g_state.selected) return;
  const Ref<Node> before = g_state.selected;
  const Ref<Node> now = node;
  g_state.selected = node;
  PointerEvent event;
  RunEvent(before, PointerKind::Deselect, event);
  // Unless the handler chose another one.
  if (now && now == g_state.selected) RunEvent(now, PointerKind::Select, event);
}

bool Pointers::HasFocus() {
  return g_state.hasFocus;
}

void Pointers::SetFocus(bool hasFocus) {
  g_state.hasFocus = hasFocus;
}

void Pointers::RunFrame() {
  if (!g_state.hasFocus) return DropAll();
  const std::vector<Touch> touches = Input::Touches();
  StepMouse(!touches.empty());
  for (const Touch& touch : touches) StepFinger(touch);
  StepKeys();
}

}  // namespace Engine
