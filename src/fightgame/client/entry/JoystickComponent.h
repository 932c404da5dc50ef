#pragma once

#include "engine/phone/Joystick.h"

namespace MavoGame {

// The on-screen joystick of the battle panel: switches the engine's joystick on and off, confines it to an area and
// fades its pictures.
class JoystickComponent final : public Engine::Component {
 public:
  // Has no effect.
  void Init();
  // Shows the joystick. `JoystickExecuted` is called after ActiveJoystick.
  void ShowJoystick();
  // Hides the joystick, which then takes no touches.
  void HideJoystick();
  // Confines the joystick to `Mask1`, and calls `JoystickExecuted` each frame while it is held, at last with (0, 0).
  void ActiveJoystick();
  // Ends what ActiveJoystick has begun, without a last (0, 0). One that is shown still follows the finger.
  void DisActiveJoystick();
  // Calls `JoystickExecuted` each frame while the joystick is held, at last with (0, 0).
  void BindJoystickExecuted();
  // Ends the calls of `JoystickExecuted`, without a last (0, 0).
  void UnBindJoystickExecuted();
  // From 0 to 1.
  void SetJoystickAlpha(float alpha);
  // Fades the joystick to that alpha within so many seconds.
  void FadeJoystick(float endAlpha, float dur);

  static void Describe(Engine::TypeInfo<JoystickComponent>& type);

  Engine::Ref<Engine::Joystick> JoystickScript;
  Engine::Ref<Engine::PolygonCollider> Mask1;  // where its gestures may begin
  std::shared_ptr<Engine::TapGesture> tapGesture;
  Engine::Callback<void(Engine::Vector2)> JoystickExecuted;

 private:
  void AtDestruction() override;
};

}  // namespace MavoGame
