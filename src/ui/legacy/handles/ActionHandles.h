#pragma once

#include <cstdint>
#include <string>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// The handles of the older kit's screens, which turn what happens to their node into an action of the plugin around it
// (FindEventRoute). A window that scripts run gets it through the class-wide callback, with the key stripped of its
// brackets; any other gets a message on the bus, with the values of its forms.

// "action_" and the node's name. Scenes count as run by scripts.
class OnClickHandle final : public Engine::Component {
 public:
  // Only OnClick, OnPress and OnRelease ever fire.
  enum class Trigger : int32_t { OnClick, OnMouseOver, OnMouseOut, OnPress, OnRelease, OnDoubleClick };
  using ClickCallback = Engine::Callback<void(std::string key, Engine::Node*, float delay, std::string style)>;

  static void Describe(Engine::TypeInfo<OnClickHandle>& type);
  static void SetClickCallback(ClickCallback callback);

  Trigger trigger = Trigger::OnClick;
  float delay = 0;  // this and the style only go to the scripts' callback
  std::string style;

  void SetClickPreAction(Engine::Callback<void()> action) { ClickPreAction = std::move(action); }

  void OnClick() { FireOn(Trigger::OnClick); }
  void OnPress(bool isPressed) { FireOn(isPressed ? Trigger::OnPress : Trigger::OnRelease); }

 private:
  void FireOn(Trigger event);

  Engine::Callback<void()> ClickPreAction;
};

// "action_press_" and the node's name, at the press and at the release. Only scripts are told which of the two it is.
class OnPressHandle final : public Engine::Component {
 public:
  using PressAction = Engine::Callback<void(std::string key, Engine::Node*, bool isPressed)>;

  static void Describe(Engine::TypeInfo<OnPressHandle>& type);
  static void SetPressCallback(PressAction callback);

  void OnPress(bool isPressed);
};

// Does on a canvas what OnPressHandle does, with a callback of its own.
class MVUIOnPressHandle final : public Engine::Component,
                                public Engine::PointerDownHandler,
                                public Engine::PointerUpHandler {
 public:
  static void Describe(Engine::TypeInfo<MVUIOnPressHandle>& type);
  static void SetPressCallback(OnPressHandle::PressAction callback);

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
};

// "action_drag_" and the node's name. It goes both ways, in every window: first to the bus, then to the callback.
class OnDragHandle final : public Engine::Component {
 public:
  using DragAction = Engine::Callback<void(std::string key, Engine::Node*, Engine::Vector2 delta)>;

  static void Describe(Engine::TypeInfo<OnDragHandle>& type);
  static void SetDragCallback(DragAction callback);

  void OnDrag(Engine::Vector2 delta);
};
