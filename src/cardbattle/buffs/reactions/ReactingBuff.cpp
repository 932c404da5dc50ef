/*
 * Draws the laser between two units and gives its effects back. The result is empty when display
 * is skipped or no effect is found, and returning an empty list does nothing.
 */
#include "cardbattle/buffs/reactions/ReactingBuff.h"

std::vector<Shown> ReactingBuff::ShowLaser(LogicCharacter* from, LogicCharacter* to, std::string_view suffix) const {
  if (mLogicBattleManager->m_skip_show) return {};
  const EffectInfo info = BSMBuffUtil::GetBuffEffectInfoByBuff(this, suffix);
  return info ? View().StaticDisplayLaser(from, info.get(), {to}) : std::vector<Shown>();
}

void ReactingBuff::ReturnEffects(std::vector<Shown>& effects) const {
  for (const Shown& effect : effects) {
    if (effect) View().ReturnEffect(effect);
  }
  effects.clear();
}
