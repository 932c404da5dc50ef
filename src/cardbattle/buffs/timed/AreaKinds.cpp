/*
 * Three kinds of area buff, entered in the registry at the end. Two share a base that sweeps the
 * enemies on each frame update, compares who is inside with a dictionary of those already
 * weakened, and changes attack where the two disagree; the derived classes supply the shape and
 * the display. On removal the base hands back what is still taken, so the dictionary has to mirror
 * the changes in force. The third measures how far enemies walk on its ice, using a list of the
 * positions it last counted from.
 */
#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"
#include "cardbattle/sim/core/ShapeUtil.h"
#include "cardbattle/sim/data/BattleConfig.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"

// Buffs that make a part of the field harmful for enemies.

using enum EnumBSMBuffType::Id;

namespace {

// Enemies lose strength when they come near the giver and have it back when they leave.
class WeakeningArea : public TimedBuff {
 protected:
  virtual bool IsInside(const LogicCharacter* enemy) const = 0;
  virtual void ShowWeakened(LogicCharacter* enemy, bool is_weakened) = 0;

  // Attack is scaled on entry and on exit, not on the frames between, or the loss would compound
  // with the time spent inside.
  void Sweep(fp factor) {
    for (LogicCharacter* enemy : Targets(giver_card, EnumBSMTargetType::EnemyCamp)) {
      const bool is_inside = IsInside(enemy);
      if (is_inside == m_weakened.Contains(enemy)) continue;
      if (is_inside) {
        ScaleAttack(enemy, factor);
        // The factor is stored because the restore has to undo the one applied, while a later
        // sweep may come with another.
        m_weakened.Add(enemy, factor);
        ShowWeakened(enemy, true);
      } else {
        Restore(enemy);
      }
    }
  }
  void RestoreAll() {
    for (LogicCharacter* enemy : m_weakened.Keys()) Restore(enemy);
    m_weakened.Clear();
  }

  Engine::Dictionary<LogicCharacter*, fp> m_weakened;  // with the factor of each

 private:
  void Restore(LogicCharacter* enemy) {
    ScaleAttack(enemy, m_weakened.At(enemy), false);
    m_weakened.Remove(enemy);
    ShowWeakened(enemy, false);
  }
};

class BSMBuffReduceAttackPowerInRange : public WeakeningArea {
 public:
  void OnAdded(const BuffEvent&) override {
    Debuger::LogError("降低周围敌人攻击力buff");
    rangeX = Share(1);
    rangeY = Share(2);
  }
  void OnFrameUpdate() override { Sweep(Buffs::LoweredBy(effect_value)); }
  void OnRemoved(const BuffEvent&) override {
    Debuger::LogError("降低周围敌人攻击力buff OnRemoved");
    RestoreAll();
  }

 private:
  bool IsInside(const LogicCharacter* enemy) const override {
    return ShapeUtil::CheckInRange(source_skill->range_type, giver_card->GetPosition(), enemy->GetPosition(), rangeX,
                                   rangeY, giver_card->m_cur_target_dir, *mLogicBattleManager);
  }
  void ShowWeakened(LogicCharacter* enemy, bool is_weakened) override {
    ShowIcon(enemy, miconBuff, DecreaseAttack, is_weakened);
  }

  fp rangeX, rangeY;
  Buff* miconBuff = nullptr;
};

// Whoever stands in the fire also burns.
class BSMBuffIgniteTheGround : public WeakeningArea {
 public:
  void OnAdded(const BuffEvent&) override {
    Debuger::LogError("点燃地面");
    decreaseAttack = Share(1);
    // The configured sizes are full widths, while IsInside compares distances from the centre: a
    // share of 6 becomes a rangeX of 3 to either side.
    rangeX = Share(2) / fp::_2;
    rangeZ = Share(3) / fp::_2;
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    Sweep(fp::_1 - decreaseAttack);
  }
  // The damage may end the buff, and with it the list.
  void OnTakeEffectInterval() override {
    const RPGBattleCard& giver = *giver_card->m_card;
    const EnumBSMDamageCalculateMode mode = source_skill->calc_mode;
    for (LogicCharacter* enemy : m_weakened.Keys()) {
      const bool is_physical = mode == EnumBSMDamageCalculateMode::PhysicalDamage;
      // Any mode other than physical, not just magic, takes the magic attack.
      const int32_t attack = is_physical ? giver.m_real_physical_attack : giver.m_real_magic_attack;
      DoDamage(giver_card, enemy, GetFinalEffectValue(attack), mode);
    }
  }
  void OnRemoved(const BuffEvent&) override { RestoreAll(); }

 private:
  bool IsInside(const LogicCharacter* enemy) const override {
    // The rectangle moves with the giver, whose position is read on each test. Height is ignored,
    // and an enemy exactly on the edge is inside.
    const Vector3Fix way = giver_card->GetPosition() - enemy->GetPosition();
    return fixmath::Abs(way.x) <= rangeX && fixmath::Abs(way.z) <= rangeZ;
  }
  void ShowWeakened(LogicCharacter*, bool is_weakened) override {
    if (is_weakened) View().Play(target_card, UnitCue::SelfDecreasedDamageHud);
  }

  fp decreaseAttack, rangeX, rangeZ;
};

// Ice among the holder's enemies. It hurts those who walk on it and leaves a watermark on whoever is there at its end.
class BSMBuffIceArea : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    special_show = true;
    // The centre is fixed here, so the ice stays where it is when the enemies or the holder move
    // on.
    m_center_pos = LogicSkillPlayer::GetEnemyCenter(target_card);
    // The value counts ten-thousandths of a map unit: 5000 with a unit_length of 2 makes a
    // distance of 1.
    m_cause_damage_distance = GiverValue(1) / fp::_10000 * RPGBattleConfig::GetMapConfig().unit_length;
    m_watermask_duration = Buffs::FramesOf(GiverValue(2));
    // Enemies already on the ice get a starting position now, so the first check can hurt them.
    for (LogicCharacter* enemy : EnemiesOnIce()) m_pos_dict.push_back({enemy, enemy->GetPosition()});
    if (mLogicBattleManager->m_skip_show) return;
    if (const EffectInfo ice = BSMBuffUtil::GetBuffEffectInfoByBuff(this)) {
      View().PlayEffectOnWorld(m_center_pos, ice.get());
    }
  }

  void OnFrameUpdate() override {
    constexpr int32_t kFramesBetween = 6;
    Buff::OnFrameUpdate();
    if (m_counter.Reaches(kFramesBetween)) HurtThoseWhoMoved();
  }

  void OnRemoved(const BuffEvent&) override {
    for (LogicCharacter* enemy : EnemiesOnIce()) Impair(Watermark, target_card, enemy, m_watermask_duration);
  }

 private:
  struct Place {
    LogicCharacter* unit;
    Vector3Fix position;
  };

  CharacterList EnemiesOnIce() const {
    return mLogicBattleManager->GetEnemiesInDis(m_center_pos, target_card->m_card->is_player, source_skill->range_type,
                                                range_x, range_y, true, false, EnumTarget::TargetLeft);
  }
  // Only movement across the field counts. A unit that has moved too little keeps its old position, so that small steps
  // add up.
  void HurtThoseWhoMoved() {
    // The new list holds just the enemies found now. One who is missing at a check is forgotten
    // and starts afresh, unhurt, on coming back.
    std::vector<Place> places;
    for (LogicCharacter* enemy : EnemiesOnIce()) {
      const auto known = std::ranges::find(m_pos_dict, enemy, &Place::unit);
      const bool is_known = known != m_pos_dict.end();
      // With a distance of 2 and steps of 0.8 between checks, the way adds up to 0.8 and 1.6,
      // which are let pass, then to 2.4, which hurts and sets a new starting position.
      if (is_known && fixmath::Abs(enemy->GetPosition().x - known->position.x) < m_cause_damage_distance) {
        places.push_back(*known);
        continue;
      }
      if (is_known) DoDamage(target_card, enemy, effect_value, EnumBSMDamageCalculateMode::MagicDamage);
      places.push_back({enemy, enemy->GetPosition()});
    }
    m_pos_dict = std::move(places);
  }

  Vector3Fix m_center_pos;
  fp m_cause_damage_distance;
  int32_t m_watermask_duration = 0;
  std::vector<Place> m_pos_dict;
  FrameCounter m_counter;
};

}  // namespace

void AddAreaKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffReduceAttackPowerInRange>(ReduceAttackPowerInRange);
  kinds.Add<BSMBuffIgniteTheGround>(IgniteTheGround);
  kinds.Add<BSMBuffIceArea>(IceArea);
}
