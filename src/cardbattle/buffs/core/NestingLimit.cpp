/*
 * Counts the nested calls and those of the frame on the battle itself. The constructor raises both
 * even when it refuses, so the destructor can lower the nesting without asking.
 */
#include "cardbattle/buffs/core/NestingLimit.h"

#include "base/runtime/GameMistakes.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/SkillRecords.h"

NestingLimit::NestingLimit(LogicBattleManager& battle, const RPGBattleSkill* skill)
    : m_battle(battle), m_isAllowed(++battle.m_battle_data.nested_calls < kMostCalls && !battle.IsGivenUp()) {
  if (!m_isAllowed && !battle.IsGivenUp()) {
    LogMistake("Buffs and damage cause one another without an end" + (skill ? " by the skill " + skill->skill_id : ""));
  }
  // Equality lets only the 10000th call give up, not those after it.
  if (++battle.m_battle_data.frame_calls == kMostCallsInFrame) {
    battle.GiveUp("damage and buffs come without an end", skill, "causes them");
  }
}

NestingLimit::~NestingLimit() {
  --m_battle.m_battle_data.nested_calls;
}
