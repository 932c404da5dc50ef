/*
 * Turns the pointers and keystrokes of a frame into events on nodes. RunFrame first cancels
 * pointers that are gone, then steps the present ones through PointerSteps, and last passes the
 * keystrokes to the selected node. The PointerEvents live in a dictionary by pointer id from one
 * frame to the next, in the same state as the selection and the focus. Handlers can change that
 * state while an event runs, so the code holds events by shared pointer and looks things up again
 * after calling out.
 */
#include "engine/pointer/Pointers.h"

#include <algorithm>

#include "engine/device/Guarded.h"
#include "engine/device/Input.h"
#include "engine/device/Keystrokes.h"
#include "engine/pointer/KeystrokeHandler.h"
#include "engine/pointer/PointerKind.h"
#include "engine/pointer/PointerSteps.h"
#include "engine/pointer/ScreenHits.h"
#include "engine/pointer/ScreenPointers.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

struct CanvasPointerState {
  Dictionary<int32_t, std::shared_ptr<PointerEvent>> pointers;
  Ref<Node> selected;
  bool hasFocus = true;
};
CanvasPointerState& PointerState() {
  return FreshState<CanvasPointerState>();
}

// The caller holds it: a handler may take it out of the dictionary, which scripts reach.
std::shared_ptr<PointerEvent> Reach(const ScreenPointer& pointer) {
  // A second owner next to the dictionary keeps the event alive until the caller is done with it,
  // even if a handler removes the entry.
  if (PointerEvent* known = Pointers::Find(pointer.id)) return known->shared_from_this();
  const auto event = std::make_shared<PointerEvent>();
  event->pointerId = pointer.id;
  event->button = pointer.button;
  event->position = pointer.position;
  return PointerState().pointers.Set(pointer.id, event);
}

// Release comes before Leave, so a node hears that the press ended before it hears that the
// pointer left. The entry goes last, and also goes when a script has stored nil under the id.
void Drop(int32_t id, bool isCancelled) {
  if (PointerEvent* known = Pointers::Find(id)) {
    const std::shared_ptr<PointerEvent> event = known->shared_from_this();
    PointerSteps::Release(*event, isCancelled);
    PointerSteps::Leave(*event);
  }
  PointerState().pointers.Remove(id);
}

// The mouse leaves when a finger comes.
void DropMissing(const std::vector<ScreenPointer>& present) {
  // An empty list cancels each pointer there is, which is how RunFrame lets go of them without the
  // focus.
  for (const int32_t id : PointerState().pointers.Keys()) {
    if (std::ranges::find(present, id, &ScreenPointer::id) == present.end()) Drop(id, true);
  }
}

void Scroll(PointerEvent& event) {
  event.scroll = Input::Axis("Mouse ScrollWheel");
  // Scrolling goes to the handler found from the node under the pointer, so it needs the hit that
  // Move has just updated.
  if (event.scroll != 0) RunEvent(FindHandler(event.hit.node, PointerKind::Scroll), PointerKind::Scroll, event);
}

void Step(const ScreenPointer& pointer) {
  // The mouse's left button stands for the mouse itself, which is there without being pressed.
  const bool isMouse = pointer.id == -1;
  // A button that was already held when the focus came back starts no press.
  if (!isMouse && !pointer.wentDown && !Pointers::Find(pointer.id)) return;
  const std::shared_ptr<PointerEvent> held = Reach(pointer);
  PointerEvent& event = *held;
  // Move goes first, so that a press in the same frame acts on what lies under the new position.
  PointerSteps::Move(event, pointer.position);
  if (pointer.wentDown) PointerSteps::Press(event);
  PointerSteps::Drag(event);
  // The mouse's own pointer, -1, is released but stays in the dictionary to go on hovering. The
  // others, such as the right button's -2, are dropped when they go up. A finger that goes down
  // and up within one frame gets its press and its release in this one step.
  if (isMouse) {
    if (pointer.wentUp) PointerSteps::Release(event, pointer.wasCancelled);
    Scroll(event);
  } else if (pointer.wentUp) {
    Drop(pointer.id, pointer.wasCancelled);
  }
}

// The text fields of the selected node.
std::vector<KeystrokeHandler*> FindFields() {
  const Node* selected = PointerState().selected;
  if (!selected) return {};
  std::vector<KeystrokeHandler*> fields = selected->GetAll<KeystrokeHandler>();
  std::erase_if(fields, [](KeystrokeHandler* field) {
    // KeystrokeHandler is asked for its Component side, which tells whether it is enabled. A
    // handler that isn't a component is left out too.
    const auto* component = dynamic_cast<Component*>(field);
    return !component || !component->IsActiveAndEnabled();
  });
  return fields;
}

void StepKeys() {
  std::vector<Keystroke> rest;
  for (const Keystroke& keystroke : std::vector(Keystrokes::Now())) {
    // Looked up again for each keystroke, because the handler of the one before may have selected
    // another node or disabled a field.
    const std::vector<KeystrokeHandler*> fields = FindFields();
    if (fields.empty()) rest.push_back(keystroke);
    const auto event = std::make_shared<PointerEvent>();
    // Return and Escape become Submit and Cancel and aren't passed to OnKeystroke. They run even
    // if the node has no field, but not again while the key repeats.
    if (keystroke.key != Key::Return && keystroke.key != Key::Escape) {
      for (KeystrokeHandler* field : fields) Guarded([&] { field->OnKeystroke(keystroke); });
    } else if (!keystroke.isRepeat) {
      RunEvent(PointerState().selected, keystroke.key == Key::Return ? PointerKind::Submit : PointerKind::Cancel,
               *event);
    }
  }
  // These are the keystrokes that met no active field.
  Keystrokes::Leave(std::move(rest));
}

}  // namespace

float Pointers::dragDistance = 10;

void Pointers::Join() {
  FrameLoop::Set(FrameTask::CanvasPointers, RunFrame);
}

Dictionary<int32_t, std::shared_ptr<PointerEvent>>& Pointers::All() {
  return PointerState().pointers;
}

PointerEvent* Pointers::Find(int32_t id) {
  const std::shared_ptr<PointerEvent>* pointer = PointerState().pointers.Find(id);
  return pointer ? pointer->get() : nullptr;
}

std::vector<PointerHit> Pointers::HitsAt(Vector2 screenPoint) {
  const std::vector<ScreenHit> hits = ScreenHits::Of(ScreenHit::Taker::Pointers, ScreenHits::At(screenPoint));
  // Copying into PointerHit cuts off what ScreenHit adds: the taker, the collider and the place.
  return {hits.begin(), hits.end()};
}

Node* Pointers::Selected() {
  return PointerState().selected;
}

void Pointers::Select(Node* node) {
  // The keys need the frame loop even if no hit receiver has joined it.
  Join();
  if (node == PointerState().selected) return;
  const Ref<Node> before = PointerState().selected;
  const Ref<Node> now = node;
  // The new node is stored before any handler runs. If A is selected, Select(B) is called and A's
  // Deselect handler selects C, then B hears Deselect and C hears Select within that inner call.
  // Back here B is no longer the selected one, so it gets no Select.
  PointerState().selected = node;
  const auto event = std::make_shared<PointerEvent>();
  RunEvent(before, PointerKind::Deselect, *event);
  // Unless the handler chose another one.
  if (now && now == PointerState().selected) RunEvent(now, PointerKind::Select, *event);
}

bool Pointers::HasFocus() {
  return PointerState().hasFocus;
}

void Pointers::SetFocus(bool hasFocus) {
  PointerState().hasFocus = hasFocus;
}

void Pointers::RunFrame() {
  if (!PointerState().hasFocus) return DropMissing({});
  const std::vector<ScreenPointer> present = ScreenPointers::Now();
  // Missing pointers go before the present ones step, so the mouse has left its node before a new
  // finger enters one.
  DropMissing(present);
  for (const ScreenPointer& pointer : present) Step(pointer);
  // Keys come after the pointers, so a press that selects a node already gives it the keystrokes
  // of this frame.
  StepKeys();
}

}  // namespace Engine
