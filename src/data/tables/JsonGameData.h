#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "core/json/JSONObject.h"
#include "data/tables/BattleRecords.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"

// The five tables that battles read most, as the scripts hand them over: JSON texts under the names of the tables. Each
// load replaces all five, one by one; a table that is missing or doesn't fit throws, and those after it stay as they
// were.
//
// The main thread reads them while a worker replaces them. What it was given is valid for the rest of its frame;
// scripts get copies.
class JsonGameData {
 public:
  using Texts = Engine::Dictionary<std::string, std::string>;

  // Loads the tables' texts from a JSON object, on a worker. The callback comes on the main thread when all five are
  // there.
  static void LoadJsonStr(const std::string& json, const Engine::Callback<void()>& callback);
  static void LoadJsonStr(const Texts& texts, const Engine::Callback<void()>& callback);
  // Loads the tables' texts at once.
  static void Init(const JSONObject& texts);
  static void Init(const Texts& texts);
  // Loads the tables at once from an object that has them themselves instead of their texts.
  static void DocumentInit(const JSONObject& tables);
  // Loads the tables at once from a file as DocumentInit takes it.
  static void LoadGameJson(const std::string& path);

  // A hero of the card battle; nil before the tables are loaded, and for an unknown id.
  static const GameMaxHero* GetMaxHeroByID(int32_t id);
  // A skill of the card battle; nil before the tables are loaded, and for an unknown id.
  static const CardSkillCobra* GetCardSkillCobraByID(int32_t id);
  // What a skill of the card battle does; nil before the tables are loaded, and for an unknown id.
  static const SkillEffectCobra* GetSkillEffectCobraByID(int32_t id);
  // Numbers for the card battle's formulas; nil before the tables are loaded.
  static const std::vector<int32_t>* GetBasicCobra();
  // The card battle's constants; nil before the tables are loaded.
  static const BattleConstCobra* GetBattleConstCobra();

  static void Describe(Engine::TypeInfo<JsonGameData>& type);

 private:
  static void Load(const std::function<std::string(const std::string& table)>& textOf);
};
