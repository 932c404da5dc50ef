/*
 * Keeps one pool of shield points for all units that the buff covers. OnAdded puts the same shield
 * into the list of each unit, so a blow at one of them lowers the protection of all. The damage
 * chain calls AbsorbDamage through these lists, which hold plain pointers, so OnRemoved has to
 * take the shield out of each of them again.
 */
#include "cardbattle/buffs/calculator/BSMBuffShield.h"

#include <algorithm>
#include <cstdlib>

#include "cardbattle/buffs/core/RemainingShield.h"
#include "data/tables/DocmData.h"

// It skips the base step: a shield outlives the cast that has given it, even when that is broken off.
void BSMBuffShield::OnAdded(const BuffEvent&) {
  if (HasRow(factor_index + 2)) absorb_damage_percent = GiverParameter(2);
  m_initial_shield_value = m_remaining_shield_value = GetInitShieldValue();
  m_affect_character_list = GetAffectCharacterList();
  for (LogicCharacter* unit : m_affect_character_list) {
    ShieldsOf(unit).push_back(this);
    View().ShowShieldHud(unit, "+" + std::to_string(m_initial_shield_value));
  }
  ShowShieldBar();
}

void BSMBuffShield::OnRemoved(const BuffEvent&) {
  using enum EnumShieldType;
  for (LogicCharacter* unit : m_affect_character_list) {
    // Emptied before the percentages are asked, because this shield is still in the list then and
    // its points would keep a bar alive. A bar is hidden only when no other shield of that type
    // has anything left.
    m_remaining_shield_value = 0;
    for (const EnumShieldType type : {Physical, Magical, Universal}) {
      const bool is_used_up = RemainingShieldPercent(unit->m_card->round_buff_impact, type) <= fp::_0;
      if (is_show_progress_bar && is_used_up) View().HideShieldBarLater(unit, type);
    }
    std::erase(ShieldsOf(unit), this);
  }
}

CharacterList BSMBuffShield::GetAffectCharacterList() const {
  if (affect_range == EnumBSMTargetType::None) return {target_card};
  return Targets(target_card, affect_range);
}

int32_t BSMBuffShield::AbsorbDamage(int32_t damage) {
  const int32_t before = m_remaining_shield_value;
  // The pool may go below zero here, and the deficit flows back to the unit. With 30 points left
  // and a share of 50 percent, a blow of 100 takes 50, leaves -20 and returns 100 + 20 - 50 = 70.
  const int32_t taken = (fp(damage) * (fp(absorb_damage_percent) / fp::_10000)).AsInt();
  m_remaining_shield_value = before - taken;
  if (m_remaining_shield_value != before) {
    ShowShieldBar();
    ShowShieldDecreasedHud(std::min(before, taken));
  }
  int32_t overflow = 0;
  if (m_remaining_shield_value < 1) {
    if (!Bomb) to_be_deleted = true;
    OnShieldBroken();
    overflow = std::abs(m_remaining_shield_value);
  }
  m_remaining_shield_value = std::max(m_remaining_shield_value, 0);
  OnAbsorbDamage(this, before - m_remaining_shield_value);
  // The pool stays at 0 until Explode refills it. A blow that comes back during the explosion
  // therefore finds nothing to take and cannot set it off again.
  if (Bomb && before > 0 && m_remaining_shield_value < 1 && HasRow(factor_index + 1)) Explode();
  return damage + overflow - taken;
}

void BSMBuffShield::Explode() {
  const int32_t blast = GiverParameter(1);
  const auto mode = ShieldType == EnumShieldType::Physical ? EnumBSMDamageCalculateMode::PhysicalDamage
                                                           : EnumBSMDamageCalculateMode::MagicDamage;
  for (LogicCharacter* enemy : EnemiesAroundHolder(target_card->m_card->is_player, range_x, range_y)) {
    DoDamage(target_card, enemy, blast, mode);
  }
  m_remaining_shield_value = GetInitShieldValue();
  ShowEffect(target_card, "bomb");
  ShowShieldBar();
}

std::vector<BSMBuffShield*>& BSMBuffShield::ShieldsOf(LogicCharacter* unit) const {
  return *unit->m_card->round_buff_impact.GetShieldListByType(ShieldType);
}

// Asked before each GiverParameter call for an extra row, since the skill may be absent or have
// fewer factors.
bool BSMBuffShield::HasRow(int32_t row) const {
  return source_skill && row >= 0 && row < static_cast<int32_t>(source_skill->skill_factor_list.size());
}

void BSMBuffShield::ShowShieldBar() const {
  if (!is_show_progress_bar) return;
  for (LogicCharacter* unit : m_affect_character_list) {
    View().ChangeHP(unit, 0, EnumRPGBattleHudType::Shield, 0, ShieldType);
  }
}

void BSMBuffShield::ShowShieldDecreasedHud(int32_t amount) const {
  if (mLogicBattleManager->m_skip_show) return;
  for (LogicCharacter* unit : m_affect_character_list) {
    View().ShowDecreaseShieldHud(unit, "-" + DocmData::GetKMBTNum(amount));
  }
}
