/*
 * Holds the parts of the table shapes that need no template: the response to a repeated key, the
 * adding of a row of ready texts, and the lookup of one store entry for a caller.
 */
#include "framework/config/csv/Shapes.h"

#include "engine/device/ContentMistakes.h"
#include "engine/script/Collections.h"
#include "engine/script/ScriptObjects.h"
#include "engine/values/Format.h"

namespace MavoGame {

bool RepeatedKey::Report(const CsvRow& row, const Engine::Value& key) const {
  // LoadByKey does not come here for LaterWins. FirstWins logs if it has a pattern and goes on;
  // StopReading logs likewise but ends the load.
  if (action == Error) row.RefuseKey(key.Text());
  if (!logText.empty()) Engine::ReportMistake(Engine::Format(logText, key));
  return action != StopReading;
}

void AddRow(CsvExWrapper& table, std::initializer_list<std::string> cells) {
  const int32_t row = table.Rows().AddRow();
  int32_t column = 0;
  for (const std::string& cell : cells) table.Rows().SetData(row, column++, cell);
}

void ReturnStoreEntry(Engine::Call& call, const Engine::Type& type, void* store) {
  if (call.Count() < 1) throw Engine::ArgumentError("argument 1: the key is missing");
  // The key is read as an int32_t, so the store must have integer keys.
  const Engine::Value key = call.Get<int32_t>(0);
  if (auto* script = dynamic_cast<Engine::ScriptCall*>(&call)) {
    const Engine::Place& table = Engine::HandleAt(script->Lua(), 1)->place;
    Engine::DictionaryView(type, Engine::Place(store, type, table)).ReadEntry(*script, key);
    return;
  }
  // Callers other than scripts get the entry's value, or an empty value on a miss.
  const void* entry = type.find(store, key);
  call.ReturnValue(entry ? type.element->read(entry) : Engine::Value());
}

}  // namespace MavoGame
