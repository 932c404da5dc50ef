/*
 * Repeated harm, turned to somebody's profit. One buff deals again a part of the damage total
 * gained since its last turn, one converts its damage into heals, one strikes at intervals and may
 * pass on to a teammate, and one counts such strikers on the enemies to set how weak these are.
 * The giver's BSMBuffImpact tunes several of them: some of its fields are read once on adding,
 * others at each strike, which decides whether a later change still counts.
 */
#include <algorithm>

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"

// Buffs that wear their holder down for the good of somebody else.

using enum EnumBSMBuffType::Id;
using enum EnumBSMDamageCalculateMode;

namespace {

// The holder takes a share of the damage that it has suffered once more.
class BSMBuffMagicFlag : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    last_damage = target_card->m_card->TotalSustainDamage();
    if (!IsImproved()) return;
    for (const BSMBuffBase* buff : giver_card->m_card->buff_list) {
      // If the giver has several such buffs, the last in the list counts; they are not added up.
      // One gained later has no effect here.
      if (buff->effect_id == IncreaseMagicFlagDamage) increase_damage_factor = buff->effect_value;
    }
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (!m_counter.Reaches(take_effect_interval)) return;
    const fp suffered = fp(target_card->m_card->TotalSustainDamage() - last_damage);
    const fp share = IsImproved() ? fp(effect_value) + fp(increase_damage_factor) : fp(effect_value);
    // For 3000 suffered, an effect_value of 2000 and an extra 500, this is 0.3 * 2500 = 750.
    const int32_t damage = (suffered / fp::_10000 * share).AsInt();
    if (damage > 0) DoDamage(giver_card, target_card, damage, MagicDamage);
    // Read again after the hit, so that what the flag itself added is left out of the next share.
    last_damage = target_card->m_card->TotalSustainDamage();
  }

 private:
  int32_t last_damage = 0, increase_damage_factor = 0;
  FrameCounter m_counter;
};

// Damage drained from the holder heals the giver, and for some givers a friend, who stays the same.
class BSMBuffContinousDamageAndSuck : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    // The value is shared out over the interval; 1 stands in for an interval of 0.
    single_damge = ShareOfValue(take_effect_interval != 0 ? take_effect_interval : 1);
    const bool is_special = Parameter(2) == 1;
    if (is_special) mAddDamage = GiverImpact().addContinousDamageAndSuckDamage;
    suck_factor = CalculateSkillSementValue(1).AsInt();
    cure_percent = Parameter(3);
    if (is_special && IsImproved()) ChooseFriend();
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (m_counter.Reaches(take_effect_interval)) Damage();
  }

 private:
  void ChooseFriend() {
    const CharacterList friends = Targets(giver_card, EnumBSMTargetType::FriendMinCurrentHP);
    if (friends.empty()) return;
    // Set before the display checks, since the friend has to be healed even when no laser is
    // drawn.
    m_min_hp_friend = friends.front();
    if (mLogicBattleManager->m_skip_show || source_skill->m_temp_skill_player.expired()) return;
    const EffectInfo laser = BSMBuffUtil::GetBuffEffectInfoByBuff(this, "extra");
    if (laser)
      std::ranges::move(View().StaticDisplayLaser(giver_card, laser.get(), friends), back_inserter(m_eff_list));
  }

  void Damage() {
    const EnumBSMDamageCalculateMode mode = source_skill->calc_mode;
    target_card->m_card->m_damage_skill_idx = source_skill->skill_index;
    auto [damage, attack_effect] = Calculator().CalBuffDamage(single_damge, giver_card, target_card, mode, true);
    // Raised before the heals are worked out, so they grow with it.
    if (mAddDamage > 0) damage = (fp(damage) * Buffs::RaisedBy(mAddDamage)).AsInt();
    DoDamage(giver_card, target_card, damage, mode,
             {.attack_effect = attack_effect, .is_attack_damage = true, .recover_energy = false});
    const auto heal = [this, damage = damage](LogicCharacter* unit, int32_t share) {
      Calculator().TakeCure(giver_card, unit, Buffs::PartsOf(damage, share));
    };
    heal(giver_card, suck_factor);
    if (m_min_hp_friend) heal(m_min_hp_friend, cure_percent);
  }

  int32_t single_damge = 0, suck_factor = 0, cure_percent = 0, mAddDamage = 0;
  LogicCharacter* m_min_hp_friend = nullptr;
  FrameCounter m_counter;
};

// Other buffs of its giver make it quicker and longer, let it take energy, stop its holder and jump on to a friend when
// the holder is dead.
class BSMBuffEvil : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    const BSMBuffImpact& giver = GiverImpact();
    // 0 means no change, so the buff's own interval stays.
    if (giver.evil_atk_interval_decrease_to > 0) take_effect_interval = giver.evil_atk_interval_decrease_to;
    duration = original_duration = original_duration + giver.increase_evil_duration;
  }
  void OnTakeEffectInterval() override {
    Strike(giver_card, target_card, effect_value, source_skill->calc_mode, {});
    // Looked up at each strike, so what the giver gains later counts here, unlike for the interval
    // and the duration fixed in OnAdded.
    target_card->DecreaseEnergy(GiverImpact().evil_atk_decrease_energy, true, EnumEnergyChangeType::General);
    if (Roll() < GiverImpact().evil_interrupt_target_rate) target_card->StopByControlled(false);
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    // Running out on a living holder ends it for good; the jump needs a death.
    if (!GiverImpact().evil_select_target_again || !target_card->m_card->is_dead) return;
    const CharacterList friends = Targets(target_card, EnumBSMTargetType::RandomTeamMate);
    if (!friends.empty()) BSMBuffUtil::AddEffectToTarget(giver_card, friends.front(), source_effect, false);
  }
};

// The more evils its holder has put on the enemies, the weaker these are and the less heals do for them.
class BSMBuffDecreaseAttackAndCureByEvilCount : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    _mDecreaseCure = Parameter(1);
    _mMaxLayer = Parameter(2);
    _mEnemyList = Targets(target_card, EnumBSMTargetType::EnemyCamp);
  }
  void OnTakeEffectInterval() override {
    // The old layers must be taken back before _mLastLayer is overwritten. With 2 layers in force,
    // a maximum of 3 and 5 evils found, this undoes 2 and applies 3. On the first run there are 0
    // to undo, and nothing is scaled.
    for (LogicCharacter* enemy : _mEnemyList) ChangeAttackAndCure(enemy, -_mLastLayer);
    _mLastLayer = std::min(_mMaxLayer, GetEvilCount());
    for (LogicCharacter* enemy : _mEnemyList) ChangeAttackAndCure(enemy, _mLastLayer);
  }

 private:
  int32_t GetEvilCount() const {
    int32_t count = 0;
    for (const LogicCharacter* enemy : _mEnemyList) {
      count += std::ranges::count_if(enemy->m_card->buff_list, [this](const BSMBuffBase* buff) {
        return buff->effect_id == Evil && IsHolder(buff->giver_card);
      });
    }
    return count;
  }
  void ChangeAttackAndCure(LogicCharacter* enemy, int32_t layers) const {
    const int32_t attack = layers * effect_value, cure = layers * _mDecreaseCure;
    // The sign of layers chooses between applying and undoing, and the absolute value gives both
    // the same factor: at an effect_value of 500, 2 layers and -2 both use LoweredBy(1000).
    if (attack != 0) ScaleAttack(enemy, Buffs::LoweredBy(std::abs(attack)), attack > 0);
    if (cure != 0) {
      Scale<&BSMBuffImpact::m_add_hp_increase_factor>(enemy, Buffs::LoweredBy(std::abs(cure)), cure > 0);
    }
  }

  int32_t _mDecreaseCure = 0, _mMaxLayer = 0, _mLastLayer = 0;
  CharacterList _mEnemyList;  // enemies that join later are not included
};

}  // namespace

void AddDrainKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffMagicFlag>(MagicFlag);
  kinds.Add<BSMBuffContinousDamageAndSuck>(ContinousDamageAndSuck);
  kinds.Add<BSMBuffEvil>(Evil);
  kinds.Add<BSMBuffDecreaseAttackAndCureByEvilCount>(DecreaseAttackAndCureByEvilCount);
}
