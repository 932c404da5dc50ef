#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Animator;
}

namespace DevTools {

// For components that move the character of a PlayerController on the same node.
class CharacterInput {
 public:
  virtual void SetAxes(float forward, float right) = 0;  // each from -1 to 1, in every frame

 protected:
  ~CharacterInput() = default;
};

}  // namespace DevTools

// Drives a character by W, A, S and D or by a joystick; F makes it pick something up, during which it stands still. The
// axes go to the enabled CharacterInput components of its node. The program has none, so only the animation follows.
class PlayerController final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<PlayerController>& type);
  static PlayerController* GetInstance() { return instance; }

  Engine::Vector2 xFactor, yFactor;  // the factors at -1 and at 1
  float moveTranlateTime = 2;        // how fast an axis follows its key, per second
  // How fast an axis returns to 0, per second.
  float moveEndTranslateTime = 10;

  void HandleInput(float x, float y, bool isEnd);  // of a joystick, which wins over the keys until its end
  void OnPickUpEnd() { isPlayPickUp = false; }     // the animation's event
  float GetFactorX(float percent) const;
  float GetFactorY(float percent) const;

  void OnCreated() override { instance = this; }
  void OnStart() override;
  void OnFrame() override;

 private:
  float FollowKeys(float value, char firstKey, float firstEnd, char secondKey) const;
  void Drive(Engine::Vector2 axes);

  static inline Engine::Ref<PlayerController> instance;

  Engine::Ref<Engine::Animator> animator;
  float horizonValue = 0, verticalValue = 0;
  bool isPlayPickUp = false;
  Engine::Vector2 JoyStickInput;
  bool hasInput = false;
};
