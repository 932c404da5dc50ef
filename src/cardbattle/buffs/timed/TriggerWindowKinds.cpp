#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/SkillLookup.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"

// Buffs that answer an event, but only so many times within so many frames.

using enum EnumBSMBuffType::Id;

namespace {

// Counts the reactions, from 0 in each time window. These buffs don't expire by themselves.
class TriggerWindow : public TimedBuff {
 public:
  void OnFrameUpdate() override {
    if (m_counter.Reaches(m_window)) m_count = 0;
  }

 protected:
  static constexpr int32_t kNoLimit = -1;

  // Reads their factor rows: the length of the window and the most reactions within it.
  void ReadLimits(int32_t first_parameter) {
    m_window = HolderParameter(first_parameter);
    m_most = HolderParameter(first_parameter + 1);
  }
  bool HasRoom() const { return m_count < m_most; }
  bool IsUnlimited() const { return m_most == kNoLimit; }
  void Count() { ++m_count; }

 private:
  int32_t m_window = 0, m_most = 0, m_count = 0;
  FrameCounter m_counter;
};

bool MayTrigger(const DisPlaySkillExtraData* data) {
  return !data || data->can_trigger_self;
}

// The holder's attacks cast one of its skills besides.
class BSMBuffDamageTriggerSkill : public TriggerWindow {
 public:
  void OnAdded(const BuffEvent&) override {
    ReadLimits(1);
    trigger_skill_index = HolderParameter(3);
    auto cast = std::make_shared<DisPlaySkillExtraData>();
    cast->damage_percent = HolderParameter(4);
    cast->can_trigger_self = HolderParameter(5) == 1;
    cast->cant_display_skill_action = true;
    data = cast;
  }
  void OnAttack(const BuffEvent& event) override {
    const int32_t roll = Roll();  // also rolled for the attacks of others
    RPGBattleSkill* skill = FindSkill(*target_card->m_card, trigger_skill_index, SkillNumber::kEquipOrFifth);
    if (!skill || roll > effect_value || !HasRoom() || !IsHolder(event.attacker) || !MayTrigger(event.data)) return;
    mLogicBattleManager->mSkillPlayerMgr->DisplaySkill(target_card, skill, nullptr, nullptr, data);
    Count();
  }

 private:
  int32_t trigger_skill_index = 0;
  std::shared_ptr<const DisPlaySkillExtraData> data;
};

// A heal of the holder causes an extra one, which causes no further one.
class BSMBuffExtraCureWhenTakeCure : public TriggerWindow {
 public:
  void OnAdded(const BuffEvent&) override { ReadLimits(1); }
  void OnBeforeTakeCure(const BuffEvent& event) override {
    if (!MayTrigger(event.data) || !HasRoom()) return;
    Count();
    static const DisPlaySkillExtraData kExtraHeal;  // which may not trigger anything
    const int32_t heal = GetFinalEffectValue(target_card->m_card->MaxHp());
    Calculator().TakeCure(giver_card, target_card, heal, false, &kExtraHeal);
  }
};

// Critical hits of one skill fire the passive effects of another.
class BSMBuffSkillCritalTriggerBuff : public TriggerWindow {
 public:
  void OnAdded(const BuffEvent&) override {
    trigger_skill_index = HolderParameter(1);
    ReadLimits(2);
  }
  void OnAttackSpecial(EnumBSMAttackEffect attack_effect, LogicCharacter* attacker, LogicCharacter*,
                       RPGBattleSkill* skill) override {
    const bool is_watched = skill && skill->skill_index == effect_value;
    if (attack_effect != EnumBSMAttackEffect::Critical || !IsHolder(attacker) || !is_watched) return;
    if (!HasRoom() && !IsUnlimited()) return;
    const RPGBattleSkill* fired =
        FindSkill(*target_card->m_card, trigger_skill_index, SkillNumber::kEquipOrFifth, source_skill);
    BSMBuffUtil::TriggerSkillPassivePartEffect(target_card, fired, BSMEffectTriggerCondition::BuffTigger);
    Count();
  }

 private:
  int32_t trigger_skill_index = 0;
};

// The holder hits once more when its target is low.
class BSMBuffTargetUnderHPExtraDamage : public TriggerWindow {
 public:
  void OnAdded(const BuffEvent&) override {
    damage_percent = HolderShare(1);
    ReadLimits(2);
  }
  void OnAttack(const BuffEvent& event) override {
    if (!IsHolder(event.attacker) || !HasRoom()) return;
    const RPGBattleCard& target = *event.target->m_card;
    if (fp(target.m_real_cur_hp) >= fp(target.MaxHp()) / fp::_10000 * fp(effect_value)) return;
    const int32_t damage = (fp(event.damage.value_or(0)) * damage_percent).AsInt();
    DoDamage(target_card, event.target, damage, event.calc_mode.value_or(EnumBSMDamageCalculateMode::None));
    Count();
  }

 private:
  fp damage_percent;
};

}  // namespace

void AddTriggerWindowKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffDamageTriggerSkill>(DamageTriggerSkill);
  kinds.Add<BSMBuffExtraCureWhenTakeCure>(ExtraCureWhenTakeCure);
  kinds.Add<BSMBuffSkillCritalTriggerBuff>(SkillCritalTriggerBuff);
  kinds.Add<BSMBuffTargetUnderHPExtraDamage>(TargetUnderHPExtraDamage);
}
