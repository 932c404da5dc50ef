#include "ui/widgets/list/RowLooks.h"

#include <algorithm>
#include <functional>
#include <string_view>

#include "engine/controls/InputField.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"
#include "engine/text/Text.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/list/ItemFields.h"
#include "ui/widgets/pictures/MVIcon.h"

namespace Widgets {
namespace {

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

// 1:05 is 65, so that times count down evenly.
void AddNumbers(std::string_view text, std::vector<int64_t>& numbers) {
  const auto isDigitAt = [&](size_t i) { return i < text.size() && text[i] >= '0' && text[i] <= '9'; };
  for (size_t i = 0; i < text.size(); ++i) {
    if (!isDigitAt(i)) continue;
    const bool isTime = i > 1 && text[i - 1] == ':' && isDigitAt(i - 2);
    int64_t number = isTime ? numbers.back() * 60 : 0, part = 0;
    for (; isDigitAt(i); ++i) part = part * 10 + (text[i] - '0');
    number += part;
    isTime ? numbers.back() = number : numbers.emplace_back(number);
  }
}

}  // namespace

RowLooks::RowLooks(int32_t index, const ListedItems& items)
    : m_index(index),
      m_count(items.count),
      m_itemName(items.at(index).itemName),
      m_neighbours(index),
      m_place(index - m_neighbours.first),
      m_looks(m_neighbours.Collect(items, m_itemName, Read)) {}

RowLooks::Look RowLooks::Read(const ListedItem& item) {
  Look look;
  Engine::Node* row = item.isFilled ? item.node->Get() : nullptr;
  if (!row) return look;
  const auto addText = [&](const std::string& text) {
    look.words.emplace_back(WordsOf(text));
    AddNumbers(text, look.numbers);
  };
  // What the player types says nothing of the item.
  using UiRoot::ForEach, UiRoot::Scope;
  ForEach<Engine::Text>(*row, Scope::All, [&](Engine::Text& text) {
    if (!text.GetNode().GetAbove<Engine::InputField>(true)) addText(text.GetText());
  });
  ForEach<Engine::KitLabel>(*row, Scope::All, [&](Engine::KitLabel& label) {
    if (!label.GetNode().GetAbove<Engine::KitInput>(true)) addText(label.Text());
  });
  ForEach<MVIcon>(*row, Scope::All, [&](MVIcon& icon) { look.words.emplace_back(icon.IconName()); });
  ForEach<Engine::KitSprite>(*row, Scope::All,
                             [&](Engine::KitSprite& sprite) { look.words.emplace_back(sprite.SpriteName()); });
  return look;
}

int32_t RowLooks::Find(const ListedItems& now) const {
  const std::vector<Look> looks = m_neighbours.Collect(now, m_itemName, Read);
  const auto wordsAt = [](const Look& look, size_t part) {
    return part < look.words.size() ? look.words[part] : Engine::Value();
  };
  std::vector<ItemField> fields(m_looks[m_place].words.size());
  for (size_t part = 0; part < fields.size(); ++part) {
    for (const Look& look : m_looks) fields[part].before.push_back(wordsAt(look, part));
    for (const Look& look : looks) fields[part].now.push_back(wordsAt(look, part));
  }
  const auto [found, part] = FindByFields(m_place, m_neighbours.first, fields);
  if (found >= 0) return m_neighbours.first + found;
  if (found == kIsUnnamed) return now.count == m_count && HasStayed(looks) ? m_index : kHasGone;
  const auto isFarAway = [&, part = part](const ListedItem& item) {
    return wordsAt(Read(item), part) == fields[part].before[m_place];
  };
  return std::max(FindOnly(now, m_itemName, isFarAway), kHasGone);
}

// Other rows show the same words. An item is taken to be where it was when its numbers have changed like most others,
// or when most others have stayed the same.
bool RowLooks::HasStayed(const std::vector<Look>& now) const {
  if (now[m_place].words != m_looks[m_place].words) return false;
  const auto changeOf = [&](int32_t i) {
    std::vector<int64_t> change;
    std::ranges::transform(now[i].numbers, m_looks[i].numbers, std::back_inserter(change), std::minus());
    return change;
  };
  const std::vector<int64_t> own = changeOf(m_place);
  int32_t others = 0, alike = 0, still = 0;
  for (int32_t i = 0; i < std::ssize(now); ++i) {
    if (i == m_place || now[i].words.empty() || now[i].words != m_looks[i].words) continue;
    const std::vector<int64_t> change = changeOf(i);
    ++others;
    alike += change == own;
    still += std::ranges::count(change, 0) == std::ssize(change);
  }
  return 2 * std::max(alike, still) >= others;
}

}  // namespace Widgets
