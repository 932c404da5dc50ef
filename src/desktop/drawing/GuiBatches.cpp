/*
 * Turns the controls that Engine::GuiControl holds into rectangles and glyph quads. AddGui moves
 * each control into the coordinates of the screen, adds its background if it has one and then its
 * text, so that the text comes later in the list. Controls keep their order.
 */
#include "desktop/drawing/GuiBatches.h"

#include <algorithm>

#include "desktop/drawing/BatchList.h"
#include "engine/device/Screen.h"
#include "engine/render/GuiControl.h"
#include "engine/text/TextGenerator.h"
#include "engine/values/Characters.h"
#include "engine/values/Numbers.h"

namespace Desktop {
namespace {

using GuiKind = Engine::GuiControl::Kind;

// Kinds without a case, such as labels, get a transparent colour, and AddGui then adds no
// rectangle.
Engine::Colour BackgroundOf(const Engine::GuiControl::Item& item) {
  switch (item.kind) {
    case GuiKind::Button:
      return {0.35f, 0.35f, 0.38f, 0.95f};
    case GuiKind::Toggle:
      return item.isOn ? Engine::Colour(0.2f, 0.5f, 0.25f, 0.95f) : Engine::Colour(0.25f, 0.25f, 0.25f, 0.95f);
    case GuiKind::TextField:
      return {0.05f, 0.05f, 0.05f, 0.95f};
    case GuiKind::Window:
      return Engine::Gui::background;
    default:
      return {};
  }
}

void AddGuiText(const Engine::GuiControl::Item& item, const Engine::Rectangle& box, BatchList& list) {
  // The panels leave half of the size for each character, which real glyphs need when they are a little smaller.
  constexpr float kGlyphSize = 0.8f;
  Engine::TextSettings settings;
  settings.font = Engine::Font::Default();
  // A font size of 20 becomes 16. The lower limit keeps tiny styles from asking for size 0.
  settings.size = std::max(1, Engine::ToInteger(static_cast<float>(item.style.fontSize) * kGlyphSize));
  settings.colour = item.style.colour;
  settings.extent = box.Size();
  settings.anchor = item.kind == GuiKind::Window  ? Engine::TextAnchor::UpperCentre
                    : item.kind == GuiKind::Label ? Engine::TextAnchor::UpperLeft
                                                  : Engine::TextAnchor::MiddleCentre;
  // Labels stand close below each other, so a wrapped line would be cut off or cover the next label.
  if (item.kind == GuiKind::Label) settings.horizontal = Engine::HorizontalOverflow::Overflow;
  Engine::TextGenerator generator;
  generator.Populate(Engine::ToUnits(item.text), settings);
  const Look look{.texture = settings.font->GetTexture()};
  const std::span<const Engine::TextVertex> glyphs = generator.Vertices();
  // Four vertices in a row make one glyph, so their number must be a multiple of four. The
  // generator places them relative to the box, hence the shift by its lower left corner.
  for (size_t first = 0; first < glyphs.size(); first += 4) {
    const std::span<Vertex> vertices = list.Add(look, 4, BatchList::kQuadIndices);
    for (size_t i = 0; i < vertices.size(); ++i) {
      const Engine::TextVertex& glyph = glyphs[first + i];
      vertices[i] = {glyph.position + box.Min(), glyph.texture, glyph.colour};
    }
  }
}

}  // namespace

void AddGui(BatchList& list) {
  for (const Engine::GuiControl::Item& item : Engine::GuiControl::Items()) {
    Engine::Rectangle box = item.place;
    if (box.width <= 0 || box.height <= 0) continue;
    // Controls count y from the top, the batches from the bottom. On a screen 720 high, a box at y
    // 10 with height 30 gets its lower edge at 680.
    box.y = static_cast<float>(Engine::Screen::current.height) - box.y - box.height;
    if (const Engine::Colour background = BackgroundOf(item); background.a > 0) {
      // One pixel less on each side keeps touching controls apart.
      const Engine::Rectangle inset{box.x + 1, box.y + 1, box.width - 2, box.height - 2};
      list.AddRectangle({}, inset, Engine::Matrix4::Identity(), background);
    }
    AddGuiText(item, box, list);
  }
}

}  // namespace Desktop
