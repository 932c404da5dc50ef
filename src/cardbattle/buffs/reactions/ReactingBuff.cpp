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

void ReactingBuff::CastThirdSkillLater(void (LogicCharacter::*afterwards)()) const {
  constexpr size_t kThird = 2;
  LogicCharacter* holder = target_card;
  holder->WaitUntil([holder] { return !holder->IsPlayingSkill(); },
                    [holder, afterwards] {
                      if (holder->m_card->is_dead) return;
                      const auto& skills = holder->m_card->m_skill_list;
                      if (skills.size() > kThird) holder->CastPassiveSkill(skills[kThird], skills[kThird]);
                      if (afterwards) (holder->*afterwards)();
                    });
}
