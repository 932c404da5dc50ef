/*
 * Connects the battle simulation with the rest of the game: it hands over table rows and provides
 * texts, messages, result files and the time. Lookups pass straight on to JsonGameData, except
 * that a titan is converted from its protobuf row into a BattleTitan at each call. Neither class
 * keeps state of its own, so that what a call gives depends on the game's shared tables, packages
 * and resources at that moment.
 */
#include "app/BattleContent.h"

#include "assets/update/AssetUpdateManager.h"
#include "core/bus/MsgManager.h"
#include "core/device/DevicePaths.h"
#include "core/files/GuardedFiles.h"
#include "core/files/PackageFiles.h"
#include "data/tables/GameData.h"
#include "data/tables/JsonGameData.h"
#include "data/tables/game_main.pb.h"
#include "engine/content/BasicAssets.h"
#include "engine/content/Resources.h"
#include "engine/device/Work.h"
#include "engine/values/DateTime.h"
#include "engine/values/Error.h"

namespace {

std::vector<int32_t> ListOf(const google::protobuf::RepeatedField<int32_t>& numbers) {
  return {numbers.begin(), numbers.end()};
}

// Null without the table, too, so that the check of a battle's input names the titan.
const game_main::game_titan_cobra_game_titan_cobralist* FindTitan(int32_t id) {
  try {
    return GameData::GetTitanCobraByID(id);
  } catch (const Engine::KeyMissing&) {
    return nullptr;
  }
}

BattleTitan ForBattles(const game_main::game_titan_cobra_game_titan_cobralist& row) {
  BattleTitan titan;
  titan.element = row.a().a3();
  titan.attack_mode = row.a().a29();
  // Without a30 the twin keeps the default of BattleTitan, not the one that protobuf returns for
  // an unset field.
  if (row.a().has_a30()) titan.twin_id = row.a().a30();
  titan.melee = row.melee();
  titan.cooldown_init = ListOf(row.cooldown_init());
  titan.cooldown = ListOf(row.cooldown());
  for (const auto& skills : row.s()) titan.skills.push_back(ListOf(skills.list()));
  titan.player_initial_sequence = ListOf(row.initial_sequence().a());
  titan.enemy_initial_sequence = ListOf(row.initial_sequence().d());
  return titan;
}

}  // namespace

const GameMaxHero* GameBattleTables::GetMaxHeroByID(int32_t id) const {
  return JsonGameData::GetMaxHeroByID(id);
}
const CardSkillCobra* GameBattleTables::GetCardSkillCobraByID(int32_t id) const {
  return JsonGameData::GetCardSkillCobraByID(id);
}
const SkillEffectCobra* GameBattleTables::GetSkillEffectCobraByID(int32_t id) const {
  return JsonGameData::GetSkillEffectCobraByID(id);
}
const std::vector<int32_t>* GameBattleTables::GetBasicCobra() const {
  return JsonGameData::GetBasicCobra();
}
const BattleConstCobra* GameBattleTables::GetBattleConstCobra() const {
  return JsonGameData::GetBattleConstCobra();
}

const BattleTitan* GameBattleTables::GetTitanByID(int32_t id) const {
  const auto* row = FindTitan(id);
  if (!row) return nullptr;
  // Each call builds a new copy, so two calls for one id give different addresses: compare titans
  // by id. The task posted below shares ownership of the copy; without it the returned pointer
  // would dangle at once.
  auto titan = std::make_shared<const BattleTitan>(ForBattles(*row));
  // Like the other rows it is valid for the rest of the frame: it is freed when the next one begins.
  Engine::Post([titan] {});
  return titan.get();
}

std::optional<std::string> GameBattleHost::ReadText(std::string_view name) {
  // The name comes without its extension: "a" means a.txt in the package static_files and, failing
  // that, the resource UI/Scene/RpgBattle/a.
  if (auto text = PackageFiles::Current().LoadText("static_files", std::string(name) + ".txt")) return text;
  auto* resource = Engine::Resources::Load<Engine::TextAsset>("UI/Scene/RpgBattle/" + std::string(name));
  if (!resource) return std::nullopt;
  // The text is copied before the resource that holds it is unloaded.
  std::string text = resource->Text();
  Engine::Resources::Unload(resource);
  return text;
}

bool GameBattleHost::IsAssetDownloaded(std::string_view package, std::string_view asset) {
  return AssetUpdateManager::IsAssetDownloaded(package, asset);
}

void GameBattleHost::BroadcastToLua(std::string_view message, std::string_view payload) {
  MsgManager::BroadcastToLua(message, payload);
}

void GameBattleHost::WriteResultFile(std::string_view name, std::string_view text, bool append) {
  // Nothing is put between the two parts, so the data path has to end with a slash.
  const std::string folder = GetPersistentDataPath() + "battle_result/";
  GuardedFiles::CreateDirectory(folder);
  const std::string path = folder + std::string(name);
  append ? GuardedFiles::AppendFile(path, text) : GuardedFiles::SaveFile(path, text);
}

std::string GameBattleHost::LocalTime() {
  // Fourteen digits from the year down to the second, so such stamps sort as text in the order of
  // time while the local clock isn't set back.
  return Engine::DateTime::LocalNow().Text("yyyyMMddHHmmss");
}
