#include "ui/widgets/list/ListedItems.h"

#include <exception>
#include <utility>

#include "engine/values/Dictionary.h"
#include "engine/values/Text.h"
#include "ui/widgets/list/ItemFields.h"

using Engine::Value;

namespace Widgets {
namespace {

using Keys = std::vector<Value>;  // the way to a field in an item's table

std::vector<std::pair<Value, Value>> FieldsOf(const Value& value) {
  if (const auto* table = value.Find<Engine::ScriptTable>()) return table->Entries();
  std::vector<std::pair<Value, Value>> fields;
  if (const auto* table = value.Find<Engine::Table>(); table && *table) {
    for (const auto& [key, field] : table->Items()) fields.emplace_back(key, field);
  }
  return fields;
}

// A class of the scripts may refuse to be asked for a field that it lacks.
Value FieldAt(const Keys& keys, Value value) try {
  for (const Value& key : keys) {
    const auto* scriptTable = value.Find<Engine::ScriptTable>();
    const auto* table = value.Find<Engine::Table>();
    value = scriptTable ? scriptTable->Get(key) : table ? table->Get(key.Text()) : Value();
  }
  return value;
} catch (const std::exception&) {
  return {};
}

// Such as "id", "heroId", "hero_id" and "guid", but not "bid" and "paid".
bool IsNameOfId(const std::string& name) {
  return name == "id" || name.ends_with("Id") || name.ends_with("ID") || name.ends_with("_id") ||
         Engine::ToLower(name).ends_with("uid");
}

// Adds what may tell the item apart, or only ids. A table that was made anew is known by its own fields.
void AddFields(const Value& value, const Keys& keys, const Neighbours& neighbours, const ListedItems& before,
               const ListedItems& now, bool onlyIds, std::vector<ItemField>& fields) {
  const auto read = [keys](const ListedItem& item) { return FieldAt(keys, *item.data); };
  const auto isKept = [&](const ListedItem& item) { return read(item) == value; };
  if (!IsMadeAnew(value) || FindOnly(now, neighbours.itemName, isKept) != kHasGone) {
    const bool isId = keys.empty() || IsNameOfId(keys.back().Text());
    if (isId || !onlyIds) {
      fields.push_back({isId, read, neighbours.Collect(before, read), neighbours.Collect(now, read)});
    }
    return;
  }
  constexpr size_t kMaxDepth = 3;
  if (keys.size() == kMaxDepth) return;
  for (const auto& [key, inner] : FieldsOf(value)) {
    Keys deeper = keys;
    deeper.push_back(key);
    AddFields(inner, deeper, neighbours, before, now, onlyIds, fields);
  }
}

}  // namespace

bool IsSameItem(const ListedItem& a, const ListedItem& b) {
  if (a.itemName != b.itemName) return false;
  return a.hash.empty() || b.hash.empty() ? *a.data == *b.data : a.hash == b.hash;
}

bool IsMadeAnew(const Value& value) {
  using enum Value::Kind;
  const Value::Kind kind = value.GetKind();
  return kind == Record || kind == List || kind == Table || kind == ScriptFunction || kind == ScriptTable;
}

int32_t FindAgain(int32_t index, const ListedItems& before, const ListedItems& now) {
  const ListedItem item = before.at(index);
  const auto find = [&](const auto& isSame) {
    return FindOnly(before, item.itemName, isSame) == index ? FindOnly(now, item.itemName, isSame) : kIsUnnamed;
  };
  if (!item.hash.empty()) {
    const int32_t found = find([&](const ListedItem& other) { return other.hash == item.hash; });
    const auto hasNone = [](const ListedItem& other) { return other.hash.empty(); };
    if (found >= 0 || (found == kHasGone && FindOnly(now, item.itemName, hasNone) == kHasGone)) return found;
  }
  if (item.isByIndex) return kIsUnnamed;
  const Neighbours neighbours(index, before);
  const auto search = [&](bool onlyIds) {
    std::vector<ItemField> fields;
    AddFields(*item.data, {}, neighbours, before, now, onlyIds, fields);
    return FindByFields(neighbours, fields, now);
  };
  const int32_t named = search(true);  // which spares the look at dozens of other fields
  return named >= 0 ? named : search(false);
}

}  // namespace Widgets
