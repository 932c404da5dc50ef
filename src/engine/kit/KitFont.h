#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/kit/KitSymbol.h"
#include "engine/text/Font.h"

namespace Engine {

class SpriteAtlas;

// A font of the older screens. Most have a glyph for each character in an atlas, and larger or smaller sizes stretch
// them:
//
//   atlas Atlas/Numbers
//   size 24 28 6             the pictures' size, the height of a line, the baseline above its bottom
//   character 48 zero 14     its code, its sprite, how far the next one follows; then what it is moved by, x and y
//   symbol :) smile
//
// Others only stand for a font file: "font Fonts/rodinui 20 Bold". Labels ignore the size and the style.
class KitFont final : public Font {
 public:
  static void Describe(TypeInfo<KitFont>& type);
  static Asset* Load(AssetFile file);

  // The font only stands for a font file, so it can draw any character at any size.
  bool IsDynamic() const { return m_dynamicFont.WasSet(); }
  // The font file, or nil for a font with pictures of its characters.
  Font* DynamicFont() const { return m_dynamicFont; }
  int32_t Size() const { return m_size; }
  FontStyle Style() const { return m_style; }
  const std::vector<KitSymbol>& Symbols() const { return m_symbols; }

  // The private-use character for the symbol that begins here, or 0. `length` gets the length of its sequence.
  char16_t MatchSymbol(std::u16string_view text, size_t& length) const;

  bool Has(char32_t character) const override;
  bool FindGlyph(char32_t character, int32_t size, FontStyle style, Glyph& glyph) override;
  int32_t Advance(char32_t character, int32_t size, FontStyle style) override;
  int32_t LineHeight(int32_t size) const override;
  float Baseline(int32_t size) const override;
  Texture* GetTexture() override;
  Vector2 SolidPoint() override;
  int32_t TextureVersion() const override;

 private:
  struct Character {
    std::string sprite;
    float advance = 0;
    Vector2 offset;
  };
  const Character* Find(char32_t character) const;
  float Stretched(float length, int32_t size) const;
  void PrepareSymbols();
  Vector2 FindSolidPoint() const;

  Ref<Font> m_dynamicFont;
  FontStyle m_style = FontStyle::Normal;
  Ref<SpriteAtlas> m_atlas;
  int32_t m_size = 16;
  float m_lineHeight = 16, m_baseline = 3;
  std::map<char32_t, Character> m_characters;
  std::vector<KitSymbol> m_symbols;
  std::vector<std::u16string> m_sequences;  // of the symbols
  std::optional<Vector2> m_solidPoint;
};

}  // namespace Engine
