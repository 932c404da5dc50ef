#pragma once

#include <cstdint>
#include <string_view>

#include "engine/content/Asset.h"
#include "engine/values/Listeners.h"
#include "engine/values/Vectors.h"

namespace Engine {

enum class FontStyle : int32_t { Normal, Bold, Italic, BoldAndItalic };

// The picture of one character at one size: its corners from the place where it is written, how far the next one
// follows, and where it lies in the font's texture.
struct Glyph {
  int32_t minX = 0, maxX = 0, minY = 0, maxY = 0, advance = 0;
  Vector2 bottomLeft, bottomRight, topRight, topLeft;

  static void Describe(TypeInfo<Glyph>& type);
};

// Gives the sizes and pictures of characters. The test font has constant measures and needs no file: at size s an ASCII
// character advances by half of s, rounded up, any other one by s.
class Font : public Asset {
 public:
  static void Describe(TypeInfo<Font>& type);
  static Font* TestFont();
  static Font* Default();  // what texts without a font are written in

  virtual bool Has(char32_t character) const = 0;
  virtual bool FindGlyph(char32_t character, int32_t size, FontStyle style, Glyph& glyph) const = 0;
  virtual int32_t LineHeight(int32_t size) const = 0;
  virtual float Baseline(int32_t size) const = 0;  // above the bottom of the line

  // Puts the pictures of these characters into the texture. Layouts that stand must then be made anew when the texture
  // had to be rebuilt, of which everybody hears.
  virtual void Request(std::u16string_view characters, int32_t size, FontStyle style) = 0;
  static Listeners<Font*>& TextureRebuilt();
};

}  // namespace Engine
