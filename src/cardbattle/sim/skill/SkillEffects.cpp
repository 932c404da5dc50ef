/*
 * Shows the effects and lasers of a cast and remembers in m_effectPlaces, under the file name,
 * where each one stands. Moves and other effects look their positions up there, so the simulation
 * keeps these places itself and does not ask the view for them. DisplayEffect finds the targets,
 * and ShowEffect notes the place before the view is called. A skill that an action releases is
 * passed on to the caster.
 */
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

using EffectTarget = EnumRPGBattleEffectTargetType;

// The targets are looked for in hidden battles, too: the queries may draw random numbers.
Shown LogicSkillPlayer::DisplayEffect(const EffectInfo& info, bool is_bullet) {
  if (!info) return nullptr;
  CharacterList targets;
  switch (info->loaded_location) {
    case EffectTarget::SkillSegmentTargets:
    case EffectTarget::SkillSegmentTargetExceptSelf:
      if (!m_skill->normal_skill.empty()) targets = GetSkillSemgentDamageTargetList(NextAttackSegement());
      break;
    case EffectTarget::SkillSegmentTargetsCenter:
      // Without a segment there is no centre, so nothing is shown or remembered.
      if (NoNextAttackSegement()) return nullptr;
      targets = GetCurrentTargets();
      break;
    default:
      break;
  }
  return ShowEffect(info, targets, is_bullet);
}

Shown LogicSkillPlayer::ShowEffect(const EffectInfo& info, const CharacterList& targets, bool is_bullet) {
  if (!info->id.empty()) RememberPlace(*info, targets);  // without an id there is nothing to be seen
  return mLogicBattleManager->View().DisplayEffect(this, info.get(), targets, is_bullet);
}

void LogicSkillPlayer::RememberPlace(const RPGBattleEffectInfo& info, const CharacterList& targets) {
  // One name has one place. With several targets each overwrites the one before, and the last unit
  // stays.
  const auto remember = [&](EffectPlace place) { m_effectPlaces.Set(info.fileName, std::move(place)); };
  const auto remembersUnits = [&](bool with_caster) {
    for (LogicCharacter* unit : targets) {
      if (with_caster || unit != m_attacker) remember({unit});
    }
  };
  switch (info.loaded_location) {
    case EffectTarget::SkillSegmentTargets:
      return remembersUnits(true);
    case EffectTarget::SkillSegmentTargetExceptSelf:
      return remembersUnits(false);
    case EffectTarget::Self:
      // A place with a unit follows that unit. The centres below are fixed points, worked out now,
      // and do not move with their units.
      return remember({m_attacker});
    case EffectTarget::SelfCenter:
      return remember({nullptr, nullptr, GetSelfCenter(m_attacker)});
    case EffectTarget::EnemeyCenter:
      return remember({nullptr, nullptr, GetEnemyCenter(m_attacker)});
    case EffectTarget::EnemeyBackRow:
      return remember({nullptr, nullptr, GetEnemyBackrowCenter(m_attacker)});
    case EffectTarget::SkillSegmentTargetsCenter:
      return remember({nullptr, nullptr, GetCharacterListCenter(targets)});
    case EffectTarget::Effect:
      // Copies where the other effect is at this moment and does not follow it; an unknown name
      // gives zero.
      return remember({nullptr, nullptr, PositionOf({nullptr, info.mount_effect_name})});
    case EffectTarget::FurthestSkillSegmentTarget:
      break;
  }
}

void LogicSkillPlayer::DisplayLaser(const EffectInfo& info) {
  if (NoNextAttackSegement()) return;
  CharacterList targets = GetCurrentTargets();
  if (info->loaded_location == EffectTarget::FurthestSkillSegmentTarget && !targets.empty()) {
    LogicBattleManager::SortByDistance(targets, m_attacker);
    // After the sort by distance from the caster the last one is the furthest, and only it is
    // kept.
    targets = {targets.back()};
  }
  // The laser counts as standing at its caster, not at its targets, and has no place when it hits
  // nobody.
  if (!targets.empty() && !info->id.empty()) m_effectPlaces.Set(info->fileName, {m_attacker});
  mLogicBattleManager->View().DisplayLaser(this, info.get(), targets);
}

// A battle that is given up is still watched until its units rest, and a skill that casts itself would never let them.
void LogicSkillPlayer::DisplayReleaseSkill(const RPGBattleActionReleaseSkill& release_skill) {
  if (mLogicBattleManager->IsGivenUp()) return;
  // The data counts skills from 1 and the lookup from 0, so idx 1 asks for index 0. A skill that
  // is not found or still locked is passed over.
  RPGBattleSkill* skill =
      m_attacker->GetSkillByTypeAndIndex(release_skill.IsNormalAttackSkill(), release_skill.idx - 1);
  if (skill && skill->UnLock()) m_attacker->CastPassiveSkill(skill, nullptr);
}
