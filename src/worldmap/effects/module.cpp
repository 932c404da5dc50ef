#include "worldmap/module.h"

#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"
#include "worldmap/effects/ParticleSystemUnscaledTime.h"

void ParticleSystemUnscaledTime::Describe(Engine::TypeInfo<ParticleSystemUnscaledTime>& type) {
  using Self = ParticleSystemUnscaledTime;
  type.Base<Engine::Component>()
      .Field<&Self::m_speed>("m_speed")
      .Field<&Self::m_use_unscaled_time>("m_use_unscaled_time")
      .Property<&Self::Speed, &Self::SetSpeed>("Speed")
      .Property<&Self::UseUnscaledTime, &Self::SetUseUnscaledTime>("UseUnscaledTime")
      .Method<&Self::Reset>("Reset")
      .Method<&Self::Refresh>("Refresh")
      .Method<&Self::OnNcAttachPrefabCreateGameObject>("OnNcAttachPrefabCreateGameObject");
}

void DescribeWorldEffects(Engine::ClassRegistry& registry) {
  registry.Add<ParticleSystemUnscaledTime>();
}
