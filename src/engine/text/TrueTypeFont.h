#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/text/Font.h"

namespace Engine {

class Texture2D;

// A font from a file. Characters that it lacks come from the system's fonts. Glyphs are rasterised on demand and packed
// in rows into one texture. When that is full, a blank one replaces it, larger up to the devices' limit, and texts that
// are still shown request their glyphs again. What was laid out for the old texture may still be drawn with it until
// the frame ends.
//
// Players may write more large characters than the largest texture holds. Then the largest ones get coarser until all
// fit, since the texts would otherwise replace the texture in every frame, which takes seconds.
class TrueTypeFont final : public Font {
 public:
  static void Describe(TypeInfo<TrueTypeFont>& type);
  // Throws FormatError when the file is not an outline font.
  static Asset* Load(AssetFile file);
  // The one of the package fonts-dejavu-core; null without it.
  static TrueTypeFont* MakeSystemFont();
  TrueTypeFont();

  bool Has(char32_t character) const override;
  bool FindGlyph(char32_t character, int32_t size, FontStyle style, Glyph& glyph) override;
  int32_t Advance(char32_t character, int32_t size, FontStyle style) override;
  int32_t LineHeight(int32_t size) const override;
  float Baseline(int32_t size) const override;
  bool HasPictures() const override { return true; }
  Texture* GetTexture() override;
  Vector2 SolidPoint() override;
  void TakeContent(const Asset& original) override;

 protected:
  ~TrueTypeFont() override;
  void AtDestruction() override;

 private:
  class Face;

  bool Open(std::vector<uint8_t> file);
  bool MakeRoom(int32_t width, int32_t height);
  void ReplaceTexture(int32_t side);
  void PaintSolidSpot();
  void NoteFullTexture();

  std::unique_ptr<Face> m_face;
  Ref<Texture2D> m_texture;
  std::unordered_map<uint32_t, Glyph> m_glyphs;      // by character, size and style
  std::unordered_map<uint32_t, int32_t> m_advances;  // also for characters that were only measured
  int32_t m_rowX = 0, m_rowY = 0, m_rowHeight = 0;   // the row that is being filled
  int32_t m_sharpestSize = kLargestSize;             // larger glyphs are stretched ones of this size
  int32_t m_lastFullFrame = -2;                      // when the largest texture was full
};

}  // namespace Engine
