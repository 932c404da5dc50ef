/*
 * Defines the shield buffs that need more than the common BSMBuffShield and registers them
 * together with the plain ones. The variants override how strong the shield starts out, or add
 * work when it is added, ticks, breaks or is removed. Each override of OnAdded and OnRemoved calls
 * the base first and then does its own part. The flower carries state from OnAdded to
 * OnShieldBroken: its range and the ids of the effects it brought.
 */
#include "cardbattle/buffs/calculator/ShieldKinds.h"

#include <algorithm>

#include "cardbattle/buffs/calculator/BSMBuffShield.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "cardbattle/buffs/core/BuffWalks.h"
#include "cardbattle/buffs/core/SkillLookup.h"

namespace {

// Heals its holder while it lasts.
class BSMBuffShieldAndContinousCure : public BSMBuffShield {
 public:
  using BSMBuffShield::BSMBuffShield;

  void OnAdded(const BuffEvent& event) override {
    BSMBuffShield::OnAdded(event);
    // Read once here, so each later interval heals the same amount.
    m_cure_value = Parameter(1);
  }
  void OnTakeEffectInterval() override { Calculator().TakeCure(giver_card, target_card, m_cure_value); }

 private:
  int32_t m_cure_value = 0;
};

// As strong as its giver's better attack makes it.
class BSMBuffShieldBaseMaxAttack : public BSMBuffShield {
 public:
  using BSMBuffShield::BSMBuffShield;

  // Takes the larger of the giver's two attack totals: 300 physical and 450 magic make 450 the
  // base for ByParts.
  int32_t GetInitShieldValue() const override {
    const RPGBattleCard& giver = *giver_card->m_card;
    return ByParts(std::max(giver.TotalPhysicalAttack(), giver.TotalMagicAttack()));
  }
};

// Measured by its holder and not by its giver, so the same buff is stronger on a unit with more
// maximum HP.
class BSMBuffShieldBaseMaxHP : public BSMBuffShield {
 public:
  using BSMBuffShield::BSMBuffShield;

  int32_t GetInitShieldValue() const override { return ByFactor(target_card->m_card->m_real_max_hp); }
};

// A flower that lives as long as its shield. It brings effects along, which wither with it, and the fourth skill of its
// holder strikes whoever stands near when it is torn down.
class BSMBuffFlower : public BSMBuffShield {
 public:
  // Fixes the shield type itself, which is why its registration passes none.
  BSMBuffFlower() : BSMBuffShield(EnumShieldType::Independent) {}

  CharacterList GetAffectCharacterList() const override { return {target_card}; }

  void OnAdded(const BuffEvent& event) override {
    BSMBuffShield::OnAdded(event);
    // Stored before the early return below, because OnShieldBroken needs the range even for a
    // flower without a source segment.
    damage_range_x = Share(3);
    damage_range_y = Share(4);
    if (!source_skill_segment) return;
    const BSMBuffUtil::EffectList effects = BSMBuffUtil::GetSkillSegmentEffectListByTriggerCondition(
        source_skill_segment, BSMEffectTriggerCondition::FlowerAlive);
    // Holds one entry per effect, so an id brought twice is listed twice.
    for (const BSMEffect* effect : effects) effect_id_list.push_back(effect->effect_id);
    BSMBuffUtil::TriggerEffectListToTarget(effects, giver_card, target_card);
  }

  void OnShieldBroken() override {
    constexpr int32_t kDieSkill = 4;
    RPGBattleSkill* skill = FindSkill(*target_card->m_card, kDieSkill);
    // A holder whose fourth skill is absent or locked strikes nobody.
    if (!skill || !skill->UnLock()) return;
    for (LogicCharacter* enemy : EnemiesAroundHolder(target_card->m_card->is_player, damage_range_x, damage_range_y)) {
      TriggerSkillPassiveEffect(enemy, skill, BSMEffectTriggerCondition::FlowerDie);
    }
    for (BSMBuffBase* buff : DownwardWalk(target_card, DownwardWalk::Behind::PassOver)) {
      const auto brought = std::ranges::find(effect_id_list, buff->effect_id);
      if (brought == effect_id_list.end()) continue;
      // Marks the buff instead of taking it out of the list that is being walked.
      buff->to_be_deleted = true;
      // Each entry pays for one buff. With id 7 listed once and two buffs of id 7 on the holder,
      // the first one met is marked and the other stays.
      effect_id_list.erase(brought);
    }
  }

  void OnRemoved(const BuffEvent& event) override {
    BSMBuffShield::OnRemoved(event);
    for (LogicCharacter* unit : m_affect_character_list) View().HideShieldBarLater(unit, ShieldType);
  }

 private:
  std::vector<int32_t> effect_id_list;
  fp damage_range_x, damage_range_y;
};

}  // namespace

// What follows the buff type goes to the constructor of the class. One class may serve several
// buff types, as the two attack-based entries show.
void AddShieldKinds(BuffRegistry& kinds) {
  using enum EnumShieldType;
  kinds.Add<BSMBuffShield>(EnumBSMBuffType::PhyscialShield, Physical);
  kinds.Add<BSMBuffShield>(EnumBSMBuffType::MagicalShield, Magical);
  kinds.Add<BSMBuffShield>(EnumBSMBuffType::BombMagicShield, Magical, true);
  kinds.Add<BSMBuffShield>(EnumBSMBuffType::UniversalShield, Universal);
  kinds.Add<BSMBuffShieldAndContinousCure>(EnumBSMBuffType::ShieldAndContinousCure, Universal);
  kinds.Add<BSMBuffShieldBaseMaxAttack>(EnumBSMBuffType::UniversalShieldBaseMaxAttack, Universal);
  kinds.Add<BSMBuffShieldBaseMaxAttack>(EnumBSMBuffType::UniversalShieldBaseMaxAttack2, Universal);
  kinds.Add<BSMBuffShieldBaseMaxHP>(EnumBSMBuffType::ShieldBaseMaxHP, Universal);
  kinds.Add<BSMBuffFlower>(EnumBSMBuffType::Flower);
}
