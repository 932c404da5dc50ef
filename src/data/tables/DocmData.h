#pragma once

#include <cstdint>
#include <string>

#include "core/json/JSONObject.h"
#include "engine/values/Value.h"

// Declared only: who reads the rows includes "data/tables/doc_main.pb.h".
namespace doc_main {
class doc_battle;
class doc_battle_Battle;
class doc_card;
class doc_card_NameDescStruct;
}  // namespace doc_main

// The ids of the battle's texts.
enum class DocBattleLabelId : int32_t {
  Missed = 1,
  Dodged,
  Second,
  KillRecoverEnergy,
  IncreasedDamage,
  DecreasedDamage,
  IncreasedDefense,
  DecreaseDefense,
  SpeedUpSkill,
  SlowDownSkill,
  IncreasedEnergyRecover,
  DecreaseEnergyRecover,
  ImmuneControll,
  ImmuneDamage,
  DecreaseShield,
};

// The texts that the game itself shows in a battle, in the player's language. As with GameData, tables and rows are
// good until the next Init (scripts get copies), and a table that did not come throws KeyMissing.
class DocmData {
 public:
  // Forgets what was read, so that newer tables count from now on. The program calls it.
  static void Init();

  static const doc_main::doc_card* GetDocCard();
  static const doc_main::doc_card_NameDescStruct* GetDocCardById(int32_t id);  // null without such a row
  static const doc_main::doc_battle* GetDocBattle();
  static const doc_main::doc_battle_Battle* GetDocBattleById(DocBattleLabelId id);  // never null
  // Always "": these texts have no names of cards.
  static std::string GetCardNameById(int32_t) { return {}; }

  // GetEscLabel(DocBattleLabelId::IncreasedDamage, {5}): the text with the values in its placeholders STRING0, STRING1
  // ...
  static std::string GetEscLabel(DocBattleLabelId label, const std::vector<Engine::Value>& values);
  // An abbreviated count, without its sign: 10000, 10K, 10M.
  static std::string GetKMBTNum(int32_t count);

  // What players are told of privacy before anything was loaded.
  static JSONObject GetUserPrivacyJson();

  static void Describe(Engine::TypeInfo<DocmData>& type);
};
