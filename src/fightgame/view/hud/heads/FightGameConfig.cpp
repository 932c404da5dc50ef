/*
 * Chooses the font size of a hit from rules set in the scene. FontSizeOfHit takes a base size,
 * asks GetFontSizeConfig for the rule with the same two flags, and scales the base by the first
 * pair that covers the damage.
 */
#include "fightgame/view/hud/heads/FightGameConfig.h"

#include <algorithm>
#include <iterator>

#include "engine/values/Numbers.h"

namespace MavoGame {

std::shared_ptr<DamgeFontSizeConfig> FightGameConfig::GetFontSizeConfig(bool isCritical, bool isSkill) {
  // A critical hit without a skill uses slot 2, one with a skill slot 3. The initial -1 forces a
  // search on first use.
  int32_t& index = FontConfigIndexList[2 * isCritical + isSkill];
  // Scripts may have shortened the list since the index was cached.
  if (index < 0 || index >= std::ssize(FontSizeConfigs)) {
    const auto found = std::ranges::find_if(FontSizeConfigs, [&](const auto& rule) {
      return rule && rule->isCritical == isCritical && rule->isSkill == isSkill;
    });
    if (found == FontSizeConfigs.end()) return nullptr;
    index = static_cast<int32_t>(found - FontSizeConfigs.begin());
  }
  return FontSizeConfigs[index];
}

int32_t FightGameConfig::FontSizeOfHit(bool isCritical, bool isSkill, float damagePercent) {
  const int32_t base = isCritical ? CriticalFontSize : NormalFontSize;
  const std::shared_ptr<DamgeFontSizeConfig> rule = GetFontSizeConfig(isCritical, isSkill);
  if (!rule) return base;
  // Pairs must be in ascending order of DamgePercent. With limits 0.1 and 0.5, scales 1 and 1.5
  // and base 96, damage 0.3 gives 144, while 0.6 exceeds both and gives the plain 96.
  for (const std::shared_ptr<Damage2ScalePair>& pair : rule->PairList) {
    if (pair && damagePercent <= pair->DamgePercent)
      return Engine::ToInteger(pair->FontScale * static_cast<float>(base));
  }
  return base;
}

}  // namespace MavoGame
