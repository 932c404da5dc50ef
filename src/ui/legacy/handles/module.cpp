/*
 * Describes the handle components to the type system and adds them to the registry. The names
 * given here are what events, scripts and stored fields go by, so a string has to stay even when
 * its C++ member is renamed. Events of the older kit arrive through the hidden entries, canvas
 * events through the pointer handler methods.
 */
#include "ui/legacy/module.h"

#include "engine/physics/Collider.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/values/Fields.h"
#include "ui/legacy/handles/ActionHandles.h"
#include "ui/legacy/handles/AreaHandles.h"
#include "ui/legacy/handles/ButtonAnimator.h"
#include "ui/legacy/handles/PointerHandles.h"
#include "ui/legacy/handles/RewardForm.h"
#include "ui/root/TouchCamera.h"

using Engine::Component;
using Engine::DescribeFields;
using Engine::Node;
using Engine::TypeInfo;

// The older kit sends its events by method name, so those methods are described, and hidden from scripts.

void OnClickHandle::Describe(TypeInfo<OnClickHandle>& type) {
  using H = OnClickHandle;
  DescribeFields<&H::trigger, &H::delay, &H::style>(type);
  type.Base<Component>()
      .Method<&H::SetClickCallback>("SetClickCallback")
      .Method<&H::SetClickPreAction>("SetClickPreAction");
  // OnClickPolyHandle sends "OnClick" and "OnPress" to a polygon's parent by these very names.
  // With another string here, its messages would no longer find this handle.
  type.Method<&H::OnClick>("OnClick").Hidden();
  type.Method<&H::OnPress>("OnPress").Hidden();
}

void OnPressHandle::Describe(TypeInfo<OnPressHandle>& type) {
  type.Base<Component>().Method<&OnPressHandle::SetPressCallback>("SetPressCallback");
  type.Method<&OnPressHandle::OnPress>("OnPress").Hidden();
}

void MVUIOnPressHandle::Describe(TypeInfo<MVUIOnPressHandle>& type) {
  using H = MVUIOnPressHandle;
  // The canvas calls the pointer methods through their handler interfaces, so they aren't there
  // for sending by name and needn't be hidden.
  type.Base<Component>()
      .Method<&H::SetPressCallback>("SetPressCallback")
      .Method<&H::OnPointerDown>("OnPointerDown")
      .Method<&H::OnPointerUp>("OnPointerUp");
}

void OnDragHandle::Describe(TypeInfo<OnDragHandle>& type) {
  type.Base<Component>().Method<&OnDragHandle::SetDragCallback>("SetDragCallback");
  type.Method<&OnDragHandle::OnDrag>("OnDrag").Hidden();
}

void OnUIEventHandle::Describe(TypeInfo<OnUIEventHandle>& type) {
  using H = OnUIEventHandle;
  // The callbacks are described as state and not as fields, unlike eventThrough, which is a plain
  // setting.
  type.Base<Component>()
      .Field<&H::eventThrough>("eventThrough")
      .State<&H::onClick>("onClick")
      .State<&H::onPress>("onPress")
      .State<&H::onScroll>("onScroll")
      .State<&H::onDragStart>("onDragStart")
      .State<&H::onDrag>("onDrag")
      .State<&H::onDragOver>("onDragOver")
      .State<&H::onDragOut>("onDragOut")
      .State<&H::onDragEnd>("onDragEnd")
      .Method<&H::OpenEventThrough>("OpenEventThrough")
      .Method<&H::CloseEventThrough>("CloseEventThrough")
      .Method<&H::OnPointerDown>("OnPointerDown")
      .Method<&H::OnPointerUp>("OnPointerUp")
      .Method<&H::OnPointerClick>("OnPointerClick")
      .Method<&H::OnBeginDrag>("OnBeginDrag")
      .Method<&H::OnDrag>("OnDrag")
      .Method<&H::OnEndDrag>("OnEndDrag");
  // From here on, the older kit's events go straight to the callbacks. They use neither
  // _isDragging nor PassThrough, so the click is not held back after a drag here, and eventThrough
  // has no effect on them.
  type.Extension<[](H& h) { h.onClick(&h.GetNode()); }>("OnClick").Hidden();
  type.Extension<[](H& h, bool isPressed) { h.onPress(&h.GetNode(), isPressed); }>("OnPress").Hidden();
  // The wheel and the two entries for a dragged second node are the only places that call
  // onScroll, onDragOver and onDragOut.
  type.Extension<[](H& h, float notches) { h.onScroll(&h.GetNode(), notches); }>("OnWheel").Hidden();
  type.Extension<[](H& h) { h.onDragStart(&h.GetNode()); }>("OnDragBegun").Hidden();
  // The name "OnDrag" is taken twice: by the method above, which takes a pointer event, and by
  // this entry, which takes the bare movement.
  type.Extension<[](H& h, Engine::Vector2 delta) { h.onDrag(&h.GetNode(), delta); }>("OnDrag").Hidden();
  type.Extension<[](H& h, Node* other) { h.onDragOver(&h.GetNode(), other); }>("OnDraggedOver").Hidden();
  type.Extension<[](H& h, Node* other) { h.onDragOut(&h.GetNode(), other); }>("OnDraggedAway").Hidden();
  type.Extension<[](H& h) { h.onDragEnd(&h.GetNode()); }>("OnDragFinished").Hidden();
}

void MVUIPassScrollEvent::Describe(TypeInfo<MVUIPassScrollEvent>& type) {
  type.Base<Component>().Field<&MVUIPassScrollEvent::scrollObject>("scrollObject");
}

void OnClickPolyHandle::Describe(TypeInfo<OnClickPolyHandle>& type) {
  // OnCreated pairs these polygons with icons, so they have to be filled in by then for the icons
  // to react.
  type.Base<Component>().Field<&OnClickPolyHandle::pc2ds>("pc2ds");
  type.Method<&OnClickPolyHandle::OnClick>("OnClick").Hidden();
  type.Method<&OnClickPolyHandle::OnPress>("OnPress").Hidden();
}

void OnSceneEventHandle::Describe(TypeInfo<OnSceneEventHandle>& type) {
  // OnCreated sets this to the camera on the same node, whatever was in it before.
  type.Base<Component>().Field<&OnSceneEventHandle::SceneCamera>("SceneCamera");
  type.Method<&OnSceneEventHandle::OnClick>("OnClick").Hidden();
  type.Method<&OnSceneEventHandle::OnPress>("OnPress").Hidden();
}

void ButtonAnimator::Describe(TypeInfo<ButtonAnimator>& type) {
  type.Base<Component>().Method<&ButtonAnimator::OnPress>("OnPress").Hidden();
}

void RewardForm::Describe(TypeInfo<RewardForm>& type) {
  type.Base<Component>().Field<&RewardForm::m_reward>("m_reward");
}

void DescribeLegacyHandles(Engine::ClassRegistry& registry) {
  registry.Add<OnClickHandle>();
  // The enum needs an entry of its own, because the field "trigger" has this type.
  registry.Add<OnClickHandle::Trigger>();
  registry.Add<OnPressHandle>();
  registry.Add<MVUIOnPressHandle>();
  registry.Add<OnDragHandle>();
  registry.Add<OnUIEventHandle>();
  registry.Add<MVUIPassScrollEvent>();
  registry.Add<OnClickPolyHandle>();
  registry.Add<OnSceneEventHandle>();
  registry.Add<ButtonAnimator>();
  registry.Add<RewardForm>();
}
