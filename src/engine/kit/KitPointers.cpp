/*
 * Turns the state of the mouse and the fingers into events for nodes. Run does this once a frame:
 * it ends pointers that have gone, steps those that are there, then sends scrolling and keys. Step
 * looks up the node under a pointer and hands over to Press, Drag and Release, which share one
 * Pointer record from press to release. Selection, hovering and the last click are kept beside the
 * records in KitState. Handlers run in the midst of this and may call Select, KeepPress or
 * EndPress, which change the same state.
 */
#include "engine/kit/KitPointers.h"

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "engine/controls/InputField.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/device/Input.h"
#include "engine/device/Keystrokes.h"
#include "engine/device/Log.h"
#include "engine/kit/KitDragRelay.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitEvents.h"
#include "engine/kit/KitInput.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/ScreenPointers.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

constexpr double kDoubleClickTime = 0.35, kTooltipTime = 1;

struct Pointer {
  // Starts at the present position, so that the first step sees no movement.
  explicit Pointer(const ScreenPointer& now) : id(now.id), position(now.position) {}

  int32_t id;
  Vector2 position, movement;  // since the press
  Ref<Node> over, pressed;
  Ref<Camera> camera;   // that saw the press
  Ref<Node> clickArea;  // see Presses::Keep
  // isReleased is set as soon as Release begins, and keeps EndPress from sending the same endings
  // again. canClick is lost when a node takes part in a drag, or through EndPress.
  bool isPressed = false, isReleased = false, isDragging = false, canClick = false;
};

struct KitPointerState {
  std::vector<std::unique_ptr<Pointer>> pointers;  // held by pointer, so that they don't move while events run
  // Set only while Step runs; events sent by DropMissing or SendKeys have no current pointer.
  const Pointer* current = nullptr;
  Ref<Node> under, selected;
  // Of the mouse.
  Ref<Node> hovered;
  double hoveredSince = 0;
  bool hasTooltip = false;

  Ref<Node> lastClicked;
  double lastClickTime = 0;
};
KitPointerState& KitState() {
  return FreshState<KitPointerState>();
}

std::string PathOf(const Node& node) {
  return node.Parent() ? PathOf(*node.Parent()) + "/" + node.Name() : node.Name();
}

void HideTooltip() {
  if (!KitState().hasTooltip) return;
  KitState().hasTooltip = false;
  KitEvents::Send(KitEvents::kTooltip, KitState().hovered, false);
}

// The old node hears that it is left before the new one hears that it is entered. The frame of
// arrival only starts the clock; the tooltip needs a later frame, at least kTooltipTime after it,
// on the same node.
void Hover(Node* node) {
  if (!KitState().hovered.IsSame(node)) {
    HideTooltip();
    KitEvents::Send(KitEvents::kHover, KitState().hovered, false);
    KitState().hovered = node;
    KitState().hoveredSince = Clock::PreciseUnscaledTime();
    KitEvents::Send(KitEvents::kHover, KitState().hovered, true);
  } else if (!KitState().hasTooltip && Clock::PreciseUnscaledTime() - KitState().hoveredSince >= kTooltipTime) {
    KitState().hasTooltip = true;
    KitEvents::Send(KitEvents::kTooltip, KitState().hovered, true);
  }
}

void Press(Pointer& pointer, Camera* camera) {
  HideTooltip();
  // The time to the tooltip counts from the press now.
  KitState().hoveredSince = Clock::PreciseUnscaledTime();
  pointer.isPressed = pointer.canClick = true;
  pointer.isDragging = pointer.isReleased = false;
  pointer.movement = {};
  pointer.clickArea = nullptr;
  pointer.pressed = pointer.over;
  pointer.camera = camera;
  // The selection changes before the press is sent. A press on nothing selects nothing.
  KitPointers::Select(pointer.pressed);
  KitEvents::Send(KitEvents::kPress, pointer.pressed, true);
}

// Sends drag-over and drag-out events to the nodes under the pointer.
void DragOnto(Pointer& pointer, Node* over) {
  if (pointer.over.IsSame(over)) return;
  KitEvents::Send(KitEvents::kDragOut, pointer.over, pointer.pressed);
  KitEvents::Send(KitEvents::kDragOver, over, pointer.pressed);
}

void Drag(Pointer& pointer, Vector2 by) {
  pointer.movement = pointer.movement + by;
  // Movement up to the drag distance is gathered but not sent, and the first drag event then
  // carries all of it. With a distance of 10, two steps of 6 to the right send one event of 12.
  // The sum is the way from the press, so moving to and fro cancels out.
  if (!pointer.isDragging) {
    if (pointer.movement.Length() <= Pointers::dragDistance) return;
    pointer.isDragging = true;
    by = pointer.movement;
    // If no handler takes the event the click survives, so a plain button still works after an
    // unsteady press.
    if (KitEvents::Send(KitEvents::kDragStart, pointer.pressed)) pointer.canClick = false;
    KitEvents::Send(KitEvents::kDragOver, pointer.over, pointer.pressed);
  }
  if (by == Vector2()) return;
  if (KitEvents::Send(KitEvents::kDrag, pointer.pressed, by)) pointer.canClick = false;
}

void Click(const Ref<Node>& node) {
  if (KitPointers::logsClicks) Log::Info("Clicked " + PathOf(*node));
  const double now = Clock::PreciseUnscaledTime();
  const bool isSecond = KitState().lastClicked.IsSame(node) && now - KitState().lastClickTime < kDoubleClickTime;
  // A double click uses up both clicks. Of clicks at 0, 0.2 and 0.4 seconds the second is a double
  // click, and the third begins a new pair.
  KitState().lastClicked = isSecond ? Ref<Node>() : node;
  KitState().lastClickTime = now;
  KitEvents::Send(KitEvents::kClick, node);
  if (isSecond) KitEvents::Send(KitEvents::kDoubleClick, node);
}

// Whether the pointer goes up on the node that it has pressed, or a list has moved that away while the pointer rested.
bool IsOnPressed(const Pointer& pointer) {
  if (pointer.over.IsSame(pointer.pressed)) return true;
  // KeepPress has set the area. The pointer must be over nothing or over something inside that
  // area, and must not have dragged.
  return pointer.clickArea && !pointer.isDragging && (!pointer.over || pointer.over->IsBelow(*pointer.clickArea));
}

// The order is drag-out, drag-end, the end of the press, then a click or a drop. A cancelled
// release stops before the last step.
void Release(Pointer& pointer, bool isCancelled) {
  if (!pointer.isPressed) return;
  pointer.isReleased = true;
  const Ref<Node> pressed = pointer.pressed, over = pointer.over;
  if (pointer.isDragging) {
    KitEvents::Send(KitEvents::kDragOut, over, pressed);
    KitEvents::Send(KitEvents::kDragEnd, pressed);
  }
  KitEvents::Send(KitEvents::kPress, pressed, false);
  // Cleared only after the event, so that its handlers still find the press through IsPressOn.
  pointer.isPressed = false;
  // The node is also missing when the press hit nothing or EndPress has taken it away.
  if (isCancelled || !pressed) return;
  // A node that the release's handlers have hidden gets no click.
  if (IsOnPressed(pointer)) {
    // Nothing follows when a drag that was taken ends on its own node: neither a click nor a drop.
    if (pointer.canClick && pressed->IsActiveInHierarchy()) Click(pressed);
  } else if (pointer.isDragging) {
    KitEvents::Send(KitEvents::kDrop, over, pressed);
  }
}

void Step(Pointer& pointer, const ScreenPointer& now) {
  KitState().current = &pointer;
  const Vector2 by = now.position - pointer.position;
  pointer.position = now.position;
  const KitHit hit = KitEventCamera::HitOf(now.id, now.position);
  KitState().under = hit.node;
  // DragOnto compares with the node of the last step, so it has to run before `over` is replaced.
  if (pointer.isDragging) DragOnto(pointer, hit.node);
  pointer.over = hit.node;

  if (now.wentDown) {
    Press(pointer, hit.camera);
  } else if (pointer.isPressed) {
    Drag(pointer, by);
  }
  // Not an alternative to the press above: a tap that goes down and up within one frame gets both,
  // and clicks.
  if (now.wentUp) Release(pointer, now.wasCancelled);
  if (now.id < 0) {
    if (by != Vector2()) Guarded([&] { KitEvents::MouseMoved()(by); });
    // While the button is held, the hovered node stays as it was.
    if (!pointer.isPressed) Hover(pointer.over);
  }
  KitState().current = nullptr;
}

Pointer& Reach(const ScreenPointer& now) {
  const auto known = std::ranges::find(KitState().pointers, now.id, [](const auto& pointer) { return pointer->id; });
  return known == KitState().pointers.end() ? *KitState().pointers.emplace_back(std::make_unique<Pointer>(now))
                                            : **known;
}

// Releases missing pointers as cancelled, so that they cause no click or drop. They are erased in
// a second pass, because handlers called by Release may search the list.
void DropMissing(const std::vector<ScreenPointer>& here) {
  const auto isHere = [&](const auto& pointer) {
    return std::ranges::find(here, pointer->id, &ScreenPointer::id) != here.end();
  };
  for (size_t i = 0; i < KitState().pointers.size(); ++i) {
    Pointer& pointer = *KitState().pointers[i];
    if (isHere(KitState().pointers[i])) continue;
    Release(pointer, true);
    if (pointer.id < 0) Hover(nullptr);
  }
  std::erase_if(KitState().pointers, [&](const auto& pointer) { return !isHere(pointer); });
}

void SendKeys() {
  if (InputField::Focused()) KitInput::CloseKeyboard();  // code has given the keyboard to a canvas
  // Runs over a copy, so that handlers can't change the list under the loop.
  for (const Keystroke& keystroke : std::vector(Keystrokes::Now())) {
    // Tested for each keystroke, since the one before may have hidden or deselected the node.
    if (!KitState().selected || !KitState().selected->IsActiveInHierarchy()) return;
    if (KitInput* input = KitInput::Edited()) Guarded([&] { input->OnKeystroke(keystroke); });
    // Typed text and repeats go to the edited input only, not out as key events.
    if (keystroke.text.empty() && !keystroke.isRepeat) {
      KitEvents::Send(KitEvents::kKey, KitState().selected, keystroke.key);
    }
  }
}

void Run() {
  std::vector<ScreenPointer> pointers;
  // Without focus the list stays empty, and DropMissing cancels every press.
  if (Pointers::HasFocus()) pointers = ScreenPointers::Now();
  // Kit screens know one button.
  std::erase_if(pointers, [](const ScreenPointer& pointer) { return pointer.button != PointerButton::Left; });

  DropMissing(pointers);
  if (pointers.empty()) KitState().under = nullptr;
  for (const ScreenPointer& pointer : pointers) Step(Reach(pointer), pointer);
  // Comes after the steps, so that it reaches the node that the mouse has just moved onto.
  if (const float notches = Input::Axis("Mouse ScrollWheel"))
    KitEvents::Send(KitEvents::kScroll, KitState().hovered, notches);
  SendKeys();
}

}  // namespace

void KitPointers::Join() {
  FrameLoop::Set(FrameTask::KitPointers, Run);
}

Node* KitPointers::Hovered() {
  return KitState().under;
}
Node* KitPointers::Selected() {
  return KitState().selected;
}

void KitPointers::Select(Node* node) {
  if (KitState().selected.IsSame(node)) return;
  // The new selection is in place before the old node hears of it, so its handler sees the new
  // one.
  const Ref<Node> before = std::exchange(KitState().selected, node);
  KitEvents::Send(KitEvents::kSelect, before, false);
  // The deselected node's handler may have selected another node.
  if (KitState().selected.IsSame(node)) KitEvents::Send(KitEvents::kSelect, node, true);
}

namespace {

// A press on a node further down counts for those above it. After EndPress the pointer is still
// pressed but holds no node, so this is false while IsPressOnAny stays true.
bool IsHolding(const Pointer& pointer, const Node& node) {
  return pointer.isPressed && pointer.pressed && pointer.pressed->IsBelow(node);
}

}  // namespace

bool KitPointers::IsPressOn(const Node& node) {
  return std::ranges::any_of(KitState().pointers, [&](const auto& pointer) { return IsHolding(*pointer, node); });
}

bool KitPointers::IsPressOnAny() {
  return std::ranges::any_of(KitState().pointers, [](const auto& pointer) { return pointer->isPressed; });
}

// Lasts until the pointer's next press, which clears the area.
void KitPointers::KeepPress(const Node& node, Node& area) {
  for (const auto& pointer : KitState().pointers) {
    if (IsHolding(*pointer, node)) pointer->clickArea = &area;
  }
}

void KitPointers::EndPress(const Node& node) {
  // Held by Ref and tested in each round, as a handler may destroy the node.
  const Ref<const Node> held = &node;
  for (size_t i = 0; held && i < KitState().pointers.size(); ++i) {
    Pointer& pointer = *KitState().pointers[i];
    if (!IsHolding(pointer, *held)) continue;
    // Comes before the test for a release, so a handler of the press's end can still prevent the
    // click that Release would send next.
    pointer.canClick = false;
    // A list that is dragged by the node goes on.
    if (pointer.isReleased || pointer.pressed->Get<KitDragRelay>()) continue;
    // Emptied before the events, so that a handler calling EndPress again doesn't end the press
    // twice, and the later release finds no node to click.
    const Ref<Node> pressed = std::exchange(pointer.pressed, nullptr);
    if (pointer.isDragging) KitEvents::Send(KitEvents::kDragEnd, pressed);
    KitEvents::Send(KitEvents::kPress, pressed, false);
  }
}

std::optional<int32_t> KitPointers::CurrentPointer() {
  return KitState().current ? std::optional(KitState().current->id) : std::nullopt;
}

Ray KitPointers::CurrentRay() {
  // An empty ray results when no pointer is being stepped, or when its press found no camera.
  if (!KitState().current || !KitState().current->camera) return {};
  return KitState().current->camera->ScreenRay(KitState().current->position);
}

}  // namespace Engine
