#pragma once

#include <cstdint>

#include "engine/scene/Ref.h"
#include "engine/text/Font.h"
#include "engine/values/Vectors.h"

namespace Engine {

// Row by row from the top left.
enum class TextAnchor : int32_t {
  UpperLeft,
  UpperCentre,
  UpperRight,
  MiddleLeft,
  MiddleCentre,
  MiddleRight,
  LowerLeft,
  LowerCentre,
  LowerRight
};
// Whether a long line is wrapped or leaves the rectangle.
enum class HorizontalOverflow : int32_t { Wrap, Overflow };
// Whether lines that don't fit are left out or leave the rectangle.
enum class VerticalOverflow : int32_t { Truncate, Overflow };

// All that a layout depends on beside the text.
struct TextSettings {
  Ref<Font> font;  // none is the default font
  int32_t size = 14;
  FontStyle style = FontStyle::Normal;
  Colour colour = Colour(1, 1, 1);
  float lineSpacing = 1;       // times the height of a line
  float characterSpacing = 0;  // extra advance after each character
  TextAnchor anchor = TextAnchor::UpperLeft;
  HorizontalOverflow horizontal = HorizontalOverflow::Wrap;
  VerticalOverflow vertical = VerticalOverflow::Truncate;

  // Takes the largest size that fits into the extent; nothing fits into an extent of 0, so it gives the smallest. A
  // word that would fit into a line at a smaller size isn't split for a larger one, unless `splitsWords`.
  bool hasBestFit = false, splitsWords = false;
  int32_t smallestSize = 10, largestSize = 40;
  // Words that don't fit into a line at this size are split, though they would fit at the smallest.
  int32_t smallestSizeForWords = 0;

  bool hasMarkup = true;
  // The size of the inline images that stand at each kPicture (CharacterKinds.h) in a text without markup. With 0 that
  // is a character like any other.
  int32_t pictureSize = 0;
  // The rectangle, whose pivot lies at (0, 0). A width of 0 wraps nothing.
  Vector2 extent, pivot;
  float pixelsPerUnit = 1;
  // Also lays out the truncated lines.
  bool hasHiddenLines = false;

  Font& GetFont() const { return font ? *font : *Font::Default(); }
  bool operator==(const TextSettings& other) const;
};

}  // namespace Engine
