/*
 * Describes the pointer widgets to the engine's type system and adds them to the class registry.
 * Each Describe names the base first and then the fields, states and methods, and
 * DescribeWidgetPointer adds the classes. The widget headers shown to other code need only the
 * forward declaration of TypeInfo, while the full field and engine headers are included here.
 */
#include "ui/widgets/module.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "ui/widgets/pointer/EventAreas.h"
#include "ui/widgets/pointer/MVUIButtonScale.h"
#include "ui/widgets/pointer/MVUIController.h"
#include "ui/widgets/pointer/MVUIEffect.h"
#include "ui/widgets/pointer/MVUIEvent.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

// OnPointerDown is bound to the private PointerDown, which begins a hold without a finger, so
// IsHeld stays true for it whatever the real fingers do. onRelease is not listed, unlike the
// node's other callbacks.
void MVUIEvent::Describe(TypeInfo<MVUIEvent>& type) {
  using E = MVUIEvent;
  type.Base<Component>();
  DescribeFields<&E::m_bIgnoreClickIfDrag, &E::m_ignoreClickDistance, &E::clickDelay, &E::clickSound,
                 &E::timePressDuration, &E::compatibleScrollParent>(type);
  // These two members are also listed above under their C++ names, so a rename there leaves the
  // shorter names as they are.
  type.State<&E::m_bIgnoreClickIfDrag>("ignoreClickIfDrag")
      .State<&E::m_ignoreClickDistance>("ignoreClickDistance")
      .State<&E::onClick>("onClick")
      .State<&E::onDown>("onDown")
      .State<&E::onUp>("onUp")
      .State<&E::onDrag>("onDrag")
      .State<&E::param>("param");
  type.Method<&E::Bind>("Bind")
      .Method<&E::SetClickCallback>("SetClickCallback")
      .Method<&E::SetPressCallback>("SetPressCallback");
  // The event that scripts may pass is not read.
  type.Method<&E::PointerDown>("OnPointerDown")
      .Method<&E::PointerUp>("OnPointerUp")
      .Method<&E::PointerClick>("OnPointerClick");
  type.Method<&E::OnClick>("OnClick").Hidden().Method<&E::OnPress>("OnPress").Hidden();
}

void MVUIButtonScale::Describe(TypeInfo<MVUIButtonScale>& type) {
  using B = MVUIButtonScale;
  type.Base<Component>();
  DescribeFields<&B::target, &B::enableScale, &B::enableGrey, &B::scaleDuration, &B::grayDuration, &B::tweenScaleRate,
                 &B::rawColor, &B::hoverColor, &B::pressedColor>(type);
}

// The path has to be filled before the component is enabled, as OnEnabled queues the load only
// when it finds one.
void MVUIController::Describe(TypeInfo<MVUIController>& type) {
  type.Base<Component>();
  DescribeFields<&MVUIController::m_controller_path, &MVUIController::controller>(type);
}

// Path and name are separate fields and must agree, for example "ui/glow" and "glow": OnLoaded
// drops a template whose root has another name than m_effect_name.
void MVUIEffect::Describe(TypeInfo<MVUIEffect>& type) {
  using E = MVUIEffect;
  type.Base<Component>();
  DescribeFields<&E::m_effect_path, &E::m_effect_name, &E::m_order, &E::effect, &E::asyncLoad, &E::renderAsUI>(type);
}

// The one class here that is based on Graphic; the others are based on Component.
void MVUIEmptyButton::Describe(TypeInfo<MVUIEmptyButton>& type) {
  type.Base<Graphic>();
}

void IrregularButton::Describe(TypeInfo<IrregularButton>& type) {
  type.Base<Component>();
}

void PolygonEventArea::Describe(TypeInfo<PolygonEventArea>& type) {
  type.Base<Component>().Field<&PolygonEventArea::polygonArea>("polygonArea");
}

void CircleEventArea::Describe(TypeInfo<CircleEventArea>& type) {
  // The method is registered under a name of its own, which has to stay when AcceptsHit is renamed
  // in C++.
  type.Base<Component>().Method<&CircleEventArea::AcceptsHit>("IsRaycastLocationValid");
  DescribeFields<&CircleEventArea::radius, &CircleEventArea::innerRadius>(type);
}

void RectMask2DEventProxy::Describe(TypeInfo<RectMask2DEventProxy>& type) {
  type.Base<Component>().Field<&RectMask2DEventProxy::mask>("mask");
}

void UIDragListener::Describe(TypeInfo<UIDragListener>& type) {
  type.Base<Component>();
}

// A new widget needs its Describe and a line here; each class described above has one.
void DescribeWidgetPointer(Engine::ClassRegistry& registry) {
  registry.Add<MVUIEvent>();
  registry.Add<MVUIButtonScale>();
  registry.Add<MVUIController>();
  registry.Add<MVUIEffect>();
  registry.Add<MVUIEmptyButton>();
  registry.Add<IrregularButton>();
  registry.Add<PolygonEventArea>();
  registry.Add<CircleEventArea>();
  registry.Add<RectMask2DEventProxy>();
  registry.Add<UIDragListener>();
}
