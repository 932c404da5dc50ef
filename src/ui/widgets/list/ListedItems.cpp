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

// The fields of an item's table, as the item and its neighbours have them.
class FieldSearch {
 public:
  FieldSearch(int32_t index, const ListedItems& before, const ListedItems& now)
      : m_index(index), m_itemName(before.at(index).itemName), m_neighbours(index), m_before(before), m_now(now) {}

  // A table that was made anew is known by its own fields.
  void Add(const Value& value, const Keys& keys) {
    const auto read = [&](const ListedItem& item) { return FieldAt(keys, *item.data); };
    const auto readAll = [&](const ListedItems& items) { return m_neighbours.Collect(items, m_itemName, read); };
    const bool isId = keys.empty() || IsNameOfId(keys.back().Text());
    ItemField field{isId, readAll(m_before), readAll(m_now)};
    if (!IsMadeAnew(value) || std::ranges::count(field.now, value)) {
      m_fields.push_back(std::move(field));
      m_keys.push_back(keys);
      return;
    }
    constexpr size_t kMaxDepth = 3;
    if (keys.size() == kMaxDepth) return;
    for (const auto& [key, inner] : FieldsOf(value)) {
      Keys deeper = keys;
      deeper.push_back(key);
      Add(inner, deeper);
    }
  }

  int32_t Find() const {
    const auto [index, field] = FindByFields(m_index - m_neighbours.first, m_neighbours.first, m_fields);
    if (index >= 0) return m_neighbours.first + index;
    if (field < 0) return index;
    // It may have gone far away.
    const Value own = FieldAt(m_keys[field], *m_before.at(m_index).data);
    return FindOnly(m_now, m_itemName, [&](const auto& item) { return FieldAt(m_keys[field], *item.data) == own; });
  }

 private:
  const int32_t m_index;
  const std::string_view m_itemName;
  const Neighbours m_neighbours;
  const ListedItems &m_before, &m_now;
  std::vector<ItemField> m_fields;
  std::vector<Keys> m_keys;  // of each field
};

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
  if (IsMadeAnew(*item.data)) {
    const int32_t kept = find([&](const ListedItem& other) { return *other.data == *item.data; });
    if (kept >= 0) return kept;
  }
  FieldSearch search(index, before, now);
  search.Add(*item.data, {});
  return search.Find();
}

}  // namespace Widgets
