#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Animator;
}

// The state that a screen's animator plays before the screen goes.
class CloseAnimation final : public Engine::Component {
 public:
  Engine::Ref<Engine::Animator> Animator;
  std::string StateName;

  // Calls back when the state has played, also on a hidden screen, unless the screen is destroyed before. False when
  // there is no such state.
  bool Play(Engine::Callback<void()> callback);

  static void Describe(Engine::TypeInfo<CloseAnimation>& type);

 private:
  Engine::Routine DelayRunEffectCallback(Engine::Ref<Engine::Animator> animator, Engine::Callback<void()> callback);
};
