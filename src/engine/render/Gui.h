#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

// How a text of the developers' overlays looks.
struct GuiStyle {
  Colour colour = {1, 1, 1, 1};
  int32_t fontSize = 13;
  static void Describe(TypeInfo<GuiStyle>& type);
};

// Plain controls for developers. Each lasts for one frame, so call it in every frame: from a component's gui hook or a
// script's update. A control tells its state when it is called:
//
//   void OnGui() override {
//     if (Gui::Button({0, 50, 100, 50}, "save")) Save();
//   }
//
// Rectangles are in pixels from the top left of the screen, or of the window or scroll view around. Those without a
// rectangle follow each other downwards, within a row to the right.
class Gui {
 public:
  static void Describe(TypeInfo<Gui>& type);
  static GuiStyle style;     // the default for controls that are given none
  static Colour background;  // of windows

  static void Label(const Rectangle& place, const std::string& text, const GuiStyle& style = Gui::style);
  static void Label(const std::string& text, const GuiStyle& style = Gui::style);
  static bool Button(const Rectangle& place, const std::string& text, const GuiStyle& style = Gui::style);
  static bool Button(const std::string& text, const GuiStyle& style = Gui::style);
  // Whether it is on now.
  static bool Toggle(const Rectangle& place, bool isOn, const std::string& text, const GuiStyle& style = Gui::style);
  static bool Toggle(bool isOn, const std::string& text, const GuiStyle& style = Gui::style);
  // One line of text, as it is now. A limit counts characters.
  static std::string TextField(const Rectangle& place, const std::string& text, int32_t limit = INT32_MAX,
                               const GuiStyle& style = Gui::style);

  // Leaves so many pixels free.
  static void Space(float pixels);
  // What follows stands side by side, until EndRow.
  static void BeginRow();
  // Ends the row of the last BeginRow.
  static void EndRow();
  // Gives back how far it is scrolled now.
  static Vector2 BeginScroll(const Rectangle& place, Vector2 position);
  static Vector2 BeginScroll(Vector2 size, Vector2 position);
  // Ends the area of the last BeginScroll.
  static void EndScroll();
  // Where it is now: it can be dragged anywhere.
  static Rectangle Window(const Rectangle& place, const std::string& title, const std::function<void()>& content);
};

}  // namespace Engine
