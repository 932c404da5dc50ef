/*
 * Fetches localised texts from a script function and caches the answers by document. The lookups
 * by table row and by number end in the GetLabel that takes names, which alone touches the shared
 * state: the function and its cache. No value means that no text was found, whereas an empty text
 * is a valid answer.
 */
#include "framework/runtime/bridge/FGDocmData.h"

#include "core/lua/LuaManager.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Text.h"
#include "framework/config/show/TextTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FightSession.h"

namespace MavoGame {
namespace {

struct FGDocmState {
  Engine::ScriptFunction _getLabelLuaFunc;
  // By document, then by id and field.
  Engine::Dictionary<std::string, Engine::Dictionary<std::string, FGDocmData::Label>> _docDataDict;
};

}  // namespace

void FGDocmData::Init() {
  Engine::FreshState<FGDocmState>() = {};
}

FGDocmData::Label FGDocmData::GetLabelByCfg(int32_t index) {
  const std::shared_ptr<TextCsvData> row = FightTable<CsvTextInfoCfg>(eAC_CsvTextInfoCfg)->GetData(index);
  return row ? GetLabel(row->DocIndex, row->FieldIndex, row->TextIndex) : std::nullopt;
}

FGDocmData::Label FGDocmData::GetLabel(int32_t docIndex, int32_t fieldIndex, int32_t docId) {
  // Both lists have three entries, so 0 to 2 are valid. For example, 0, 1 and 1000 ask for
  // "content" of text 1000 in "doc_fightgame".
  if (docIndex < 0 || docIndex >= std::ssize(DocList) || fieldIndex < 0 || fieldIndex >= std::ssize(FieldList))
    return std::nullopt;
  return GetLabel(DocList[docIndex], FieldList[fieldIndex], docId);
}

FGDocmData::Label FGDocmData::GetLabel(std::string_view doc_name, std::string_view field_name, int32_t docId) {
  if (FightSession::Current().isFightScene() || !LuaManager::Instance) return "";
  FGDocmState& state = Engine::FreshState<FGDocmState>();
  // Looked up at first use; the cache starts empty along with the function.
  if (!state._getLabelLuaFunc) state = {LuaManager::GetLuaFunction("DataDocm.GetFieldCustom"), {}};
  const Engine::ScriptFunction function = state._getLabelLuaFunc;
  if (!function) throw Engine::NullReference("the scripts have no function DataDocm.GetFieldCustom");

  // Id 1000 and field "name" give the key "1000 name".
  const std::string key = std::to_string(docId).append(" ").append(field_name);
  if (const Label* cached = state._docDataDict[doc_name].Find(key)) return *cached;
  // The stage that shows the text goes on without it.
  using Answer = std::optional<Label>;
  // The outer optional is empty when the call failed, the inner one when the scripts answered
  // without a text.
  const Answer label =
      Engine::Guarded(Answer(), [&] { return Answer(function.Invoke<Label>(doc_name, docId, field_name, true)); });
  // A failure is not cached, so the next request asks again.
  if (!label) return std::nullopt;
  // Fetched anew, as the script may have called Init meanwhile.
  auto& cache = state._docDataDict[doc_name];
  // At 50 texts the cache is emptied, and the 51st starts it again.
  if (cache.Count() >= MAX_NUM) cache.Clear();
  return cache.Set(key, *label);
}

std::string FGDocmData::GetEscLabel(int32_t docIndex, int32_t fieldIndex, int32_t docId,
                                    const std::vector<Engine::Value>& param_list) {
  std::vector<std::string> values;
  for (const Engine::Value& value : param_list) values.push_back(Engine::Replace(value.Text(), "%%", "%%%%"));
  return Engine::FillPlaces(GetLabel(docIndex, fieldIndex, docId).value_or(""), values);
}

}  // namespace MavoGame
