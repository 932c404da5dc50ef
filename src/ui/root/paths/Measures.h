#pragma once

#include <string_view>

// Two measures that layouts ask the facades for.

namespace Engine {
class Text;
}

namespace MVUINew {

// The height of one line in the text's font and size, in UI units; 0 for nil.
float CalculateMinTextHeight(Engine::Text* text);

}  // namespace MVUINew

namespace MVUI {

// The vertical gap between two kinds of block in generated UI. False, with `spacing` untouched, when none is
// configured.
bool GetBlockSpacingInfo(std::string_view upId, std::string_view downId, float& spacing);

}  // namespace MVUI
