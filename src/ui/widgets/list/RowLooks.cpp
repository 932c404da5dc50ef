/*
 * Finds a list item again by what its row displays. The constructor reads the item and its
 * neighbours into looks: words without digits, the sum of all numbers, and sprites. It has to run
 * while the nodes still show the old contents, as Read takes everything from them. Later calls
 * read the list anew and compare: FindByWords searches for the item, FindByNumbers only confirms
 * its old index, and IsStillAlone judges a place that the caller proposes.
 */
#include "ui/widgets/list/RowLooks.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "engine/canvas/Image.h"
#include "engine/controls/InputField.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"
#include "engine/render/Sprite.h"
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
  // "Lv. 12 Knight" becomes "Lv Knight ", so a new level leaves the words equal. A text of digits
  // alone gives an empty string.
  for (size_t start = 0; (start = text.find_first_not_of(kBetween, start)) != text.npos;) {
    const size_t end = std::min(text.find_first_of(kBetween, start), text.size());
    words.append(text.substr(start, end - start)) += ' ';
    start = end;
  }
  return words;
}

// Each run of digits is a number of its own: "3/10" gives 13, and "1,250" gives 251. Only
// differences between two sums matter.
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
    : m_count(items.count), m_neighbours(index, items), m_looks(m_neighbours.Collect(items, Read)) {}

RowLooks::Look RowLooks::Read(const ListedItem& item) {
  Look look;
  look.isOfTemplate = true;
  // An item that isn't filled or has no node keeps an empty look, but still counts as one of the
  // template.
  Engine::Node* row = item.isFilled ? item.node->Get() : nullptr;
  if (!row) return look;
  const auto addText = [&](const std::string& text) {
    look.words.emplace_back(WordsOf(text));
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
  // An icon gives its image the sprite once that is loaded.
  ForEach<Engine::Image>(*row, Scope::All, [&](Engine::Image& image) {
    if (!image.GetNode().Get<MVIcon>()) look.sprites.emplace_back(image.GetSprite());
  });
  // Names keep their digits, unlike texts, so two icons that differ only in a number stay
  // different.
  ForEach<MVIcon>(*row, Scope::All, [&](MVIcon& icon) { look.words.emplace_back(icon.IconName()); });
  ForEach<Engine::KitSprite>(*row, Scope::All,
                             [&](Engine::KitSprite& sprite) { look.words.emplace_back(sprite.SpriteName()); });
  return look;
}

int32_t RowLooks::FindByWords(const ListedItems& now) const {
  const std::vector<Look> looks = m_neighbours.Collect(now, Read);
  std::vector<ItemField> fields;
  // A word's position in the look serves as its field, so Read must visit the parts of a row in a
  // fixed order. A row with fewer words gives an empty value there.
  for (size_t part = 0; part < m_looks[m_neighbours.index - m_neighbours.first].words.size(); ++part) {
    const auto wordsOf = [part](const Look& look) {
      return part < look.words.size() ? look.words[part] : Engine::Value();
    };
    ItemField& field = fields.emplace_back(false, [wordsOf](const ListedItem& item) { return wordsOf(Read(item)); });
    std::ranges::transform(m_looks, std::back_inserter(field.before), wordsOf);
    std::ranges::transform(looks, std::back_inserter(field.now), wordsOf);
  }
  // This waits until all fields are filled, since each is weighed against the others.
  for (ItemField& field : fields) field.isId = TellsMost(field, fields);
  return FindByFields(m_neighbours, fields, now);
}

int32_t RowLooks::FindByNumbers(const ListedItems& now) const {
  const size_t place = m_neighbours.index - m_neighbours.first;
  // An added or removed item shifts places, and comparing index by index would then mean nothing.
  if (now.count != m_count) return kHasGone;
  // Another template may stand there now, or nothing while it is out of view.
  const ListedItem there = now.at(m_neighbours.index);
  if (there.itemName != m_neighbours.itemName || !*there.node) return kHasGone;
  const std::vector<Look> looks = m_neighbours.Collect(now, Read);
  const auto changeAt = [&](size_t i) { return looks[i].total - m_looks[i].total; };
  bool isAlike = true, isAlone = true;
  for (size_t i = 0; i < looks.size(); ++i) {
    const Look &before = m_looks[i], &after = looks[i];
    // An item that got another template may have moved, too, and others with it.
    if (before.isOfTemplate != after.isOfTemplate && changeAt(place) != 0) return kHasGone;
    if (before.words.empty() || after.words.empty()) continue;  // out of view
    if (after.words != before.words || after.sprites != before.sprites) return kHasGone;
    // Totals of 10, 20, 30 that become 9, 19, 29 are alike, as when timers run down together. With
    // 10, 25, 30 only the middle item has changed, which is fine if that is ours. With 11, 25, 30
    // neither holds, and the item counts as gone.
    isAlike &= changeAt(i) == changeAt(place);
    isAlone &= i == place || changeAt(i) == 0;
  }
  return isAlike || isAlone ? m_neighbours.index : kHasGone;
}

bool RowLooks::IsStillAlone(int32_t place, const ListedItems& now, bool mayCount) const {
  const auto isAny = [](const ListedItem&) { return true; };
  // `before` refers to the remembered look, while `after` is a fresh one. The item must have been
  // the only one of its template among the neighbours, and be the only one in the whole list now.
  // A changed total is accepted only with mayCount and at the old index.
  const Look &before = m_looks[m_neighbours.index - m_neighbours.first], after = Read(now.at(place));
  return std::ranges::count(m_looks, true, &Look::isOfTemplate) == 1 &&
         FindOnly(now, m_neighbours.itemName, isAny) == place && after.words == before.words &&
         after.sprites == before.sprites && (after.total == before.total || (mayCount && place == m_neighbours.index));
}

}  // namespace Widgets
