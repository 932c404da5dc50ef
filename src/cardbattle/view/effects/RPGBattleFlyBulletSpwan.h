#pragma once

#include <string>
#include <vector>

#include "cardbattle/view/OwnedTweens.h"
#include "cardbattle/view/effects/EffectComponents.h"
#include "engine/scene/Routine.h"
#include "ui/widgets/older/MVItemPool.h"

// A boss effect that fires volleys of bullets at random enemies of its owner. They only decorate, so they take neither
// the battle's generator nor its movers.
class RPGBattleFlyBulletSpwan final : public RPGBattleEffectOwnerFlag {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleFlyBulletSpwan>& type);

  std::vector<Engine::Ref<Engine::Node>> spward_root_list;
  Engine::Ref<Engine::Node> bullet_trans_root;  // holds the bullet's template
  std::string bullet_name = "Eff_C_boss_3_skill1_dandao";
  float start_wait_time = 2, bullet_fly_time = 0.25f, shoot_gap_time = 0.1f;
  float shoot_time = 8;  // each volley spends the time of one frame, not the gap

  void OnCreated() override;

 private:
  Engine::Routine FireVolleys();
  void Fire(Engine::Vector3 from, Engine::Vector3 to);

  MVItemPool m_bullets;
  std::vector<Engine::Ref<Engine::Node>> m_arrived;
  CardView::OwnedTweens m_flights;
};
