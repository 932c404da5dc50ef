#include "ui/widgets/list/HeldRows.h"

#include <algorithm>

#include "engine/controls/InputField.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPointers.h"
#include "engine/pointer/Presses.h"
#include "engine/text/Text.h"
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

// Scripts may make the tables of their items anew for each refresh, and such a value can't be found again.
bool IsMadeAnew(const Engine::Value& value) {
  using enum Engine::Value::Kind;
  const Engine::Value::Kind kind = value.GetKind();
  return kind == Record || kind == List || kind == Table || kind == ScriptFunction || kind == ScriptTable;
}

bool IsKnownByPlace(const ListedItem& item, int32_t index) {
  const std::optional<int32_t> number = item.data->AsInt32();
  return item.hash.empty() && (IsMadeAnew(*item.data) || number == index || number == index + 1);
}

bool IsAnythingHeld() {
  return Presses::IsOnAny() || KitPointers::IsPressOnAny() || InputField::Focused() || KitInput::Edited();
}

// Empty when the row has none.
std::string TextIn(const Node& row) {
  std::string all;
  const auto add = [&](const std::string& text) { all += text.empty() ? text : text + "\n"; };
  UiRoot::ForEach<Engine::Text>(row, UiRoot::Scope::All, [&](Engine::Text& text) { add(text.GetText()); });
  UiRoot::ForEach<Engine::KitLabel>(row, UiRoot::Scope::All, [&](Engine::KitLabel& label) { add(label.Text()); });
  return all;
}

void SwapPlaces(Node& a, Node& b) {
  const Engine::Vector3 placeOfA = a.LocalPosition(), placeOfB = b.LocalPosition();
  const Engine::Ref<Node> parentOfA = a.Parent(), parentOfB = b.Parent();
  const int32_t indexOfA = a.SiblingIndex(), indexOfB = b.SiblingIndex();
  a.SetParent(parentOfB, false);
  b.SetParent(parentOfA, false);
  // The one further to the front first, or it would push the other aside.
  const bool isInOrder = indexOfA < indexOfB;
  (isInOrder ? b : a).SetSiblingIndex(std::min(indexOfA, indexOfB));
  (isInOrder ? a : b).SetSiblingIndex(std::max(indexOfA, indexOfB));
  a.SetLocalPosition(placeOfB);
  b.SetLocalPosition(placeOfA);
}

}  // namespace

bool IsHeld(const Node* row) {
  return row && (Presses::IsOn(*row) || KitPointers::IsPressOn(*row) || IsIn(*row, InputField::Focused()) ||
                 IsIn(*row, KitInput::Edited()));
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
  const auto find = [&](int32_t lost) {
    const ListedItem item = before.at(lost);
    return FindNearest(lost, now.count, [&](int32_t i) { return IsSameItem(now.at(i), item); });
  };
  const int32_t found = find(index);
  const ListedItem item = before.at(index);
  if (found >= 0 || !IsKnownByPlace(item, index)) return found;
  // A table has gone when those around it are still there, else all were made anew.
  for (const int32_t neighbour : {index - 1, index + 1}) {
    if (IsMadeAnew(*item.data) && neighbour >= 0 && neighbour < before.count && find(neighbour) >= 0) return -1;
  }
  return FindNearest(index, now.count, [&](int32_t i) { return now.at(i).itemName == item.itemName; });
}

std::vector<int32_t> HandOverHeld(const ListedItems& before, const ListedItems& now, OperationQueue& operations) {
  std::vector<int32_t> indices;
  if (!IsAnythingHeld()) return indices;
  for (int32_t i = 0; i < before.count; ++i) {
    Engine::Ref<Node>& held = *before.at(i).node;
    if (!IsHeld(held)) continue;
    const int32_t next = FindAgain(i, before, now);
    if (next < 0 || *now.at(next).node) {
      operations.Call([&] { EndHold(*held); });
    } else {
      *now.at(next).node = std::exchange(held, nullptr);
      indices.push_back(next);
    }
  }
  return indices;
}

HeldByPlace::HeldByPlace(const ListedItems& before) : m_count(before.count) {
  if (!IsAnythingHeld()) return;
  for (int32_t i = 0; i < before.count; ++i) {
    const ListedItem item = before.at(i);
    if (IsHeld(*item.node) && IsKnownByPlace(item, i)) m_held.push_back(i);
  }
  if (!m_held.empty()) m_rows = ReadRows(before);
}

HeldByPlace::Rows HeldByPlace::ReadRows(const ListedItems& items) {
  Rows rows;
  for (int32_t i = 0; i < items.count; ++i) {
    if (Node* node = *items.at(i).node) rows[i] = {node, TextIn(*node)};
  }
  return rows;
}

// A single row that shows something else has only changed, like the one whose number a button in it raises.
bool HeldByPlace::HaveItemsMoved(const Rows& rows, int32_t count) const {
  return count != m_count || std::ranges::any_of(m_rows, [&](const auto& entry) {
           const auto& [index, row] = entry;
           const auto hasItsText = [&](const auto& other) { return other.second.text == row.text; };
           const auto there = rows.find(index);
           return (there == rows.end() || !hasItsText(*there)) && std::ranges::any_of(rows, hasItsText);
         });
}

void HeldByPlace::Correct(const ListedItems& now, const std::function<void(int32_t index)>& fill,
                          OperationQueue& operations) const {
  for (const int32_t index : m_held) {
    const Row& held = m_rows.at(index);
    const Rows rows = ReadRows(now);
    const auto place = std::ranges::find_if(rows, [&](const auto& row) { return row.second.node.IsSame(held.node); });
    if (place == rows.end() || held.text.empty() || place->second.text == held.text) continue;
    const auto moved = std::ranges::find_if(rows, [&](const auto& row) { return row.second.text == held.text; });
    if (moved != rows.end() && now.at(moved->first).itemName == now.at(place->first).itemName) {
      SwapPlaces(*place->second.node, *moved->second.node);
      std::swap(*now.at(place->first).node, *now.at(moved->first).node);
      for (const int32_t changed : {place->first, moved->first}) {
        (*now.at(changed).node)->SetName(now.at(changed).itemName);
        fill(changed);
      }
    } else if (HaveItemsMoved(rows, now.count)) {
      operations.Call([&] { EndHold(*place->second.node); });
    }
  }
}

}  // namespace Widgets
