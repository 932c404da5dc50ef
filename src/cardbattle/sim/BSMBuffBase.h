#pragma once

#include <optional>
#include <string>

#include "cardbattle/sim/BattleView.h"
#include "cardbattle/sim/data/SkillRecords.h"

// What an event tells the buffs. Only what the event has is set.
struct BuffEvent {
  LogicCharacter* attacker = nullptr;
  LogicCharacter* target = nullptr;
  RPGBattleSkill* skill = nullptr;
  BSMSkillSegment* skill_segment = nullptr;  // of damage that is being worked out
  BSMSkillSegment* seg = nullptr;            // of an attack segment that begins or ends
  std::optional<int32_t> damage = {};
  std::optional<EnumBSMAttackEffect> attack_effect = {};
  std::optional<EnumBSMDamageCalculateMode> calc_mode = {};
  std::optional<bool> is_single_damage = {};
  std::optional<int32_t> displayer_id = {};
  const DisPlaySkillExtraData* data = nullptr;
  std::optional<bool> is_attacker = {};
  LogicCharacter* dead_character = nullptr;
  LogicCharacter* revive_character = nullptr;
  LogicCharacter* change_hp_character = nullptr;
  std::optional<int32_t> change_hp = {};
  std::optional<int32_t> cure = {};
  std::optional<bool> is_challenge_again = {};
};

// A buff, debuff, shield, aura or delayed effect on a unit's card. The simulation knows the fields and calls some of
// the hooks; here they do nothing. The rules of buffs (cardbattle/buffs/) derive the base of all kinds from this class.
//
// A hook that ends its own buff sets `to_be_deleted`, because others may be walking the unit's buffs.
class BSMBuffBase {
 public:
  virtual ~BSMBuffBase() = default;

  int32_t buff_id = 0;    // counts up over the battle
  int32_t effect_id = 0;  // the kind
  bool is_enbuff = false;
  int32_t effect_value = 0;
  int32_t duration = 0;  // frames
  int32_t original_duration = 0;
  LogicCharacter* target_card = nullptr;  // the holder
  LogicCharacter* giver_card = nullptr;
  bool is_accumulation = false;
  bool is_accumulation_with_same_skill = false;
  bool is_trigger_in_controlled = false;
  EnumBSMEffectFrom effect_from = EnumBSMEffectFrom::NormalSkill;
  bool is_passive_segment = false;
  BSMEffectDurationType duration_type = BSMEffectDurationType::Delay;
  int32_t effect_value_type = 0;
  RPGBattleSkill* source_skill = nullptr;
  BSMSkillSegment* source_skill_segment = nullptr;
  BSMEffect* source_effect = nullptr;
  int32_t rate = 0;
  EnumBSMTargetType affect_range{};
  bool to_be_deleted = false;
  fp range_x, range_y;
  int32_t take_effect_interval = 0;  // frames
  int32_t original_take_effect_interval = 0;
  int32_t m_take_effect_interval_elapse = 0;
  int32_t factor_index = 0;
  bool break_with_skill = false;
  bool removed_when_giver_died = false;
  bool removed_when_target_died = true;
  bool is_controll_buff = false;
  bool can_be_dispel = true;
  std::string buff_name = "default desc";
  bool show_icon = false;
  bool special_show = false;
  bool special_show_icon = false;
  std::vector<int32_t> buff_icon_list;
  std::vector<Shown> m_eff_list;
  LogicBattleManager* mLogicBattleManager = nullptr;
  uint32_t hooks = ~uint32_t{0};  // the hooks that the kind overrides, as bits; it is skipped for other events
  bool is_removed = false;        // it has left its list or is about to, and cannot be removed again

  virtual bool IsShield() const { return false; }
  virtual void OnAdded(const BuffEvent&) {}
  virtual void OnOtherBuffRemoved(BSMBuffBase* /*removed*/) {}
  virtual void OnSkillSegmentUsed(RPGBattleSkill*, BSMSkillSegment*) {}
  virtual void OnAttackSpecial(EnumBSMAttackEffect, LogicCharacter* /*attacker*/, LogicCharacter* /*target*/,
                               RPGBattleSkill*) {}
  virtual void OnAttack(const BuffEvent&) {}
  virtual void OnCastSkill(RPGBattleSkill*) {}
  virtual void OnCastSkillAfter(RPGBattleSkill*) {}
  virtual void OnTeammateCastSkill(LogicCharacter* /*caster*/, RPGBattleSkill*) {}
  virtual void OnCriticalStrike(const BuffEvent&) {}
  virtual void OnDead(const BuffEvent&) {}
  virtual void OnRevive(const BuffEvent&) {}
  virtual void OnHPChange(const BuffEvent&) {}
  virtual void OnWaveEnd(const BuffEvent&) {}
  virtual void OnKillEnemy(const BuffEvent&) {}
  virtual void OnSkillEnd(RPGBattleSkill*) {}
  virtual void OnSegDamageBefore(const BuffEvent&) {}
  virtual void OnSegDamageAfter(const BuffEvent&) {}
  virtual void HandleAbsorbDamage(BSMBuffBase* /*shield*/, int32_t /*amount*/) {}
  virtual void OnCharacterAttackBegin() {}
  virtual void OnCureOverflow(LogicCharacter* /*healer*/, LogicCharacter* /*healed*/, int32_t /*overflow*/,
                              bool /*is_healer*/) {}
  virtual int32_t OnCure(LogicCharacter* /*healer*/, int32_t amount) { return amount; }
  virtual void OnLinked() {}
  virtual void OnLinkBroken() {}
  virtual void OnTotemShow() {}
  virtual void OnTotemDisappear() {}
  virtual void OnAutoBattleChange(bool /*auto_battle*/) {}
  virtual void OnAbsorbDamage(BSMBuffBase* /*shield*/, int32_t /*amount*/) {}
  virtual void OnRemoved(const BuffEvent&) {}
  virtual void JustRemoveEffect(const BuffEvent&) {}
  virtual void OnBeforeTakeCure(const BuffEvent&) {}
  virtual void OnFrameUpdate() {}
  virtual void OnTakeEffectInterval() {}
  virtual int32_t CalculateDamage(LogicCharacter* /*attacker*/, LogicCharacter* /*target*/, BSMSkillSegment*,
                                  RPGBattleSkill*) {
    return 0;
  }
  virtual fp CalculateDamageMutiple(LogicCharacter* /*attacker*/, LogicCharacter* /*target*/, BSMSkillSegment*,
                                    RPGBattleSkill*, bool /*is_attacker*/) {
    return fp::_0;
  }
  virtual int32_t OnBeforeAttack(LogicCharacter* /*attacker*/, int32_t damage, EnumBSMDamageCalculateMode) {
    return damage;
  }

  // What the damage formula asks every buff: extra damage, and a factor, which a kind may give as the bonus alone (0.3
  // for 1.3). Without all four of segment, skill, target and attacker the answer is 0.
  int32_t OnCalculateDamage(const BuffEvent& event) {
    return IsWhole(event) ? CalculateDamage(event.attacker, event.target, event.skill_segment, event.skill) : 0;
  }
  fp OnCalculateDamageMutiple(const BuffEvent& event) {
    if (!IsWhole(event)) return fp::_0;
    const fp factor = CalculateDamageMutiple(event.attacker, event.target, event.skill_segment, event.skill,
                                             event.is_attacker.value_or(false));
    return factor < fp::_1 ? fp::_1 + factor : factor;
  }

 private:
  static bool IsWhole(const BuffEvent& event) {
    return event.attacker && event.target && event.skill_segment && event.skill;
  }
};
