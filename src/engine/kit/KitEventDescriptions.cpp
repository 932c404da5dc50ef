/*
 * Registers the kit's event, spring and dragging types with the engine's type descriptions. A type
 * with a base names it first and then lists only what it adds. Where a member's name is given as a
 * string, it is independent of the C++ one, such as "pressed" for m_pressed: renaming the member
 * does not change it, but editing the string does.
 */
#include "engine/device/Input.h"
#include "engine/kit/KitDragRelay.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitEvents.h"
#include "engine/kit/KitPointers.h"
#include "engine/kit/KitSpring.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {

void KitListeners::Describe(TypeInfo<KitListeners>& type) {
  // The strings are the names of the listener lists, not the method names such as "OnClickedTwice"
  // by which components answer the same events.
  type.State<&KitListeners::click>("click")
      .State<&KitListeners::doubleClick>("doubleClick")
      .State<&KitListeners::press>("press")
      .State<&KitListeners::hover>("hover")
      .State<&KitListeners::select>("select")
      .State<&KitListeners::tooltip>("tooltip")
      .State<&KitListeners::scroll>("scroll")
      .State<&KitListeners::key>("key");
  type.State<&KitListeners::drag>("drag")
      .State<&KitListeners::dragStart>("dragStart")
      .State<&KitListeners::dragEnd>("dragEnd")
      .State<&KitListeners::dragOver>("dragOver")
      .State<&KitListeners::dragOut>("dragOut")
      .State<&KitListeners::drop>("drop");
}

void KitEvents::Describe(TypeInfo<KitEvents>& type) {
  // MouseMoved is not described, yet ClearGlobal empties its listeners as well.
  type.Method<&KitEvents::Global>("Global").Method<&KitEvents::ClearGlobal>("ClearGlobal");
}

void KitEventRelay::Describe(TypeInfo<KitEventRelay>& type) {
  // KitEvents::Send asks the node for a single relay, so the listeners of a second one would not
  // be heard.
  type.Base<Component>().State<&KitEventRelay::listeners>("listeners").Method<&KitEventRelay::Of>("Of").OnePerNode();
}

void KitEventCamera::Describe(TypeInfo<KitEventCamera>& type) {
  // LastWorldPosition, SortByDepth and ForLayer are static, so they speak for all event cameras
  // and not for one.
  type.Base<Component>()
      .Field<&KitEventCamera::eventMask>("eventMask")
      .Property<&KitEventCamera::LastWorldPosition>("lastWorldPosition")
      .Method<&KitEventCamera::SortByDepth>("SortByDepth")
      .Method<&KitEventCamera::ForLayer>("ForLayer")
      .OnePerNode();
}

void KitPointers::Describe(TypeInfo<KitPointers>& type) {
  type.Property<&KitPointers::Hovered>("hovered")
      .Property<&KitPointers::Selected, &KitPointers::Select>("selected")
      .Field<&KitPointers::logsClicks>("logsClicks");
}

void KitSpring::Describe(TypeInfo<KitSpring>& type) {
  type.Base<Component>();
  DescribeFields<&KitSpring::target, &KitSpring::strength, &KitSpring::ignoresTimeScale>(type);
  type.State<&KitSpring::onFinished>("onFinished").OnePerNode();
}
void KitSpringPosition::Describe(TypeInfo<KitSpringPosition>& type) {
  type.Base<KitSpring>().Field<&KitSpringPosition::isWorld>("isWorld");
  // A default argument is not part of a function's pointer, so the usual strength has to be given
  // here.
  type.Method<&KitSpringPosition::Begin>("Begin").Defaults(kUsualStrength);
}
void KitSpringPanel::Describe(TypeInfo<KitSpringPanel>& type) {
  type.Base<KitSpring>().Method<&KitSpringPanel::Begin>("Begin").Defaults(kUsualStrength);
}

void KitDraggable::Describe(TypeInfo<KitDraggable>& type) {
  // IsDragging is not described: it is true when isPressing and hasDragStarted both are.
  // ConstrainToBounds is virtual, so a call through this base reaches the derived type's own.
  type.Base<Component>()
      .Field<&KitDraggable::effect>("effect")
      .Property<&KitDraggable::IsPressing>("isPressing")
      .Property<&KitDraggable::HasDragStarted>("hasDragStarted")
      .State<&KitDraggable::m_pressed>("pressed")
      .State<&KitDraggable::m_dragged>("dragged")
      .Method<&KitDraggable::ConstrainToBounds>("ConstrainToBounds");
  // These names equal the methods of kPress, kDrag and kScroll in KitEvents, by which a draggable
  // hears the events sent to its node. A new name here or there has to be changed in both.
  type.Method<&KitDraggable::OnPress>("OnPress")
      .Method<&KitDraggable::OnDrag>("OnDrag")
      .Method<&KitDraggable::OnWheel>("OnWheel")
      .OnePerNode();
}
void KitDraggableCamera::Describe(TypeInfo<KitDraggableCamera>& type) {
  // boundsRoot is the private member itself. SetBoundsRoot does no more than assign it, so both
  // ways have the same effect.
  type.Base<KitDraggable>()
      .Field<&KitDraggableCamera::m_boundsRoot>("boundsRoot")
      .Field<&KitDraggableCamera::scale>("scale")
      .Property<&KitDraggableCamera::CameraOffset>("cameraOffset");
}
void KitScrollView::Describe(TypeInfo<KitScrollView>& type) {
  type.Base<KitDraggable>();
  DescribeFields<&KitScrollView::movement, &KitScrollView::customMovement, &KitScrollView::contentPivot>(type);
  type.Method<&KitScrollView::ResetPosition>("ResetPosition")
      .Method<&KitScrollView::MoveAbsolute>("MoveAbsolute")
      .Method<&KitScrollView::MoveRelative>("MoveRelative");
}

void KitDragRelay::Describe(TypeInfo<KitDragRelay>& type) {
  // The same three names as in KitDraggable, so a relay answers the same events on its own node.
  type.Base<Component>()
      .Method<&KitDragRelay::OnPress>("OnPress")
      .Method<&KitDragRelay::OnDrag>("OnDrag")
      .Method<&KitDragRelay::OnWheel>("OnWheel");
}
void KitCameraDragRelay::Describe(TypeInfo<KitCameraDragRelay>& type) {
  type.Base<KitDragRelay>().Field<&KitCameraDragRelay::target>("target");
}
void KitScrollDragRelay::Describe(TypeInfo<KitScrollDragRelay>& type) {
  type.Base<KitDragRelay>().Field<&KitScrollDragRelay::target>("target");
}

}  // namespace Engine
