/*
 * Turns characters into measures and pictures with FreeType. A request for a glyph first looks
 * into the cache, then loads and renders the outline, finds room in the texture, copies the pixels
 * and keeps the resulting coordinates. When there is no room, the texture and all cached glyphs
 * are replaced together, and listeners are told once the new glyph is in place. Advances have a
 * cache of their own, which survives this. A face must have been opened before anything is
 * measured or drawn.
 */
#include "engine/text/TrueTypeFont.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_SYNTHESIS_H

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/content/AssetKinds.h"
#include "engine/device/Clock.h"
#include "engine/device/Files.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

constexpr int32_t kFirstSide = 256, kLargestSide = 4096;
constexpr int32_t kCoarsestSize = 16;
// Padding keeps glyphs from bleeding into each other when scaled down. Blank glyphs use the empty first pixel.
constexpr int32_t kGap = 1;
// The first row begins with an opaque spot, from which lines take their colour.
constexpr int32_t kSolidSide = 4, kFirstGlyph = kGap + kSolidSide + kGap;

// Never freed, because fonts may be destroyed during program exit.
FT_Library Library() {
  // Runs once, at the first use. If it throws, the static stays uninitialised and the next call
  // tries again.
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made) != 0) throw Error("Error", "Fonts cannot be read on this device");
    return made;
  }();
  return library;
}

constexpr const char* kSystemFont = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";  // of fonts-dejavu-core
constexpr const char* kEastAsianFont =
    "/usr/share/fonts/truetype/droid/DroidSansFallbackFull.ttf";  // of fonts-droid-fallback

// The first of the system's fonts that has the character; null when none has. They are never freed either.
FT_Face SystemFallback(char32_t character) {
  // A font that can't be opened stays null and is passed over in the search.
  static const std::array<FT_Face, 2> faces = [] {
    std::array<FT_Face, 2> made{};
    if (FT_New_Face(Library(), kSystemFont, 0, &made[0]) != 0) made[0] = nullptr;
    if (FT_New_Face(Library(), kEastAsianFont, 0, &made[1]) != 0) made[1] = nullptr;
    return made;
  }();
  const auto has = [&](FT_Face face) { return face && FT_Get_Char_Index(face, character) != 0; };
  const auto found = std::ranges::find_if(faces, has);
  return found == faces.end() ? nullptr : *found;
}

uint32_t KeyOf(char32_t character, int32_t size, FontStyle style) {
  // The style takes the lowest two bits, the size the next nine, the character the rest. Unicode
  // ends at 21 bits, so 32 just suffice. Character 65 at size 14 with style 0 gives 65 * 2048 + 14
  // * 4 = 133176.
  return (character << 11) | (static_cast<uint32_t>(size) << 2) | static_cast<uint32_t>(style);
}
static_assert(Font::kLargestSize < 512, "a size has nine bits in a key");

int32_t Limit(int32_t size) {
  return std::clamp(size, 1, Font::kLargestSize);
}

}  // namespace

// Owns the bytes of a font file together with the FreeType face that reads them.
class TrueTypeFont::Face {
 public:
  explicit Face(std::vector<uint8_t> file) : m_file(std::move(file)) {
    const auto size = static_cast<FT_Long>(m_file.size());
    // FreeType reads from this memory without copying it, so the bytes must stay in place until
    // the face is done with.
    if (FT_New_Memory_Face(Library(), m_file.data(), size, 0, &m_face) != 0) m_face = nullptr;
  }
  ~Face() {
    if (m_face) FT_Done_Face(m_face);
  }
  Face(const Face&) = delete;
  Face& operator=(const Face&) = delete;

  // The units per em are a divisor in ToSize, so 0 has to be refused here.
  bool IsUsable() const { return m_face && FT_IS_SCALABLE(m_face) && m_face->units_per_EM > 0; }
  const std::vector<uint8_t>& File() const { return m_file; }
  bool Has(char32_t character) const { return FT_Get_Char_Index(m_face, character) != 0; }
  float Above() const { return ToSize(m_face->ascender); }
  // The descender is negative below the baseline; the sign is turned to get a depth that can be
  // added to the ascent.
  float Below() const { return -ToSize(m_face->descender); }

  // A character that the font lacks comes from the system's fallback, as on a phone, or gets the missing-glyph box.
  FT_GlyphSlot Load(char32_t character, int32_t size, FontStyle style) {
    const FT_Face fallback = Has(character) ? nullptr : SystemFallback(character);
    const FT_Face face = fallback ? fallback : m_face;
    // Set before each load, because one face serves all sizes, and the fallback faces are shared
    // between fonts.
    if (FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(size)) != 0) return nullptr;
    const FT_UInt index = FT_Get_Char_Index(face, character);
    // Outlines are needed even where the font brings bitmaps, since slanting works on outlines
    // only.
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return nullptr;
    if (static_cast<int>(style) & static_cast<int>(FontStyle::Bold)) FT_GlyphSlot_Embolden(face->glyph);
    if (static_cast<int>(style) & static_cast<int>(FontStyle::Italic)) FT_GlyphSlot_Oblique(face->glyph);
    // The slot belongs to the face and is overwritten by the next load from it, so callers must
    // use it before that.
    return face->glyph;
  }

 private:
  // Gives a fraction of the font size: 1536 units of 2048 are 0.75, which makes 15 pixels at size
  // 20.
  float ToSize(FT_Short units) const { return static_cast<float>(units) / static_cast<float>(m_face->units_per_EM); }

  std::vector<uint8_t> m_file;
  FT_Face m_face = nullptr;
};

TrueTypeFont::TrueTypeFont() = default;
TrueTypeFont::~TrueTypeFont() = default;

void TrueTypeFont::AtDestruction() {
  Destroy(m_texture);
}

bool TrueTypeFont::Open(std::vector<uint8_t> file) {
  m_face = std::make_unique<Face>(std::move(file));
  return m_face->IsUsable();
}

Asset* TrueTypeFont::Load(AssetFile file) {
  const Ref<TrueTypeFont> font = New<TrueTypeFont>();
  // Only the bytes are moved away, so the path is still there for the message below.
  if (font->Open(std::move(file.bytes))) return font;
  DestroyNow(font);
  throw FormatError(file.path + " is not an outline font");
}

TrueTypeFont* TrueTypeFont::MakeSystemFont() {
  const std::string path = kSystemFont;
  const Ref<TrueTypeFont> font = New<TrueTypeFont>();
  font->SetName(BareName(path));
  if (Files::Exists(path) && font->Open(Files::ReadBytes(path))) return font;
  DestroyNow(font);
  return nullptr;
}

// Copies the file's bytes and opens a face of its own; glyphs and texture aren't taken over.
void TrueTypeFont::TakeContent(const Asset& original) {
  Open(static_cast<const TrueTypeFont&>(original).m_face->File());
}

bool TrueTypeFont::Has(char32_t character) const {
  return m_face->Has(character);
}
int32_t TrueTypeFont::LineHeight(int32_t size) const {
  // Rounded up so that the line holds both parts: a sum of 1.17 at size 14 is 16.38 and gives 17.
  return static_cast<int32_t>(std::ceil((m_face->Above() + m_face->Below()) * static_cast<float>(Limit(size))));
}
float TrueTypeFont::Baseline(int32_t size) const {
  return m_face->Below() * static_cast<float>(Limit(size));
}
Texture* TrueTypeFont::GetTexture() {
  return m_texture;
}

int32_t TrueTypeFont::Advance(char32_t character, int32_t size, FontStyle style) {
  size = Limit(size);
  const auto [entry, isNew] = m_advances.try_emplace(KeyOf(character, size, style));
  if (isNew) {
    const FT_GlyphSlot slot = m_face->Load(character, size, style);
    // FreeType counts in 64ths of a pixel, and adding 32 rounds to the nearest: 610 gives 10. A
    // glyph that can't be loaded is remembered with 0.
    entry->second = slot ? static_cast<int32_t>((slot->advance.x + 32) >> 6) : 0;
  }
  return entry->second;
}

bool TrueTypeFont::FindGlyph(char32_t character, int32_t size, FontStyle style, Glyph& glyph) {
  size = Limit(size);
  const uint32_t key = KeyOf(character, size, style);
  if (const auto known = m_glyphs.find(key); known != m_glyphs.end()) {
    glyph = known->second;
    return true;
  }
  // Must come before the load below, as measuring may load into the same slot.
  const int32_t advance = Advance(character, size, style);
  const int32_t pictureSize = std::min(size, m_sharpestSize);
  const FT_GlyphSlot slot = m_face->Load(character, pictureSize, style);
  // A failure isn't cached, so the next request tries again.
  if (!slot || FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) return false;
  const auto width = static_cast<int32_t>(slot->bitmap.width), height = static_cast<int32_t>(slot->bitmap.rows);
  // Must precede any use of the row's position, which it may move, even into a new texture.
  const bool isRebuilt = MakeRoom(width, height);
  // Brings a glyph drawn at a smaller size back to the requested one: at size 100 drawn at 50, a
  // length of 12 becomes 24.
  const auto stretched = [&](int32_t length) { return length * size / pictureSize; };
  glyph = {};
  glyph.minX = stretched(slot->bitmap_left);
  glyph.maxX = stretched(slot->bitmap_left + width);
  glyph.maxY = stretched(slot->bitmap_top);
  glyph.minY = stretched(slot->bitmap_top - height);
  // Measured at the full size, not stretched, so a coarser picture doesn't shift the layout.
  glyph.advance = advance;
  for (int32_t row = 0; row < height; ++row) {
    const uint8_t* const pixels = slot->bitmap.buffer + static_cast<std::ptrdiff_t>(row) * slot->bitmap.pitch;
    // The bitmap starts with its top row, the texture with its bottom one. With a height of 10 in
    // a row at 1, row 0 goes to 10 and row 9 to 1.
    const int32_t y = m_rowY + height - 1 - row;
    for (int32_t x = 0; x < width; ++x) {
      m_texture->SetPixel(m_rowX + x, y, {1, 1, 1, static_cast<float>(pixels[x]) / 255});
    }
  }
  m_texture->Upload();
  // One factor serves both directions because the texture is square.
  const float pixel = 1 / static_cast<float>(m_texture->Width());
  const Vector2 min = Vector2{static_cast<float>(m_rowX), static_cast<float>(m_rowY)} * pixel;
  const Vector2 max = min + Vector2{static_cast<float>(width), static_cast<float>(height)} * pixel;
  glyph.bottomLeft = min;
  glyph.bottomRight = {max.x, min.y};
  glyph.topRight = max;
  glyph.topLeft = {min.x, max.y};
  m_rowX += width + kGap;
  m_rowHeight = std::max(m_rowHeight, height + kGap);
  m_glyphs.emplace(key, glyph);
  // The listeners may ask for glyphs of their own.
  if (isRebuilt) TellTextureRebuilt();
  return true;
}

// Makes room for a glyph of that size at the end of the row. True when all other glyphs were dropped for it.
bool TrueTypeFont::MakeRoom(int32_t width, int32_t height) {
  // With the first texture no earlier glyphs are lost, so there is nothing to tell the listeners.
  const bool isFirst = !m_texture;
  if (isFirst) ReplaceTexture(kFirstSide);
  int32_t side = m_texture->Width();
  if (m_rowX + width + kGap > side) {
    m_rowX = kGap;
    m_rowY += m_rowHeight;
    m_rowHeight = 0;
  }
  // The width is checked again because a glyph may be too wide even for a fresh row.
  if (m_rowX + width + kGap <= side && m_rowY + height + kGap <= side) return false;
  if (side == kLargestSide) NoteFullTexture();
  do {
    // Doubles at least once, then until the glyph fits: for 600 pixels, 256 passes 512, as 607 are
    // needed, and stops at 1024. At the largest side it stays and merely starts blank.
    side = std::min(side * 2, kLargestSide);
  } while (side < kLargestSide && kFirstGlyph + std::max(width, height) + kGap > side);
  ReplaceTexture(side);
  return !isFirst;
}

// A texture that is full again in the same frame or in the next one is too small for what is shown.
void TrueTypeFont::NoteFullTexture() {
  const int32_t frame = Clock::FrameNumber();
  // The initial -2 keeps a first full texture in frame 0 from counting as a repetition.
  const bool isTooSmall = frame - m_lastFullFrame <= 1;
  // Halves down to the coarsest size, as in 100, 50, 25, 16, and returns to full sharpness after a
  // pause. The glyph being added has its size already; the change holds from the next one.
  m_sharpestSize = isTooSmall ? std::max(m_sharpestSize / 2, kCoarsestSize) : kLargestSize;
  m_lastFullFrame = frame;
}

void TrueTypeFont::ReplaceTexture(int32_t side) {
  Destroy(m_texture);
  m_texture = New<Texture2D>(side, side, TextureFormat::Alpha8);
  m_texture->SetName(Name());
  m_texture->wrap = TextureWrap::Clamp;
  // The cached coordinates point into the old texture. Advances don't depend on it and stay.
  m_glyphs.clear();
  m_rowX = kFirstGlyph;
  m_rowY = kGap;
  // The first row is at least as high as the spot, so the second can't overlap it: it starts at 6
  // or above.
  m_rowHeight = kSolidSide + kGap;
  PaintSolidSpot();
}

void TrueTypeFont::PaintSolidSpot() {
  for (int32_t pixel = 0; pixel < kSolidSide * kSolidSide; ++pixel) {
    m_texture->SetPixel(kGap + pixel % kSolidSide, kGap + pixel / kSolidSide, {1, 1, 1, 1});
  }
  m_texture->Upload();
}

Vector2 TrueTypeFont::SolidPoint() {
  if (!m_texture) ReplaceTexture(kFirstSide);
  // The spot covers pixels 1 to 4, so its middle is at 3, or 3/256 in the first texture. The
  // result changes with the side and must be asked for again after a rebuild.
  const float middle = (kGap + kSolidSide / 2.0f) / static_cast<float>(m_texture->Width());
  return {middle, middle};
}

}  // namespace Engine
