/*
 * Plays the particle systems and animators of an effect's object as one. UpdateBaseInfo gathers
 * them into two lists once the object is there, and Play walks these lists, called by Revive to
 * start and by Stop to end. Until the lists are filled, Play has nothing to do.
 */
#include "framework/runtime/entities/EffectEntity.h"

#include "core/device/DeviceManager.h"
#include "engine/animation/Animator.h"
#include "engine/device/ContentMistakes.h"
#include "engine/media/ParticleSystem.h"

namespace MavoGame {
namespace {

// By the nodes' own flags: an effect may be made on a bone of a unit that is not active just then.
template <class Kind>
void CollectActiveComponents(const Engine::Node& node, std::vector<Engine::Ref<Kind>>& found) {
  // The starting node is taken whatever its flag says; an inactive child is left out with
  // everything below it.
  for (Kind* component : node.GetAll<Kind>()) found.emplace_back(component);
  for (const Engine::Node* child : node.Children()) {
    if (child->IsActive()) CollectActiveComponents(*child, found);
  }
}

}  // namespace

void EffectEntity::UpdateBaseInfo(Resource& res) {
  NewEntity::UpdateBaseInfo(res);
  if (!m_object) return;
  m_listParticle.clear();
  m_listAnimation.clear();
  CollectActiveComponents(*m_object, m_listParticle);
  CollectActiveComponents(*m_object, m_listAnimation);
  // This follows the collecting, so the components under "high" are in the lists on lesser
  // devices, too.
  if (Engine::Node* high = m_object->Find("high"); high && !DeviceManager::IsHighLevel()) high->SetActive(false);
}

void EffectEntity::Revive(int32_t handleId, EntityCallback initEnd, std::shared_ptr<EntityBaseInfo> baseInfo) {
  NewEntity::Revive(handleId, std::move(initEnd), std::move(baseInfo));
  Play(true);
}

void EffectEntity::Stop() {
  NewEntity::Stop();
  Play(false);
}

void EffectEntity::Play(bool bActive) {
  constexpr bool kWithChildren = false;  // they are in the list themselves
  for (Engine::ParticleSystem* particles : m_listParticle) {
    // A component that is gone is reported with the resource's id, and the rest still play.
    if (!particles) {
      Engine::ReportMistake("特效粒子为空：" + std::to_string(m_entityInfo->m_resID));
    } else if (bActive) {
      particles->Play(kWithChildren);
    } else {
      particles->Stop(kWithChildren);
      particles->Clear(kWithChildren);
    }
  }
  // Animators are only started here; with bActive false they are left as they are.
  for (Engine::Animator* animator : m_listAnimation) {
    if (!animator) {
      Engine::ReportMistake("特效动画为空：" + std::to_string(m_entityInfo->m_resID));
    } else if (bActive) {
      animator->Play("paowuxian", 0, 0);
    }
  }
}

}  // namespace MavoGame
