/*
 * Keeps a held list row with its item when a refresh shuffles items that are known only by their
 * place. The constructor has to run while the nodes still show the old items: it notes which rows
 * are held and, if there are some, what all rows show. Correct runs after the refresh, reads the
 * rows again and compares. It then swaps nodes, leaves things as they are, or ends the hold.
 */
#include "ui/widgets/list/HeldByPlace.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"
#include "engine/text/Text.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/pictures/MVIcon.h"

using Engine::Node;

namespace Widgets {
namespace {

// What stands between blanks, digits and the signs of numbers and times.
template <class Names>
void AddNames(std::string_view text, Names& names) {
  // "Lv.12 Sword" gives the names "Lv" and "Sword", and still does when the 12 becomes 13.
  constexpr std::string_view kBetween = " \t\n0123456789.,:/%+-()";
  for (size_t start = 0; (start = text.find_first_not_of(kBetween, start)) != text.npos;) {
    // Without a further separator the search gives npos, which the minimum turns into the end of
    // the text.
    const size_t end = std::min(text.find_first_of(kBetween, start), text.size());
    names.emplace(text.substr(start, end - start));
    start = end;
  }
}

void SwapPlaces(Node& a, Node& b) {
  // Everything is read before the first SetParent, which changes parents and indices alike.
  const Engine::Vector3 placeOfA = a.LocalPosition(), placeOfB = b.LocalPosition();
  const Engine::Ref<Node> parentOfA = a.Parent(), parentOfB = b.Parent();
  // With a at 2 and b at 5 under one parent, b is put at 2 first, which pushes a to 3, and then a
  // goes to 5. The rows between keep their places.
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

HeldByPlace::HeldByPlace(const ListedItems& before, const ListedItems& now) : m_count(before.count) {
  if (!IsAnythingHeld()) return;
  for (int32_t i = 0; i < before.count; ++i) {
    if (IsHeld(*before.at(i).node) && IsKnownByPlace(i, before, now)) m_held.push_back(i);
  }
  // All rows are read, not just the held ones, since HasOnlyChanged judges a held row by its
  // neighbours.
  if (!m_held.empty()) m_rows = ReadRows(before);
}

HeldByPlace::Rows HeldByPlace::ReadRows(const ListedItems& items) {
  Rows rows;
  for (int32_t i = 0; i < items.count; ++i) {
    Node* node = *items.at(i).node;
    if (!node) continue;
    Row& row = rows[i] = {node};
    const auto addText = [&](const std::string& text) {
      if (!text.empty()) row.content += text + "\n";
      AddNames(text, row.names);
    };
    const auto addPicture = [&](const std::string& name) {
      row.content += name + "\n";
      // A picture's name is kept whole, digits included, so "icon_1" and "icon_2" remain different
      // names.
      row.names.insert(name);
    };
    using UiRoot::ForEach, UiRoot::Scope;
    ForEach<Engine::Text>(*node, Scope::All, [&](Engine::Text& text) { addText(text.GetText()); });
    ForEach<Engine::KitLabel>(*node, Scope::All, [&](Engine::KitLabel& label) { addText(label.Text()); });
    ForEach<MVIcon>(*node, Scope::All, [&](MVIcon& icon) { addPicture(icon.IconName()); });
    ForEach<Engine::KitSprite>(*node, Scope::All, [&](Engine::KitSprite& sprite) { addPicture(sprite.SpriteName()); });
  }
  return rows;
}

// Like a row whose number a button in it raises, or one that counts down together with the others.
bool HeldByPlace::HasOnlyChanged(int32_t index, const Rows& rows, int32_t count) const {
  const Names& names = m_rows.at(index).names;
  // Names are enough once some row differs from the held one in them. If all rows read "Slot" with
  // a number, they say nothing about order, and the full contents are compared instead.
  const bool areToldByNames = std::ranges::any_of(m_rows, [&](const auto& row) { return row.second.names != names; });
  int32_t compared = 0;
  for (const auto& [other, before] : m_rows) {
    const auto now = rows.find(other);
    if (other == index || now == rows.end()) continue;
    if (areToldByNames ? now->second.names != before.names : now->second.content != before.content) return false;
    ++compared;
  }
  // Rows that were added or removed speak against a mere change. So does having no other row to
  // compare with, unless the list has just one.
  return count == m_count && (compared > 0 || count == 1);
}

void HeldByPlace::Correct(const ListedItems& now, const std::function<void(int32_t index)>& fill,
                          OperationQueue& operations) const {
  for (const int32_t index : m_held) {
    const Row& held = m_rows.at(index);
    // Read anew for each held row, because a swap in an earlier round has changed nodes and
    // contents.
    const Rows rows = ReadRows(now);
    // Looked up by node and not by index, as the refresh may have given the node to another item.
    const auto place = std::ranges::find_if(rows, [&](const auto& row) { return row.second.node.IsSame(held.node); });
    if (place == rows.end() || held.content.empty() || place->second.content == held.content) continue;
    // If the held node showed "Sword" and now shows "Bow" while another row shows "Sword", those
    // two change places. Both items must share an `itemName`.
    const auto moved = std::ranges::find_if(rows, [&](const auto& row) { return row.second.content == held.content; });
    if (moved != rows.end() && now.at(moved->first).itemName == now.at(place->first).itemName) {
      SwapPlaces(*place->second.node, *moved->second.node);
      // The list's own record of nodes has to follow the swap in the scene, or the renaming and
      // filling below would reach the wrong nodes.
      std::swap(*now.at(place->first).node, *now.at(moved->first).node);
      for (const int32_t changed : {place->first, moved->first}) {
        (*now.at(changed).node)->SetName(now.at(changed).itemName);
        fill(changed);
      }
    } else if (!HasOnlyChanged(index, rows, now.count)) {
      // Also reached when the old content has turned up, but under a different `itemName`.
      operations.Call([&] { EndHold(*place->second.node); });
    }
  }
}

}  // namespace Widgets
