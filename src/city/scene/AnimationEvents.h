#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Components whose methods the clips of the city's scene call as events. They tell the scripts' plugin "MainCity".

class MainSceneAnimationEvent final : public Engine::Component {
 public:
  using Action = Engine::Callback<void(std::string, std::string, std::string)>;

  static inline Action AnimAction;  // only kept for the scripts
  static void SetAnimCallback(Action callback) { AnimAction = std::move(callback); }

  void TriggerEvent(std::string_view eventId) const;

  static void Describe(Engine::TypeInfo<MainSceneAnimationEvent>& type);
};

class MainCityAnimatorCtl final : public Engine::Component {
 public:
  void NearToFarOver() const;
  void FarToNearOver() const;
  void TimeAgeOVer() const;
  void DestroyAnimator() const;

  static void Describe(Engine::TypeInfo<MainCityAnimatorCtl>& type);
};
