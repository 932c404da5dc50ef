#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/kit/KitText.h"
#include "engine/kit/KitWidget.h"
#include "engine/text/Font.h"
#include "engine/text/TextGenerator.h"

namespace Engine {

class KitFont;
struct KitSymbol;
struct ShownPart;

// What happens to a text that is larger than its label.
enum class KitOverflow : int32_t {
  Shrink,        // takes a smaller size, down to 10, until all fits; the rest isn't shown
  Cut,           // what doesn't fit isn't shown
  ResizeFreely,  // the widget becomes as large as the text
  ResizeHeight   // wraps in the width, the widget becomes as high as the text
};
// What is drawn behind the characters. An outline has four copies of them, Outline8 has eight.
enum class KitTextEffect : int32_t { None, Shadow, Outline, Outline8 };

// A widget that shows a text. The text is processed before it is shown: wrapped, shrunk or truncated to what the
// widget's size allows. Positions in texts count UTF-16 units.
class KitLabel final : public KitWidget {
 public:
  static void Describe(TypeInfo<KitLabel>& type);

  const std::string& Text() const { return m_text; }  // with its markup
  // Its markup takes effect when `hasMarkup` is on.
  void SetText(std::string_view text);
  void SetPlainText(std::string_view text);  // without markup, until the next text is set
  // Moves the part of a typed text that the label should show, so that its caret is seen.
  void ScrollTo(std::u16string_view text, int32_t caret, ShownPart& part) const;
  // With its markup, a break wherever a line was wrapped, and without what was cut.
  std::string ProcessedText();
  void ProcessText();  // otherwise the text is processed lazily
  const TextGenerator& LaidOut();
  int32_t Layouts() const { return m_generator.Layouts(); }

  // For the typewriter effect: only this many characters are visible, all at -1. The others keep their room.
  int32_t CharacterCount();  // without markup
  int32_t RevealedCount() const { return m_revealed; }
  void SetRevealedCount(int32_t count) { m_revealed = count; }
  std::string RevealedText();  // without markup

  // The font file, also when a kit font stands for it. Nil with a font of pictures, and when none was set.
  Font* TrueTypeFont() const;
  // Takes away a kit font that was set.
  void SetTrueTypeFont(Font* font);
  KitFont* BitmapFont() const;
  void SetBitmapFont(KitFont* font);
  // In units. The text may be shown smaller to fit; see KitOverflow.
  int32_t FontSize() const { return m_fontSize; }
  void SetFontSize(int32_t size);
  FontStyle Style() const { return m_style; }
  void SetStyle(FontStyle style);

  bool HasMarkup() const { return m_hasMarkup; }
  // Whether tags such as <color=#FF0000> and [b] take effect. Otherwise they are seen as they are written.
  void SetHasMarkup(bool hasMarkup);
  void SetUsesEmoji(bool usesEmoji);
  Vector2 Spacing() const { return m_spacing; }  // between characters and between lines
  void SetSpacing(Vector2 spacing);
  KitOverflow Overflow() const { return m_overflow; }
  void SetOverflow(KitOverflow overflow);

  KitTextEffect Effect() const { return m_effect; }
  void SetEffect(KitTextEffect effect) { m_effect = effect; }
  const Colour& EffectColour() const { return m_effectColour; }
  void SetEffectColour(const Colour& colour) { m_effectColour = colour; }

  // Of the text alone, as the widget's size has wrapped, shrunk or cut it.
  Vector2 PrintedSize();
  // The index in the text, markup included, of the character at this point of the widget's space; -1 unless the point
  // is on the character itself.
  int32_t CharacterAt(Vector2 localPoint);
  // What is underlined together with the character at this point, without markup; empty when there is nothing.
  std::string UnderlinedAt(Vector2 localPoint);
  std::string UnderlinedAtWorld(Vector3 worldPoint);

  // Emoji that lie over the text: in a square as large as the character that they stand for.
  struct Emoji {
    std::shared_ptr<KitSymbol> symbol;
    int32_t unit;  // the index in the text
    Rectangle place;
  };
  std::vector<Emoji> FindEmoji();

  void SetSize(int32_t width, int32_t height) override;
  Texture* GetTexture() const override;
  void BuildMesh(MeshBuilder& builder) override;

  void OnEnabled() override;

 private:
  template <class T>
  void Change(T& value, const T& wanted);
  void Write(std::string_view text, bool isPlain);
  void FollowText();
  Font& GetFont() const;
  Material* SharedMaterial() const override;
  int32_t SmallestSize() const;
  TextSettings Settings() const;
  const KitText& ReadText();
  std::u16string RevealedUnits();
  int32_t ShownUnitAt(Vector2 localPoint);

  std::string m_text;
  KitText m_read;
  bool m_isRead = false;
  TextGenerator m_generator;
  int32_t m_revealed = -1;
  Ref<Font> m_font;
  int32_t m_fontSize = 16;
  FontStyle m_style = FontStyle::Normal;
  bool m_hasMarkup = true, m_isPlain = false, m_usesEmoji = false;
  Vector2 m_spacing;
  KitOverflow m_overflow = KitOverflow::Shrink;
  KitTextEffect m_effect = KitTextEffect::None;
  Colour m_effectColour{0, 0, 0, 1};
  Vector2 m_effectDistance{1, 1};
};

}  // namespace Engine
