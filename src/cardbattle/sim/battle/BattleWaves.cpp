/*
 * Starts a wave: clears what was noted for the last one, sets the first-attack delays, triggers
 * the start effects, then works out positions and sends both sides on their way. Effects run in
 * the middle of this and can end the wave or the battle, so the stages compare the current wave
 * with the one they began with. FirstStartCurWave wraps the same start with what happens once a
 * battle.
 */
#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/data/TableRows.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

using LogicBattleUtil::TimeToFrame;

void LogicBattleManager::FirstStartCurWave() {
  m_first_start_wave = true;
  m_first_start_wave_time = CurrentFrame();
  // The player's inputs are set up before the wave starts, because StartCurWave already triggers
  // effects.
  m_player_inputs.Repeat(*mInput);
  if (m_is_record) m_player_inputs.StartRecordQuitBattle(mInput->m_quit_battle_duration);
  StartCurWave();
}

void LogicBattleManager::StartCurWave() {
  // Kept in a local, as the member can move on to the next wave while the effects run.
  const int32_t wave = m_cur_right_wave;
  // A giver who revived somebody in the last wave counts as not having done so in this one.
  HaveRevivedCurWaveDict.Clear();
  HaveDelayRevivedCurWaveDict.Clear();
  m_has_first_enter_atk_state_player = false;
  InitFirstAttackDelayTime();
  if (!TriggerStartEffects()) return;

  CalCurLeftCharacterInitAndAlertPosList();
  // In the first wave the left side still stands where the loading of the characters has put it,
  // so it has no way to go.
  if (wave > 1) MoveToNextInitPos();
  // Comes after the start effects, because these can kill or summon units and so change who stands
  // in the lines.
  CountBattleLineCharacter();
  const RPGBattleMapModel& map = m_map_model;
  // Waves count from 1 and the origins from 0. A map with fewer origins than waves makes at()
  // throw.
  CalCurWaveCharacterAttackPoint(m_cur_left_characters_of_line, map.m_left_attack_coordinate_origin.at(wave - 1), true,
                                 true);
  CalCurWaveCharacterAttackPoint(m_cur_right_characters_of_line, map.m_right_attack_coordinate_origin.at(wave - 1),
                                 true, true);

  const fp wait = RPGBattleConfig::GetMapConfig().GetCurRightWaitTime(map.m_map_type, wave);
  // In the first wave the left side sets out at once and only the right side waits. From the
  // second on both wait equally long.
  CoroutineMoveBeforeAttack(m_cur_left_wave_character, wave == 1 ? fp::_0 : wait);
  CoroutineMoveBeforeAttack(*m_cur_right_wave_character, wait);
  // The number is captured by value, so one frame later the call still knows which wave it was
  // meant for.
  mLogicFrameTimer->DelayFrame(1, [this, wave] { EndEmptyWave(wave); });

  for (LogicCharacter* enemy : *m_cur_right_wave_character) {
    if (enemy->m_card->is_boss) View().Play(enemy, UnitCue::BossCome);
  }
  View().StartCurWave();
}

// Effects can kill. False when they have ended the wave: the next one has begun meanwhile, and this start is over.
bool LogicBattleManager::TriggerStartEffects() {
  using enum BSMEffectTriggerCondition;
  constexpr BSMEffectDurationType all = BSMEffectDurationType::All;
  const int32_t wave = m_cur_right_wave;
  // Reads the members anew at each call, so it notices a change made by the stage just before it.
  const auto goesOn = [&] { return m_cur_right_wave == wave && !m_battle_end; };
  // The left side stays for the whole battle, so its BattleBegin effects, the relics and the
  // artifacts have their turn in wave 1 only. The right side is new in each wave and gets its
  // BattleBegin every time.
  if (wave == 1) {
    TriggerLeftCharacterEffects(BattleBegin, all, true);
    TriggerRelicBuff();
    TriggerMainArtifactBuff();
  }
  if (goesOn()) TriggerCurWaveRightCharacterEffects(BattleBegin, all, true);
  if (goesOn()) TriggerLeftCharacterEffects(WaveStart, all, false);
  if (goesOn()) TriggerCurWaveRightCharacterEffects(WaveStart, all, false);
  return goesOn();
}

// -- The first attacks

void LogicBattleManager::InitFirstAttackDelayTime() {
  // Both sides are copied into the loop, so the sort leaves the order of the real lists alone.
  for (CharacterList side : {m_cur_left_wave_character, *m_cur_right_wave_character}) {
    // Units that share a slot keep their order in the list, which std::sort would not promise.
    std::stable_sort(side.begin(), side.end(), [](const LogicCharacter* a, const LogicCharacter* b) {
      return a->m_card->m_pos < b->m_card->m_pos;
    });
    int32_t order = 0;
    for (LogicCharacter* character : side) {
      const RPGBattleCard& card = *character->m_card;
      // The dead take no place in the order: with slots 1, 3 and 4 and the unit at 3 dead, slot 1
      // gets order 0 and slot 4 gets order 1.
      if (card.is_dead) continue;
      card.GetFirstCastSkill()->m_init_cd =
          GetFirstAttackDelayTime(card.type_id, order++, card.is_player, card.is_titan);
      character->ResetCurWaveFirstAttackFlag();
    }
  }
}

int32_t LogicBattleManager::GetFirstAttackDelayTime(int32_t type_id, int32_t attack_range_order, bool is_player,
                                                    bool is_titan) {
  const auto delayOf = [&](const std::vector<int32_t>& players, const std::vector<int32_t>& enemies) {
    const auto& delays = is_player ? players : enemies;
    // Clones and summons may crowd a side beyond the table. They wait as long as the last in it.
    const size_t order = std::min<size_t>(attack_range_order, delays.size() - 1);
    // With five delays, orders 0 to 4 take their own entry and order 7 takes the one at index 4.
    // For an empty table the size minus one wraps round to a huge number, so the order stays as it
    // is and at() throws.
    return TimeToFrame(TableRows::Scaled(delays.at(order)));
  };
  if (is_titan) {
    const BattleTitan& titan = TableRows::Titan(type_id);
    return delayOf(titan.player_initial_sequence, titan.enemy_initial_sequence);
  }
  const auto& sequence = TableRows::Hero(type_id).rpg.initial_sequence;
  return delayOf(sequence.a, sequence.b);
}

// -- Effects that trigger at a start. A summon inserts into the list being iterated, hence the copies.

void LogicBattleManager::TriggerEffects(CharacterList characters, BSMEffectTriggerCondition trigger,
                                        BSMEffectDurationType duration_type, bool force_trigger_twin_effect) {
  for (LogicCharacter* character : characters) {
    // Asked at each turn and not beforehand, because the effect of one unit may have killed
    // another that is still in the copied list.
    if (character->m_card->is_dead) continue;
    Rules().TriggerPassiveSkillEffect(character, trigger, duration_type, force_trigger_twin_effect);
  }
}

void LogicBattleManager::TriggerLeftCharacterEffects(BSMEffectTriggerCondition trigger,
                                                     BSMEffectDurationType duration_type,
                                                     bool force_trigger_twin_effect) {
  TriggerEffects(m_cur_left_wave_character, trigger, duration_type, force_trigger_twin_effect);
}

void LogicBattleManager::TriggerCurWaveRightCharacterEffects(BSMEffectTriggerCondition trigger,
                                                             BSMEffectDurationType duration_type,
                                                             bool force_trigger_twin_effect) {
  TriggerEffects(*m_cur_right_wave_character, trigger, duration_type, force_trigger_twin_effect);
}

void LogicBattleManager::TriggerAllCharacterEffects(BSMEffectTriggerCondition trigger,
                                                    BSMEffectDurationType duration_type) {
  TriggerLeftCharacterEffects(trigger, duration_type, false);
  // The list is looked up only when the left side is through, so these are the enemies of
  // whichever wave is current by then.
  TriggerCurWaveRightCharacterEffects(trigger, duration_type, false);
}

void LogicBattleManager::TriggerRelicBuff() {
  // The exchange empties the member before the first effect runs, so a relic cannot act twice,
  // even if this is called again meanwhile.
  for (const RPGBattleRelic& relic : std::exchange(m_relic_list, {})) {
    // One skill is made for each relic, at level 1, and shared by all characters that the relic
    // fits.
    RPGBattleSkill* skill = RPGBattleCardSkillModel::GetSkillByIdAndLevel(m_arena, relic.skill_id, 1);
    for (LogicCharacter* character : CharacterList(m_cur_left_wave_character)) {
      if (!relic.IsFit(character->m_card->m_main_property, character->m_card->m_camp_type)) continue;
      TriggerBeginEffects(character, {skill}, std::nullopt);
    }
  }
}

void LogicBattleManager::TriggerMainArtifactBuff() {
  for (LogicCharacter* character : CharacterList(m_cur_left_wave_character)) {
    TriggerMainArtifactBuff(character);
  }
  // When the beginning has killed the first wave, the next one has had its effects with that.
  if (m_cur_right_wave == 1) TriggerRightCharacterMainArtifactBuff();
}

void LogicBattleManager::TriggerRightCharacterMainArtifactBuff() {
  for (LogicCharacter* character : CharacterList(*m_cur_right_wave_character)) {
    TriggerMainArtifactBuff(character);
  }
}

void LogicBattleManager::TriggerMainArtifactBuff(LogicCharacter* character) {
  const std::vector<RPGBattleSkill*>& skills = character->m_card->m_main_artifact_skill_list;
  if (!skills.empty()) TriggerBeginEffects(character, skills, EnumBSMEffectFrom::MainArtifact);
}

void LogicBattleManager::TriggerBeginEffects(LogicCharacter* character, const std::vector<RPGBattleSkill*>& skills,
                                             std::optional<EnumBSMEffectFrom> from) {
  const std::vector<BSMEffect*> effects = Rules().GetAllPassiveSkillEffectListByFilterCondition(
      skills, BSMEffectTriggerCondition::BattleBegin, BSMEffectDurationType::All);
  // The origin is written into the effects themselves before they trigger. Artifacts mark theirs
  // as MainArtifact, while relics pass nothing and each effect keeps the origin it had.
  for (BSMEffect* effect : effects) effect->effect_from = from.value_or(effect->effect_from);
  Rules().TriggerEffectList(effects, character);
}
