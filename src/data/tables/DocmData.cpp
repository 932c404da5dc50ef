/*
 * Hands out the texts of the game from two static tables, which the Data helpers parse at first
 * use and index at the first lookup by id. Init drops both tables, and with them the rows that
 * callers still point to. The privacy notice takes another way, from JSON built into the program,
 * so it needs no server table.
 */
#include "data/tables/DocmData.h"

#include "core/account/LoginModel.h"
#include "core/settings/BuiltInJson.h"
#include "data/tables/StaticTable.h"
#include "data/tables/doc_main.pb.h"
#include "engine/values/Text.h"

using doc_main::doc_battle;
using doc_main::doc_card;

void DocmData::Init() {
  Data::ForgetTables<doc_battle, doc_card>();
}

const doc_card* DocmData::GetDocCard() {
  return Data::ReadTable<doc_card>();
}

const doc_card::NameDescStruct* DocmData::GetDocCardById(int32_t id) {
  return Data::FindRow<doc_card>(id);
}

const doc_battle* DocmData::GetDocBattle() {
  return Data::ReadTable<doc_battle>();
}

const doc_battle::Battle* DocmData::GetDocBattleById(DocBattleLabelId id) {
  // Stands in for an id that the table lacks, so GetEscLabel can use the row unchecked. A missing
  // table still throws, because FindRow runs first.
  static const doc_battle::Battle missing = [] {
    doc_battle::Battle row;
    row.set_id(static_cast<int32_t>(DocBattleLabelId::Missed));
    row.set_name("空文案");
    return row;
  }();
  const doc_battle::Battle* row = Data::FindRow<doc_battle>(static_cast<int32_t>(id));
  return row ? row : &missing;
}

std::string DocmData::GetEscLabel(DocBattleLabelId label, const std::vector<Engine::Value>& values) {
  std::vector<std::string> texts;
  for (const Engine::Value& value : values) texts.push_back(value.Text());
  return Engine::FillPlaces(GetDocBattleById(label)->name(), texts);
}

std::string DocmData::GetKMBTNum(int32_t count) {
  // The sign is dropped in unsigned arithmetic, since negating the lowest int32_t would overflow:
  // -2147483648 becomes 2147483648 and ends as "2147M".
  const uint32_t size = count < 0 ? 0u - static_cast<uint32_t>(count) : static_cast<uint32_t>(count);
  if (size <= 10000) return std::to_string(size);
  // As players have always seen it, the K suffix is used up to and including 10000K.
  if (size <= 10000999) return std::to_string(size / 1000) + "K";
  // Divisions cut off, never round: 10999 gives "10K", 10000999 still "10000K", and 10001000 is
  // the first to give "10M".
  return std::to_string(size / 1000000) + "M";
}

JSONObject DocmData::GetUserPrivacyJson() {
  const std::string name = "Config/doc_user_privacy_";
  const JSONObject json = ReadBuiltInJson(name + LoginModel::GetCurLanguageString());
  // A language without a notice of its own gets the English one.
  return json ? json : ReadBuiltInJson(name + "english");
}
