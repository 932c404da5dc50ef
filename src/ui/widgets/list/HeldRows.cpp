#include "ui/widgets/list/HeldRows.h"

#include <algorithm>

#include "engine/controls/InputField.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitPointers.h"
#include "engine/pointer/Presses.h"
#include "engine/values/Dictionary.h"
#include "ui/root/paths/Owners.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/pointer/MVUIEvent.h"

using Engine::InputField;
using Engine::KitInput;
using Engine::KitPointers;
using Engine::Node;
using Engine::Presses;

namespace Widgets {
namespace {

template <class Field>
bool IsIn(const Node& row, const Field* field) {
  return field && field->GetNode().IsBelow(row);
}

// Searches from `start` outwards.
template <class Predicate>
int32_t FindNearest(int32_t start, int32_t count, const Predicate& isIt) {
  for (int32_t distance = 0; distance <= std::max(start, count - start); ++distance) {
    for (const int32_t index : {start - distance, start + distance}) {
      if (index >= 0 && index < count && isIt(index)) return index;
    }
  }
  return -1;
}

bool IsPlace(const Engine::Value& value, int32_t index) {
  const std::optional<int32_t> number = value.AsInt32();
  return number == index || number == index + 1;
}

bool SaysOnlyPlace(const ListedItem& item, int32_t index) {
  return item.hash.empty() && (IsMadeAnew(*item.data) || IsPlace(*item.data, index));
}

// The numbers, texts and the like in an item's table, by which it is recognised when it was made anew. The tables and
// functions in it were made anew as well.
class TableContent {
 public:
  explicit TableContent(const Engine::Value& value) {
    const auto add = [this](const Engine::Value& key, const Engine::Value& field) {
      if (IsMadeAnew(field)) {
        m_isWhole = false;
      } else {
        m_fields.emplace_back(key, field);
      }
    };
    if (const auto* table = value.Find<Engine::ScriptTable>()) {
      for (const auto& [key, field] : table->Entries()) add(key, field);
    } else if (const auto* own = value.Find<Engine::Table>(); own && *own) {
      for (const auto& [key, field] : own->Items()) add(key, field);
    }
  }

  // A class of the scripts may refuse to be asked for a field that it lacks.
  bool IsIn(const Engine::Value& value) const try {
    return !m_fields.empty() && std::ranges::all_of(m_fields, [&](const auto& entry) {
      const auto& [key, field] = entry;
      if (const auto* table = value.Find<Engine::ScriptTable>()) return table->Get(key) == field;
      const auto* own = value.Find<Engine::Table>();
      return own && own->Get(key.Text()) == field;
    });
  } catch (const std::exception&) {
    return false;
  }

  // Not such as { rank = 3, player = { ... } }: the third rank may be another player's by now.
  bool TellsItem(int32_t index) const {
    return m_isWhole && std::ranges::none_of(m_fields, [&](const auto& entry) { return IsPlace(entry.second, index); });
  }

 private:
  std::vector<std::pair<Engine::Value, Engine::Value>> m_fields;
  bool m_isWhole = true;
};

}  // namespace

bool IsMadeAnew(const Engine::Value& value) {
  using enum Engine::Value::Kind;
  const Engine::Value::Kind kind = value.GetKind();
  return kind == Record || kind == List || kind == Table || kind == ScriptFunction || kind == ScriptTable;
}

bool IsHeld(const Node* row) {
  return row && (Presses::IsOn(*row) || KitPointers::IsPressOn(*row) || IsIn(*row, InputField::Focused()) ||
                 IsIn(*row, KitInput::Edited()));
}

bool IsAnythingHeld() {
  return Presses::IsOnAny() || KitPointers::IsPressOnAny() || InputField::Focused() || KitInput::Edited();
}

void KeepHold(Node& row) {
  Node* window = UiRoot::WindowOf(row);
  Node& area = window ? *window : *row.Root();
  Presses::Keep(row, area);
  KitPointers::KeepPress(row, area);
}

void EndHold(Node& row) {
  const Engine::Ref<Node> held = &row;
  Presses::End(row);
  if (held) KitPointers::EndPress(*held);
  if (held && IsIn(*held, InputField::Focused())) InputField::Focused()->Deactivate();
  if (held && IsIn(*held, KitInput::Edited())) KitInput::CloseKeyboard();
  if (held) UiRoot::ForEach<MVUIEvent>(*held, UiRoot::Scope::All, [](MVUIEvent& event) { event.EndHold(); });
}

bool IsSameItem(const ListedItem& a, const ListedItem& b) {
  if (a.itemName != b.itemName) return false;
  return a.hash.empty() || b.hash.empty() ? *a.data == *b.data : a.hash == b.hash;
}

int32_t FindAgain(int32_t index, const ListedItems& before, const ListedItems& now) {
  const ListedItem item = before.at(index);
  const int32_t same = FindNearest(index, now.count, [&](int32_t i) { return IsSameItem(now.at(i), item); });
  if (same >= 0 || !SaysOnlyPlace(item, index)) return same;
  const TableContent content(*item.data);
  return FindNearest(index, now.count,
                     [&](int32_t i) { return now.at(i).itemName == item.itemName && content.IsIn(*now.at(i).data); });
}

int32_t GuessAgain(int32_t index, const ListedItems& before, const ListedItems& now) {
  const ListedItem item = before.at(index);
  if (!SaysOnlyPlace(item, index)) return -1;
  // A table has gone when those around it are still there, else all were made anew.
  for (const int32_t neighbour : {index - 1, index + 1}) {
    const auto isThere = [&](int32_t i) { return IsSameItem(now.at(i), before.at(neighbour)); };
    if (!IsMadeAnew(*item.data) || neighbour < 0 || neighbour >= before.count) continue;
    if (FindNearest(neighbour, now.count, isThere) >= 0) return -1;
  }
  return FindNearest(index, now.count,
                     [&](int32_t i) { return now.at(i).itemName == item.itemName && !*now.at(i).node; });
}

bool IsKnownByPlace(int32_t index, const ListedItems& before, const ListedItems& now) {
  const ListedItem item = before.at(index);
  if (!SaysOnlyPlace(item, index)) return false;
  if (!IsMadeAnew(*item.data)) return true;
  const TableContent content(*item.data);
  int32_t same = 0, equal = 0;
  for (int32_t i = 0; i < now.count; ++i) {
    same += *now.at(i).data == *item.data;
    equal += content.IsIn(*now.at(i).data);
  }
  return same != 1 && (equal != 1 || !content.TellsItem(index));
}

std::vector<int32_t> HandOverHeld(const ListedItems& before, const ListedItems& now, OperationQueue& operations,
                                  const HandOver& handOver) {
  std::vector<int32_t> indices;
  if (!IsAnythingHeld()) return indices;
  // Guesses last, or they would take what others find.
  for (const auto& find : {FindAgain, GuessAgain}) {
    for (int32_t i = 0; i < before.count; ++i) {
      Engine::Ref<Node>& held = *before.at(i).node;
      if (!IsHeld(held)) continue;
      const int32_t next = find(i, before, now);
      if (next >= 0 && !*now.at(next).node) {
        handOver ? handOver(i, next) : std::swap(*now.at(next).node, held);
        indices.push_back(next);
      } else if (find == GuessAgain) {
        operations.Call([&] { EndHold(*held); });
      }
    }
  }
  return indices;
}

}  // namespace Widgets
