/*
 * Ties a bonus or a lock on a skill to who stands near the holder. Surroundings asks Holds() in
 * each frame, compares the answer with the state it remembers and calls Switch() only when the two
 * differ. Four kinds supply these two methods and, where their parameters are laid out
 * differently, their own OnAdded. The fifth looks only every 20 frames and replaces its attack
 * factor each time instead of remembering a state.
 */
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/SkillLookup.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"

// Buffs that do something as long as somebody, or nobody, stands near their holder. Nobody takes it back when the buff
// is removed meanwhile.

using enum EnumBSMBuffType::Id;

namespace {

// Checks its surroundings in each frame and never runs out by itself.
class Surroundings : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    m_rangeX = HolderShare(1);
    m_rangeY = HolderShare(2);
  }
  void OnFrameUpdate() override {
    // The state starts as off. If Holds() answers no, yes, yes, no in four frames, Switch(true)
    // runs in the second and Switch(false) in the fourth.
    if (Holds() == m_isOn) return;
    m_isOn = !m_isOn;
    Switch(m_isOn);
  }

 protected:
  virtual bool Holds() const = 0;
  // The call with false must undo exactly what the call with true did, so the values that both use
  // have to stay the same in between.
  virtual void Switch(bool on) = 0;

  fp m_rangeX, m_rangeY;

 private:
  bool m_isOn = false;
};

class BSMBuffRoundEnemyIncreaseDenfense : public Surroundings {
 private:
  bool Holds() const override {
    return !EnemiesAroundHolder(target_card->m_card->is_player, m_rangeX, m_rangeY).empty();
  }
  void Switch(bool on) override { ScaleDefense(target_card, Buffs::RaisedBy(effect_value), on); }
};

class BSMBuffRoundTeammateIncreaseAttack : public Surroundings {
 private:
  bool Holds() const override {
    return !mLogicBattleManager
                ->GetFriendsInDis(target_card, source_skill->range_type, m_rangeX, m_rangeY, false, true, false)
                .empty();
  }
  void Switch(bool on) override { ScaleAttack(target_card, Buffs::RaisedBy(effect_value), on); }
};

// The giver hits better while no enemy is near the holder.
class BSMBuffIncreaseHitCriticalCriticalDamage : public Surroundings {
 public:
  // Replaces the base version, which would read parameters 1 and 2 as ranges. Here these are
  // bonuses, and the ranges follow as 3 and 4.
  void OnAdded(const BuffEvent&) override {
    special_show = true;
    m_critical = GiverParameter(1);
    m_critical_damage = GiverParameter(2);
    m_rangeX = GiverShare(3);
    m_rangeY = GiverShare(4);
    View().Play(target_card, UnitCue::SelfIncreasedDamageHud);
  }

 private:
  // Enemies are those of the giver's side, but the search is centred on the holder.
  bool Holds() const override { return EnemiesAroundHolder(giver_card->m_card->is_player, m_rangeX, m_rangeY).empty(); }
  void Switch(bool on) override {
    // Adding and subtracting the same amounts leaves what other buffs changed meanwhile in place:
    // 50 is added, and later exactly 50 is taken off.
    const int32_t sign = on ? 1 : -1;
    GiverImpact().m_hit_ratio += sign * effect_value;
    GiverImpact().m_critical += sign * m_critical;
    GiverImpact().m_critical_damage += sign * m_critical_damage;
    on ? KeepEffect(target_card) : RemoveEffectList();
  }

  int32_t m_critical = 0, m_critical_damage = 0;
};

// The holder may cast one of its skills some times, and from then on only while no enemy is near.
class BSMBuffCantCastSkillIfEnemyAround : public Surroundings {
 public:
  void OnAdded(const BuffEvent&) override {
    shape = static_cast<ShapeType>(HolderParameter(1));
    m_rangeX = HolderShare(2);
    m_rangeY = HolderShare(3);
    ignore_mute_count = HolderParameter(4);
  }
  void OnCastSkill(RPGBattleSkill* skill) override {
    // The effect value is the index of the watched skill here, not an amount.
    if (skill->skill_index == effect_value) ++count;
  }
  void OnFrameUpdate() override {
    // Until then the skill can't be muted, whoever is near. With a limit of 2 the checks start
    // after the second cast; the count is never reset, so they go on from there.
    if (count >= ignore_mute_count) Surroundings::OnFrameUpdate();
  }

 private:
  bool Holds() const override {
    return !mLogicBattleManager->GetEnemiesInDis(target_card, shape, m_rangeX, m_rangeY, false, false).empty();
  }
  void Switch(bool on) override {
    // A counter and not a flag, so that mutes from elsewhere survive when this one ends. Without
    // such a skill nothing happens.
    if (RPGBattleSkill* skill = FindSkill(*target_card->m_card, effect_value)) skill->m_muted_num += on ? 1 : -1;
  }

  ShapeType shape{};
  int32_t count = 0, ignore_mute_count = 0;
};

// Checks only now and then, and reapplies its factor each time.
class BSMBuffIncreaseAttackWhenNoEnemyArround : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    enemy_range_x = CalculateSkillSementValue(1);
    enemy_range_y = CalculateSkillSementValue(2);
  }
  void OnFrameUpdate() override {
    constexpr int32_t kFramesBetween = 20;
    Buff::OnFrameUpdate();
    if (!m_counter.Reaches(kFramesBetween)) return;
    // The old factor has to come off before the new one goes on, or the bonuses would pile up
    // every 20 frames. On the first pass it is still 1.
    ScaleAttack(target_card, old_factor, false);
    const bool is_alone = EnemiesAroundHolder(target_card->m_card->is_player, enemy_range_x, enemy_range_y).empty();
    // With an enemy near, the factor is 1, so the next pass can take it back like any other.
    old_factor = is_alone ? Buffs::RaisedBy(effect_value) : fp::_1;
    ScaleAttack(target_card, old_factor);
  }

 private:
  fp enemy_range_x, enemy_range_y;
  fp old_factor = fp::_1;
  FrameCounter m_counter;
};

}  // namespace

void AddSurroundingsKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffRoundEnemyIncreaseDenfense>(RoundEnemyIncreaseDenfense);
  kinds.Add<BSMBuffRoundTeammateIncreaseAttack>(RoundTeammateIncreaseAttack);
  kinds.Add<BSMBuffIncreaseHitCriticalCriticalDamage>(IncreaseHitCriticalCriticalDamage);
  kinds.Add<BSMBuffCantCastSkillIfEnemyAround>(CantCastSkillIfEnemyAround);
  kinds.Add<BSMBuffIncreaseAttackWhenNoEnemyArround>(IncreaseAttackWhenNoEnemyArround);
}
