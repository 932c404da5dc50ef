#pragma once

#include "cardbattle/sim/BattleCalculator.h"

// A question about targets: whom does this rule pick for this unit? The rules are in a table by their number; most differ
// in one function only.
struct TargetQuery {
  LogicCharacter* card = nullptr;  // who asks
  EnumBSMTargetType target_type{};
  ShapeType range_type{};
  fp damage_range_x = {}, damage_range_y = {};  // in map units
  // Whom the segments of the cast have reached so far: all, and the first of each blow. May be absent.
  const SegmentTargets* skill_segment_targets_dict = nullptr;
  const SegmentTargets* skill_segment_one_targets_dict = nullptr;
  int32_t cur_skill_seg_index = 0;
  BSMSkillSegment* skill_seg = nullptr;  // remembers random picks; may be absent
  bool consider_range = false;           // with those who stand around the first one
};

// Takes the unit's side as it is; RPGBattleCalculator::GetTargetCardList turns it for a charmed one.
CharacterList GetRealTargetCardList(const TargetQuery& query);

// -- What the rules are made of

CharacterList FilterOutForbidSelectedCharacter(CharacterList characters);
CharacterList RemoveCardFromList(CharacterList characters, const LogicCharacter* card);  // its first entry
CharacterList GetRandomCardByCount(CharacterList characters, int32_t count, LogicBattleManager& battle);
CharacterList GetRandomTargetList(BSMSkillSegment* segment, const CharacterList& characters, int32_t count,
                                  LogicBattleManager& battle);
LogicCharacter* GetMinHPPercentCard(const CharacterList& characters);
LogicCharacter* GetMinHPValueCard(const CharacterList& characters);
LogicCharacter* GetMaxForceCharacter(const CharacterList& characters);
LogicCharacter* FindCardByPos(const CharacterList& characters, int32_t pos);
CharacterList FindEnemiesInCenterRange(LogicCharacter* attacker, ShapeType range_type, fp damage_range_x,
                                       fp damage_range_y);
