#pragma once

#include <cstdint>
#include <string>

#include "cardbattle/sim/BattleView.h"
#include "engine/values/TypeInfoFwd.h"

// The sounds of skills, buffs and deaths. Each playing sound of a skill has a source of its own, filed under its unit,
// so that a broken cast falls silent; a unit's normal attack cuts off its last one. Clips are loaded on demand and
// pooled. A hidden battle makes no sounds of its own.
class RPGBattleMusicManager {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleMusicManager>& type);

  static void Init();
  static void Unit();  // at a battle's end: what plays goes on to its end, what still loads will not play

  // `id` is a skill index for the sounds of skills, and an effect id for those of buffs, whose card is the giver's.
  static void PlayBattleSound(BattleSound sound, const RPGBattleCard& card, int32_t id);
  static void PlayDieMusic(int32_t card_type_id, bool is_titan);
  // Loads the clip at once. The source ends after one pass unless it still plays then.
  static void Play(const std::string& sound_name, bool loop, float volume, int32_t card_unique_id, int32_t skill_index);

  static void StopCurCharacterMusicSource(int32_t card_unique_id);
  static void PauseAllMusicSource();
  static void RestarstAllMusicSource();
};
