#pragma once

#include <utility>

#include "engine/pointer/PointerHandlers.h"
#include "engine/pointer/PointerKind.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// A button of a pop-up. It may also pass its press, release and tap on to what lies behind the pop-up, so that a guide
// can cover the screen and still let the player tap the thing that it points at.
class UIClickListner final : public Engine::Component,
                             public Engine::PointerClickHandler,
                             public Engine::PointerDownHandler,
                             public Engine::PointerUpHandler {
 public:
  bool PassEventDown = false;

  void SetCallBack(Engine::Callback<void()> callback) { successCb = std::move(callback); }
  void SetRoot(Engine::Node* popUp);

  void OnPointerClick(Engine::PointerEvent& event) override;
  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  // To the first hit behind this node that is no part of the pop-up, or to the nearest node above that hit that handles
  // the event. Without a root nothing is passed on.
  void PassEvent(Engine::PointerEvent& event, Engine::PointerKind kind);

  // A node counts as its own child.
  static bool CheckIsChild(const Engine::Node* child, const Engine::Node* parent);

  static void Describe(Engine::TypeInfo<UIClickListner>& type);

 private:
  Engine::Node* NodeBehind(Engine::Vector2 screenPoint) const;
  static void Pass(Engine::Node* node, Engine::PointerEvent& event, Engine::PointerKind kind);

  Engine::Callback<void()> successCb;
  Engine::Ref<Engine::Node> root;
};
