#pragma once

#include "cardbattle/buffs/calculator/TargetRules.h"

// The target rules that look back at the earlier segments of the same cast.
namespace HistoryRules {

// Whether one of the segments from the first to the given one has reached the unit.
bool WasReached(const SegmentTargets* history, int32_t last_segment, const LogicCharacter* unit);

CharacterList RandomExcludeLastSkillSegmentTargets(const TargetQuery& query);
CharacterList NearestExcludeAllFrontSkillSegmentTargets(const TargetQuery& query);
CharacterList NearestExcludeAllFrontSkillSegmentOneTargets(const TargetQuery& query);
CharacterList NearestExcludeAllFrontSkillSegmentTargetsWithPriority(const TargetQuery& query);
CharacterList NearestCycle(const TargetQuery& query);
CharacterList SkillSegmentDamageRandom(const TargetQuery& query);
CharacterList LastSkillSegmentDamageRandom(const TargetQuery& query);
CharacterList LastSkillSegmentBumpTarget(const TargetQuery& query);
CharacterList LastSkillSegmentTargetList(const TargetQuery& query);

}  // namespace HistoryRules
