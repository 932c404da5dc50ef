#include "ui/widgets/list/RowLooks.h"

#include <algorithm>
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

int64_t SumOfNumbers(std::string_view text) {
  int64_t sum = 0, number = 0;
  for (const char c : text) {
    const bool isDigit = c >= '0' && c <= '9';
    if (!isDigit) sum += number;
    number = isDigit ? number * 10 + (c - '0') : 0;
  }
  return sum + number;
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
  // Nobody is known by what is empty.
  const auto addWords = [&](const std::string& words) {
    look.words.push_back(words.empty() ? Engine::Value() : Engine::Value(words));
  };
  const auto addText = [&](const std::string& text) {
    addWords(WordsOf(text));
    look.total += SumOfNumbers(text);
  };
  // What the player types says nothing of the item.
  using UiRoot::ForEach, UiRoot::Scope;
  ForEach<Engine::Text>(*row, Scope::All, [&](Engine::Text& text) {
    if (!text.GetNode().GetAbove<Engine::InputField>(true)) addText(text.GetText());
  });
  ForEach<Engine::KitLabel>(*row, Scope::All, [&](Engine::KitLabel& label) {
    if (!label.GetNode().GetAbove<Engine::KitInput>(true)) addText(label.Text());
  });
  ForEach<MVIcon>(*row, Scope::All, [&](MVIcon& icon) { addWords(icon.IconName()); });
  ForEach<Engine::KitSprite>(*row, Scope::All, [&](Engine::KitSprite& sprite) { addWords(sprite.SpriteName()); });
  return look;
}

int32_t RowLooks::FindByWords(const ListedItems& now) const {
  const std::vector<Look> looks = m_neighbours.Collect(now, m_itemName, Read);
  const auto wordsAt = [](const Look& look, size_t part) {
    return part < look.words.size() ? look.words[part] : Engine::Value();
  };
  std::vector<ItemField> fields(m_looks[m_place].words.size());
  for (size_t part = 0; part < fields.size(); ++part) {
    fields[part].isId = true;
    for (const Look& look : m_looks) fields[part].before.push_back(wordsAt(look, part));
    for (const Look& look : looks) fields[part].now.push_back(wordsAt(look, part));
  }
  const auto [found, part] = FindByFields(m_place, m_neighbours.first, fields);
  if (found >= 0) return m_neighbours.first + found;
  if (part < 0) return found;
  const auto isFarAway = [&, part = part](const ListedItem& item) {
    return wordsAt(Read(item), part) == fields[part].before[m_place];
  };
  return std::max(FindOnly(now, m_itemName, isFarAway), kHasGone);
}

int32_t RowLooks::FindByNumbers(const ListedItems& now) const {
  if (now.count != m_count) return kHasGone;
  const std::vector<Look> looks = m_neighbours.Collect(now, m_itemName, Read);
  const int64_t change = looks[m_place].total - m_looks[m_place].total;
  for (size_t i = 0; i < looks.size(); ++i) {
    const Look &before = m_looks[i], &after = looks[i];
    const bool isInView = !before.words.empty() && !after.words.empty();
    if (isInView && (after.words != before.words || after.total - before.total != change)) return kHasGone;
  }
  return m_index;
}

}  // namespace Widgets
