#pragma once

#include <string_view>

// Two measures that layouts ask the facades for.

namespace Engine {
class Text;
}

namespace MVUINew {

float CalculateMinTextHeight(Engine::Text* text);  // of one line; 0 without a text

}  // namespace MVUINew

namespace MVUI {

// The vertical gap between two kinds of block in generated UI. False, with `spacing` untouched, when none is configured.
bool GetBlockSpacingInfo(std::string_view upId, std::string_view downId, float& spacing);

}  // namespace MVUI
