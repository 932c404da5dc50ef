/*
 * Rewrites a label's text into the units that text generators read and remembers where each came
 * from. Read goes through the text once: tags take their general form, underline tags become runs
 * instead of units, and symbols become single characters. Units must be added through its lambda,
 * which keeps origins in step with them. FindCharacters runs last, on the finished units, and
 * WithoutTags and EndOfPart rely on the runs it finds.
 */
#include "engine/kit/KitText.h"

#include <algorithm>
#include <array>

#include "engine/kit/KitFont.h"
#include "engine/text/CharacterKinds.h"
#include "engine/text/Markup.h"

namespace Engine {
namespace {

enum TagKind : uint8_t { Bold, Italic, Colouring, Underline, kTagKinds };
struct Tag {
  // What stands in the label, and what is written in its place. An empty general form writes
  // nothing.
  std::u16string_view own, general;
  TagKind kind;
  bool isOpening = false;
};
// For a colour only the beginning of the tag is listed; its value and closing bracket follow as
// ordinary units.
constexpr std::array<Tag, 15> kTags = {{{u"[b]", u"<b>", Bold, true},
                                        {u"[/b]", u"</b>", Bold},
                                        {u"<b>", u"<b>", Bold, true},
                                        {u"</b>", u"</b>", Bold},
                                        {u"[i]", u"<i>", Italic, true},
                                        {u"[/i]", u"</i>", Italic},
                                        {u"<i>", u"<i>", Italic, true},
                                        {u"</i>", u"</i>", Italic},
                                        {u"<color=", u"<color=", Colouring, true},
                                        {u"</color>", u"</color>", Colouring},
                                        {u"[-]", u"</color>", Colouring},
                                        {u"[u]", {}, Underline, true},
                                        {u"[/u]", {}, Underline},
                                        {u"<u>", {}, Underline, true},
                                        {u"</u>", {}, Underline}}};

// Reads the first unit unchecked, so the text must not be empty; Read calls it only while units
// are left.
const Tag* TagAt(std::u16string_view text) {
  if (text[0] != '[' && text[0] != '<') return nullptr;
  const auto tag = std::ranges::find_if(kTags, [&](const Tag& known) { return text.starts_with(known.own); });
  return tag == kTags.end() ? nullptr : &*tag;
}

}  // namespace

KitText KitText::Read(std::u16string_view text, bool hasMarkup, const KitFont* symbols) {
  KitText result;
  result.hasMarkup = hasMarkup;
  const auto add = [&](std::u16string_view units, size_t origin) {
    result.units += units;
    // Only the places that are new get this origin: a [b] at 4 adds three units, and all three
    // point to 4.
    result.origins.resize(result.units.size(), static_cast<int32_t>(origin));
  };
  std::array<int, kTagKinds> open{};
  int32_t underline = 0;
  for (size_t i = 0; i < text.size();) {
    const std::u16string_view rest = text.substr(i);
    const auto here = static_cast<int32_t>(result.units.size());
    size_t length = 1;
    const Tag* tag = hasMarkup ? TagAt(rest) : nullptr;
    // An unmatched closing tag is ordinary text.
    if (tag && (tag->isOpening || open[tag->kind] > 0)) {
      open[tag->kind] += tag->isOpening ? 1 : -1;
      // Nested underlines make one run, from the outermost opening to the closing that brings the
      // count back to 0. As these tags write no units, "a[u]bc[/u]" gives "abc" and the run 1 to
      // 3.
      if (tag->kind == Underline && tag->isOpening && open[Underline] == 1) underline = here;
      if (tag->kind == Underline && open[Underline] == 0) result.underlined.push_back({underline, here});
      length = tag->own.size();
      add(tag->general, i);
    } else if (const char16_t symbol = symbols ? symbols->MatchSymbol(rest, length) : u'\0') {
      add({&symbol, 1}, i);
      // In a typed text positions stay what they are.
      for (size_t unit = 1; !hasMarkup && unit < length; ++unit) add({&kPictureFiller, 1}, i + unit);
    } else {
      add(rest.substr(0, 1), i);
    }
    i += length;
  }
  // An underline that is never closed reaches to the end of the text.
  if (open[Underline] > 0) result.underlined.push_back({underline, static_cast<int32_t>(result.units.size())});
  // One entry more than there are units, so that the position behind the last unit can be looked
  // up as well.
  result.origins.push_back(static_cast<int32_t>(text.size()));
  result.FindCharacters();
  return result;
}

void KitText::FindCharacters() {
  // Tags with square brackets have been rewritten by now, so without a '<' there is none left and
  // a single run covers everything.
  if (!hasMarkup || units.find(u'<') == units.npos) {
    characters = {{0, static_cast<int32_t>(units.size())}};
    return;
  }
  for (const TextStretch& stretch : ReadMarkup(units, FontStyle::Normal, {})) {
    if (stretch.kind == TextStretch::Kind::Characters) characters.push_back({stretch.begin, stretch.end});
  }
}

std::u16string KitText::WithoutTags(Run run) const {
  std::u16string plain;
  for (const Run& part : characters) {
    // The overlap of both runs: a part from 5 to 10 and a run from 2 to 8 share 5 to 8. Without an
    // overlap begin isn't below end, and nothing is added.
    const int32_t begin = std::max(part.begin, run.begin), end = std::min(part.end, run.end);
    if (begin < end) plain += units.substr(static_cast<size_t>(begin), static_cast<size_t>(end - begin));
  }
  return plain;
}

int32_t KitText::EndOfPart(int32_t unitsWithoutTags) const {
  for (const Run& part : characters) {
    // Strictly less, so a count that just fills a part moves on past the tags behind it. In
    // "<b>ab</b>cd" the parts are 3 to 5 and 9 to 11, and a count of 2 gives 9, not 5.
    if (unitsWithoutTags < part.end - part.begin) return part.begin + unitsWithoutTags;
    unitsWithoutTags -= part.end - part.begin;
  }
  return static_cast<int32_t>(units.size());
}

}  // namespace Engine
