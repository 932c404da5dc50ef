#pragma once

#include <string_view>

#include "engine/canvas/Graphic.h"
#include "engine/kit/KitWidget.h"
#include "ui/root/paths/Rows.h"

// The display styles "dark", "gray" and "default". A style may name its own colour: "dark:#333333". Without one,
// "default" makes a text grey and not white. SetDisplayStyle takes the whole subtree, inactive nodes too.

namespace UiRoot {

// An HTML colour; transparent black when the text is none.
Engine::Colour ReadColour(std::string_view text);

// Images are greyed by a material, texts by their colour.
void StyleGraphic(Engine::Graphic& graphic, std::string_view style);
void StyleGraphics(Engine::Node& node, std::string_view style);
// The older kit's shaders draw a black widget in shades of grey.
void StyleWidget(Engine::KitWidget& widget, std::string_view style);
void StyleWidgets(Engine::Node& node, std::string_view style);

}  // namespace UiRoot

namespace MVUINew {

// Shows an image or text "dark" or "gray", or an image as usual ("default"). A text gets the colour that the style
// names ("default:#FFFFFF"); without one it becomes grey, also by "default". Any other style changes nothing.
inline constexpr On<UiRoot::StyleGraphic, "SetStyle error: root is null!"> SetStyle;
// SetStyle for all images and texts on and below the node, hidden ones too.
inline constexpr On<UiRoot::StyleGraphics, "SetStyle error: root is null!"> SetDisplayStyle;

}  // namespace MVUINew

namespace MVUI {

inline constexpr On<UiRoot::StyleWidget, "SetStyle trans null"> SetStyle;
inline constexpr On<UiRoot::StyleWidgets, "SetDisplayStyle trans null"> SetDisplayStyle;

}  // namespace MVUI
