#pragma once

#include <cstdint>

#include "engine/text/TextSettings.h"
#include "engine/values/Vectors.h"
#include "fightgame/view/richtext/RichLines.h"
#include "fightgame/view/richtext/UIRichTextParser.h"

namespace MavoGame {

// All that a layout depends on beside the text and the font.
struct RichSettings {
  int32_t fontSize = 28;
  float lineHeight = 40;  // the minimum
  float lineSpacing = 0;
  float characterSpacing = 8;
  Engine::Colour colour{0, 0, 0, 1};
  Engine::HorizontalOverflow horizontal = Engine::HorizontalOverflow::Wrap;
  Engine::VerticalOverflow vertical = Engine::VerticalOverflow::Overflow;
  Engine::TextAnchor alignment = Engine::TextAnchor::UpperLeft;
  Engine::Rectangle rect;
  float wrapWidth = 0;
  void (*measureEmoji)(AssetData& emoji) = nullptr;  // fills in width and height
};

// Breaks the text into lines and places them in the rectangle. Unlike Engine::Text it wraps at any character, also at
// the one that makes the line exactly as wide as the limit. Only words with soft hyphens or U+200B break at those. Tags
// don't nest: a closing one returns to the settings.
//
// Asking for a glyph may rebuild the font's texture, which spoils the coordinates taken so far; the caller compares
// Font::TextureVersion.
void LayOutRichText(const ParsedRichText& parsed, const RichSettings& settings, Engine::Font& font, RichLines& lines);

}  // namespace MavoGame
