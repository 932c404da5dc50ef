/*
 * Waits, then fires volleys: in each, every spawn root sends one pooled bullet to the present
 * place of a random enemy. Bullets travel by tween, are hidden and collected in m_arrived when
 * they land, and rejoin the pool at the start of the next volley.
 */
#include "cardbattle/view/effects/RPGBattleFlyBulletSpwan.h"

#include <utility>

#include "cardbattle/view/WatchedBattle.h"
#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"
#include "engine/values/Numbers.h"

void RPGBattleFlyBulletSpwan::OnCreated() {
  if (!bullet_trans_root) return;
  m_bullets.Init(bullet_trans_root);
  StartRoutine(FireVolleys());
}

Engine::Routine RPGBattleFlyBulletSpwan::FireVolleys() {
  co_await Engine::Seconds(start_wait_time);
  // At 60 frames a second, a shoot_time of 8 allows about 480 volleys, which with gaps of 0.1
  // seconds last at least 48 seconds.
  for (float spent = Engine::Clock::Delta(); spent <= shoot_time; spent += Engine::Clock::Delta()) {
    const LogicBattleManager* battle = CardView::Battle();
    if (!battle) break;
    for (Engine::Node* bullet : std::exchange(m_arrived, {})) {
      if (bullet) m_bullets.AddItem(bullet);
    }
    const CharacterList enemies = battle->GetCharacters(!IsPlayer, false);
    for (const Engine::Node* root : spward_root_list) {
      if (!root || enemies.empty()) continue;
      // The upper bound is excluded: three enemies give 0 to 2.
      const int32_t index = Engine::Random::Shared().Below(0, static_cast<int32_t>(enemies.size()));
      Fire(root->Position(), enemies[index]->GetPosition().ToVector3());
    }
    co_await Engine::Seconds(shoot_gap_time);
  }
}

void RPGBattleFlyBulletSpwan::Fire(Engine::Vector3 from, Engine::Vector3 to) {
  const Engine::Ref<Engine::Node> bullet = m_bullets.GetItem(bullet_name, 0);
  if (!bullet) return;
  bullet->SetPosition(from);
  m_flights.Add(
      Engine::Tweens::MoveTo(bullet, to, bullet_fly_time)->SetEase(Engine::Ease::Linear)->OnComplete([this, bullet] {
        SetActiveSelf(bullet, false);
        m_arrived.push_back(bullet);
      }));
}
