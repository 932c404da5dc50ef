/*
 * Waits for an event and answers it by firing passive effects. A typical kind reads its row's
 * parameters in OnAdded, tests the event in a hook with IsWatched, and goes on through Fire, for
 * one skill of the holder, or through Trigger. The two same-time kinds look ahead in OnAdded at
 * the effects that Fire will start, so as to fit their duration or to end them later. Counts and
 * flags live in the buff, so a new one starts afresh.
 */
#include <set>

#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/SkillLookup.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"

// Buffs by which one thing brings about another: when it happens, the passive effects of a skill fire that wait for
// such a buff. For most it is a cast of the skill whose number is the value.

using enum EnumBSMBuffType::Id;
using Condition = BSMEffectTriggerCondition;

namespace {

// Numbers above this fire no skill in the two kinds that compare with it. It is a separate
// constant from SkillNumber::kEquipSkill, which tells Find how to take five.
constexpr int32_t kEquipSkill = 5;
constexpr int32_t kNoLimit = -1;

class SkillTrigger : public ReactingBuff {
 protected:
  bool IsWatched(const RPGBattleSkill* skill) const { return skill->skill_index == effect_value; }

  // From the holder. Skills that it lacks fire nothing.
  void Fire(const RPGBattleSkill* skill) const {
    BSMBuffUtil::TriggerSkillPassivePartEffect(target_card, skill, Condition::BuffTigger);
  }
  RPGBattleSkill* Find(int32_t number, unsigned five = SkillNumber::kEquipSkill) const {
    return FindSkill(*target_card->m_card, number, five);
  }
  // The effects that Fire fires, and those in the cast itself that wait for the same.
  BSMBuffUtil::EffectList EffectsOf(const RPGBattleSkill& skill) const {
    BSMBuffUtil::EffectList effects =
        BSMBuffUtil::GetPassiveSkillEffectListByTriggerCondition(&skill, Condition::BuffTigger);
    for (const BSMSkillSegment* segment : skill.normal_skill) {
      const auto further = BSMBuffUtil::GetSkillSegmentEffectListByTriggerCondition(segment, Condition::BuffTigger);
      effects.insert(effects.end(), further.begin(), further.end());
    }
    return effects;
  }
};

// -- Casts

class BSMBuffTriggerBuff : public SkillTrigger {
 public:
  void OnCastSkill(RPGBattleSkill* skill) override {
    if (IsWatched(skill)) Trigger(Condition::BuffTigger, nullptr);
  }
};

class BSMBuffSkillBuffTriggerBuff : public SkillTrigger {
 public:
  void OnAdded(const BuffEvent&) override {
    trigger_skill = HolderParameter(1);
    trigger_count = HolderParameter(2);
  }
  void OnCastSkill(RPGBattleSkill* skill) override {
    // With trigger_count 2 the first two watched casts pass at counts 0 and 1, and the third is
    // stopped at 2. With 0 none passes.
    if (!IsWatched(skill) || (trigger_count != kNoLimit && count >= trigger_count)) return;
    constexpr int32_t kOwnSource = -1;
    Fire(trigger_skill == kOwnSource ? source_skill : Find(trigger_skill));
    ++count;
  }

 private:
  int32_t trigger_skill = 0;
  int32_t count = 0, trigger_count = 0;
};

class BSMBuffSkillEndTriggerBuff : public SkillTrigger {
 public:
  void OnAdded(const BuffEvent&) override {
    can_trigger_count = HolderParameter(1);
    trigger_skill_index = HolderParameter(2);
  }
  void OnSkillEnd(RPGBattleSkill* skill) override {
    if (!IsWatched(skill) || (can_trigger_count != kNoLimit && trigger_count >= can_trigger_count)) return;
    // A number above five fires nothing, yet the end still counts towards the limit.
    if (trigger_skill_index <= kEquipSkill) Fire(Find(trigger_skill_index));
    ++trigger_count;
  }

 private:
  int32_t trigger_count = 0, can_trigger_count = 0;
  int32_t trigger_skill_index = 0;
};

class BSMBuffSkillSegUsedTriggerOtherBuff : public SkillTrigger {
 public:
  void OnSkillSegmentUsed(RPGBattleSkill* skill, BSMSkillSegment*) override {
    // Runs for each segment, so a cast that uses three segments fires three times.
    if (IsWatched(skill)) Fire(source_skill);
  }
};

// Once for each cast, with its first segment.
class BSMBuffAppointSegmentTrigger : public SkillTrigger {
 public:
  void OnAdded(const BuffEvent&) override { Debuger::LogError("指定技能段触发器:" + std::to_string(effect_value)); }
  void OnCastSkill(RPGBattleSkill* skill) override {
    if (!IsWatched(skill)) return;
    Debuger::LogError("OnCastSkill:" + std::to_string(skill->skill_index));
    isCastSkill = true;
  }
  void OnSkillSegmentUsed(RPGBattleSkill* skill, BSMSkillSegment*) override {
    if (!isCastSkill || !IsWatched(skill)) return;
    Debuger::LogError("技能段触发:" + std::to_string(effect_value));
    // Lowered before Trigger, so that a segment which the fired effects might bring about does not
    // fire again.
    isCastSkill = false;
    Trigger(Condition::AppointAttackTrigger, target_card);
  }

 private:
  bool isCastSkill = false;
};

// What fires lasts as long as a certain effect of the cast skill, from now on and for the rest of the battle.
class BSMBuffTriggerSkillBuffSameTimeBuff : public SkillTrigger {
 public:
  void OnAdded(const BuffEvent&) override {
    skill_index = HolderParameter(1);
    const int32_t trigger_buff_id = HolderParameter(2);
    // Stays 0 if the watched skill or the effect is not found, and 0 is then what the fired
    // effects get.
    int32_t buff_duration = 0;
    if (const RPGBattleSkill* watched = Find(effect_value, SkillNumber::kEquipOrFifth)) {
      for (const BSMSkillSegment* segment : watched->normal_skill) {
        for (const BSMEffect* effect : segment->effect_list) {
          // There is no early exit: if the effect occurs twice, with 100 and then 200, the later
          // 200 counts.
          if (effect->effect_id == trigger_buff_id) buff_duration = effect->duration;
        }
      }
    }
    if (const RPGBattleSkill* fired = Find(skill_index, SkillNumber::kEquipOrFifth)) {
      // Done once when the buff comes, so the duration is already in place at the first watched
      // cast.
      for (BSMEffect* effect : EffectsOf(*fired)) effect->duration = buff_duration;
    }
  }
  void OnCastSkill(RPGBattleSkill* skill) override {
    if (IsWatched(skill)) Fire(Find(skill_index));
  }

 private:
  int32_t skill_index = 0;
};

// What fires ends with the cast, and with it all buffs of these kinds on the holder.
class BSMBuffTriggerSkillSameTimeBuff : public SkillTrigger {
 public:
  void OnAdded(const BuffEvent&) override {
    trigger_skill_index = HolderParameter(1);
    const RPGBattleSkill* fired = Find(trigger_skill_index, SkillNumber::kEquipOrFifth);
    if (!fired) return;
    // Only the kinds are kept, as Fire has not made the buffs yet; the set takes a repeated kind
    // once.
    for (const BSMEffect* effect : EffectsOf(*fired)) trigger_buff_id.insert(effect->effect_id);
  }
  void OnCastSkill(RPGBattleSkill* skill) override {
    if (!IsWatched(skill)) return;
    Fire(Find(trigger_skill_index));
    // Each watched cast hangs its own end on its own player. If that has gone already, what was
    // fired is not ended from here.
    if (const auto player = skill->m_temp_skill_player.lock()) player->AddEndCallBack([this] { EndBuffs(); });
  }

 private:
  void EndBuffs() const {
    for (BSMBuffBase* buff : target_card->m_card->buff_list) {
      // Marks and does not erase, so buff_list stays whole while the loop walks it.
      if (trigger_buff_id.contains(buff->effect_id)) buff->to_be_deleted = true;
    }
  }

  int32_t trigger_skill_index = 0;
  std::set<int32_t> trigger_buff_id;
};

// -- Other events

class BSMBuffSpecifySkillSpecifyBuffRemovedTriggerOtherBuff : public SkillTrigger {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    _mSpecifyBuffId = Parameter(1);
  }
  void OnOtherBuffRemoved(BSMBuffBase* removed) override {
    // The null test has to come first, since IsWatched reads the skill's number. Both the skill
    // and the kind of the removed buff must fit.
    if (removed->source_skill && IsWatched(removed->source_skill) && removed->effect_id == _mSpecifyBuffId) {
      Fire(source_skill);
    }
  }

 private:
  int32_t _mSpecifyBuffId = 0;
};

// A kill with one skill lets the killer's effects fire that wait for kills: all of them, or those of another skill.
class BSMBuffSkillKillEnemyTriggerBuff : public SkillTrigger {
 public:
  void OnAdded(const BuffEvent&) override {
    kill_skill_index = HolderParameter(1);
    trigger_skill_index = HolderParameter(2);
  }
  void OnKillEnemy(const BuffEvent& event) override {
    // In this class effect_value is a mode and not a skill number, so IsWatched cannot serve; the
    // watched number is kill_skill_index. Kills without an attacker or a skill are passed over.
    if (!event.attacker || !event.skill || event.skill->skill_index != kill_skill_index) return;
    constexpr int32_t kAll = 1;
    if (effect_value == kAll) {
      BSMBuffUtil::TriggerPassiveSkillEffect(event.attacker, Condition::KillEnemy);
    } else if (trigger_skill_index <= kEquipSkill) {
      // Looked up on the killer's card, not the holder's, and fired with KillEnemy, which is why
      // Find and Fire are not used.
      const RPGBattleSkill* fired = FindSkill(*event.attacker->m_card, trigger_skill_index, SkillNumber::kEquipSkill);
      BSMBuffUtil::TriggerSkillPassivePartEffect(event.attacker, fired, Condition::KillEnemy);
    }
  }

 private:
  int32_t kill_skill_index = 0;
  int32_t trigger_skill_index = 0;
};

class BSMBuffEnemyDeathTrigger : public SkillTrigger {
 public:
  void OnAdded(const BuffEvent&) override { Debuger::LogError("敌方死亡触发器"); }
  void OnDead(const BuffEvent& event) override {
    LogicCharacter* dead = event.dead_character;
    // Sides are told by the giver, not the holder: a unit on the giver's own side fires nothing
    // when it dies.
    if (!dead || dead->m_card->is_player == giver_card->m_card->is_player) return;
    Debuger::LogError("死亡触发:" + std::to_string(dead->m_card->type_id));
    Trigger(Condition::BuffTigger, dead);
  }
};

// By chance, at each blow that somebody deals to the holder or the holder to somebody.
class BSMBuffRandomTriggerWhenGetHurt : public SkillTrigger {
 public:
  int32_t OnBeforeAttack(LogicCharacter* attacker, int32_t damage, EnumBSMDamageCalculateMode) override {
    // Roll stands last, so no number is drawn for blows of the giver or without damage. The test
    // is strict: with 3000, a roll of 2999 fires and 3000 does not.
    if (damage > 0 && !IsGiver(attacker) && Roll() < effect_value) Trigger(Condition::BuffTigger, target_card);
    return damage;
  }
};

}  // namespace

void AddSkillTriggerKinds(BuffRegistry& kinds) {
  // This one id is not simply the class name without BSMBuff, as the others below are.
  kinds.Add<BSMBuffTriggerBuff>(SkillTriggerBuff);
  kinds.Add<BSMBuffSkillBuffTriggerBuff>(SkillBuffTriggerBuff);
  kinds.Add<BSMBuffSkillEndTriggerBuff>(SkillEndTriggerBuff);
  kinds.Add<BSMBuffSkillSegUsedTriggerOtherBuff>(SkillSegUsedTriggerOtherBuff);
  kinds.Add<BSMBuffAppointSegmentTrigger>(AppointSegmentTrigger);
  kinds.Add<BSMBuffTriggerSkillBuffSameTimeBuff>(TriggerSkillBuffSameTimeBuff);
  kinds.Add<BSMBuffTriggerSkillSameTimeBuff>(TriggerSkillSameTimeBuff);
  kinds.Add<BSMBuffSpecifySkillSpecifyBuffRemovedTriggerOtherBuff>(SpecifySkillSpecifyBuffRemovedTriggerOtherBuff);
  kinds.Add<BSMBuffSkillKillEnemyTriggerBuff>(SkillKillEnemyTriggerBuff);
  kinds.Add<BSMBuffEnemyDeathTrigger>(EnemyDeathTrigger);
  kinds.Add<BSMBuffRandomTriggerWhenGetHurt>(RandomTriggerWhenGetHurt);
}
