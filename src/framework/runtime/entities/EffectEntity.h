#pragma once

#include "framework/runtime/entities/NewEntity.h"

namespace Engine {
class Animator;
class ParticleSystem;
}  // namespace Engine

namespace MavoGame {

// A particle effect. It stops in the pool and starts again when it is revived. Its child "high" is for the best
// devices.
class EffectEntity : public NewEntity {
 public:
  using NewEntity::NewEntity;
  void Revive(int32_t handleId, EntityCallback initEnd, std::shared_ptr<EntityBaseInfo> baseInfo) override;
  void UpdateBaseInfo(Resource& res) override;
  void Stop() override;

  void Play(bool bActive);

  static void Describe(Engine::TypeInfo<EffectEntity>& type);

 private:
  std::vector<Engine::Ref<Engine::ParticleSystem>> m_listParticle;
  std::vector<Engine::Ref<Engine::Animator>> m_listAnimation;
};

}  // namespace MavoGame
