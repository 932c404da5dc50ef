#pragma once

#include <vector>

#include "cardbattle/view/effects/HeldEffect.h"

// The flights of bullets. The simulation says when they start and arrive; their way is found here, between mount
// points. A bullet flies to its target, or to the point when it has none.
namespace CardView::Bullets {

using Info = RPGBattleEffectBullet;

HeldEffect DisplayNext(LogicSkillPlayer& cast, const Info& info, const HeldEffect& last);
void Turn(const HeldEffect& bullet, const Info& info, const LogicCharacter* target, Vector3 point, float seconds);
void Fly(const LogicSkillPlayer& cast, const HeldEffect& bullet, const Info& info, const LogicCharacter* target,
         Vector3 point, float seconds);
void FlyThrough(const LogicSkillPlayer& cast, const HeldEffect& bullet, const Info& info, const LogicCharacter* target,
                const std::vector<Vector3Fix>& path, float seconds);
void DisplayHit(LogicSkillPlayer& cast, const HeldEffect& bullet, const Info& info, const LogicCharacter* target);

}  // namespace CardView::Bullets
