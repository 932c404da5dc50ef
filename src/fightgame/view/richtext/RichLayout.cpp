/*
 * Turns a parsed rich text into lines of textured quads, emoji boxes and link rectangles. A first
 * pass walks the text once, with a pen, the current size, style and colours, and at most one open
 * underline, strike-through and link, and gathers each line around its own origin. A second pass
 * moves the lines into the rectangle, once their widths and the total height are known. A line
 * counts after EndLine has kept it, so the text has to end with a line feed for its last line to
 * appear.
 */
#include "fightgame/view/richtext/RichLayout.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "engine/text/CharacterKinds.h"
#include "engine/text/MarkRise.h"
#include "engine/values/Characters.h"
#include "engine/values/Numbers.h"

namespace MavoGame {
namespace {

using Engine::Colour32, Engine::FontStyle, Engine::Glyph, Engine::Vector2;

// Three digits count sixteenths, so "f" is not quite 1.
std::optional<Colour32> ReadRichColour(std::string_view digits) {
  // Three digits give a width of 1 and six a width of 2: "f80" becomes 15/16, 8/16 and 0, while
  // "ff8000" becomes 1, 128/255 and 0.
  const size_t width = digits.size() / 3;
  float channels[3];
  for (size_t index = 0; index < 3; ++index) {
    const char* const first = digits.data() + index * width;
    uint32_t number = 0;
    // Parsing stops at the first character that is no hexadecimal digit, so a channel that isn't
    // used up makes the colour unreadable.
    if (std::from_chars(first, first + width, number, 16).ptr != first + width) return std::nullopt;
    channels[index] = static_cast<float>(number) / (width == 1 ? 16 : 255);
  }
  return Colour32(Engine::Colour(channels[0], channels[1], channels[2], 1));
}

// Opening bold or italic inside both leaves only the opened one.
FontStyle RichStyleAfter(ERTF_Type tag, FontStyle style) {
  using enum FontStyle;
  const bool isAboutBold = tag == ERTF_Type::Bold || tag == ERTF_Type::Bold_end;
  const FontStyle own = isAboutBold ? Bold : Italic, other = isAboutBold ? Italic : Bold;
  if (tag == ERTF_Type::Bold || tag == ERTF_Type::Italic) return style == other ? BoldAndItalic : own;
  // Closing one of the two keeps the other if it was on: the end of bold turns BoldAndItalic into
  // Italic, and Bold into Normal.
  return style == other || style == BoldAndItalic ? other : Normal;
}

// Fills the lines, each from its own origin: the pen starts at x 0, and the baseline is y 0.
class RichLineFiller {
 public:
  RichLineFiller(const RichSettings& settings, Engine::Font& font, RichLines& lines)
      : m_settings(settings), m_font(font), m_lines(lines), m_size(settings.fontSize) {
    m_top = m_bottom = settings.colour;
    // Bars are as thick as the underscore at the settings' font size, at least 1, so size tags
    // don't change them.
    Glyph underscore;
    font.FindGlyph(U'_', m_size, FontStyle::Normal, underscore);
    m_barHeight = static_cast<float>(std::max(underscore.maxY - underscore.minY, 1));
    m_barColour = font.SolidPoint();
    m_line = &lines.Begin(settings.lineHeight);
  }

  void Fill(const ParsedRichText& parsed) {
    // The tags have to be in the order of their positions, since one iterator follows the text and
    // waits for an exact match. A tag that Apply refuses is passed too, and its characters are
    // then added one by one as text.
    auto tag = parsed.tags.begin();
    for (size_t position = 0; position < parsed.text.size() && !m_isFull;) {
      const bool isAtTag = tag != parsed.tags.end() && static_cast<size_t>(tag->pos) == position;
      const char32_t character = Engine::CharacterAt(parsed.text, position);
      if (isAtTag && Apply(*tag, parsed.text)) {
        position += tag->length;
      } else if (Engine::IsFormatting(character)) {
        position += static_cast<size_t>(Engine::UnitsOf(character));
        // The position is behind the mark by now, so what is measured is the piece of the word
        // that follows.
        if (Engine::IsBreakMark(character) && !FitsToNextMark(parsed, position, tag)) BreakAtMark(character);
      } else {
        AddCharacter(parsed.text[position++]);
      }
      if (isAtTag) ++tag;
    }
    // Each kept line has added its spacing, but nothing follows the last: two lines of 40 with a
    // spacing of 5 make 90 - 5 = 85.
    m_lines.preferredSize.y = std::max(m_height - m_settings.lineSpacing, 0.0f);
  }

 private:
  // An underline, a strike-through or a link from its opening tag, or from the start of the line, on.
  struct Span {
    enum Kind { Underline, Strike, Link, Count };
    float beginX = 0;
    Colour32 colour;
    std::shared_ptr<const std::string> argument;
  };

  // False when the tag is to be shown as text.
  bool Apply(const RichTag& tag, std::u16string_view text) {
    using enum ERTF_Type;
    const std::string value = tag.HasValue() ? Engine::FromUnits(tag.ValueIn(text)) : std::string();
    switch (tag.type) {
      case Img:
        return AddEmoji(Engine::ReadInt32(value));
      case Url:
        m_spans[Span::Link] = Span{m_penX, {}, std::make_shared<const std::string>(value)};
        return true;
      case Url_end:
        if (!Close(Span::Link)) return false;
        m_top = m_bottom = m_settings.colour;
        return true;
      case Color:
        // The colours change before the cut, because the new piece of the underline takes the new
        // colour, while the old one is drawn in the colour stored when it began. A value that
        // can't be read leaves the colours alone, but the tag is still not shown.
        SetColours(tag.length, value);
        CutUnderline();
        return true;
      case Color_end:
        m_top = m_bottom = m_settings.colour;
        CutUnderline();
        return true;
      case Size:
        return SetSize(Engine::ReadInt32(value));
      case Size_end:
        m_size = m_settings.fontSize;
        return true;
      case Underline:
        m_spans[Span::Underline] = Span{m_penX, m_top, nullptr};
        return true;
      case Underline_end:
        return Close(Span::Underline);
      case Deleteline:
        m_spans[Span::Strike] = Span{m_penX, m_settings.colour, nullptr};
        return true;
      case Deleteline_end:
        Close(Span::Strike);
        return true;
      default:
        m_style = RichStyleAfter(tag.type, m_style);
        return true;
    }
  }

  bool SetSize(std::optional<int32_t> size) {
    if (size) m_size = std::clamp(*size, 1, Engine::Font::kLargestSize);
    return size.has_value();
  }

  void SetColours(int32_t tagLength, std::string_view digits) {
    using Parser = UIRichTextParser;
    const bool isGradient = tagLength == Parser::FIXED_LEN_COLOR_MORPH_BLOCK;
    if (!isGradient && tagLength != Parser::FIXED_LEN_COLOR_BLOCK && tagLength != Parser::FIXED_LEN_COLOR_BLOCK_MIN)
      return;
    if (digits.size() != tagLength - kRichTagValueStart - 1) return;  // not all of it is ASCII
    const auto top = ReadRichColour(digits.substr(0, 6));
    const auto bottom = isGradient ? ReadRichColour(digits.substr(6)) : top;
    // Both colours are read before either is set, so a gradient with one bad half changes nothing.
    if (!top || !bottom) return;
    m_top = *top;
    m_bottom = *bottom;
  }

  // The two pieces meet without a gap.
  void CutUnderline() {
    std::optional<Span>& underline = m_spans[Span::Underline];
    // With a spacing of 8 and the pen at 100, the old piece ends at 92 and the new one begins
    // there. If the old piece covered nothing, the new one begins at the pen.
    if (underline) underline = Span{AddSpan(Span::Underline) ? SpanEnd() : m_penX, m_top, nullptr};
  }

  bool Close(Span::Kind kind) {
    if (!m_spans[kind]) return false;
    AddSpan(kind);
    m_spans[kind].reset();
    return true;
  }

  // The pen already stands behind the spacing of the last character. At the start of a line this
  // is negative if there is spacing, so callers that need a place in the line raise it to 0.
  float SpanEnd() const { return m_penX - m_settings.characterSpacing; }

  // Adds an open span to the line, up to the last character. False for a bar that covers nothing.
  bool AddSpan(Span::Kind kind) {
    const Span& span = *m_spans[kind];
    const float left = span.beginX, right = SpanEnd();
    // The y and height stay 0 until FinishRichLine knows the line's place and the height of its
    // glyphs.
    if (kind == Span::Link) m_line->linkDatas.push_back({{left, 0, right - left, 0}, span.argument});
    if (kind == Span::Link || left > right) return false;
    m_line->charDatas.push_back({kind == Span::Underline ? CharType::UnderWire : CharType::DeleteWire,
                                 {{{{left, m_barHeight}, m_barColour, span.colour},
                                   {{right, m_barHeight}, m_barColour, span.colour},
                                   {{right, 0}, m_barColour, span.colour},
                                   {{left, 0}, m_barColour, span.colour}}}});
    return true;
  }

  bool AddEmoji(std::optional<int32_t> emojiId) {
    if (!emojiId) return false;
    AssetData emoji{.emojiId = *emojiId};
    m_settings.measureEmoji(emoji);
    // The tag counts as handled even when the rectangle is full, since false would make Fill add
    // its first character as text.
    if (!MakeRoom(emoji.width)) return true;
    emoji.x = m_penX;
    m_line->assetDatas.push_back(emoji);
    m_line->height = std::max(m_line->height, emoji.height);
    m_penX += emoji.width + m_settings.characterSpacing;
    return true;
  }

  // What is shown for a unit of the text.
  static char32_t ShownFor(char16_t unit) {
    const bool isSurrogate = unit >= 0xD800 && unit <= 0xDFFF;
    // A soft hyphen gets here from FitsToNextMark, which measures the hyphen that a break would
    // show.
    return isSurrogate ? U'*' : unit == Engine::kSoftHyphen ? U'-' : unit;
  }

  // Whether the word fits into the line up to its next mark, with the hyphen that may be needed there. Tags in between
  // are taken for ones that change no size.
  bool FitsToNextMark(const ParsedRichText& parsed, size_t position, std::vector<RichTag>::const_iterator tag) const {
    if (m_settings.horizontal != Engine::HorizontalOverflow::Wrap) return true;
    float end = m_penX;
    while (position < parsed.text.size()) {
      if (tag != parsed.tags.end() && static_cast<size_t>(tag->pos) == position) {
        if (tag->type == ERTF_Type::Img) break;
        position += static_cast<size_t>((tag++)->length);
        continue;
      }
      const char16_t unit = parsed.text[position++];
      if (unit == '\n' || unit == Engine::kZeroWidthBlank || Engine::IsBlank(unit)) break;
      if (unit != Engine::kSoftHyphen && Engine::IsFormatting(unit)) continue;
      const auto advance = static_cast<float>(m_font.Advance(ShownFor(unit), m_size, m_style));
      // The limit itself is already too wide, as in MakeRoom: 80 + 20 doesn't fit into 100. A soft
      // hyphen is measured before the word ends at it, so the room for its hyphen is part of the
      // answer.
      if (advance > 0 && end + advance >= m_settings.wrapWidth) return false;
      if (unit == Engine::kSoftHyphen) break;
      if (advance > 0) end += advance + m_settings.characterSpacing;
    }
    return true;
  }

  void BreakAtMark(char32_t mark) {
    if (m_penX == 0) return;
    if (mark == Engine::kSoftHyphen) {
      const auto hyphen = static_cast<float>(m_font.Advance(U'-', m_size, m_style));
      // Without room for the hyphen, AddCharacter would wrap and put it at the start of the next
      // line. The mark is passed over instead.
      if (m_penX + hyphen >= m_settings.wrapWidth) return;
      AddCharacter(u'-');
    }
    EndLine();
  }

  void AddCharacter(char16_t unit) {
    if (unit == '\n') return EndLine();
    Glyph glyph;
    m_font.FindGlyph(ShownFor(unit), m_size, m_style, glyph);
    // A combining mark belongs to the character before it, which has the spacing.
    const bool isMark = glyph.advance == 0;
    const int32_t rise = m_marks.Next(unit, glyph, isMark);
    // The mark is drawn where the character before it ends, or at 0 at the start of a line, and
    // neither moves the pen nor wraps.
    if (isMark) return AddGlyph(glyph, std::max(SpanEnd(), 0.0f), rise);
    const auto advance = static_cast<float>(glyph.advance);
    if (!MakeRoom(advance)) return;
    if (unit != ' ' && unit != '\t') AddGlyph(glyph, m_penX, 0);
    m_penX += advance + m_settings.characterSpacing;
  }

  void AddGlyph(const Glyph& glyph, float penX, int32_t rise) {
    LineData& line = *m_line;
    const float left = penX + static_cast<float>(glyph.minX), right = penX + static_cast<float>(glyph.maxX);
    const auto top = static_cast<float>(glyph.maxY + rise), bottom = static_cast<float>(glyph.minY + rise);
    line.charMinY = std::min(line.charMinY, bottom);
    line.charMaxY = std::max(line.charMaxY, top);
    line.charMaxHeight = line.charMaxY - line.charMinY;
    line.height = std::max(line.height, line.charMaxHeight);
    line.charDatas.push_back({CharType::Normal,
                              {{{{left, top}, glyph.topLeft, m_top},
                                {{right, top}, glyph.topRight, m_top},
                                {{right, bottom}, glyph.bottomRight, m_bottom},
                                {{left, bottom}, glyph.bottomLeft, m_bottom}}}});
  }

  // False when the rectangle is full.
  bool MakeRoom(float width) {
    // There is one break at most, so an item wider than the whole line still goes on the new line
    // instead of breaking for ever.
    if (m_settings.horizontal == Engine::HorizontalOverflow::Wrap && m_penX + width >= m_settings.wrapWidth) EndLine();
    return !m_isFull;
  }

  void EndLine() {
    m_line->width = std::max(SpanEnd(), 0.0f);
    // Open spans are added up to the end of this line and go on from x 0 of the next, so a link
    // over three lines gets three rectangles.
    for (const Span::Kind kind : {Span::Underline, Span::Strike, Span::Link}) {
      if (!m_spans[kind]) continue;
      AddSpan(kind);
      m_spans[kind]->beginX = 0;
    }
    m_height += m_line->height;
    // A line that would reach below the rectangle isn't kept. With a height of 100, lines of 40
    // and a spacing of 5, the sum is 40, then 85, then 130, so two lines stay.
    m_isFull = m_settings.vertical == Engine::VerticalOverflow::Truncate && m_height > m_settings.rect.height;
    if (m_isFull) return;
    m_height += m_settings.lineSpacing;
    m_lines.preferredSize.x = std::max(m_lines.preferredSize.x, m_line->width);
    // Keep has to come before Begin, which would otherwise empty and return the same line again.
    // Begin may also move the storage, so m_line is taken anew.
    m_lines.Keep();
    m_line = &m_lines.Begin(m_settings.lineHeight);
    m_penX = 0;
  }

  const RichSettings& m_settings;
  Engine::Font& m_font;
  RichLines& m_lines;
  Vector2 m_barColour;  // a point of the font's texture
  float m_barHeight = 0;

  LineData* m_line = nullptr;
  float m_penX = 0, m_height = 0;
  bool m_isFull = false;

  Engine::MarkRise m_marks;
  int32_t m_size;
  FontStyle m_style = FontStyle::Normal;
  Colour32 m_top, m_bottom;
  std::optional<Span> m_spans[Span::Count];
};

// Moves what is in the line from the line's own origin to its place.
void FinishRichLine(LineData& line) {
  const float bottom = line.y - line.height;
  // Glyphs are raised until the lowest bound stands on the bottom of the line, an underline lies
  // on the bottom, and a strike-through starts at half the glyphs' height. With glyphs from -4 to
  // 20 that is 4, 0 and 12.
  const float rises[] = {-line.charMinY, 0, line.charMaxHeight / 2};  // by CharType
  for (CharData& quad : line.charDatas) {
    const Vector2 shift{line.x, bottom + rises[static_cast<size_t>(quad.cType)]};
    for (RichVertex& vertex : quad.vertices) vertex.position = vertex.position + shift;
  }
  for (AssetData& emoji : line.assetDatas) {
    emoji.x += line.x + emoji.width / 2;
    emoji.y = bottom + emoji.height / 2;
  }
  for (LinkData& link : line.linkDatas) link.rect = {link.rect.x + line.x, bottom, link.rect.width, line.charMaxHeight};
}

// A text that is taller than the rectangle starts at its top; a line that is wider reaches out at both sides.
void AlignRichLines(const RichSettings& settings, RichLines& lines) {
  // Anchors are taken as counted row by row, three to a row: 5 gives 1 across and 0.5 down, the
  // middle of the right side.
  const auto anchor = static_cast<int32_t>(settings.alignment);
  const float across = static_cast<float>(anchor % 3) / 2, down = static_cast<float>(anchor / 3) / 2;
  const Engine::Rectangle& rect = settings.rect;
  float top = rect.Max().y - std::max((rect.height - lines.preferredSize.y) * down, 0.0f);
  for (LineData& line : lines.All()) {
    line.x = rect.x + (rect.width - line.width) * across;
    line.y = top;
    FinishRichLine(line);
    top -= line.height + settings.lineSpacing;
  }
}

}  // namespace

LineData& RichLines::Begin(float height) {
  // A line left from an earlier layout is reused with the memory of its lists. Adding one may move
  // the others, so references from earlier calls don't last.
  if (m_count == m_lines.size()) m_lines.emplace_back();
  LineData& line = m_lines[m_count];
  line.charDatas.clear();
  line.assetDatas.clear();
  line.linkDatas.clear();
  line.charMaxHeight = line.charMinY = line.charMaxY = 0;
  line.height = height;
  return line;
}

void LayOutRichText(const ParsedRichText& parsed, const RichSettings& settings, Engine::Font& font, RichLines& lines) {
  lines.Clear();
  RichLineFiller(settings, font, lines).Fill(parsed);
  AlignRichLines(settings, lines);
}

}  // namespace MavoGame
