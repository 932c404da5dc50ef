/*
 * Finds tags in markup in two ways. The scanner takes the stretch from a "<" to the next ">" and
 * then decides its kind, while the pattern form searches for the opening of each kind and checks
 * the characters of the value. Both prepare the text with RichTextToLayOut first, so their
 * positions are UTF-16 units of that text and not bytes of the caller's string. The remaining
 * functions serve scripts and chat: they record matches of a given expression, cut out a value or
 * turn short emoji codes into tags.
 */
#include "fightgame/view/richtext/UIRichTextParser.h"

#include <algorithm>
#include <utility>

#include "core/text/Patterns.h"
#include "engine/values/Characters.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"

namespace MavoGame {
namespace {

constexpr size_t kNoRichTag = std::u16string_view::npos;

// Gives null for a type without a form. The callers here don't test for that, so the table must
// keep its entries for Enter and Img.
const RichTagForm* RichFormOf(ERTF_Type type) {
  const auto form = std::ranges::find(kRichTagForms, type, &RichTagForm::type);
  return form == std::end(kRichTagForms) ? nullptr : form;
}

// Line break tags become line feeds before the search for tags, so they never show up as tags
// themselves, and later positions count each as one unit. The final line feed is added with markup
// switched off, too.
std::u16string RichTextToLayOut(std::string_view str, bool enableRichText) {
  const std::string_view lineBreak = RichFormOf(ERTF_Type::Enter)->format;
  const bool hasBreaks = enableRichText && str.find(lineBreak) != str.npos;
  return (hasBreaks ? Engine::ToUnits(Engine::Replace(str, lineBreak, "\n")) : Engine::ToUnits(str)) + u'\n';
}

// Short candidates must be a tag to the letter; of a longer one only the second character counts.
ERTF_Type KindOfRichCandidate(std::u16string_view candidate) {
  for (const RichTagForm& form : kRichTagForms) {
    // The first form that fits wins, so the order of the table matters. With a value, a candidate
    // needs at least five units: "<e=5>" has them, "<e=>" doesn't. The value itself isn't checked
    // here.
    const bool fits = form.value == RichTagForm::None ? std::ranges::equal(candidate, form.format)
                                                      : candidate.size() > 4 && candidate[1] == form.format[1];
    if (fits) return form.type;
  }
  return ERTF_Type::Char;
}

bool IsAsciiDigitUnit(char16_t unit) {
  return unit >= '0' && unit <= '9';
}

bool IsHexDigitUnit(char16_t unit) {
  return IsAsciiDigitUnit(unit) || (unit >= 'a' && unit <= 'f') || (unit >= 'A' && unit <= 'F');
}

// Finds the ">" behind the values of one kind, for starts that only grow.
class RichValueEnds {
 public:
  RichValueEnds(std::u16string_view text, RichTagForm::Value kind) : m_text(text), m_kind(kind) {}

  size_t After(size_t start) {
    const size_t end = m_kind == RichTagForm::OneLine ? EndOfLink(start) : EndOfNumber(start);
    // A failed search gives the largest size_t, which the comparison with the text's size turns
    // away before the character is read.
    return end < m_text.size() && m_text[end] == '>' ? end : kNoRichTag;
  }

 private:
  size_t EndOfNumber(size_t start) const {
    const bool isColour = m_kind == RichTagForm::HexColour;
    size_t end = start;
    while (end < m_text.size() && (isColour ? IsHexDigitUnit : IsAsciiDigitUnit)(m_text[end])) ++end;
    const size_t digits = end - start;
    // A colour has 6 digits or 12; 8, for instance, make no tag. Any other number needs at least
    // one digit and has no upper limit here.
    return (isColour ? digits == 6 || digits == 12 : digits > 0) ? end : kNoRichTag;
  }

  // The first character may be a ">". The last answer is kept, or a line of "<p=" would be searched once for each.
  size_t EndOfLink(size_t start) {
    // A link's value can't be empty or begin with a line feed.
    if (start >= m_text.size() || m_text[start] == '\n') return kNoRichTag;
    // The kept end holds as long as it lies behind the new start, since no stop was found before
    // it. In "<p=<p=a" and a line feed, the values start at 3 and 6, and the line feed found at 7
    // answers both. This is why starts may only grow.
    if (m_linkEnd <= start) m_linkEnd = m_text.find_first_of(u">\n", start + 1);
    return m_linkEnd;
  }

  std::u16string_view m_text;
  RichTagForm::Value m_kind;
  size_t m_linkEnd = 0;
};

// A match of 1000 units or more is no tag: its length would change the kind that its code tells.
void RecordRichMatch(const RichTag& tag, std::string value, UIRichTextParser::Matches& matches) {
  constexpr int32_t kCodesPerKind = UIRichTextParser::FIXED_MAX_IMG_ID;
  if (tag.length >= kCodesPerKind) return;
  // Lengths stay below 1000, so dividing the entry by 1000 gives the kind and the remainder gives
  // the length.
  matches.mask[tag.pos] = static_cast<int32_t>(tag.type) * kCodesPerKind + tag.length;
  matches.param.Set(tag.pos, std::move(value));
}

// By hand, since a regular expression would take quadratic time for a line of "<p=".
void MatchRichForm(std::u16string_view text, const RichTagForm& form, UIRichTextParser::Matches& matches) {
  const bool hasValue = form.value != RichTagForm::None;
  const std::u16string opening = Engine::ToUnits(hasValue ? form.format.substr(0, kRichTagValueStart) : form.format);
  RichValueEnds valueEnds(text, form.value);
  for (size_t start = text.find(opening); start != text.npos;) {
    // This is the position of the tag's last character. A tag without a value ends where its
    // opening does.
    const size_t last = hasValue ? valueEnds.After(start + opening.size()) : start + opening.size() - 1;
    if (last != kNoRichTag) {
      const RichTag tag{static_cast<int32_t>(start), static_cast<int32_t>(last - start + 1), form.type};
      RecordRichMatch(tag, Engine::FromUnits(hasValue ? tag.ValueIn(text) : opening), matches);
    }
    // After a match the search goes on behind it. After a failure it moves by one unit only, so an
    // opening within the refused stretch is still found.
    start = text.find(opening, (last == kNoRichTag ? start : last) + 1);
  }
}

}  // namespace

void UIRichTextParser::Parse(std::string_view str, bool enableRichText, ParsedRichText& parsed) {
  parsed.text = RichTextToLayOut(str, enableRichText);
  parsed.tags.clear();
  const std::u16string_view text = parsed.text;
  for (size_t start = enableRichText ? text.find(u'<') : text.npos; start != text.npos;) {
    const size_t end = text.find(u'>', start);
    // Without another ">" no later candidate can be closed either.
    if (end == text.npos) return;
    const size_t length = end - start + 1;
    const ERTF_Type type = KindOfRichCandidate(text.substr(start, length));
    if (type != ERTF_Type::Char)
      parsed.tags.push_back({static_cast<int32_t>(start), static_cast<int32_t>(length), type});
    // Going on from the end means that a "<" inside a candidate starts none of its own: in
    // "a<b<e=5>" the one candidate is "<b<e=5>".
    start = text.find(u'<', end);
  }
}

Engine::Dictionary<int32_t, RtfParsedItem> UIRichTextParser::ItemsOf(const ParsedRichText& parsed) {
  Engine::Dictionary<int32_t, RtfParsedItem> items;
  for (const RichTag& tag : parsed.tags) {
    RtfParsedItem& item = items.Add(tag.pos, {tag.pos, tag.length, tag.type, std::nullopt});
    // The value is copied, so the items don't depend on `parsed` afterwards.
    if (tag.HasValue()) item.value = Engine::FromUnits(tag.ValueIn(parsed.text));
  }
  return items;
}

std::string UIRichTextParser::Parse(std::string_view str, Matches& matches, bool enableRichText) {
  const std::u16string text = RichTextToLayOut(str, enableRichText);
  matches = {std::vector<int32_t>(text.size()), {}};
  if (enableRichText) {
    // Each kind searches the whole text, so a tag found inside a link's value is recorded along
    // with the link.
    for (const RichTagForm& form : kRichTagForms) MatchRichForm(text, form, matches);
  }
  return Engine::FromUnits(text);
}

// Adds to `matches` instead of clearing it, so several calls can collect different kinds for one
// text. No line feed is appended here, and no line break tag is replaced.
void UIRichTextParser::ParseSingle(std::string_view str, std::string_view rex, ERTF_Type rtfType, Matches& matches) {
  const std::string repaired = Engine::RepairText(str);
  const std::string_view text = repaired;
  matches.mask.resize(Engine::UnitCount(text));
  size_t counted = 0;
  int32_t position = 0;
  for (const RegexMatch& match : RegexFindAll(text, rex)) {
    // A match that starts before the counted part would make the subtraction below wrap around.
    if (match.length == 0 || match.start < counted) continue;
    // Matches are given in bytes, the mask in UTF-16 units: in "中<b>" the tag starts at byte 3 but
    // at unit 1. Only the text since the last match is counted, which spares counting from the
    // beginning each time.
    position += Engine::UnitCount(text.substr(counted, match.start - counted));
    counted = match.start;
    const RichTag tag{position, Engine::UnitCount(text.substr(match.start, match.length)), rtfType};
    if (static_cast<size_t>(position) < matches.mask.size()) RecordRichMatch(tag, match.lastGroup, matches);
  }
}

std::string UIRichTextParser::GetRtfParseValue(std::string_view parseString) {
  const std::string_view rest = parseString.substr(Engine::ByteAtUnit(parseString, kRichTagValueStart));
  // Without a ">" the whole rest is the value.
  return std::string(rest.substr(0, rest.find('>')));
}

std::string UIRichTextParser::ConvertChatStringToRichText(std::string_view emojiString) {
  constexpr size_t kMostDigits = 2;
  std::string result;
  for (size_t position = 0; position < emojiString.size();) {
    const char character = emojiString[position++];
    int32_t emojiId = 0;
    size_t digits = 0;
    // At most two digits belong to a code: "/123" becomes "<e=12>3", and "/05" becomes "<e=5>". A
    // slash without a digit stays as it is. Going byte by byte is enough, since in UTF-8 no byte
    // of a longer character equals a slash or a digit.
    for (; character == '/' && digits < kMostDigits && position < emojiString.size(); ++digits) {
      if (!IsAsciiDigitUnit(emojiString[position])) break;
      emojiId = emojiId * 10 + (emojiString[position++] - '0');
    }
    if (digits == 0) {
      result += character;
    } else {
      result += Engine::Format(RichFormOf(ERTF_Type::Img)->format, emojiId);
    }
  }
  return result;
}

bool UIRichTextParser::IsPunctuation(char32_t ch) {
  return std::u32string_view(U"[]~!#,.?@【】！，。？").find(ch) != std::u32string_view::npos;
}

}  // namespace MavoGame
