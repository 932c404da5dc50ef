/*
 * Gives the scripts access to the static functions of the table classes, and makes values they can
 * keep out of rows that belong to the tables. Each Describe function lists the names that scripts
 * can call on one class, and DescribeTables enters the classes in the registry. Rows of the JSON
 * tables go through CopyOf, protobuf messages through the ForScripts overloads, and other
 * functions are bound directly.
 */
#include "data/module.h"

#include "data/tables/DataOp.h"
#include "data/tables/DocmData.h"
#include "data/tables/GameData.h"
#include "data/tables/JsonGameData.h"
#include "data/tables/SvrMetaManager.h"
#include "data/tables/doc_main.pb.h"
#include "engine/values/TypeInfo.h"

namespace {

// Scripts may keep a row indefinitely, so they get copies.
template <class Row>
Engine::Value CopyOf(const Row* row) {
  // A null row is never dereferenced but becomes an empty Value, so scripts can test the result
  // for nil.
  return row ? Engine::Conversion<Row>::To(*row) : Engine::Value();
}

// The overloads for single rows have to stand above the templates: these functions are not in the
// namespaces of the messages, so the templates find only what is declared before them.
Engine::Value ForScripts(const doc_main::doc_battle::Battle& row) {
  return Engine::Table{{"id", row.id()}, {"name", row.name()}};
}
Engine::Value ForScripts(const doc_main::doc_card::NameDescStruct& row) {
  return Engine::Table{{"id", row.id()}, {"name", row.name()}, {"desc", row.desc()}, {"nick_name", row.nick_name()}};
}
// For a row, the plain overloads above win over this template, so it gets the messages that hold a
// list. A new kind of row without its own overload ends up here and fails to compile for want of
// list().
template <class Table>
Engine::Value ForScripts(const Table& table) {
  // The whole table is converted anew on each call, so a script that needs many texts should keep
  // the result. An empty table gives an empty list, not nil.
  std::vector<Engine::Value> rows;
  for (const auto& row : table.list()) rows.push_back(ForScripts(row));
  return Engine::Table{{"list", Engine::List(std::move(rows))}};
}
// A pointer to const fits both templates, and this one wins as the more specialised. It removes
// the pointer and then leaves the choice between row and list to the overloads.
template <class Message>
Engine::Value ForScripts(const Message* message) {
  return message ? ForScripts(*message) : Engine::Value();
}

}  // namespace

void SvrMetaManager::Describe(Engine::TypeInfo<SvrMetaManager>& type) {
  type.Property<&MetaVersion, &SetMetaVersion>("MetaVersion")
      .Method<&Init>("Init")
      .Method<&LoadStaticFiles>("LoadStaticFiles")
      .Method<&SetMetaData>("SetMetaData")
      .Method<&GetMetaData>("GetMetaData");
}

void GameData::Describe(Engine::TypeInfo<GameData>& type) {
  type.Method<&InitData>("InitData");
}

void DocmData::Describe(Engine::TypeInfo<DocmData>& type) {
  type.Method<&Init>("Init")
      // The texts of all cards, in the field `list`.
      .Method<[] { return ForScripts(GetDocCard()); }>("GetDocCard")
      // The texts of a card; nil for an unknown id.
      .Method<[](int32_t id) { return ForScripts(GetDocCardById(id)); }>("GetDocCardById")
      // The texts of the battle, in the field `list`.
      .Method<[] { return ForScripts(GetDocBattle()); }>("GetDocBattle")
      // A text of the battle; a row with the name "空文案" when there is none.
      .Method<[](DocBattleLabelId id) { return ForScripts(GetDocBattleById(id)); }>("GetDocBattleById")
      .Method<&GetCardNameById>("GetCardNameById")
      .Method<&GetEscLabel>("GetEscLabel")
      .Method<&GetKMBTNum>("GetKMBTNum")
      .Method<&GetUserPrivacyJson>("GetUserPrivacyJson");
}

void JsonGameData::Describe(Engine::TypeInfo<JsonGameData>& type) {
  using Callback = const Engine::Callback<void()>&;
  // The address of an overloaded function is ambiguous, so Pick names the signature that is meant.
  // Both forms of a function share one script name and differ in their argument.
  type.Method<Engine::Pick<void(const std::string&, Callback)>(&LoadJsonStr)>("LoadJsonStr")
      .Defaults(nullptr)
      .Method<Engine::Pick<void(const Texts&, Callback)>(&LoadJsonStr)>("LoadJsonStr")
      .Defaults(nullptr)
      .Method<Engine::Pick<void(const JSONObject&)>(&Init)>("Init")
      .Method<Engine::Pick<void(const Texts&)>(&Init)>("Init")
      .Method<&DocumentInit>("DocumentInit")
      .Method<&LoadGameJson>("LoadGameJson")
      .Method<[](int32_t id) { return CopyOf(GetMaxHeroByID(id)); }>("GetMaxHeroByID")
      .Method<[](int32_t id) { return CopyOf(GetCardSkillCobraByID(id)); }>("GetCardSkillCobraByID")
      .Method<[](int32_t id) { return CopyOf(GetSkillEffectCobraByID(id)); }>("GetSkillEffectCobraByID")
      .Method<[] { return CopyOf(GetBasicCobra()); }>("GetBasicCobra")
      .Method<[] { return CopyOf(GetBattleConstCobra()); }>("GetBattleConstCobra");
}

// These addresses are taken without Pick, which works only while each name has a single overload.
void DataOp::Describe(Engine::TypeInfo<DataOp>& type) {
  type.Method<&HasIdfaAd>("HasIdfaAd")
      .Method<&GetOpClientConfJson>("GetOpClientConfJson")
      .Method<&GetOpClientExtraInfo>("GetOpClientExtraInfo")
      .Method<&GetConfigSdkSwitchInfo>("GetConfigSdkSwitchInfo")
      .Method<&GetProjectSdkInitDict>("GetProjectSdkInitDict")
      .Method<&GetMaxInitLimitTime>("GetMaxInitLimitTime")
      .Method<&GetIdfaUiSetting>("GetIdfaUiSetting")
      .Method<&GetUiShowBySetting>("GetUiShowBySetting")
      .Method<&GetCmpSwitch>("GetCmpSwitch")
      .Method<&GetCmpSettingID>("GetCmpSettingID")
      .Method<&GetUserPrivacyJson>("GetUserPrivacyJson")
      .Method<&GetUserPrivacyValueByKey>("GetUserPrivacyValueByKey")
      .Method<&GetMaintainDict>("GetMaintainDict")
      .Method<&GetForceUpdateDict>("GetForceUpdateDict")
      .Method<&GetSubForceUpdateDict>("GetSubForceUpdateDict");
}

void DescribeTables(Engine::ClassRegistry& registry) {
  registry.Add<SvrMetaManager>();
  registry.Add<GameData>();
  registry.Add<DocmData>();
  // GetDocBattleById takes this type as its parameter, so it is registered along with the tables.
  registry.Add<DocBattleLabelId>();
  registry.Add<JsonGameData>();
  registry.Add<DataOp>();
}
