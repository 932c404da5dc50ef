#pragma once

#include <atomic>
#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

// Declared only: who reads the rows includes "data/tables/game_main.pb.h".
namespace game_main {
class game_card_cobra;
class game_card_cobra_game_card_cobralist;
class game_max_hero;
class game_max_hero_game_max_herolist;
class game_card_skill_cobra;
class game_card_skill_cobra_CardSkill;
class game_skill_effect_cobra;
class game_skill_effect_cobra_SkillEffect;
class game_titan_cobra;
class game_titan_cobra_game_titan_cobralist;
class game_card_attribute_cobra;
class game_card_attribute_cobra_game_card_attribute_cobralist;
class game_basic_cobra;
class game_alliance_hunt_atk;
class game_pvp_play_speed_up_cobra;
class game_battle_const_cobra;
}  // namespace game_main

// The designers' tables. Each is read when it is first asked for, which takes a moment for the large ones; InitData has
// those that battles need most read on a thread beforehand.
//
// Main thread only. Tables and rows are valid until the next Init; rows that don't exist are null. A table that did not
// come throws KeyMissing.
class GameData {
 public:
  // Forgets all tables, since an update may have brought new ones.
  static void Init();
  static void InitData();
  static void InitThread();  // ends that thread

  static const game_main::game_card_cobra* GetCardCobra();
  static const game_main::game_max_hero* GetMaxHero();
  static const game_main::game_card_skill_cobra* GetCardSkillCobra();
  static const game_main::game_skill_effect_cobra* GetSkillEffectCobra();
  static const game_main::game_titan_cobra* GetTitanCobra();
  static const game_main::game_card_attribute_cobra* GetGameCardAttributeCobra();
  static const game_main::game_basic_cobra* GetBasicCobra();
  static const game_main::game_alliance_hunt_atk* GetAllianceHunterAttack();
  static const game_main::game_pvp_play_speed_up_cobra* GetPVPPlaySpeedUp();
  static const game_main::game_battle_const_cobra* GetBattleConstCobra();

  static const game_main::game_card_cobra_game_card_cobralist* GetCardCobraByID(int32_t id);
  static const game_main::game_max_hero_game_max_herolist* GetMaxHeroByID(int32_t id);
  static const game_main::game_card_skill_cobra_CardSkill* GetCardSkillCobraByID(int32_t id);
  static const game_main::game_skill_effect_cobra_SkillEffect* GetSkillEffectCobraByID(int32_t id);
  static const game_main::game_titan_cobra_game_titan_cobralist* GetTitanCobraByID(int32_t id);
  static const game_main::game_card_attribute_cobra_game_card_attribute_cobralist* GetCardAttributeCobraById(
      int32_t id);

  static inline std::atomic<bool> m_has_init = false;  // that thread has read all of its tables

  static void Describe(Engine::TypeInfo<GameData>& type);
};
