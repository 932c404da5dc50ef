#include "engine/text/Font.h"

#include "engine/scene/Scene.h"
#include "engine/scene/SceneControl.h"
#include "engine/text/ConstantFont.h"
#include "engine/values/Characters.h"

namespace Engine {
namespace {

constexpr size_t kRequestsKept = 32;

Ref<Font> s_testFont, s_default;

}  // namespace

Font* Font::TestFont() {
  if (!s_testFont) {
    s_testFont = New<ConstantFont>();
    s_testFont->SetName("test");
  }
  return s_testFont;
}

Font* Font::Default() {
  return s_default ? s_default.Get() : TestFont();
}
void Font::SetDefault(Font* font) {
  s_default = font;
}
void Font::Reset() {
  s_default = nullptr;
  TextureRebuilt().Clear();
}

void Font::Request(std::u16string_view characters, int32_t size, FontStyle style) {
  if (m_requests.size() == kRequestsKept) m_requests.erase(m_requests.begin());
  m_requests.push_back({std::u16string(characters), size, style});
  const std::string text = FromUnits(characters);
  Glyph glyph;
  for (size_t position = 0; position < text.size();) FindGlyph(ReadCharacter(text, position), size, style, glyph);
}

// Never freed: they may lead to scripts, which are gone when the program ends.
Listeners<Font*>& Font::TextureRebuilt() {
  static auto& listeners = *new Listeners<Font*>;
  SceneControl::AtReset(Font::Reset);
  return listeners;
}
void Font::TellTextureRebuilt() {
  ++m_textureVersion;
  TextureRebuilt()(this);
}

}  // namespace Engine
