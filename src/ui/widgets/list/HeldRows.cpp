/*
 * Lets a row that the player presses or types into keep its node while the items around it are
 * replaced. The HeldRows constructor works on lists whose new items have no nodes yet: it looks
 * each held row up with FindAgain, then passes its node on or ends the hold. Settle needs the rows
 * filled, for it compares the words they show and corrects guesses by swapping nodes. FindAgain,
 * EndHold and other steps that may run scripts go through the operation queue, and nodes are
 * tested again after them, as a handler may have destroyed the row.
 */
#include "ui/widgets/list/HeldRows.h"

#include <algorithm>
#include <utility>

#include "engine/controls/InputField.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitPointers.h"
#include "engine/pointer/Presses.h"
#include "ui/root/paths/Owners.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/list/ItemFields.h"
#include "ui/widgets/pointer/MVUIEvent.h"

using Engine::InputField;
using Engine::KitInput;
using Engine::KitPointers;
using Engine::Node;
using Engine::Presses;

namespace Widgets {
namespace {

// A null field is in no row, so the focused or edited field can be passed in unchecked.
template <class Field>
bool IsIn(const Node& row, const Field* field) {
  return field && field->GetNode().IsBelow(row);
}

bool IsTypedInto(const Node& row) {
  return IsIn(row, InputField::Focused()) || IsIn(row, KitInput::Edited());
}

// The HeldRows constructor leaves at once when this is false. Each source that IsHeld asks about
// needs its counterpart here, or rows held that way would be passed over.
bool IsAnythingHeld() {
  return Presses::IsOnAny() || KitPointers::IsPressOnAny() || MVUIEvent::IsTouchScreen() || InputField::Focused() ||
         KitInput::Edited();
}

// Where an item of that template still needs a node, as near as can be.
int32_t FindFreePlace(int32_t index, std::string_view itemName, const ListedItems& items) {
  // Searches outwards from the index, the lower place first. The bound takes in an index beyond
  // the end: with index 5 and 3 items, the first place in range is 2, at distance 3.
  for (int32_t distance = 0; distance <= std::max(index, items.count); ++distance) {
    for (const int32_t place : {index - distance, index + distance}) {
      if (place < 0 || place >= items.count) continue;
      if (const ListedItem item = items.at(place); item.itemName == itemName && !*item.node) return place;
    }
  }
  return -1;
}

void SwapPlaces(Node& a, Node& b) {
  // Everything is read before the first SetParent, which already changes the parent and sibling
  // index that later reads would return.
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

// A null row is not held, so the node of an item that has lost it can be passed in.
bool IsHeld(const Node* row) {
  return row && (Presses::IsOn(*row) || KitPointers::IsPressOn(*row) || MVUIEvent::IsHoldIn(*row) || IsTypedInto(*row));
}

void KeepHold(Node& row) {
  Node* window = UiRoot::WindowOf(row);
  Node& area = window ? *window : *row.Root();
  Presses::Keep(row, area);
  KitPointers::KeepPress(row, area);
}

void EndHold(Node& row) {
  // Each step below may run handlers that destroy the row. The reference turns null then, and the
  // remaining steps are skipped.
  const Engine::Ref<Node> held = &row;
  Presses::End(row);
  if (held) KitPointers::EndPress(*held);
  if (held && IsIn(*held, InputField::Focused())) InputField::Focused()->Deactivate();
  if (held && IsIn(*held, KitInput::Edited())) KitInput::CloseKeyboard();
  if (held) UiRoot::ForEach<MVUIEvent>(*held, UiRoot::Scope::All, [](MVUIEvent& event) { event.EndHold(); });
}

void EndHoldOfOther(int32_t index, const ListedItem& before, const ListedItems& now, OperationQueue& operations) {
  if (!IsHeld(*before.node)) return;
  // Other values are those of the same item, such as its number.
  const ListedItem item = now.at(index);
  // Unless both sides have a hash, or both have data made anew, the change counts as new values of
  // the same item and the hold stays.
  const bool haveHashes = !before.hash.empty() && !item.hash.empty();
  if (!haveHashes && !(IsMadeAnew(*before.data) && IsMadeAnew(*item.data))) return;
  // Just one item has changed, so the old list is the new one with `before` put back at its index.
  // This view refers to local variables and must not outlive the call.
  const ListedItems previous{now.count, [&](int32_t i) { return i == index ? before : now.at(i); }};
  const int32_t next = operations.Call([&] { return FindAgain(index, previous, now); });
  // The same index, or no verdict, keeps the hold. Another index or kHasGone ends it.
  if (next != index && next != kIsUnnamed && *before.node) operations.Call([&] { EndHold(**before.node); });
}

HeldRows::HeldRows(const ListedItems& before, const ListedItems& now, OperationQueue& operations,
                   const HandOver& handOver) {
  if (!IsAnythingHeld()) return;
  std::vector<std::pair<int32_t, int32_t>> held;  // their indices before and now
  for (int32_t i = 0; i < before.count; ++i) {
    // This compares the slots that keep the nodes, not the nodes themselves. An item whose slot is
    // the same in both lists still has its node and needs no handover.
    const bool isReplaced = i >= now.count || now.at(i).node != before.at(i).node;
    if (!isReplaced || !IsHeld(*before.at(i).node)) continue;
    held.emplace_back(i, operations.Call([&] { return FindAgain(i, before, now); }));
  }
  // Guesses last, or they would take the places of others.
  std::ranges::stable_partition(held, [](const auto& item) { return item.second != kIsUnnamed; });
  for (auto [index, next] : held) {
    const ListedItem item = before.at(index);
    Engine::Ref<Node>& node = *item.node;
    if (!node) continue;  // the scripts that EndHold runs have destroyed it
    const bool isNamed = next != kIsUnnamed;
    if (!isNamed) next = FindFreePlace(index, item.itemName, now);
    // A slot that already has a node is refused, so two held rows can't land on one item: the
    // later one loses its hold. Negative results, for an item that is gone or has no free place,
    // end up there too.
    if (next >= 0 && !*now.at(next).node) {
      // The looks are recorded while the old item still has the node, for the handover on the next
      // line empties its slot.
      m_rows.push_back({node, std::string(item.itemName), RowLooks(index, before), isNamed});
      handOver ? handOver(index, next) : std::swap(*now.at(next).node, node);
      m_indices.push_back(next);
    } else {
      operations.Call([&] { EndHold(*node); });
    }
  }
}

void HeldRows::Settle(const ListedItems& now, const std::function<void(int32_t index)>& fill,
                      OperationQueue& operations) const {
  for (const Row& row : m_rows) {
    // The row is looked up by its node, not by the index it was given. One that has left the list,
    // or that the player has let go of meanwhile, needs no settling.
    int32_t place = now.count - 1;
    while (place >= 0 && !now.at(place).node->IsSame(row.node)) --place;
    if (place < 0 || !IsHeld(row.node)) continue;
    // Such as a button for more, or a search field in the list that it filters, beside the number of results.
    if (row.looks.IsStillAlone(place, now, IsTypedInto(*row.node))) continue;
    // Words found at the row's own place confirm it. Words found nowhere leave a named row alone,
    // while a guessed one may get a second try by its numbers.
    int32_t next = row.looks.FindByWords(now);
    if (next == place || (next < 0 && row.isNamed)) continue;
    if (next == kIsUnnamed) next = row.looks.FindByNumbers(now);
    if (next == place) continue;
    // A guessed row that can't be traced, or a named one whose words turned up elsewhere, must not
    // take the tap to a wrong item.
    if (next < 0 || row.isNamed) {
      operations.Call([&] { EndHold(*row.node); });
      continue;
    }
    // If the row was guessed to be at 4 and its words now show at 6, the nodes of 4 and 6 trade
    // both their places in the scene and their slots. Each then belongs to another item, so both
    // are filled again.
    SwapPlaces(*row.node, **now.at(next).node);
    std::swap(*now.at(place).node, *now.at(next).node);
    for (const int32_t changed : {place, next}) {
      if (Node* node = *now.at(changed).node) {
        node->SetName(row.itemName);
        fill(changed);
      }
    }
  }
}

}  // namespace Widgets
