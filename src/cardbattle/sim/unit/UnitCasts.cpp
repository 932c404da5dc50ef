#include <algorithm>
#include <utility>

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// How a unit's casts begin and end by themselves. It casts one skill at a time.

RPGBattleSkill* LogicCharacter::GetSkillByTypeAndIndex(bool is_normal_attack, int32_t index) const {
  const bool is_twin = m_card->HasTwin() && m_card->HasTwinSkill() && m_card->round_buff_impact.change_to_twin;
  if (is_normal_attack) return is_twin ? m_card->m_twin_normal_attack : m_card->m_normal_attack;
  const std::vector<RPGBattleSkill*>& skills = is_twin ? m_card->m_twin_skill_list : m_card->m_skill_list;
  return index >= 0 && static_cast<size_t>(index) < skills.size() ? skills[index] : nullptr;
}

// Of the two notices one comes: the cast has ended, or it goes on but lets the next one begin. False when there is no
// such skill, or when what its beginning set off has killed the unit.
bool LogicCharacter::StartCast(RPGBattleSkill* skill, std::function<void()> ended, std::function<void()> released) {
  if (!skill) return false;
  const auto freed = [this](std::function<void()> then) {
    return [this, then = std::move(then)](bool) {
      m_displayer = nullptr;
      if (then) then();
    };
  };
  const bool was_dead = m_card->is_dead;
  m_cur_skill_stage = EnumSkillStage::ForepartAttack;
  const std::shared_ptr<LogicSkillPlayer> cast = mLogicBattleManager->mSkillPlayerMgr->DisplaySkill(
      this, skill, freed(std::move(ended)), freed(std::move(released)), nullptr);
  if (m_card->is_dead && !was_dead) {
    cast->Break();
    return false;
  }
  m_displayer = cast;
  return true;
}

// -- Skills with cooldowns

void LogicCharacter::CastPassiveSkill(RPGBattleSkill* skill, RPGBattleSkill* calc_cd_skill) {
  if (calc_cd_skill) {
    if (!std::exchange(calc_cd_skill->m_cur_wave_has_casted, true)) {
      calc_cd_skill->m_cur_cd = calc_cd_skill->FinalGeneralCD();
      calc_cd_skill->m_in_cast_first_cast_init_cd = false;
    }
    calc_cd_skill->m_cur_cd_elpase_time = 0;
  }
  const auto end = [this, skill] {
    m_last_cast_complete_skill = skill;
    SkillEnd(skill);
  };
  StartCast(skill, end, end);
}

// The buffs may change their list meanwhile.
void LogicCharacter::SkillEnd(RPGBattleSkill* skill) {
  const std::vector<BSMBuffBase*>& buffs = m_card->buff_list;
  for (size_t i = 0; i < buffs.size(); ++i) buffs[i]->OnSkillEnd(skill);
  skill->random_target = nullptr;
}

// -- The ultimate

void LogicCharacter::CastActiveSkill() {
  SpendUltimateEnergy();
  CastActiveFrame = m_cur_frame;
  View().Play(this, UnitCue::UltimateSkillBegin);
  if (m_card->is_player) mLogicBattleManager->SetLeftHasCastSkill();
  StopCastCurrentSkill(EnumStopSkillType::ByActiveSkill);

  RPGBattleSkill* skill = GetSkillByTypeAndIndex(false, 0);
  m_in_active_skill_forpart = true;
  const auto released = [this, skill] { ActiveSkillEnd(skill); };
  const auto ended = [this, skill] {
    if (mLogicBattleManager->m_time.HasFocusCharacter()) Pause();
    ActiveSkillEnd(skill);
  };
  if (!StartCast(skill, ended, released)) {
    m_in_active_skill_forpart = false;
    return;
  }
  if (NeedFocus()) TakeFocus(skill);
  if (!mLogicBattleManager->IsOnHookBattle()) View().UltimateSkillBeforeScaleHero(this, NeedFocus());
}

void LogicCharacter::SpendUltimateEnergy() {
  if (std::ranges::count(RPGBattleConfig::GetMapConfig().special_use_energy_card_list, m_card->type_id)) return;
  const int32_t half = (fp(m_card->m_max_energy) / fp::_2).AsInt();
  m_card->m_cur_energy = m_card->HalfEnergyReachFull() ? std::max(0, m_card->m_cur_energy - half) : 0;
}

void LogicCharacter::ActiveSkillEnd(RPGBattleSkill* skill) {
  if (!mLogicBattleManager->m_skip_show && NeedFocus()) {
    BattleHost::Current().BroadcastToLua("HeroBattleMain:action_fade_out_skill_name", "");
  }
  SkillEnd(skill);
}

// A boss in its changed form moves in its own way.
void LogicCharacter::BossDeform() {
  m_card->m_deform = "deformed";
  m_card->m_normal_attack->skill_action_id_suffix = m_card->m_deform;
  for (RPGBattleSkill* skill : m_card->m_skill_list) skill->skill_action_id_suffix = m_card->m_deform;
}
