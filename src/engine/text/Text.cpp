/*
 * Holds a text and its look, and turns them into quads when asked. Setters merely mark what is out
 * of date; measuring and drawing then hand Units and SettingsFor to the one generator, which skips
 * work for input it already knows. The generator counts in pixels, so what it returns is divided
 * by PixelsPerUnit on the way out.
 */
#include "engine/text/Text.h"

#include "engine/canvas/Canvas.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Texture.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/text/TextReveal.h"
#include "engine/values/Characters.h"
#include "engine/values/Conversion.h"

namespace Engine {

Value Conversion<std::u16string>::To(const std::u16string& units) {
  return FromUnits(units);
}
std::u16string Conversion<std::u16string>::From(const Value& value) {
  return ToUnits(TextFrom(value));
}

void Text::SetUnits(std::u16string_view text) {
  if (text == m_text) return;
  m_text = text;
  MarkText();
}
std::string Text::GetText() {
  return FromUnits(m_hasMarkup ? Units() : m_text);
}
void Text::SetText(std::string_view text) {
  SetUnits(ToUnits(text));
}

TweenHandle Text::WriteOut(std::string_view text, float seconds) {
  // The old text goes at once instead of staying until the tween's first step.
  SetUnits({});
  const auto write = [this, units = ToUnits(text)](float part) { SetUnits(RevealText(units, part)); };
  return Tweens::Count(0, 1, seconds, write)->SetEase(Ease::Linear)->SetTarget(this);
}

void Text::SetFont(Font* font) {
  // This compares with the font that was set, not the one in use, so passing the default font
  // where none was set counts as a change.
  if (font == m_font.Get()) return;
  m_font = font;
  MarkAll();
}

void Text::MarkText() {
  MarkLayout();
  MarkGeometry();
}

// The glyphs have moved in the rebuilt font texture.
void Text::FollowTexture(Font* font) {
  for (Text* text : Scene::FindAll<Text>()) {
    // Textures are compared instead of fonts, since that is what the mesh refers to. The lines
    // keep their places, so the layout isn't marked.
    if (text->GetFont()->GetTexture() == font->GetTexture()) text->MarkGeometry();
  }
}

Texture* Text::MainTexture() const {
  return m_meshTexture ? m_meshTexture.Get() : GetFont()->GetTexture();
}

void Text::OnEnabled() {
  Font::TextureRebuilt().AddOnce(&Text::FollowTexture);
  Graphic::OnEnabled();
}

float Text::PixelsPerUnit() const {
  // A font that isn't rasterised has the same metrics on every screen.
  return GetFont()->HasPictures() ? Canvas::ScaleAt(GetNode()) : 1;
}

TextSettings Text::SettingsFor(Vector2 extent) const {
  // The character spacing, the smallest size for words and the hidden lines aren't set here and
  // keep their defaults.
  TextSettings settings;
  settings.font = GetFont();
  settings.size = m_size;
  settings.style = m_style;
  settings.colour = GetColour();
  settings.lineSpacing = m_lineSpacing;
  settings.anchor = m_anchor;
  settings.horizontal = m_horizontal;
  settings.vertical = m_vertical;
  settings.hasBestFit = m_hasBestFit;
  settings.splitsWords = SplitsWords();
  settings.smallestSize = m_smallestSize;
  settings.largestSize = m_largestSize;
  settings.hasMarkup = m_hasMarkup;
  settings.pictureSize = PictureSize();
  settings.extent = extent;
  settings.pivot = Rect().Pivot();
  settings.pixelsPerUnit = PixelsPerUnit();
  return settings;
}

float Text::PreferredWidth() {
  // An empty extent gives a best fit nothing to search in, so BreakLines takes the smallest size.
  return m_generator.PreferredWidth(Units(), SettingsFor({})) / PixelsPerUnit();
}
float Text::PreferredHeight() {
  return m_generator.PreferredHeight(Units(), SettingsFor({Rect().Size().x, 0})) / PixelsPerUnit();
}
LayoutWish Text::WishFor(Axis axis) {
  return {0, axis == Axis::Horizontal ? PreferredWidth() : PreferredHeight(), -1};
}

const TextGenerator& Text::LaidOut() {
  m_generator.Populate(Units(), SettingsFor(Rect().Size()));
  return m_generator;
}

void Text::BuildMesh(MeshBuilder& builder) {
  const std::span<const TextVertex> vertices = LaidOut().Vertices();
  // This must follow LaidOut, which may cause the font to rebuild its texture while it looks up
  // glyphs; the vertices refer to the texture that is there afterwards.
  m_meshTexture = GetFont()->GetTexture();
  const float unitsPerPixel = 1 / PixelsPerUnit();
  std::array<CanvasVertex, 4> corners;
  for (size_t i = 0; i < vertices.size(); i += corners.size()) {
    for (size_t corner = 0; corner < corners.size(); ++corner) {
      const TextVertex& vertex = vertices[i + corner];
      corners[corner].position = vertex.position * unitsPerPixel;
      corners[corner].texture = vertex.texture;
      corners[corner].colour = vertex.colour;
    }
    builder.AddQuad(corners);
  }
}

}  // namespace Engine
