#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace Engine {

class EditedText;
enum class Key : int32_t;

// What a text field does for a key with Control held: C copies the selection, X cuts it, V pastes. The field types what
// comes of it, so that its own rules apply. A password is never copied.
void PressWithControl(Key key, const EditedText& edited, const std::function<void(std::string_view text)>& type);

}  // namespace Engine
