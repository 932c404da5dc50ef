#include "ui/widgets/list/HeldRows.h"

#include <algorithm>
#include <utility>

#include "engine/controls/InputField.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitPointers.h"
#include "engine/pointer/Presses.h"
#include "engine/text/Text.h"
#include "ui/root/paths/Owners.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/list/ItemFields.h"
#include "ui/widgets/pictures/MVIcon.h"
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

bool IsAnythingHeld() {
  return Presses::IsOnAny() || KitPointers::IsPressOnAny() || MVUIEvent::IsTouchScreen() || InputField::Focused() ||
         KitInput::Edited();
}

// Where an item of that template still needs a node, as near as can be.
int32_t FindFreePlace(int32_t index, std::string_view itemName, const ListedItems& items) {
  for (int32_t distance = 0; distance <= std::max(index, items.count); ++distance) {
    for (const int32_t place : {index - distance, index + distance}) {
      if (place < 0 || place >= items.count) continue;
      if (const ListedItem item = items.at(place); item.itemName == itemName && !*item.node) return place;
    }
  }
  return -1;
}

// A text without digits and the signs of numbers and times.
std::string WordsOf(std::string_view text) {
  constexpr std::string_view kBetween = " \t\n0123456789.,:/%+-()";
  std::string words;
  for (size_t start = 0; (start = text.find_first_not_of(kBetween, start)) != text.npos;) {
    const size_t end = std::min(text.find_first_of(kBetween, start), text.size());
    words.append(text.substr(start, end - start)) += ' ';
    start = end;
  }
  return words;
}

template <class Input, class Label>
bool IsTyped(const Label& label) {
  return label.GetNode().template GetAbove<Input>(true);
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
  return row && (Presses::IsOn(*row) || KitPointers::IsPressOn(*row) || MVUIEvent::IsHoldIn(*row) ||
                 IsIn(*row, InputField::Focused()) || IsIn(*row, KitInput::Edited()));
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

HeldRows::HeldRows(const ListedItems& before, const ListedItems& now, OperationQueue& operations,
                   const HandOver& handOver) {
  if (!IsAnythingHeld()) return;
  std::vector<std::pair<int32_t, int32_t>> held;  // their indices before and now
  for (int32_t i = 0; i < before.count; ++i) {
    const bool isReplaced = i >= now.count || now.at(i).node != before.at(i).node;
    if (!isReplaced || !IsHeld(*before.at(i).node)) continue;
    held.emplace_back(i, operations.Call([&] { return FindAgain(i, before, now); }));
  }
  // Guesses last, or they would take the places of others.
  std::ranges::stable_partition(held, [](const auto& item) { return item.second != kIsUnnamed; });
  for (auto [index, next] : held) {
    const ListedItem item = before.at(index);
    Engine::Ref<Node>& node = *item.node;
    if (next == kIsUnnamed) {
      next = FindFreePlace(index, item.itemName, now);
      m_guesses.push_back({node, std::string(item.itemName), index, before.count,
                           Neighbours(index).Collect(before, item.itemName, ReadLook)});
    }
    if (next >= 0 && !*now.at(next).node) {
      handOver ? handOver(index, next) : std::swap(*now.at(next).node, node);
      m_indices.push_back(next);
    } else {
      operations.Call([&] { EndHold(*node); });
    }
  }
}

void HeldRows::Settle(const ListedItems& now, const std::function<void(int32_t index)>& fill,
                      OperationQueue& operations) const {
  for (const Guess& guess : m_guesses) {
    int32_t place = now.count - 1;
    while (place >= 0 && !now.at(place).node->IsSame(guess.node)) --place;
    if (place < 0 || !IsHeld(guess.node)) continue;
    const int32_t next = guess.Find(now);
    if (next == place) continue;
    if (next < 0) {
      operations.Call([&] { EndHold(*guess.node); });
      continue;
    }
    SwapPlaces(*guess.node, **now.at(next).node);
    std::swap(*now.at(place).node, *now.at(next).node);
    for (const int32_t changed : {place, next}) {
      (*now.at(changed).node)->SetName(guess.itemName);
      fill(changed);
    }
  }
}

HeldRows::Look HeldRows::ReadLook(const ListedItem& item) {
  Look look;
  Node* row = item.isFilled ? item.node->Get() : nullptr;
  if (!row) return look;
  using UiRoot::ForEach, UiRoot::Scope;
  ForEach<Engine::Text>(*row, Scope::All, [&](Engine::Text& text) {
    if (!IsTyped<InputField>(text)) look.push_back(WordsOf(text.GetText()));
  });
  ForEach<Engine::KitLabel>(*row, Scope::All, [&](Engine::KitLabel& label) {
    if (!IsTyped<KitInput>(label)) look.push_back(WordsOf(label.Text()));
  });
  ForEach<MVIcon>(*row, Scope::All, [&](MVIcon& icon) { look.push_back(icon.IconName()); });
  ForEach<Engine::KitSprite>(*row, Scope::All, [&](Engine::KitSprite& sprite) { look.push_back(sprite.SpriteName()); });
  return look;
}

int32_t HeldRows::Guess::Find(const ListedItems& now) const {
  const Neighbours neighbours(index);
  const std::vector<Look> looksNow = neighbours.Collect(now, itemName, ReadLook);
  const int32_t place = index - neighbours.first;
  std::vector<ItemField> fields(looks[place].size());
  for (size_t part = 0; part < fields.size(); ++part) {
    const auto read = [&](const Look& look) { return part < look.size() ? look[part] : Engine::Value(); };
    std::ranges::transform(looks, std::back_inserter(fields[part].before), read);
    std::ranges::transform(looksNow, std::back_inserter(fields[part].now), read);
  }
  const auto [found, part] = FindByFields(place, neighbours.first, fields);
  if (found >= 0) return neighbours.first + found;
  if (found == kHasGone) {
    // It may have gone far away.
    const int32_t far = FindOnly(now, itemName, [&, part = part](const ListedItem& item) {
      const Look look = ReadLook(item);
      return part < std::ssize(look) && look[part] == looks[place][part];
    });
    return std::max(far, kHasGone);
  }
  if (now.count != count) return kHasGone;
  // Other rows show the same. Only one that has stayed where it was in an unchanged list is told from them.
  return looksNow[place] == looks[place] ? index : kHasGone;
}

}  // namespace Widgets
