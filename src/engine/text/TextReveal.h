#pragma once

#include <string>
#include <string_view>

namespace Engine {

// What is seen of a text while it is being written, from nothing at 0 to all at 1. Tags are there from the beginning and
// take no time, whoever understands them; a picture appears like a character.
std::u16string RevealText(std::u16string_view text, float part);

}  // namespace Engine
