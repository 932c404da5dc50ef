#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/MissingPart.h"

namespace Engine {
class KitPicture;
class ParticleSystem;
class SkeletonAnimation;
}  // namespace Engine

// Small components through which animations reach the rest of a window.

// Passes the events of the clips on its node to the scripts' one callback, with the key "<plugin>:action_anim_event"
// and the name of the animator's controller in lower case.
class MVAnimatorEvent final : public Engine::Component {
 public:
  using AnimCallback = Engine::Callback<void(std::string key, std::string name, std::string eventId, Engine::Node*)>;

  static void Describe(Engine::TypeInfo<MVAnimatorEvent>& type);

  // The function that hears of all events in the clips of script windows, called with (key, name, eventId, node). There
  // is one for all.
  static void SetAnimCallback(AnimCallback callback);
  // Sends an event as if a clip had reached it.
  void TriggerEvent(const std::string& event_id);

 private:
  Widgets::MissingPart m_missing;
};

// Sends the events in the clips of native windows: the key is broadcast with "event_name" and "event_id".
class MVCSharpAnimatorEvent final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVCSharpAnimatorEvent>& type);

  // Sends an event as if a clip had reached it.
  void TriggerEvent(const std::string& event_id);

 private:
  Widgets::MissingPart m_missing;
};

// Keeps the skeleton on its node in step with the loop of a particle system, by moving it forward only.
class SkeletonSyncWithParticle final : public Engine::Component {
 public:
  static constexpr int32_t SKIP_FRAME_WHEN_SYNC = 3;

  static void Describe(Engine::TypeInfo<SkeletonSyncWithParticle>& type);

  // The effect whose loop the skeleton follows.
  Engine::Ref<Engine::ParticleSystem> particle;
  float offset = 0;  // seconds that the skeleton is ahead; not below 0

  void OnStart() override;
  void OnFrame() override;

 private:
  Engine::Ref<Engine::SkeletonAnimation> m_skeletonAnimation;
  float m_particleDelay = 0;
  int32_t m_skipFrameCount = 0;
};

// Spins its node about its own axes.
class RotationController final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RotationController>& type);

  float speedX = 20, speedY = 30, speedZ = 40;  // degrees per second

  void OnFrame() override;
};

// A field that clips can key, copied to the fill of the older kit's sprite or texture on its node.
class AnimatedFillAmount final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<AnimatedFillAmount>& type);

  // How much of the picture is shown, from 0 to 1.
  float fillAmount = 1;

  void OnEnabled() override;
  void OnLateFrame() override;

 private:
  Engine::Ref<Engine::KitPicture> m_basicSprite;
  Widgets::MissingPart m_missing;
};
