#include "engine/pointer/module.h"

#include "engine/pointer/PointerKind.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/Receivers.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// Scripts may leave out what happened when nobody asks.
bool Run(Node* node, PointerKind kind, PointerEvent* event) {
  PointerEvent nothing;
  return RunEvent(node, kind, event ? *event : nothing);
}

}  // namespace

void PointerHit::Describe(TypeInfo<PointerHit>& type) {
  type.Field<&PointerHit::node>("node")
      .Field<&PointerHit::camera>("camera")
      .Field<&PointerHit::screenPosition>("screenPosition")
      .Field<&PointerHit::worldPosition>("worldPosition")
      .Field<&PointerHit::worldNormal>("worldNormal")
      .Field<&PointerHit::distance>("distance")
      .Field<&PointerHit::sortingLayer>("sortingLayer")
      .Field<&PointerHit::sortingOrder>("sortingOrder");
}

void PointerEvent::Describe(TypeInfo<PointerEvent>& type) {
  type.Constructor<>()
      .Field<&PointerEvent::pointerId>("pointerId")
      .Field<&PointerEvent::button>("button")
      .Field<&PointerEvent::position>("position")
      .Field<&PointerEvent::pressPosition>("pressPosition")
      .Field<&PointerEvent::delta>("delta")
      .Field<&PointerEvent::scroll>("scroll")
      .Field<&PointerEvent::isDragging>("isDragging")
      .Field<&PointerEvent::dragsAtOnce>("dragsAtOnce");
  type.Field<&PointerEvent::entered>("entered")
      .Field<&PointerEvent::pressed>("pressed")
      .Field<&PointerEvent::clicked>("clicked")
      .Field<&PointerEvent::dragged>("dragged")
      .Field<&PointerEvent::hovered>("hovered")
      .Field<&PointerEvent::hit>("hit")
      .Field<&PointerEvent::pressHit>("pressHit")
      .Property<&PointerEvent::PressCamera>("pressCamera")
      .Property<&PointerEvent::EnterCamera>("enterCamera");
}

void Pointers::Describe(TypeInfo<Pointers>& type) {
  type.Method<&Pointers::All>("All")
      .Method<&Pointers::HitsAt>("HitsAt")
      .Method<&Pointers::Selected>("Selected")
      .Method<&Pointers::Select>("Select")
      .Method<&Pointers::HasFocus>("HasFocus")
      .Field<&Pointers::dragDistance>("dragDistance");
  type.Method<&Handles>("Handles").Method<&FindHandler>("FindHandler").Method<&Run>("Run").Defaults(nullptr);
}

void ColliderReceiver::Describe(TypeInfo<ColliderReceiver>& type) {
  type.Base<Component>();
}

void CanvasReceiver::Describe(TypeInfo<CanvasReceiver>& type) {
  type.Base<Component>().Field<&CanvasReceiver::ignoresReversed>("ignoresReversed");
}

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
