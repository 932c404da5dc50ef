#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/text/Font.h"
#include "engine/values/Vectors.h"

namespace Engine {

struct TextSettings;

// A run of text in one style, or a tag, which isn't drawn.
struct TextStretch {
  enum class Kind : uint8_t { Characters, Tag, Picture };
  Kind kind = Kind::Characters;
  FontStyle style = FontStyle::Normal;
  Colour32 colour;
  int32_t size = 0;  // 0 is the text's base size
  int32_t begin = 0, end = 0;
};

// Splits a text at its tags: <b>, <i>, <size=20>, <color=#FF0000> or <color=red>, each holding until its closing tag or
// the end of the text, and <quad material=1 size=20>, which reserves room for an inline image. All else is text,
// including unmatched closing tags. A colour keeps the alpha of the text it stands in, so that coloured words fade with
// the others.
std::vector<TextStretch> ReadMarkup(std::u16string_view text, FontStyle style, const Colour& colour);

// The same for a text that may have no markup. Its inline images then stand at the characters kPicture, so that nothing
// that somebody has written is taken for a tag.
std::vector<TextStretch> ReadStretches(std::u16string_view text, const TextSettings& settings);

}  // namespace Engine
