/*
 * Turns raw text into the text that is laid out, together with the emoji and the underlined runs
 * found in it. ProcessText cuts the raw text at each emoji, passes the pieces between them through
 * UnderlinePairing, and writes a placeholder for the emoji itself. Positions are taken from the
 * length of the output so far, so they already count in the processed text. ColourRuns comes last
 * because it searches that finished text for colour tags. MapEmoji is a separate path that
 * replaces emoji only and keeps a table of positions.
 */
#include "ui/widgets/text/TextProcessing.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "engine/text/CharacterKinds.h"
#include "engine/values/Characters.h"
#include "engine/values/Format.h"
#include "engine/values/HtmlColour.h"
#include "engine/values/Numbers.h"
#include "ui/widgets/text/AtlasIndexAsset.h"

std::string TextImgInfo::ToString() const {
  return Engine::Format("{0}: [{1}], {2}", frame ? frame->name : "", index, len);
}

namespace Widgets {
namespace {

using Engine::Colour;

int32_t LengthOf(std::u16string_view text) {
  return static_cast<int32_t>(text.size());
}

// At font size 14 the size is 13 and the tag has 25 units, all of which count in later positions.
std::u16string QuadTag(int32_t fontSize) {
  return Engine::ToUnits(Engine::Format("<quad material=1 size={0}>", EmojiSize(fontSize)));
}

// The length must be at least 1, since the first unit is overwritten. Because the length is that
// of the emoji, positions after it don't shift.
std::u16string PictureOfLength(int32_t length) {
  std::u16string units(length, Engine::kPictureFiller);
  units.front() = Engine::kPicture;
  return units;
}

std::optional<ImageTreeSearchResult> NextEmoji(std::u16string_view raw, const TextOptions& options, int32_t start) {
  return options.emoji ? options.emoji->SearchFrame(raw, start) : std::nullopt;
}

// Pairs the <u> and </u> tags into runs while they are met. Runs that overlap or touch become one.
class UnderlinePairing {
 public:
  // Appends a piece of the raw text without its tags.
  void Append(std::u16string_view piece, std::u16string& text) {
    // Any "<" that begins neither tag is copied as it is. Open tags are kept from one piece to the
    // next, so a run can enclose an emoji, but a tag must lie whole within one piece. "a<u>bc</u>"
    // gives "abc" and the run 1 to 3.
    for (size_t tag = piece.find(u'<'); tag != piece.npos; tag = piece.find(u'<')) {
      text += piece.substr(0, tag);
      piece.remove_prefix(tag);
      if (Take(piece, u"<u>")) {
        m_open.push_back(LengthOf(text));
      } else if (Take(piece, u"</u>")) {
        Close(LengthOf(text));
      } else {
        text += u'<';
        piece.remove_prefix(1);
      }
    }
    text += piece;
  }

  std::vector<UnderLineInfo> TakeRuns() { return std::move(m_runs); }

 private:
  static bool Take(std::u16string_view& piece, std::u16string_view tag) {
    if (!piece.starts_with(tag)) return false;
    piece.remove_prefix(tag.size());
    return true;
  }

  // Runs close in the order of their ends, so all that this one reaches are at the end of the list.
  void Close(int32_t end) {
    // A closing tag without an opening one is dropped, and an opening tag that is never closed
    // makes no run.
    if (m_open.empty()) return;
    int32_t start = m_open.back();
    m_open.pop_back();
    if (start == end) return;
    // In "<u>a<u>b</u>c</u>" the inner pair gives 1 to 2. The outer one then closes with start 0
    // and end 3, takes the inner run off the list and leaves 0 to 3. Runs 0 to 1 and 1 to 2 touch,
    // so they become 0 to 2.
    for (; !m_runs.empty() && m_runs.back().endIdx >= start; m_runs.pop_back()) {
      start = std::min(start, m_runs.back().startIdx);
    }
    m_runs.push_back({start, end});
  }

  std::vector<int32_t> m_open;
  std::vector<UnderLineInfo> m_runs;
};

struct ColourTag {
  bool isClosing = false;
  std::optional<Colour> colour;
};

// Matches </?color=?(#[a-fA-F0-9]{3,8})?> at the "<" with which the text begins. Colours given by name don't match.
std::optional<ColourTag> ReadColourTag(std::u16string_view text) {
  constexpr size_t kFewestDigits = 3, kMostDigits = 8;
  ColourTag tag;
  tag.isClosing = text.starts_with(u"</");
  text.remove_prefix(tag.isClosing ? 2 : 1);
  if (!text.starts_with(u"color")) return std::nullopt;
  text.remove_prefix(text.starts_with(u"color=") ? 6 : 5);
  if (text.starts_with(u'#')) {
    // Here end also counts the "#", so three digits give 4 and pass, while two give 3 and fail. A
    // ninth digit is left standing where ">" is expected, and the tag doesn't match. The test
    // against 128 keeps the argument of isxdigit within its range.
    size_t end = 1;
    while (end <= kMostDigits && end < text.size() && text[end] < 128 && std::isxdigit(text[end])) ++end;
    if (end <= kFewestDigits) return std::nullopt;
    tag.colour = Engine::ReadHtmlColour(Engine::FromUnits(text.substr(0, end)));
    text.remove_prefix(end);
  }
  return text.starts_with(u'>') ? std::optional(tag) : std::nullopt;
}

struct ColourPoint {
  int32_t position;
  Colour colour;
};

// Where the colour of the text changes, beginning at 0. A single colour tag doesn't count.
std::vector<ColourPoint> FindColourPoints(std::u16string_view text, const Colour& own) {
  std::vector<ColourPoint> points{{0, own}};
  std::vector<Colour> open;
  for (size_t at = text.find(u'<'); at != text.npos; at = text.find(u'<', at + 1)) {
    const std::optional<ColourTag> tag = ReadColourTag(text.substr(at));
    if (!tag) continue;
    if (!tag->isClosing) {
      // A tag without a colour stands for the text's own colour, but it is still pushed so that
      // its closing tag has something to pop.
      open.push_back(tag->colour.value_or(own));
    } else if (!open.empty()) {
      open.pop_back();
    }
    points.push_back({static_cast<int32_t>(at), open.empty() ? own : open.back()});
  }
  // Two points are the start and one tag.
  if (points.size() == 2) points.pop_back();
  return points;
}

// Splits the runs wherever the colour changes.
std::vector<UnderLineInfo> ColourRuns(const std::vector<UnderLineInfo>& runs, std::u16string_view text,
                                      const Colour& own) {
  if (runs.empty()) return {};
  const std::vector<ColourPoint> points = FindColourPoints(text, own);
  std::vector<UnderLineInfo> coloured;
  // Shared by all runs: both lists are sorted, so no colour point is visited twice. The colour in
  // force is that of the point before next.
  size_t next = 1;
  for (const UnderLineInfo& run : runs) {
    int32_t start = run.startIdx;
    // For "a<color=#f00>b</color>" the points are 0, 1 and 14. A run over all 22 units becomes 0
    // to 1 in the own colour, 1 to 14 in red and 14 to 22 in the own colour again. Points at or
    // before the start only change the colour in force.
    for (; next < points.size() && points[next].position < run.endIdx; ++next) {
      if (points[next].position <= start) continue;
      coloured.push_back({start, points[next].position, points[next - 1].colour});
      start = points[next].position;
    }
    coloured.push_back({start, run.endIdx, points[next - 1].colour});
  }
  return coloured;
}

}  // namespace

int32_t EmojiSize(int32_t fontSize) {
  return Engine::ToInteger(std::ceil(static_cast<float>(fontSize) * kEmojiScale));
}

ProcessedText ProcessText(std::u16string_view raw, const TextOptions& options) {
  ProcessedText result;
  const bool hasTags = options.underlines == Underlines::Tagged && raw.find(u'<') != raw.npos;
  std::optional<ImageTreeSearchResult> match = NextEmoji(raw, options, 0);
  if (hasTags || match) {
    std::u16string& text = result.text.emplace();
    UnderlinePairing pairing;
    const auto append = [&](std::u16string_view piece) {
      hasTags ? pairing.Append(piece, text) : static_cast<void>(text += piece);
    };
    const std::u16string quad = match && options.hasMarkup ? QuadTag(options.fontSize) : u"";
    int32_t position = 0;
    for (; match; match = NextEmoji(raw, options, position)) {
      append(raw.substr(position, match->index - position));
      const std::u16string picture = options.hasMarkup ? quad : PictureOfLength(match->len);
      // The index is taken before the picture is appended, so it is where the picture begins.
      result.emoji.push_back({match->frame, LengthOf(text), LengthOf(picture)});
      text += picture;
      position = match->index + match->len;
    }
    append(raw.substr(position));
    result.runs = pairing.TakeRuns();
  }
  const std::u16string_view text = result.text ? *result.text : raw;
  // Tags were not searched for in this mode, so a "<u>" stays in the text and is underlined with
  // the rest.
  if (options.underlines == Underlines::WholeText) result.runs = {{0, LengthOf(text)}};
  result.runs = ColourRuns(result.runs, text, options.colour);
  return result;
}

std::u16string MapEmoji(std::u16string_view raw, const TextOptions& options, std::vector<ImgTextUnit>& units) {
  const std::u16string quad = QuadTag(options.fontSize);
  std::u16string text;
  units.clear();
  std::optional<ImageTreeSearchResult> match = NextEmoji(raw, options, 0);
  // Each turn adds one unit and moves on by its raw length, so the table covers the raw text
  // without gaps. At font size 14, "a", an emoji of two units and "b" give the render positions 0,
  // 1 and 26. Underline tags are kept as plain units, and the tag is used whatever hasMarkup says.
  for (int32_t position = 0; position < LengthOf(raw); position += units.back().textLen) {
    if (match && match->index == position) {
      units.push_back({position, LengthOf(text), match->len, LengthOf(quad)});
      text += quad;
      match = NextEmoji(raw, options, position + match->len);
    } else {
      units.push_back({position, LengthOf(text), 1, 1});
      text += raw[position];
    }
  }
  return text;
}

// One unit replaces one unit, so positions of runs and emoji found before stay right.
std::u16string WithNonBreakingSpaces(std::u16string_view text) {
  std::u16string result(text);
  std::ranges::replace(result, u' ', u'\u00A0');
  return result;
}

}  // namespace Widgets
