#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Animator;
}

// Lets a button of the older kit bounce when it is pressed. The animation plays on an empty child, whose scale the
// button copies, so that the button needs no animator of its own. It removes itself from a node without an
// OnClickHandle.
class ButtonAnimator final : public Engine::Component {
 public:
  static constexpr const char* ANIMATOR_PATH = "prefab/ui/button_animator";
  static constexpr const char* BUTTON_ON_STATE_NAME = "button_animation_on";
  static constexpr const char* BUTTON_IDLE_STATE_NAME = "idle";  // the template's first state

  static void Describe(Engine::TypeInfo<ButtonAnimator>& type);

  void OnPress(bool isPressed);

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  void GiveUp(std::string_view missing);

  Engine::Ref<Engine::Animator> m_animator;
};
