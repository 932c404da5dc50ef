#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/values/Listeners.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Texture;

enum class FontStyle : int32_t { Normal, Bold, Italic, BoldAndItalic };

// The picture of one character at one size: its corners from the place where it is written, how far the next one
// follows, and where it lies in the font's texture.
struct Glyph {
  int32_t minX = 0, maxX = 0, minY = 0, maxY = 0, advance = 0;
  Vector2 bottomLeft, bottomRight, topRight, topLeft;

  static void Describe(TypeInfo<Glyph>& type);
};

// Characters that somebody wanted to have ready.
struct FontRequest {
  std::u16string characters;
  int32_t size;
  FontStyle style;
  bool operator==(const FontRequest&) const = default;
};

// Gives the sizes and pictures of characters. The test font has constant measures and needs no file: at size s an ASCII
// character advances by half of s, rounded up, any other one by s.
class Font : public Asset {
 public:
  static constexpr int32_t kLargestSize = 500;  // players may write sizes into their messages

  static void Describe(TypeInfo<Font>& type);
  static Font* TestFont();
  static Font* Default();  // what texts without a font are written in
  static void SetDefault(Font* font);

  virtual bool Has(char32_t character) const = 0;
  // False when there is no picture, not even one that stands for missing characters. One that isn't in the texture yet
  // is put there, for which the texture may have to be rebuilt.
  virtual bool FindGlyph(char32_t character, int32_t size, FontStyle style, Glyph& glyph) = 0;
  // As the glyph says it, without a picture being made: texts are measured at many sizes before they are drawn in one.
  virtual int32_t Advance(char32_t character, int32_t size, FontStyle style) = 0;
  virtual int32_t LineHeight(int32_t size) const = 0;
  virtual float Baseline(int32_t size) const = 0;  // above the bottom of the line
  // Characters are drawn pixel by pixel, so that they look best in the size that they have on the screen.
  virtual bool HasPictures() const { return false; }
  virtual Texture* GetTexture() { return nullptr; }

  // Puts the pictures of these characters into the texture. Layouts that stand must then be made anew when the texture
  // had to be rebuilt, of which everybody hears.
  void Request(std::u16string_view characters, int32_t size, FontStyle style);
  // The last ones, the newest at the end.
  const std::vector<FontRequest>& Requests() const { return m_requests; }

  static Listeners<Font*>& TextureRebuilt();
  // Grows with each rebuilt texture: who remembers it knows whether his corners still hold.
  int32_t TextureVersion() const { return m_textureVersion; }
  void TellTextureRebuilt();

 private:
  std::vector<FontRequest> m_requests;
  int32_t m_textureVersion = 0;
};

}  // namespace Engine
