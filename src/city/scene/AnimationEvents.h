#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Components whose methods the clips of the city's scene call as events. They tell the scripts' plugin "MainCity".

// Tells the scripts' plugin "MainCity" of the events in a clip of the city's scene.
class MainSceneAnimationEvent final : public Engine::Component {
 public:
  using Action = Engine::Callback<void(std::string, std::string, std::string)>;

  static inline Action AnimAction;  // only kept for the scripts
  static void SetAnimCallback(Action callback) { AnimAction = std::move(callback); }

  void TriggerEvent(std::string_view eventId) const;

  static void Describe(Engine::TypeInfo<MainSceneAnimationEvent>& type);
};

// Tells the scripts' plugin "MainCity" where the animations of the city's scene have ended.
class MainCityAnimatorCtl final : public Engine::Component {
 public:
  // Tells the scripts that the camera has gone away from the city.
  void NearToFarOver() const;
  // Tells the scripts that the camera has come near the city.
  void FarToNearOver() const;
  // Tells the scripts that the change to another age has been shown.
  void TimeAgeOVer() const;
  // Destroys the animator on its node.
  void DestroyAnimator() const;

  static void Describe(Engine::TypeInfo<MainCityAnimatorCtl>& type);
};
