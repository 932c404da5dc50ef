#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/values/Vectors.h"

namespace Engine {

// "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or one of the common names, in either case; nothing for any other text.
std::optional<Colour> ReadHtmlColour(std::string_view text);

// Red, green and blue as at least two capital hexadecimal digits each, truncated toward zero: "FF7F00".
std::string ToHtmlColour(const Colour& colour);

}  // namespace Engine
