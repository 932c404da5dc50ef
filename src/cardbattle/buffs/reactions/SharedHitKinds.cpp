#include <set>

#include "cardbattle/buffs/core/Amounts.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"

// Buffs by which third units have their part of a hit: some are hurt with the one that is hit, some heal with the one
// that hits.

using enum EnumBSMBuffType::Id;

namespace {

// Whoever stands near the holder when it is hit is hurt by it.
class BSMBuffDamageCover : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    damage_range_x = GiverValue(1) / fp::_10000;
    damage_range_y = GiverValue(2) / fp::_10000;
  }
  void OnAttack(const BuffEvent& hit) override {
    if (IsHolder(hit.attacker)) return;
    for (LogicCharacter* enemy : mLogicBattleManager->GetEnemiesInDis(target_card, source_skill->range_type,
                                                                      damage_range_x, damage_range_y, true, false)) {
      DoDamage(target_card, enemy, effect_value, EnumBSMDamageCalculateMode::PhysicalDamage);
    }
  }

 private:
  fp damage_range_x, damage_range_y;
};

// The weakest enemy suffers for a part of what the giver takes.
class BSMBuffCurse : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    special_show = special_show_icon = true;
    Buff::OnAdded(event);
    const CharacterList weakest = Targets(giver_card, EnumBSMTargetType::EnemyMinCurrentHPValue);
    if (weakest.empty()) return;
    m_min_hp_enemy = weakest.front();
    KeepEffect(m_min_hp_enemy);
    View().AddShowIconBuff(m_min_hp_enemy, this);
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    if (m_min_hp_enemy) View().RemoveShowIconBuff(m_min_hp_enemy, this);
  }
  void OnAttack(const BuffEvent& hit) override {
    if (!m_min_hp_enemy || !IsGiver(hit.target)) return;
    DoDamage(giver_card, m_min_hp_enemy, ByParts(*hit.damage), *hit.calc_mode,
             {.attack_effect = EnumBSMAttackEffect::Pure});
  }
  void OnDead(const BuffEvent& event) override {
    if (m_min_hp_enemy && event.dead_character == m_min_hp_enemy) to_be_deleted = true;
  }

 private:
  LogicCharacter* m_min_hp_enemy = nullptr;
};

// What the source skill deals heals the holder's friends around it.
class BSMBuffCureRoundBaseDamage : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    cure_range_x = Share(1);
    cure_range_y = Share(2);
    special_show = true;
  }
  void OnAttack(const BuffEvent& hit) override {
    if (!IsHolder(hit.attacker) || hit.skill != source_skill) return;
    const CharacterList friends = mLogicBattleManager->GetFriendsInDis(target_card, ShapeType::Rectangle, cure_range_x,
                                                                       cure_range_y, true, true, false);
    if (friends.empty()) return;
    const fp part = fp(*hit.damage) / fp(friends.size());
    const int32_t cure = (part / fp::_10000 * fp(effect_value)).AsInt();
    for (LogicCharacter* unit : friends) {
      Heal(target_card, unit, cure);
      if (has_played_effect.insert(unit->m_card->id).second) ShowEffect(unit);
    }
  }

 private:
  fp cure_range_x, cure_range_y;
  std::set<int32_t> has_played_effect;  // on these card ids
};

// Giver and holder heal each other when they hit. The second buff of the pair is no skill's and makes no third.
class BSMBuffMutualAid : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    if (effect_from == EnumBSMEffectFrom::Other) return;
    BSMBuffUtil::AddBuffToTargetNotBySkill({.type = effect_id,
                                            .giver = target_card,
                                            .target = giver_card,
                                            .duration = duration,
                                            .effect_value = effect_value,
                                            .source_skill = source_skill});
  }
  void OnAttack(const BuffEvent& hit) override {
    if (IsHolder(hit.attacker) && hit.damage != 0) {
      Heal(target_card, giver_card, Buffs::ShareOf(*hit.damage, fp(effect_value)));
    }
  }
};

}  // namespace

void AddSharedHitKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffDamageCover>(DamageCover);
  kinds.Add<BSMBuffCurse>(Curse);
  kinds.Add<BSMBuffCureRoundBaseDamage>(CureRoundBaseDamage);
  kinds.Add<BSMBuffMutualAid>(MutualAid);
}
