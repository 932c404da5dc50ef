/*
 * Keeps the shared fonts and the listeners in one state, and makes each font when it is first
 * asked for. Request remembers what was wanted and looks the glyphs up at once, which may change
 * the texture.
 */
#include "engine/text/Font.h"

#include "engine/device/ContentMistakes.h"
#include "engine/scene/FreshState.h"
#include "engine/text/ConstantFont.h"
#include "engine/text/TrueTypeFont.h"
#include "engine/values/Characters.h"

namespace Engine {
namespace {

constexpr size_t kRequestsKept = 32;

struct FontState {
  Ref<Font> test, standard;
  Listeners<Font*> textureRebuilt;
};
FontState& Fonts() {
  return FreshState<FontState>();
}

}  // namespace

Font* Font::TestFont() {
  if (!Fonts().test) {
    Fonts().test = New<ConstantFont>();
    Fonts().test->SetName("test");
  }
  return Fonts().test;
}

Font* Font::Default() {
  Ref<Font>& font = Fonts().standard;
  if (!font) font = TrueTypeFont::MakeSystemFont();
  if (!font) {
    ReportMistake("Texts without a font get boxes of constant size: the package fonts-dejavu-core is missing");
    // The fallback is kept as the standard font, so later calls don't report the mistake again.
    font = TestFont();
  }
  return font;
}

void Font::Request(std::u16string_view characters, int32_t size, FontStyle style) {
  if (m_requests.size() == kRequestsKept) m_requests.erase(m_requests.begin());
  m_requests.push_back({std::u16string(characters), size, style});
  const std::string text = FromUnits(characters);
  Glyph glyph;
  // ReadCharacter moves the position on, so the loop has no step of its own.
  for (size_t position = 0; position < text.size();) FindGlyph(ReadCharacter(text, position), size, style, glyph);
}

Listeners<Font*>& Font::TextureRebuilt() {
  return Fonts().textureRebuilt;
}
void Font::TellTextureRebuilt() {
  // The version grows first, so that listeners already see the new one.
  ++m_textureVersion;
  TextureRebuilt()(this);
}

}  // namespace Engine
