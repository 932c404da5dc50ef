#pragma once

#include <functional>
#include <vector>

#include "cardbattle/view/OwnedTweens.h"
#include "engine/motion/Tweens.h"
#include "framework/runtime/entities/NewEntity.h"

namespace Engine {
class ParticleSystem;
}

// An effect of the card battle. It can be placed, parented and moved before its object has loaded. Its handle is not
// one of the entity manager's: it is the reuse id of RpgBattleEffectPool.
class CardBattleEntity final : public MavoGame::NewEntity {
 public:
  using LoadCallback = std::function<void(CardBattleEntity&)>;
  using Done = Engine::Callback<void()>;
  using NewEntity::NewEntity;

  // Runs once the object is there, at once if it is, and only while there is a battle.
  void AddLoadCallBack(LoadCallback call_back);
  void AddToPool();          // hidden, without tweens and callbacks
  bool IsDestroyed() const;  // by Destroy, or because its object died with a parent

  const std::vector<Engine::Ref<Engine::ParticleSystem>>& ParticleSystemList() const { return m_particleSystems; }

  // A move or a path replaces the running one, and so does a turn.
  void KillTween();
  Engine::TweenHandle DoMove(Engine::Vector3 target_pos, float time, Done complete_callback = {},
                             bool snapping = false);
  void DoPath(Engine::Path path, float duration, std::function<void(Engine::Tween&)> do_path_callback);
  void DoRotate(Engine::Vector3 endValue, float duration, Done complete_callback = {},
                Engine::RotateMode mode = Engine::RotateMode::ShortWay);

  void UpdateBaseInfo(MavoGame::Resource& res) override;
  void OnInited() override;
  void Destroy(bool resCache = true) override;
  void SetShow(bool bActive, bool bStop = true) override;
  void SetParent(Engine::Node* parent, bool bResetAngle) override;  // keeps the world position
  void SetLayer(int32_t layer) override;

 private:
  std::vector<LoadCallback> m_loadFinishCallBack;
  std::vector<Engine::Ref<Engine::ParticleSystem>> m_particleSystems;
  CardView::OwnedTweens m_moveTween, m_rotTween;
};
