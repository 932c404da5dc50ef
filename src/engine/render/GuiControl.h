#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Gui.h"

namespace Engine {

// The other side of the developers' controls: what was drawn in the last frame, and hands that use them in the next.
class GuiControl {
 public:
  enum class Kind : uint8_t { Label, Button, Toggle, TextField, ScrollView, Window };
  struct Item {
    Kind kind;
    Rectangle place;  // on the screen, as far as it is seen
    std::string text;
    GuiStyle style;
    bool isOn = false;
  };
  static const std::vector<Item>& Items();
  static const Item* Find(std::string_view text);

  // Each reaches the first control that is there, and is forgotten after one frame.
  static void Click(Vector2 point);
  static bool Click(std::string_view text);                // false when nothing says that
  static void Type(Vector2 point, std::string_view text);  // in place of what the field says
  static void Drag(Vector2 from, Vector2 by);
  static void Scroll(Vector2 point, Vector2 by);
};

}  // namespace Engine
