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

// How a text is written.
enum class FontStyle : int32_t { Normal, Bold, Italic, BoldAndItalic };

// One character at one size: its quad relative to the pen position, its advance, and its texture coordinates in the
// font's texture.
struct Glyph {
  int32_t minX = 0, maxX = 0, minY = 0, maxY = 0, advance = 0;
  Vector2 bottomLeft, bottomRight, topRight, topLeft;

  static void Describe(TypeInfo<Glyph>& type);
};

// A request to have the glyphs of some characters ready.
struct FontRequest {
  std::u16string characters;
  int32_t size;
  FontStyle style;
  bool operator==(const FontRequest&) const = default;
};

// Gives the metrics and glyphs of characters. The test font has constant metrics and needs no file: at size s an ASCII
// character advances by half of s, rounded up, any other one by s.
class Font : public Asset {
 public:
  static constexpr int32_t kLargestSize = 500;  // players may write sizes into their messages

  static void Describe(TypeInfo<Font>& type);
  static Font* TestFont();
  static Font* Default();  // what texts without a font are written in

  virtual bool Has(char32_t character) const = 0;
  // False when there is no glyph, not even a fallback for missing characters. A glyph that isn't in the texture yet is
  // added, which may rebuild the texture.
  virtual bool FindGlyph(char32_t character, int32_t size, FontStyle style, Glyph& glyph) = 0;
  // The glyph's advance, without rasterising it: texts are measured at many sizes before they are drawn in one.
  virtual int32_t Advance(char32_t character, int32_t size, FontStyle style) = 0;
  virtual int32_t LineHeight(int32_t size) const = 0;
  virtual float Baseline(int32_t size) const = 0;  // above the bottom of the line
  // Whether glyphs are rasterised, so that they look best when made at their size on the screen.
  virtual bool HasPictures() const { return false; }
  virtual Texture* GetTexture() { return nullptr; }
  // The texture coordinates of an opaque spot, from which underlines and strike-throughs take their colour. It changes
  // with the texture's version.
  virtual Vector2 SolidPoint() = 0;

  // Adds the glyphs of these characters to the texture. If that rebuilds the texture, listeners are notified and
  // existing layouts must be redone. The texture that they were made for lives until the frame ends.
  void Request(std::u16string_view characters, int32_t size, FontStyle style);
  // The most recent requests, the newest last.
  const std::vector<FontRequest>& Requests() const { return m_requests; }

  static Listeners<Font*>& TextureRebuilt();
  // Grows with each rebuild of the texture, so that a cached layout can tell whether its coordinates are still valid.
  virtual int32_t TextureVersion() const { return m_textureVersion; }
  void TellTextureRebuilt();

 private:
  std::vector<FontRequest> m_requests;
  int32_t m_textureVersion = 0;
};

}  // namespace Engine
