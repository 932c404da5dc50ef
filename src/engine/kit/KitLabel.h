#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/kit/KitWidget.h"
#include "engine/text/Font.h"
#include "engine/text/TextGenerator.h"

namespace Engine {

class KitFont;

enum class KitOverflow : int32_t {
  Shrink,        // takes a smaller size until all fits
  Cut,           // what doesn't fit isn't shown
  ResizeFreely,  // the widget becomes as large as the text
  ResizeHeight   // wraps in the width, the widget becomes as high as the text
};
enum class KitTextEffect : int32_t { None, Shadow, Outline, Outline8 };

// A widget that shows a text. The text is processed before it is shown: wrapped, shrunk or cut to what the widget's size
// allows. Positions in texts count 16-bit units.
class KitLabel final : public KitWidget {
 public:
  static void Describe(TypeInfo<KitLabel>& type);

  const std::string& Text() const { return m_text; }  // with its markup
  void SetText(std::string_view text);
  // As it is shown, with the breaks that wrapping made and without what was cut.
  const std::string& ProcessedText();
  void ProcessText();  // does now what otherwise waits for somebody to ask

  // A font file, or a kit font, which may stand for one; setting one takes the other away.
  Font* TrueTypeFont() const;  // none with a bitmap font
  void SetTrueTypeFont(Font* font);
  KitFont* BitmapFont() const;
  void SetBitmapFont(KitFont* font);
  int32_t FontSize() const { return m_fontSize; }
  void SetFontSize(int32_t size);
  FontStyle Style() const { return m_style; }
  void SetStyle(FontStyle style);

  bool HasMarkup() const { return m_hasMarkup; }
  void SetHasMarkup(bool hasMarkup);
  bool UsesEmoji() const { return m_usesEmoji; }
  void SetUsesEmoji(bool usesEmoji);
  Vector2 Spacing() const { return m_spacing; }  // between characters and between lines
  void SetSpacing(Vector2 spacing);
  KitOverflow Overflow() const { return m_overflow; }
  void SetOverflow(KitOverflow overflow);

  KitTextEffect Effect() const { return m_effect; }
  void SetEffect(KitTextEffect effect);
  const Colour& EffectColour() const { return m_effectColour; }
  void SetEffectColour(const Colour& colour);
  Vector2 EffectDistance() const { return m_effectDistance; }
  void SetEffectDistance(Vector2 distance);

  Vector2 PrintedSize();
  // In the widget's own space. Only what lies on a character counts; -1 when there is none.
  int32_t CharacterAt(Vector2 localPoint);
  int32_t CharacterAtWorld(Vector3 worldPoint);
  // What stands underlined around that character, without its markup; empty when there is none.
  std::string UnderlinedAt(Vector2 localPoint);
  std::string UnderlinedAtWorld(Vector3 worldPoint);

  void SetSize(int32_t width, int32_t height) override;
  Texture* GetTexture() const override;
  Material* GetMaterial() const override;

 private:
  std::string m_text;
  Ref<Font> m_font;
  int32_t m_fontSize = 16;
  FontStyle m_style = FontStyle::Normal;
  bool m_hasMarkup = true, m_usesEmoji = false;
  Vector2 m_spacing;
  KitOverflow m_overflow = KitOverflow::Shrink;
  KitTextEffect m_effect = KitTextEffect::None;
  Colour m_effectColour{0, 0, 0, 1};
  Vector2 m_effectDistance{1, 1};
};

}  // namespace Engine
