/*
 * Takes buffs off units, singly or by condition. Every removal ends in RemoveBuff, which runs the
 * last hook, takes the buff off the list, tells the remaining buffs and the view, and gives it
 * back to the arena. The Clear functions differ only in their condition and in the units they
 * walk, except ClearAllBuffEffect, which ends effects and leaves the list alone.
 */
#include <algorithm>
#include <utility>

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffWalks.h"

// How buffs are removed. Their last hooks may remove others and even kill, so every walk here goes from the last index
// down.

using enum DownwardWalk::Behind;

void BSMBuffUtil::RemoveBuff(BSMBuffBase* buff, LogicCharacter* unit, bool is_challenge_again) {
  // The mark is set before OnRemoved runs, so a hook that removes the same buff again returns here
  // at once instead of looping.
  if (std::exchange(buff->is_removed, true)) return;
  buff->OnRemoved({.is_challenge_again = is_challenge_again});
  // One that is being added is not on the list yet. It gets there in spite of this, and can be removed then.
  buff->is_removed = std::erase(unit->m_card->buff_list, buff) > 0;
  // The buff is off the list by now, so it does not hear of its own removal.
  for (BSMBuffBase* other : FixedWalk(unit, BuffHook::OnOtherBuffRemoved)) other->OnOtherBuffRemoved(buff);
  LogicBattleManager& battle = *unit->mLogicBattleManager;
  battle.View().RemoveBuff(unit, buff);
  // Comes last, because the other buffs and the view are still handed the buff above.
  if (buff->is_removed) battle.m_arena.Retire(buff);
}

namespace {

template <class Condition>
void RemoveWhere(LogicCharacter* unit, DownwardWalk::Behind behind, Condition condition,
                 bool is_challenge_again = false) {
  for (BSMBuffBase* buff : DownwardWalk(unit, behind)) {
    if (condition(*buff)) BSMBuffUtil::RemoveBuff(buff, unit, is_challenge_again);
  }
}

}  // namespace

void BSMBuffUtil::RemoveBuffByType(LogicCharacter* unit, int32_t effect_id) {
  RemoveWhere(unit, PassOver, [effect_id](const BSMBuffBase& buff) { return buff.effect_id == effect_id; });
}

void BSMBuffUtil::ClearAllBuff(LogicCharacter* unit, bool clear_eff_from_passive_skill, bool clear_artifact_buff,
                               bool is_challenge_again) {
  const auto goes = [=](const BSMBuffBase& buff) {
    // Buffs without removed_when_target_died stay whatever the two flags say; the flags only
    // decide whether artifact and passive buffs go as well.
    return buff.removed_when_target_died &&
           (clear_artifact_buff || buff.effect_from != EnumBSMEffectFrom::MainArtifact) &&
           (clear_eff_from_passive_skill || buff.effect_from != EnumBSMEffectFrom::PurePassiveSkill);
  };
  RemoveWhere(unit, End, goes, is_challenge_again);
}

void BSMBuffUtil::ClearAllShieldBuff(LogicCharacter* unit) {
  RemoveWhere(unit, End, [](const BSMBuffBase& buff) { return buff.IsShield(); });
}

void BSMBuffUtil::ClearAllDeBuff(LogicCharacter* unit) {
  RemoveWhere(unit, PassOver, [](const BSMBuffBase& buff) { return !buff.is_enbuff && buff.can_be_dispel; });
}

void BSMBuffUtil::ClearAllEnBuff(LogicCharacter* unit) {
  RemoveWhere(unit, PassOver, [](const BSMBuffBase& buff) {
    // The can_be_dispel flag is not asked here, unlike in ClearAllDeBuff.
    return buff.is_enbuff && buff.duration_type != BSMEffectDurationType::Persistent && !buff.is_passive_segment &&
           buff.effect_from != EnumBSMEffectFrom::MainArtifact;
  });
}

void BSMBuffUtil::ClearNoRoundCardBuff(LogicCharacter* unit) {
  RemoveWhere(unit, PassOver,
              [](const BSMBuffBase& buff) { return buff.duration_type == BSMEffectDurationType::Immediate; });
}

void BSMBuffUtil::ClearBuffWhenGiverDie(LogicCharacter* giver) {
  for (LogicCharacter* unit : UnitWalk(*giver->mLogicBattleManager)) {
    RemoveWhere(unit, PassOver, [giver](const BSMBuffBase& buff) {
      // Givers are matched by card id, not by pointer.
      return buff.removed_when_giver_died && buff.giver_card->m_card->id == giver->m_card->id;
    });
  }
}

void BSMBuffUtil::ClearBuffWhenSkillStop(LogicCharacter* giver, const RPGBattleSkill* skill) {
  for (LogicCharacter* unit : UnitWalk(*giver->mLogicBattleManager)) {
    RemoveWhere(unit, PassOver, [giver, skill](const BSMBuffBase& buff) {
      // The giver is read first, so every buff on the walked units needs one, while a buff without
      // a source skill just stays.
      return buff.giver_card->m_card->id == giver->m_card->id && buff.source_skill &&
             buff.source_skill->skill_id == skill->skill_id;
    });
  }
}

void BSMBuffUtil::ClearAllBuffEffect(LogicCharacter* unit) {
  for (BSMBuffBase* buff : DownwardWalk(unit, End)) RemoveBuffEffect(buff, unit);
}

void BSMBuffUtil::RemoveBuffEffect(BSMBuffBase* buff, LogicCharacter* unit) {
  buff->JustRemoveEffect({});
  unit->mLogicBattleManager->View().RemoveBuffEffect(unit, buff);
}

bool BSMBuffUtil::HasDeBuff(const LogicCharacter* unit) {
  // Debuffs that cannot be dispelled count too, so this can still be true after ClearAllDeBuff. An
  // empty list gives false.
  return !std::ranges::all_of(unit->m_card->buff_list, &BSMBuffBase::is_enbuff);
}
