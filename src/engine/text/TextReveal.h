#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

// The visible part of a text in a typewriter effect, from nothing at 0 to all at 1. Tags, known or not, are there from
// the beginning and take no time; an inline image appears like a character.
std::u16string RevealText(std::u16string_view text, float part);

// The same, with the characters that fit into so many UTF-16 units. Without markup, tags are characters like all
// others.
std::u16string RevealUnits(std::u16string_view text, int32_t units, bool hasMarkup);

// The length of the tags, known or not, at the beginning of a text.
size_t LengthOfTags(std::u16string_view text);

}  // namespace Engine
