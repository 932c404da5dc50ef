/*
 * Cuts a text into consecutive stretches that cover it without gaps, each with the style, colour
 * and size in force there. With markup, a Reader goes from one '<' to the next: ReadTagAt collects
 * what the brackets hold, ReadTag parses it, and whatever they refuse stays part of the characters
 * around it. Open tags wait on one stack for each kind, so tags of different kinds may overlap.
 * Without markup, ReadStretches splits at the image characters alone.
 */
#include "engine/text/Markup.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>

#include "engine/text/CharacterKinds.h"
#include "engine/text/TextSettings.h"
#include "engine/values/HtmlColour.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

// Bounds the search for a closing bracket behind a '<' that is plain text. At most 127 characters
// fit between the brackets, because the loop in ReadTagAt ends at 128 before it looks at the next
// unit.
constexpr size_t kLongestTag = 128;

// The order is that of kTagNames: ReadTag turns the index of a name into its kind, and Reader
// indexes its stacks with it.
enum class TagKind : uint8_t { Bold, Italic, Size, Colour, Picture };
constexpr std::array<std::string_view, 5> kTagNames = {"b", "i", "size", "color", "quad"};

struct Tag {
  TagKind kind;
  bool isClosing = false;
  int32_t size = 0;
  Colour colour;
  size_t length = 0;
};

std::string_view WithoutQuotes(std::string_view value) {
  const bool isQuoted = value.size() >= 2 && value.front() == value.back() && (value[0] == '"' || value[0] == '\'');
  return isQuoted ? value.substr(1, value.size() - 2) : value;
}

// A size has one to four digits and is above 0.
std::optional<int32_t> ReadSize(std::string_view value) {
  value = WithoutQuotes(value);
  // Four digits keep the number at or below 9999, so the sum can't overflow.
  if (value.empty() || value.size() > 4) return {};
  int32_t size = 0;
  for (const char digit : value) {
    if (digit < '0' || digit > '9') return {};
    size = size * 10 + (digit - '0');
  }
  return size > 0 ? std::optional(size) : std::nullopt;
}

// An image tag has more attributes than its size; only the code that draws it reads those.
std::optional<int32_t> ReadPictureSize(std::string_view attributes) {
  for (const std::string_view attribute : Split(attributes, " ")) {
    if (attribute.starts_with("size=")) return ReadSize(attribute.substr(5));
  }
  return {};
}

std::optional<Tag> ReadTag(std::string_view inside) {
  Tag tag{};
  tag.isClosing = inside.starts_with('/');
  if (tag.isClosing) inside.remove_prefix(1);
  // Without a separator find_first_of gives npos, which min turns into the whole length. From
  // size=20 the name is size and the rest =20.
  const size_t nameLength = std::min(inside.find_first_of("= "), inside.size());
  const auto name = std::ranges::find(kTagNames, inside.substr(0, nameLength));
  if (name == kTagNames.end()) return {};
  tag.kind = static_cast<TagKind>(name - kTagNames.begin());
  const std::string_view rest = inside.substr(nameLength);
  if (tag.isClosing || tag.kind == TagKind::Bold || tag.kind == TagKind::Italic) {
    return rest.empty() && tag.kind != TagKind::Picture ? std::optional(tag) : std::nullopt;
  }
  // The name ended at a blank or an equals sign. An image needs the blank, a size or colour the
  // equals sign, so this one comparison refuses both quad=20 and size 20.
  if (rest.empty() || (rest[0] == ' ') != (tag.kind == TagKind::Picture)) return {};
  if (tag.kind == TagKind::Colour) {
    const std::optional<Colour> colour = ReadHtmlColour(WithoutQuotes(rest.substr(1)));
    if (!colour) return {};
    tag.colour = *colour;
    return tag;
  }
  const std::optional<int32_t> size = tag.kind == TagKind::Size ? ReadSize(rest.substr(1)) : ReadPictureSize(rest);
  if (!size) return {};
  tag.size = *size;
  return tag;
}

std::optional<Tag> ReadTagAt(std::u16string_view text, size_t begin) {
  std::string inside;
  for (size_t i = begin + 1; i < text.size() && inside.size() < kLongestTag; ++i) {
    if (text[i] == '>') {
      std::optional<Tag> tag = ReadTag(inside);
      if (tag) tag->length = i + 1 - begin;
      return tag;
    }
    // A second '<' ends the attempt, and Read then tries that one as a tag of its own. Units from
    // 128 on are refused too, so the cast below loses nothing.
    if (text[i] >= 128 || text[i] == '<') return {};
    inside += static_cast<char>(text[i]);
  }
  return {};
}

class Reader {
 public:
  Reader(std::u16string_view text, FontStyle style, const Colour& colour)
      : m_text(text), m_style(style), m_colour(colour) {}

  std::vector<TextStretch> Read() {
    size_t begin = 0;
    for (size_t at = m_text.find(u'<'); at != m_text.npos;) {
      const std::optional<Tag> tag = ReadTagAt(m_text, at);
      if (!tag || (tag->isClosing && m_open[static_cast<size_t>(tag->kind)].empty())) {
        // The start of the pending characters stays where it is, so the refused bracket becomes
        // part of them.
        at = m_text.find(u'<', at + 1);
        continue;
      }
      // Both stretches are added before the tag is applied, because Add stamps them with the tags
      // that are open at that moment.
      Add(TextStretch::Kind::Characters, begin, at);
      begin = at + tag->length;
      const bool isPicture = tag->kind == TagKind::Picture;
      Add(isPicture ? TextStretch::Kind::Picture : TextStretch::Kind::Tag, at, begin);
      if (isPicture) {
        m_stretches.back().size = tag->size;
      } else {
        Apply(*tag);
      }
      at = m_text.find(u'<', begin);
    }
    Add(TextStretch::Kind::Characters, begin, m_text.size());
    return std::move(m_stretches);
  }

 private:
  void Apply(const Tag& tag) {
    std::vector<Tag>& open = m_open[static_cast<size_t>(tag.kind)];
    if (tag.isClosing) {
      // Read lets no closing tag through without an open one, so the stack isn't empty here. After
      // sizes 20 and 30 were opened, one closing tag brings back 20.
      open.pop_back();
    } else {
      open.push_back(tag);
    }
  }

  const std::vector<Tag>& Open(TagKind kind) const { return m_open[static_cast<size_t>(kind)]; }

  void Add(TextStretch::Kind kind, size_t begin, size_t end) {
    if (begin == end) return;
    TextStretch stretch;
    stretch.kind = kind;
    stretch.begin = static_cast<int32_t>(begin);
    stretch.end = static_cast<int32_t>(end);
    // The bits are added to the base style, so no tag takes bold or italic away from it.
    const int bold = Open(TagKind::Bold).empty() ? 0 : 1, italic = Open(TagKind::Italic).empty() ? 0 : 2;
    stretch.style = static_cast<FontStyle>(static_cast<int>(m_style) | bold | italic);
    Colour colour = m_colour;
    if (!Open(TagKind::Colour).empty()) {
      colour = Open(TagKind::Colour).back().colour;
      colour.a *= m_colour.a;
    }
    stretch.colour = colour;
    if (!Open(TagKind::Size).empty()) stretch.size = Open(TagKind::Size).back().size;
    m_stretches.push_back(stretch);
  }

  std::u16string_view m_text;
  FontStyle m_style;
  Colour m_colour;
  std::array<std::vector<Tag>, kTagNames.size()> m_open;
  std::vector<TextStretch> m_stretches;
};

}  // namespace

std::vector<TextStretch> ReadMarkup(std::u16string_view text, FontStyle style, const Colour& colour) {
  return Reader(text, style, colour).Read();
}

std::vector<TextStretch> ReadStretches(std::u16string_view text, const TextSettings& settings) {
  if (settings.hasMarkup) return ReadMarkup(text, settings.style, settings.colour);
  std::vector<TextStretch> stretches;
  const auto add = [&](TextStretch::Kind kind, size_t begin, size_t end) {
    const int32_t size = kind == TextStretch::Kind::Picture ? settings.pictureSize : 0;
    stretches.push_back(
        {kind, settings.style, settings.colour, size, static_cast<int32_t>(begin), static_cast<int32_t>(end)});
  };
  size_t begin = 0;
  // With a picture size of 0 the loop never runs, and image characters stay in the one stretch
  // like others.
  for (size_t at = text.find(kPicture); settings.pictureSize > 0 && at != text.npos; at = text.find(kPicture, begin)) {
    if (at > begin) add(TextStretch::Kind::Characters, begin, at);
    begin = at + 1;
    add(TextStretch::Kind::Picture, at, begin);
  }
  if (begin < text.size()) add(TextStretch::Kind::Characters, begin, text.size());
  return stretches;
}

}  // namespace Engine
