/*
 * Describes the pointer types to the class registry, which makes their fields and methods
 * available to scripts. DescribePointer adds each type, and the Describe functions here list the
 * members that scripts see. What isn't listed, such as Pointers::Join or SetFocus, stays on the
 * C++ side.
 */
#include "engine/pointer/module.h"

#include "engine/pointer/PointerKind.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/Receivers.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {
namespace {

// Scripts may omit the event data when no handler reads it.
bool Run(Node* node, PointerKind kind, PointerEvent* event) {
  // The substitute event lasts until RunEvent has returned. It is made shared like the other
  // events, because shared_from_this needs a shared owner.
  return RunEvent(node, kind, event ? *event : *std::make_shared<PointerEvent>());
}

}  // namespace

void PointerHit::Describe(TypeInfo<PointerHit>& type) {
  DescribeFields<&PointerHit::node, &PointerHit::camera, &PointerHit::screenPosition, &PointerHit::worldPosition,
                 &PointerHit::worldNormal, &PointerHit::distance, &PointerHit::sortingLayer, &PointerHit::sortingOrder>(
      type);
}

void PointerEvent::Describe(TypeInfo<PointerEvent>& type) {
  // Scripts can create an event themselves, for example to pass it to Run.
  type.Constructor<>();
  DescribeFields<&PointerEvent::pointerId, &PointerEvent::button, &PointerEvent::position, &PointerEvent::pressPosition,
                 &PointerEvent::delta, &PointerEvent::scroll, &PointerEvent::isDragging, &PointerEvent::dragsAtOnce,
                 &PointerEvent::entered, &PointerEvent::pressed, &PointerEvent::clicked, &PointerEvent::dragged,
                 &PointerEvent::hovered, &PointerEvent::hit, &PointerEvent::pressHit>(type);
  // Both cameras come from member functions, so they are given as properties and not as fields.
  type.Property<&PointerEvent::PressCamera>("pressCamera").Property<&PointerEvent::EnterCamera>("enterCamera");
}

void Pointers::Describe(TypeInfo<Pointers>& type) {
  type.Method<&Pointers::All>("All")
      .Method<&Pointers::HitsAt>("HitsAt")
      .Method<&Pointers::Selected>("Selected")
      .Method<&Pointers::Select>("Select")
      .Method<&Pointers::HasFocus>("HasFocus")
      .Field<&Pointers::dragDistance>("dragDistance");
  // These are free functions and not members of Pointers. They are attached here so that scripts
  // find them under the same class.
  type.Method<&Handles>("Handles")
      .Method<&FindHandler>("FindHandler")
      // Runs a pointer event on the node as if a player had caused it, and returns whether something there handles it.
      // `event` may be left out when no handler reads it.
      .Method<&Run>("Run")
      .Defaults(nullptr);
}

void ColliderReceiver::Describe(TypeInfo<ColliderReceiver>& type) {
  type.Base<Component>();
}

void CanvasReceiver::Describe(TypeInfo<CanvasReceiver>& type) {
  // The setting belongs to each receiver, while AddHits stays out of reach for scripts.
  type.Base<Component>().Field<&CanvasReceiver::ignoresReversed>("ignoresReversed");
}

// The enums and PointerHit are added ahead of PointerEvent and Pointers, whose fields and methods
// use them.
void DescribePointer(ClassRegistry& registry) {
  registry.Add<PointerButton>();
  registry.Add<PointerKind>();
  registry.Add<PointerHit>();
  registry.Add<PointerEvent>();
  registry.Add<Pointers>();
  registry.Add<ColliderReceiver>();
  registry.Add<CanvasReceiver>();
}

}  // namespace Engine
