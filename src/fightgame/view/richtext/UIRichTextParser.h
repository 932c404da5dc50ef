#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "fightgame/view/richtext/RichTags.h"

namespace MavoGame {

// A text to lay out. The tags stay in it, and it ends with a line feed unless it is empty.
struct ParsedRichText {
  std::u16string text;
  std::vector<RichTag> tags;  // by position
};

// A tag with a copy of its value, for scripts.
struct RtfParsedItem {
  int32_t pos = 0, length = 0;
  ERTF_Type type = ERTF_Type::Char;
  std::optional<std::string> value;

  static void Describe(Engine::TypeInfo<RtfParsedItem>& type);
};

// Finds the tags of the fight game's markup (RichTags.h). What is no tag stays text, so a parse never fails. Unless
// Parse is called with `enableRichText`, a tag with a value is known by its first letter alone: "<care>" is one, too.
// Markup comes from players: both parses take linear time.
class UIRichTextParser {
 public:
  static constexpr int32_t FIXED_MAX_IMG_ID = 1000;
  static constexpr int32_t FIXED_LEN_COLOR_BLOCK_MIN = 7, FIXED_LEN_COLOR_BLOCK = 10, FIXED_LEN_COLOR_MORPH_BLOCK = 16;

  // The result of the pattern form, by the position at which a tag starts.
  struct Matches {
    std::vector<int32_t> mask;                       // kind × 1000 + length, else 0
    Engine::Dictionary<int32_t, std::string> param;  // the value, or the whole tag when it has none
  };

  // The scanner: a candidate runs from a "<" to the next ">". It reuses the memory of `parsed`.
  static void Parse(std::string_view str, bool enableRichText, ParsedRichText& parsed);
  static Engine::Dictionary<int32_t, RtfParsedItem> ItemsOf(const ParsedRichText& parsed);

  // The pattern form, which looks for each kind of tag on its own and checks the values. Gives the parsed text.
  static std::string Parse(std::string_view str, Matches& matches, bool enableRichText);
  // Records the matches of a script's own regular expression as tags of that kind; the last group is the value.
  static void ParseSingle(std::string_view str, std::string_view rex, ERTF_Type rtfType, Matches& matches);

  static std::string GetRtfParseValue(std::string_view parseString);
  static std::string ConvertChatStringToRichText(std::string_view emojiString);  // "/12" becomes "<e=12>"
  static bool IsPunctuation(char32_t ch);
  static std::string GetLog() { return "为了避免不必要的性能消耗，富文本的log被屏蔽了=、="; }

  static void Describe(Engine::TypeInfo<UIRichTextParser>& type);
};

}  // namespace MavoGame
