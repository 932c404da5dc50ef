/*
 * Reads a font description and answers for its glyphs either from a font file or from pictures in
 * an atlas. Once a font file is named, the glyph queries go to it, and the described characters no
 * longer matter for them. Otherwise the measures are in pixels at the font's own size, and
 * Stretched converts them. Load reads the lines, then checks the sprite names and calls
 * PrepareSymbols, which turns symbols into characters with private-use codes. MatchSymbol finds
 * such a code for a text.
 */
#include "engine/kit/KitFont.h"

#include <cmath>

#include "engine/content/AssetKinds.h"
#include "engine/content/Description.h"
#include "engine/content/FieldText.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/FreshState.h"
#include "engine/text/CharacterKinds.h"
#include "engine/values/Characters.h"
#include "engine/values/Error.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// Symbols get code points in Unicode's private use area.
constexpr char32_t kFirstSymbol = 0xE000, kMostSymbols = 0x1900;

}  // namespace

namespace {

struct EmojiState {
  KitEmojiSource* source = nullptr;
};

}  // namespace

KitEmojiSource*& KitEmojiSource::current = FreshState<EmojiState>().source;

bool KitSymbol::IsValid(const SpriteAtlas* atlas) const {
  return atlas && !sequence.empty() && atlas->Find(spriteName);
}

char16_t KitFont::MatchSymbol(std::u16string_view text, size_t& length) const {
  // Symbols are tried in the order of the description and the first match wins: with ":)" listed
  // before ":))", the text ":))" gives the former and a length of 2. The third symbol has index 2
  // and so the code 0xE002. Without a match, length stays untouched.
  for (size_t i = 0; i < m_sequences.size(); ++i) {
    if (!text.starts_with(m_sequences[i])) continue;
    length = m_sequences[i].size();
    return static_cast<char16_t>(kFirstSymbol + i);
  }
  return 0;
}

const KitFont::Character* KitFont::Find(char32_t character) const {
  const auto found = m_characters.find(character);
  return found == m_characters.end() ? nullptr : &found->second;
}

float KitFont::Stretched(float length, int32_t size) const {
  // In a font of size 24 an advance of 14 becomes 28 at size 48. The divisor is at least 1, as
  // readSize refuses less.
  return length * static_cast<float>(size) / static_cast<float>(m_size);
}

bool KitFont::Has(char32_t character) const {
  return m_dynamicFont ? m_dynamicFont->Has(character) : Find(character) != nullptr;
}

int32_t KitFont::Advance(char32_t character, int32_t size, FontStyle style) {
  if (m_dynamicFont) return m_dynamicFont->Advance(character, size, style);
  const Character* found = Find(character);
  return found ? static_cast<int32_t>(std::lround(Stretched(found->advance, size))) : 0;
}

bool KitFont::FindGlyph(char32_t character, int32_t size, FontStyle style, Glyph& glyph) {
  if (m_dynamicFont) return m_dynamicFont->FindGlyph(character, size, style, glyph);
  const Character* found = Find(character);
  const Sprite* sprite = found && m_atlas ? m_atlas->Find(found->sprite) : nullptr;
  if (!sprite) return false;
  const auto pixels = [&](float length) { return static_cast<int32_t>(std::lround(Stretched(length, size))); };
  const Vector2 picture = sprite->GetRectangle().Size();
  glyph.advance = pixels(found->advance);
  glyph.minX = pixels(found->offset.x);
  glyph.maxX = pixels(found->offset.x + picture.x);
  // Offsets count from the line's bottom but glyphs from the baseline: with a baseline of 6 and an
  // offset of 0, a picture 20 high reaches from -6 to 14 at the font's own size.
  glyph.minY = pixels(found->offset.y - m_baseline);
  glyph.maxY = pixels(found->offset.y - m_baseline + picture.y);
  // x and y are the left and bottom edges, z and w the right and top ones.
  const Vector4 place = sprite->OuterCoordinates();
  glyph.bottomLeft = {place.x, place.y};
  glyph.bottomRight = {place.z, place.y};
  glyph.topRight = {place.z, place.w};
  glyph.topLeft = {place.x, place.w};
  return true;
}

int32_t KitFont::LineHeight(int32_t size) const {
  if (m_dynamicFont) return m_dynamicFont->LineHeight(size);
  return static_cast<int32_t>(std::lround(Stretched(m_lineHeight, size)));
}
float KitFont::Baseline(int32_t size) const {
  return m_dynamicFont ? m_dynamicFont->Baseline(size) : Stretched(m_baseline, size);
}
Texture* KitFont::GetTexture() {
  if (m_dynamicFont) return m_dynamicFont->GetTexture();
  // One sprite's texture stands for the whole font, so the sprites of the atlas have to share it.
  const Sprite* any = m_atlas && m_atlas->Count() ? m_atlas->Sprites().front().Get() : nullptr;
  return any ? any->GetTexture() : nullptr;
}

Vector2 KitFont::SolidPoint() {
  if (m_dynamicFont) return m_dynamicFont->SolidPoint();
  // The search goes pixel by pixel, so its result is kept, even when it found nothing.
  if (!m_solidPoint) m_solidPoint = FindSolidPoint();
  return *m_solidPoint;
}

// Pictures of characters have no plain spot, so lines take the brightest one in the first that has ink: a dark one may
// belong to an outline.
Vector2 KitFont::FindSolidPoint() const {
  // The map is ordered by code, so the search begins with the lowest one. A picture without ink
  // leads on to the next.
  for (const auto& [code, character] : m_characters) {
    const Sprite* sprite = m_atlas ? m_atlas->Find(character.sprite) : nullptr;
    const auto* texture = sprite ? dynamic_cast<const Texture2D*>(sprite->GetTexture()) : nullptr;
    if (!texture) continue;
    const Rectangle& place = sprite->GetRectangle();
    Vector2 brightest;
    float most = 0;
    for (auto y = static_cast<int32_t>(place.y); y < static_cast<int32_t>(place.Max().y); ++y) {
      for (auto x = static_cast<int32_t>(place.x); x < static_cast<int32_t>(place.Max().x); ++x) {
        const Colour colour = texture->GetPixel(x, y);
        // Opaque white gives 4, opaque black 1 and full transparency 0, which is not taken as ink.
        const float light = colour.a * (1 + colour.r + colour.g + colour.b);
        if (light <= most) continue;
        most = light;
        brightest = {static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
      }
    }
    if (most > 0) {
      return {brightest.x / static_cast<float>(texture->Width()), brightest.y / static_cast<float>(texture->Height())};
    }
  }
  return {};
}

int32_t KitFont::TextureVersion() const {
  return m_dynamicFont ? m_dynamicFont->TextureVersion() : Font::TextureVersion();
}

Asset* KitFont::Load(AssetFile file) {
  KitFont* font = New<KitFont>();
  const auto findAsset = [&](const DescriptionLine& line, const ClassInfo& wanted) {
    Asset* found = file.find(line.Word(1), wanted);
    if (!found)
      throw FormatError("there is no " + std::string(line.Word(0)) + " \"" + std::string(line.Word(1)) + "\"");
    return found;
  };
  // They are checked after the last line, since the atlas may be named below the characters that
  // use it.
  std::vector<std::pair<DescriptionLine, std::string>> sprites;  // by the lines that name them
  const auto readSize = [&](const DescriptionLine& line, size_t index) {
    const auto size = static_cast<int32_t>(line.Number(index));
    if (size < 1 || size > kLargestSize) throw FormatError("a font cannot have this size");
    return size;
  };
  ReadDescription(file, [&](const DescriptionLine& line) {
    const std::string_view kind = line.Word(0);
    if (kind == "font") {
      font->m_dynamicFont = static_cast<Font*>(findAsset(line, ClassOf<Font>()));
      if (line.words.size() > 2) font->m_size = readSize(line, 2);
      if (line.words.size() > 3) ReadText(TypeOf<FontStyle>(), &font->m_style, line.Word(3));
    } else if (kind == "atlas") {
      font->m_atlas = static_cast<SpriteAtlas*>(findAsset(line, ClassOf<SpriteAtlas>()));
    } else if (kind == "size") {
      font->m_size = readSize(line, 1);
      font->m_lineHeight = line.Number(2);
      font->m_baseline = line.Number(3);
    } else if (kind == "character") {
      Character character{std::string(line.Word(2)), line.Number(3), {}};
      if (line.words.size() > 5) character.offset = {line.Number(4), line.Number(5)};
      // A blank has nothing to draw, so its missing sprite is no reason for a warning; its advance
      // still counts.
      if (!IsBlank(static_cast<char32_t>(line.Number(1)))) sprites.emplace_back(line, character.sprite);
      font->m_characters[static_cast<char32_t>(line.Number(1))] = std::move(character);
    } else if (kind == "symbol" && font->m_symbols.size() < kMostSymbols) {
      // 6400 symbols fill the codes from 0xE000 to 0xF8FF, so each also fits the char16_t of
      // MatchSymbol. A further one ends in the error below.
      font->m_symbols.push_back({std::string(line.Word(1)), std::string(line.Word(2))});
      sprites.emplace_back(line, line.Word(2));
    } else {
      throw FormatError("a font has no \"" + std::string(kind) + "\"");
    }
  });
  for (const auto& [line, sprite] : sprites) {
    if (font->m_atlas && !font->m_atlas->Find(sprite))
      WarnOfLine(file, line, "the atlas has no sprite \"" + sprite + "\"");
  }
  // The widths of symbols come from the atlas, so this has to wait until all lines are read.
  font->PrepareSymbols();
  return font;
}

// From here on symbols are ordinary glyphs, as wide as their sprites.
void KitFont::PrepareSymbols() {
  for (const KitSymbol& symbol : m_symbols) {
    const Sprite* sprite = m_atlas ? m_atlas->Find(symbol.spriteName) : nullptr;
    // The count of sequences so far is this symbol's index, from which MatchSymbol computes the
    // same code. The character and its sequence must therefore be added together, in the same
    // order.
    const auto code = static_cast<char32_t>(kFirstSymbol + m_sequences.size());
    // A symbol whose sprite is missing still gets its code, but takes no width.
    m_characters[code] = {symbol.spriteName, sprite ? sprite->GetRectangle().width : 0, {}};
    m_sequences.push_back(ToUnits(symbol.sequence));
  }
}

}  // namespace Engine
