// Which characters of a label are visible, and which one is at a point.

#include "engine/kit/KitLabel.h"
#include "engine/kit/KitSymbol.h"
#include "engine/scene/Node.h"
#include "engine/text/CharacterKinds.h"
#include "engine/text/ShownPart.h"
#include "engine/values/Characters.h"

namespace Engine {
namespace {

// How many UTF-16 units the character here takes: 2 for a surrogate pair. Loops that step by it
// don't stop inside a pair.
size_t LengthAt(std::u16string_view text, size_t unit) {
  return static_cast<size_t>(UnitsOf(CharacterAt(text, unit)));
}

}  // namespace

void KitLabel::ScrollTo(std::u16string_view text, int32_t caret, ShownPart& part) const {
  TextSettings settings = Settings();
  settings.hasMarkup = false;
  settings.hasHiddenLines = true;
  // A generator of its own, so the label's layout isn't disturbed by a text that it may not show.
  TextGenerator layout;
  const std::u16string units = KitText::Read(text, false, BitmapFont()).units;
  layout.Populate(units, settings);
  if (settings.vertical == VerticalOverflow::Overflow || layout.VisibleCount() == std::ssize(text)) {
    // All of it fits, or the widget grows with it, so there is nothing to scroll.
    part = {0, static_cast<int32_t>(text.size())};
  } else if (layout.Lines()[0].height * 2 <= settings.extent.y) {
    // Taken when two lines of the first one's height have room: lines of 20 scroll by rows in a
    // height of 50, but along a single line in a height of 30.
    part.ScrollByLines(layout, text, caret, settings.extent.y);
  } else {
    // The second layout puts everything on one line, at the size the first one arrived at. Best
    // fit is turned off, or the long line could be shrunk again.
    settings.horizontal = HorizontalOverflow::Overflow;
    settings.size = layout.Size();
    settings.hasBestFit = false;
    layout.Populate(units, settings);
    part.ScrollInLine(layout, text, caret, settings.extent.x);
  }
}

int32_t KitLabel::CharacterCount() {
  const std::u16string plain = ReadText().WithoutTags();
  int32_t count = 0;
  for (size_t unit = 0; unit < plain.size(); unit += LengthAt(plain, unit)) ++count;
  return count;
}

std::string KitLabel::RevealedText() {
  return FromUnits(RevealedUnits());
}

std::u16string KitLabel::RevealedUnits() {
  std::u16string plain = ReadText().WithoutTags();
  if (m_revealed < 0) return plain;
  size_t end = 0;
  // Counts characters but adds up units: of a letter, an emoji of two units and another letter, a
  // count of 2 keeps 3 units. A count beyond the end keeps all.
  for (int32_t left = m_revealed; left > 0 && end < plain.size(); --left) end += LengthAt(plain, end);
  plain.resize(end);
  return plain;
}

Vector2 KitLabel::PrintedSize() {
  ProcessText();
  if (m_generator.VisibleCount() == 0) return {};
  const std::span<const TextGenerator::Line> lines = m_generator.Lines();
  const std::span<const TextGenerator::Character> characters = m_generator.Characters();
  float width = 0;
  for (size_t i = 0; i < lines.size(); ++i) {
    const auto first = static_cast<size_t>(lines[i].first);
    // A line ends where the next one begins, and the last one at the first unit that isn't
    // visible.
    const auto end = static_cast<size_t>(i + 1 < lines.size() ? lines[i + 1].first : m_generator.VisibleCount());
    // A line ends with its last glyph: blanks hang over the edge.
    for (size_t unit = end; unit > first; --unit) {
      const TextGenerator::Character& last = characters[unit - 1];
      if (last.width == 0 || IsBreakingBlank(m_read.units[unit - 1])) continue;
      // Measured from the line's first character, so the alignment doesn't matter: from x 10 to a
      // last glyph at 50 with width 8 makes 48.
      width = std::max(width, last.x + last.width - characters[first].x);
      break;
    }
  }
  // Tops fall from line to line, as y points up. Three lines of 20 with tops at 0, -20 and -40
  // give 0 + 40 + 20 = 60.
  return {width, lines.front().top - lines.back().top + lines.back().height};
}

// The index in the generator's laid-out text; -1 for none.
int32_t KitLabel::ShownUnitAt(Vector2 localPoint) {
  ProcessText();
  return m_generator.CharacterUnder(localPoint);
}

int32_t KitLabel::CharacterAt(Vector2 localPoint) {
  const int32_t unit = ShownUnitAt(localPoint);
  // ShownUnitAt has just processed the text, so m_read belongs to the same layout as the unit.
  return unit < 0 ? -1 : m_read.origins[static_cast<size_t>(unit)];
}

std::string KitLabel::UnderlinedAt(Vector2 localPoint) {
  const int32_t unit = ShownUnitAt(localPoint);
  for (const KitText::Run& run : m_read.underlined) {
    // The end of a run is exclusive, and a unit of -1 lies in none.
    if (unit >= run.begin && unit < run.end) return FromUnits(m_read.WithoutTags(run));
  }
  return {};
}
std::string KitLabel::UnderlinedAtWorld(Vector3 worldPoint) {
  return UnderlinedAt(static_cast<Vector2>(GetNode().ToLocal(worldPoint)));
}

std::vector<KitLabel::Emoji> KitLabel::FindEmoji() {
  std::vector<Emoji> found;
  if (!m_usesEmoji || !KitEmojiSource::current) return found;
  ProcessText();
  // The last origin is the end of the text, so length - origin below is what remains from that
  // character on.
  const auto length = static_cast<int32_t>(m_read.origins.back());
  const std::span<const TextGenerator::Line> lines = m_generator.Lines();
  for (int32_t unit = 0; unit < m_generator.VisibleCount(); ++unit) {
    const TextGenerator::Character& character = m_generator.Characters()[static_cast<size_t>(unit)];
    if (character.width == 0) continue;
    const int32_t origin = m_read.origins[static_cast<size_t>(unit)];
    const auto symbol = KitEmojiSource::current->MatchEmoji(m_text, origin, length - origin);
    if (!symbol) continue;
    const TextGenerator::Line& line = lines[static_cast<size_t>(m_generator.LineOf(unit))];
    // The square stands on the bottom of the line and takes the character's width for both sides.
    const Rectangle place{character.x, line.top - line.height, character.width, character.width};
    found.push_back({symbol, origin, place});
  }
  return found;
}

}  // namespace Engine
