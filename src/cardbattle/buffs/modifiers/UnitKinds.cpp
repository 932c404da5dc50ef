/*
 * Gives each of seven buff types its effect: moving a unit, splitting damage, shielding a boss, or
 * changing its attack, evils and revival. Four are plain functions listed in kUnitRows that keep
 * no state of their own. The other three are classes, because what starts when the buff is added
 * must be undone or completed when it is removed. They work on shared state: the holder's normal
 * attack, its impact and the battle's record of revivers.
 */
#include <algorithm>

#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/Amounts.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/modifiers/Modifier.h"
#include "cardbattle/buffs/modifiers/ModifierKinds.h"

// Buffs that move units about, or change how they strike, come back and are struck.

using namespace Modify;
using enum EnumBSMBuffType::Id;
using enum ModifierRow::Whom;

namespace {

// Three quarters of the way to the giver, less one step.
void PullToGiver(Modifier& buff, LogicCharacter* holder) {
  Debuger::LogError("吸引三个敌人");
  const Vector3Fix from = holder->GetPosition(), to = buff.giver_card->GetPosition();
  // A quarter of the distance plus one remains: a holder 8 away is taken 6 towards the giver and
  // set back 1, which leaves 3 between them.
  const Vector3Fix place = Vector3Fix::Lerp(from, to, fp::_0_75) + (from - to).normalized();
  holder->Move(place, fp::_0_20, EnumLogicMovePathType::Linear, true, nullptr);
}

void JumpAmongEnemies(Modifier& buff, LogicCharacter* holder) {
  const EnumTarget half = holder->m_card->is_player ? EnumTarget::TargetRight : EnumTarget::TargetLeft;
  holder->SetPosition(buff.mLogicBattleManager->GetRandomPointInHalfBattleField(half));
  // Asked after the jump, so that closest is measured from the new place. With no enemy the holder
  // keeps its facing.
  const CharacterList closest = buff.Targets(holder, EnumBSMTargetType::ClosestEnemy);
  if (!closest.empty()) holder->LookAt(closest.front());
}

void SplitDamage(Modifier& buff, LogicCharacter*) {
  const CharacterList enemies = buff.mLogicBattleManager->GetEnemyCampCharacterList(buff.giver_card, false);
  for (LogicCharacter* enemy : enemies) {
    // The division drops the remainder: 100 among three enemies is 33 each. The list was taken
    // before the first blow, so an enemy that falls on the way does not raise the others' shares,
    // and an empty list never gets as far as dividing by 0.
    const int32_t damage = buff.effect_value / static_cast<int32_t>(enemies.size());
    buff.Calculator().DoDamage(buff.giver_card, enemy, damage, false, EnumBSMAttackEffect::Normal,
                               EnumBSMDamageCalculateMode::PhysicalDamage, nullptr, nullptr, true);
    buff.ShowEffect(enemy, "fire");
  }
}

// A boss plays its third skill behind a shield and comes out of it changed.
void RaiseShieldWall(Modifier& buff, LogicCharacter* holder) {
  const int32_t delay = buff.Delay();
  // Fixed when the buff starts, so a change of maximum hp during the delay does not alter the
  // shield.
  const int32_t shield = Buffs::ShareOf(holder->m_card->m_real_max_hp, buff.HolderRow(1));
  const auto raise = [holder, shield] {
    BSMBuffUtil::AddBuffToTargetNotBySkill({.type = UniversalShield,
                                            .giver = holder,
                                            .target = holder,
                                            .interval = 1000,
                                            .effect_value = shield,
                                            .effect_from = EnumBSMEffectFrom::PurePassiveSkill});
    holder->BossDeform();
  };
  // Death is checked when the delay is over: a boss that falls meanwhile casts nothing, and gets
  // neither shield nor new form.
  buff.mLogicBattleManager->mLogicFrameTimer->DelayFrame(delay, [&buff, holder, raise] {
    if (!holder->m_card->is_dead) buff.CastThirdSkillLater(raise);
  });
}

constexpr ModifierRow kUnitRows[] = {
    {AttractEnemy, Holder, PullToGiver},
    {TeleportToEnemyArea, Holder, JumpAmongEnemies},
    {ShareDamage, Holder, SplitDamage},
    {ShieldWall, Holder, RaiseShieldWall},
};

// The holder's normal attack hops on to one more enemy.
class BSMBuffMakeNormalAttackCanEject : public Buff {
 public:
  // The factor goes in first, since the segment finds it by position. With 2 factors and 3
  // segments before, the new segment gets calc_damage_index 2 and index 3.
  void OnAdded(const BuffEvent&) override {
    RPGBattleSkill& attack = *target_card->m_card->m_normal_attack;
    attack.skill_factor_list.push_back({effect_value, 0, 0});
    auto* segment = mLogicBattleManager->m_arena.New<BSMSkillSegment>();
    mLogicBattleManager->m_arena.Join(segment, this);
    segment->skill_damage->target_type = EnumBSMTargetType::NearestExcludeAllFrontSkillSegmentTargets;
    segment->skill_damage->damage_type = EnumBSMDamageType::Attack;
    segment->skill_damage->damage_info_list = {{attack.calc_mode}};
    segment->calc_damage_index = static_cast<int32_t>(attack.skill_factor_list.size()) - 1;
    segment->index = static_cast<int32_t>(attack.normal_skill.size());
    segment->source_skill = &attack;
    attack.normal_skill.push_back(segment);
    m_new_added_skill_segment = segment;
  }

  // The later segments move up, each with its row.
  void OnRemoved(const BuffEvent&) override {
    RPGBattleSkill& attack = *target_card->m_card->m_normal_attack;
    const auto place = std::ranges::find(attack.normal_skill, m_new_added_skill_segment);
    if (place == attack.normal_skill.end()) return;
    // Also names the factor to erase at the end. If two of these buffs use rows 1 and 2 and the
    // first ends, the second's segment and factor both move to row 1. Only segments behind the
    // erased one are corrected, so none before it may use a higher row.
    const int32_t row = m_new_added_skill_segment->calc_damage_index;
    for (auto later = attack.normal_skill.erase(place); later != attack.normal_skill.end(); ++later) {
      --(*later)->index;
      if ((*later)->calc_damage_index > row) --(*later)->calc_damage_index;
    }
    attack.skill_factor_list.erase(attack.skill_factor_list.begin() + row);
  }

 private:
  BSMSkillSegment* m_new_added_skill_segment = nullptr;
};

// The evils that the holder has put on its enemies act more often.
class BSMBuffDecreaseEvilAttackInterval : public Buff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    const int32_t interval = Buffs::FramesOf(fp(effect_value));
    Impact().evil_atk_interval_decrease_to = interval;
    ForEvils([interval](BSMBuffBase& evil) { evil.take_effect_interval = interval; });
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    Impact().evil_atk_interval_decrease_to = -1;
    // The enemies are searched afresh, so evils put on them since the add are reset too.
    ForEvils([](BSMBuffBase& evil) { evil.take_effect_interval = evil.original_take_effect_interval; });
  }

 private:
  template <class Change>
  void ForEvils(Change change) const {
    for (const LogicCharacter* enemy : mLogicBattleManager->GetEnemyCampCharacterList(target_card, false)) {
      for (BSMBuffBase* buff : enemy->m_card->buff_list) {
        if (buff->effect_id == Evil && IsHolder(buff->giver_card)) change(*buff);
      }
    }
  }
};

// Its end brings the dead holder back, by the skill that the buff comes from. Each giver does this once in a wave.
class BSMBuffDelayRevive : public Buff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    auto& revivers = mLogicBattleManager->HaveDelayRevivedCurWaveDict;
    // The mark is set at the add, not at the revival, so a second buff of the same giver is
    // refused even while the first still runs. Its can_revive stays false and its removal revives
    // nobody.
    if (revivers.Contains(giver_card->m_card->id)) return;
    revivers[giver_card->m_card->id] = true;
    can_revive = true;
    if (duration_type == BSMEffectDurationType::Immediate) to_be_deleted = true;  // segments free only the living of it
    // The battle waits for a revival that will come. A living holder fights on, and revives when it dies.
    const bool has_end = duration_type != BSMEffectDurationType::Persistent;
    if (has_end && target_card->m_card->is_dead) target_card->SetIsReviving(true);
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    if (!can_revive) return;
    Impact().m_revive_type = EnumReviveType::PlaySkillAction;
    if (IsImproved()) {
      BSMBuffUtil::TriggerEquipSkillEffect(giver_card, BSMEffectTriggerCondition::BuffTigger);
    }
    target_card->ReviveByCast(source_skill);
  }

 private:
  bool can_revive = false;
};

}  // namespace

void AddUnitKinds(BuffRegistry& kinds) {
  AddRows(kinds, kUnitRows);
  kinds.Add<BSMBuffMakeNormalAttackCanEject>(MakeNormalAttackCanEject);
  kinds.Add<BSMBuffDecreaseEvilAttackInterval>(DecreaseEvilAttackInterval);
  kinds.Add<BSMBuffDelayRevive>(DelayRevive);
}
