#pragma once

#include "cardbattle/buffs/calculator/TargetRules.h"

// The target rules that look at ranges, among them those of normal attacks.
namespace AreaRules {

// What most of them are made of: the enemies around a point, first the units, then the special objects.
CharacterList EnemiesAround(const TargetQuery& query, const Vector3Fix& point);

CharacterList EnemyInCenterRange(const TargetQuery& query);
CharacterList RangeEnemy(const TargetQuery& query);
CharacterList EnemyFarestInRange(const TargetQuery& query);
CharacterList RandomThreeCardExcludeSelf(const TargetQuery& query);
CharacterList Nearest3rdAndBehindRange(const TargetQuery& query);
CharacterList EnemiesInFrontRange(const TargetQuery& query);
CharacterList EnemiesInFrontRangeExcludeLastSegmentTarget(const TargetQuery& query);
CharacterList RandomEnemyInNormalAttackRange(const TargetQuery& query);
CharacterList FarestEnemyAndNear(const TargetQuery& query);

// Whom a taunt, or a preference set by its buffs, makes the unit strike first. They count towards its number of
// targets.
CharacterList ForcedTargets(const TargetQuery& query);
CharacterList NormalAttackEnemy(const TargetQuery& query);
CharacterList NormalAttackSelf(const TargetQuery& query);

}  // namespace AreaRules
