#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Gui.h"

namespace Engine {

// Drives the developer GUI from outside: lists what was drawn in the last frame, and injects input for the next.
class GuiControl {
 public:
  enum class Kind : uint8_t { Label, Button, Toggle, TextField, ScrollView, Window };
  struct Item {
    Kind kind;
    Rectangle place;  // the visible part, on the screen
    std::string text;
    GuiStyle style;
    bool isOn = false;
  };
  static const std::vector<Item>& Items();
  static const Item* Find(std::string_view text);
  // Whether one of them takes a press at a point of the screen, in pixels from the bottom left. Labels and scroll views
  // let it through.
  static bool IsPressable(Vector2 screenPoint);

  // Each reaches the first control that is there, and is forgotten after one frame.
  static void Click(Vector2 point);
  static bool Click(std::string_view text);                // false when no control has that text
  static void Type(Vector2 point, std::string_view text);  // replaces the field's text
  static void Drag(Vector2 from, Vector2 by);
  static void Scroll(Vector2 point, Vector2 by);
};

}  // namespace Engine
