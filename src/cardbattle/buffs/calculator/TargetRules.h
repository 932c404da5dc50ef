#pragma once

#include "cardbattle/sim/BattleCalculator.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// A target query: whom does this rule pick for this unit? The rules are in a table by their number; most are
// put together from the same few picks (TargetPicks.h).
struct TargetQuery {
  LogicCharacter* card = nullptr;  // the unit that picks
  EnumBSMTargetType target_type{};
  ShapeType range_type{};
  fp damage_range_x = {}, damage_range_y = {};  // in map units
  // Whom the segments of the cast have reached so far: all, and the first of each blow. May be absent.
  const SegmentTargets* skill_segment_targets_dict = nullptr;
  const SegmentTargets* skill_segment_one_targets_dict = nullptr;
  int32_t cur_skill_seg_index = 0;
  BSMSkillSegment* skill_seg = nullptr;  // remembers random picks; may be absent
  bool consider_range = false;           // with those who stand around the first one

  LogicBattleManager& Battle() const { return *card->mLogicBattleManager; }
  RPGBattleSkill* SourceSkill() const { return skill_seg ? skill_seg->source_skill : nullptr; }

  // The living units that can be picked, in the order of their side.
  CharacterList Friends() const;  // including the unit that picks
  CharacterList Enemies() const;
  // The nearest first. When the player wants some attacked first, only those.
  CharacterList EnemiesByDistance() const;
};

// Takes the unit's side as it is; RPGBattleCalculator::GetTargetCardList flips it for a charmed one.
CharacterList GetRealTargetCardList(const TargetQuery& query);

// Whether a blow under this rule counts as one at a single unit.
bool IsSingleAttack(EnumBSMTargetType target_type, const LogicCharacter* attacker);
bool IsTargetRule(EnumBSMTargetType target_type);  // false: it picks nobody
bool IsNormalAttack(EnumBSMTargetType target_type);
