#include <utility>

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "core/json/JSONObject.h"

// Death and revival. A dead unit keeps its position and its state.

void LogicCharacter::AddKillNum() {
  if (mLogicBattleManager->IsOnHookBattle() || !m_card->is_player) return;
  View().ChangeKillNum(this, ++kill_enemy_num);
}

void LogicCharacter::Die(LogicCharacter* killer) {
  LogicBattleManager& battle = *mLogicBattleManager;
  if (killer) {
    killer->AddKillNum();
    killer->AddEnergy(killer->m_card->m_kill_enemy_add_energy, !battle.IsOnHookBattle(), EnumEnergyChangeType::Kill,
                      false);
  }
  StopCurMove();
  ResetSkillCD();
  m_card->is_dead = true;
  m_card->m_die_energy = std::exchange(m_card->m_cur_energy, 0);
  StopCastCurrentSkill(EnumStopSkillType::ByDead);
  StopSkillWhenDie();

  Rules().HandleBuffOnDead(this);
  Rules().ClearAllBuff(this, true, false, false);
  Rules().ClearBuffWhenGiverDie(this);
  battle.AddCurWaveDieCharacter(this);
  StartCast(m_card->m_die_skill, nullptr, nullptr);
  View().Play(this, UnitCue::Die);
  Rules().TriggerFriendDead(this);
  Rules().TriggerSelfDead(this);
  Rules().TriggerEnemyDead(this);
  Rules().TriggerCharacterDead(this);

  battle.HandleCharacterDie(this);
  if (battle.IsOnHookBattle()) LeaveOnHookBattle();
}

void LogicCharacter::MakeRoom() {
  m_makesRoom = true;
  Die(nullptr);
  m_makesRoom = false;
}

// On-hook battles have no waves: the scripts send new enemies when they hear of a death.
void LogicCharacter::LeaveOnHookBattle() {
  constexpr int32_t kFramesUntilGone = 360;
  DelayBattle(kFramesUntilGone, [this] {
    if (m_card->is_dead) mLogicBattleManager->RemoveCharacter(this);
  });
  if (m_card->is_player || m_makesRoom) return;  // nobody has to take its place
  const auto alive = static_cast<int32_t>(mLogicBattleManager->GetRightCharacters(false, false).size());
  const Engine::Vector3 position = GetPosition().ToVector3();
  JSONObject message(JSONObject::Type::OBJECT);
  message.AddField("monster_rest_count", alive - 1);
  message.AddField("card_id", m_card->type_id);
  message.AddField("position_x", position.x);
  message.AddField("position_y", position.y);
  message.AddField("position_z", position.z);
  BattleHost::Current().BroadcastToLua("user:onhook_card_battle_monster_die", message.print());
}

// The HP come from whoever revives the unit.
void LogicCharacter::Revive() {
  EnumReviveType& type = m_card->round_buff_impact.m_revive_type;
  SetIsReviving(true);
  if (type == EnumReviveType::PlaySkillAction) {
    ActualRevive();
  } else {
    // Somebody else may have done it by then.
    DelayOwn(RPGBattleConfig::GetAttackConfig().revive_stay_duration, [this] {
      if (Reviving()) ActualRevive();
    });
  }
  if (m_card->is_player) {
    View().SetHeroIconBtn(this, true);
    View().Play(this, UnitCue::ResetAvatarGray);
  }
  type = EnumReviveType::General;
}

void LogicCharacter::SetIsReviving(bool reviving) {
  mLogicBattleManager->Wake(this);
  m_card->m_reviving = reviving;
  if (reviving) ++m_revivals;
}

// Nothing is revived between two waves, and some skills revive others only. When the cast has gone, with its bullets,
// nobody waits for this unit any more.
void LogicCharacter::ReviveByCast(RPGBattleSkill* skill) {
  CastPassiveSkill(skill, skill);
  if (!m_card->is_dead) return;
  SetIsReviving(true);
  WaitUntil([cast = m_displayer] { return !cast || cast->HasLeft(); },
            [this, revival = m_revivals] {
              if (revival != m_revivals) return;  // somebody else revives it
              SetIsReviving(false);
              m_card->round_buff_impact.m_revive_type = EnumReviveType::General;
              mLogicBattleManager->EndEmptyWave(mLogicBattleManager->m_cur_right_wave);
            });
}

void LogicCharacter::ActualRevive() {
  m_card->is_dead = false;
  m_card->m_cur_energy = std::exchange(m_card->m_die_energy, 0);
  View().ChangeEnergy(this, m_card->m_cur_energy, 0, false, EnumEnergyChangeType::General);
  mLogicBattleManager->RemoveCurWaveDieCharacter(this);
  SetIsReviving(false);
  Rules().HandleBuffOnRevive(this);
  Rules().TriggerPassiveSkillEffect(this, BSMEffectTriggerCondition::BattleBegin, BSMEffectDurationType::All, false);
}

void LogicCharacter::WaveEnd() {
  m_last_cast_complete_skill = nullptr;
  m_cur_wave_entered_attack_state = false;
  Rules().ClearAllBuff(this, false, false, false);
  Rules().TriggerBuffOnWaveEnd(this);
}
