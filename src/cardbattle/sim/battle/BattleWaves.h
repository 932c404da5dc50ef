#pragma once

#include <optional>

#include "cardbattle/sim/battle/BattlePart.h"
#include "cardbattle/sim/core/FixedVectors.h"
#include "cardbattle/sim/data/BattleInput.h"
#include "engine/values/Dictionary.h"

// How the battle and each of its waves start: positions to stand at and to walk to, first-attack delays, the effects
// that trigger at a start.
class BattleWaves : public BattlePart {
 public:
  using BattlePart::BattlePart;
  using LineLists = Engine::Dictionary<BattleLine, CharacterList>;

  void FirstStartCurWave();
  void StartCurWave();
  void InitFirstAttackDelayTime();
  static int32_t GetFirstAttackDelayTime(int32_t type_id, int32_t attack_range_order, bool is_player, bool is_titan);

  void TriggerLeftCharacterEffects(BSMEffectTriggerCondition trigger, BSMEffectDurationType duration_type,
                                   bool force_trigger_twin_effect);
  void TriggerCurWaveRightCharacterEffects(BSMEffectTriggerCondition trigger, BSMEffectDurationType duration_type,
                                           bool force_trigger_twin_effect);
  void TriggerAllCharacterEffects(BSMEffectTriggerCondition trigger, BSMEffectDurationType duration_type);
  void TriggerRelicBuff();
  void TriggerMainArtifactBuff();                           // of all
  void TriggerRightCharacterMainArtifactBuff();             // of the current wave
  void TriggerMainArtifactBuff(LogicCharacter* character);  // of one

  void CalCurLeftCharacterInitAndAlertPosList();
  void CalCharacterInitAndAlertPosList();
  void SetCharaterLocation();
  void MoveToNextInitPos();
  void CountBattleLineCharacter();
  void ClearBattleLine();
  void CalCurWaveCharacterAttackPoint(const LineLists& dic, const Vector3Fix& origin, bool is_player,
                                      bool need_update_all);
  void CoroutineMoveBeforeAttack(CharacterList chs, fp wait_time);
  void DelayClearCurWaveDieCharacter();
  // Whether the left side is still on its way to this wave's fight. Once it is not, what is left of the way is void.
  bool IsOnWayTo(int32_t wave) const;

  int32_t m_right_waves = 0;
  int32_t m_cur_right_wave = 0;              // from 1
  bool m_wave_end = false;                   // from a wave's end until the next one's move before attack
  std::vector<RPGBattleRelic> m_relic_list;  // empty once they have acted
  LineLists m_cur_left_characters_of_line = EmptyLines(), m_cur_right_characters_of_line = EmptyLines();
  int32_t m_first_start_wave_time = 0;                                                    // the battle's frame
  Engine::Dictionary<int32_t, bool> HaveRevivedCurWaveDict, HaveDelayRevivedCurWaveDict;  // by the givers' card ids
  bool m_first_start_wave = false;

 private:
  static LineLists EmptyLines() {
    return {{BattleLine::FrontLine, {}}, {BattleLine::MiddleLine, {}}, {BattleLine::BackLine, {}}};
  }
  bool TriggerStartEffects();
  void TriggerEffects(CharacterList characters, BSMEffectTriggerCondition trigger, BSMEffectDurationType duration_type,
                      bool force_trigger_twin_effect);
  void TriggerBeginEffects(LogicCharacter* character, const std::vector<RPGBattleSkill*>& skills,
                           std::optional<EnumBSMEffectFrom> from);
  void EndEmptyWave(int32_t wave);
};
