#pragma once

#include <cstdint>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

namespace MavoGame {

// Turns the pointer events of its node into callbacks that get the node.
class UIEventListener final : public Engine::Component,
                              public Engine::PointerClickHandler,
                              public Engine::PointerDownHandler,
                              public Engine::PointerUpHandler,
                              public Engine::PointerEnterHandler,
                              public Engine::PointerExitHandler {
 public:
  static UIEventListener* Get(Engine::Node& go);  // added when missing

  // Calls `onClick`, as a click does.
  void OnGuideClick() { onClick(&GetNode()); }
  // Switches the listener on or off.
  void SetButton(bool bActive) { SetEnabled(bActive); }

  void OnPointerClick(Engine::PointerEvent&) override { onClick(&GetNode()); }
  void OnPointerDown(Engine::PointerEvent&) override { onPress(&GetNode(), true); }
  void OnPointerUp(Engine::PointerEvent&) override { onPress(&GetNode(), false); }
  void OnPointerEnter(Engine::PointerEvent&) override { onHover(&GetNode(), true); }
  void OnPointerExit(Engine::PointerEvent&) override { onHover(&GetNode(), false); }

  static void Describe(Engine::TypeInfo<UIEventListener>& type);

  Engine::Callback<void(Engine::Node*)> onClick;
  Engine::Callback<void(Engine::Node*, bool)> onHover, onPress;

  // For the owner; the listener doesn't use them.
  Engine::Callback<void(Engine::Node*)> onDoubleClick;
  int32_t index = 0;
  Engine::Value parameter, parameter1, parameter2, parameter3;
  bool bGuideEvent = false;
  int32_t nextGuideID = 0;
};

}  // namespace MavoGame
