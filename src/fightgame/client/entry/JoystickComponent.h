#pragma once

#include "engine/phone/Joystick.h"

namespace MavoGame {

// The on-screen joystick of the battle panel: switches the engine's joystick on and off, confines it to an area and
// fades its pictures.
class JoystickComponent final : public Engine::Component {
 public:
  void Init();
  void ShowJoystick();
  void HideJoystick();
  void ActiveJoystick();
  void DisActiveJoystick();
  void BindJoystickExecuted();
  void UnBindJoystickExecuted();
  void SetJoystickAlpha(float alpha);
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
