#pragma once

#include <cstdint>
#include <string_view>

namespace MavoGame {

// What a piece of a text is: a character, a picture, a line's end, or where a style begins or ends.
enum class ERTF_Type : int32_t {
  Char,
  Img,
  Url,
  Url_end,
  Color,
  Color_end,
  Size,
  Size_end,
  Underline,
  Underline_end,
  Bold,
  Bold_end,
  Italic,
  Italic_end,
  Deleteline,
  Deleteline_end,
  Enter,
  Other
};

// One tag of the markup.
struct RichTagForm {
  // What the pattern form accepts as the value; the scanner takes any.
  enum Value : uint8_t { None, Digits, HexColour, OneLine };

  ERTF_Type type;
  const char* constant;     // the name of the format for scripts
  std::string_view format;  // "{0}" stands for the value
  Value value = None;
};

constexpr RichTagForm kRichTagForms[] = {
    {ERTF_Type::Img, "RTF_FORMAT_image", "<e={0}>", RichTagForm::Digits},
    {ERTF_Type::Url, "RTF_FORMAT_link_start", "<p={0}>", RichTagForm::OneLine},
    {ERTF_Type::Url_end, "RTF_FORMAT_link_end", "</p>"},
    {ERTF_Type::Color, "RTF_FORMAT_color_start", "<c={0}>", RichTagForm::HexColour},
    {ERTF_Type::Color_end, "RTF_FORMAT_color_end", "</c>"},
    {ERTF_Type::Size, "RTF_FORMAT_fontsize_start", "<s={0}>", RichTagForm::Digits},
    {ERTF_Type::Size_end, "RTF_FORMAT_fontsize_end", "</s>"},
    {ERTF_Type::Underline, "RTF_FORMAT_underline_start", "<u>"},
    {ERTF_Type::Underline_end, "RTF_FORMAT_underline_end", "</u>"},
    {ERTF_Type::Bold, "RTF_FORMAT_bold_start", "<b>"},
    {ERTF_Type::Bold_end, "RTF_FORMAT_bold_end", "</b>"},
    {ERTF_Type::Italic, "RTF_FORMAT_italic_start", "<i>"},
    {ERTF_Type::Italic_end, "RTF_FORMAT_italic_end", "</i>"},
    {ERTF_Type::Deleteline, "RTF_FORMAT_deleteline_start", "<d>"},
    {ERTF_Type::Deleteline_end, "RTF_FORMAT_deleteline_end", "</d>"},
    {ERTF_Type::Enter, "RTF_FORMAT_enter", "<r>"}};

constexpr size_t kRichTagValueStart = 3;  // behind "<e="

// A tag in a parsed text, in UTF-16 units from its "<" to its ">".
struct RichTag {
  int32_t pos = 0, length = 0;
  ERTF_Type type = ERTF_Type::Char;

  bool HasValue() const { return length > 4; }
  std::u16string_view ValueIn(std::u16string_view text) const {
    return text.substr(pos + kRichTagValueStart, length - kRichTagValueStart - 1);
  }
};

}  // namespace MavoGame
