#include "cardbattle/sim/unit/LogicBossBomb.h"

#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"

void LogicBossBomb::SetBombValue(int32_t damage, fp distance) {
  damage_value = damage;
  dis_x = distance;
}

void LogicBossBomb::AddHP(int32_t /*hp*/, LogicCharacter* /*attacker*/, bool /*force*/) {}

// Those whom it hits may hit back while it still goes off.
int32_t LogicBossBomb::DecreaseHP(int32_t /*hp*/, LogicCharacter* /*attacker*/, EnumRPGBattleHudType /*hudType*/) {
  if (m_card->is_dead || std::exchange(m_hasGoneOff, true)) return 0;
  BattleCalculator& calculator = mLogicBattleManager->mSkillPlayerMgr->Calculator();
  for (LogicCharacter* enemy :
       mLogicBattleManager->GetEnemiesInDis(this, ShapeType::Ellipse, dis_x, dis_x, true, false)) {
    calculator.DoDamage(this, enemy, damage_value, false, EnumBSMAttackEffect::Normal,
                        EnumBSMDamageCalculateMode::PhysicalDamage, nullptr, nullptr, true);
  }
  Die(nullptr);
  return 0;
}

// It leaves in silence: nobody is rewarded, and no wave ends.
void LogicBossBomb::Die(LogicCharacter* /*killer*/) {
  m_card->is_dead = true;
  EndFrameUpdate();
  mLogicBattleManager->remove_new_character_object(this, m_card->is_player);
  BattleView& view = mLogicBattleManager->View();
  if (destroy_effect) view.PlayEffectOnWorld(GetPosition(), destroy_effect.get());
  view.Play(this, UnitCue::Die);
  mLogicBattleManager->RetireUnit(this);
}
