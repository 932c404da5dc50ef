#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/canvas/Graphic.h"
#include "engine/canvas/LayoutSource.h"
#include "engine/text/TextGenerator.h"

namespace Engine {

class Tween;

// Draws a text in its rectangle. Listeners are notified at once when the text or its look changes; it is laid out when
// somebody asks for the layout, at the latest for the frame's meshes.
//
// What is laid out may be another text than the one that was written: a derived class makes it in Units. Positions
// count UTF-16 units of it.
class Text : public Graphic, public LayoutSource {
 public:
  static void Describe(TypeInfo<Text>& type);

  virtual const std::u16string& Units() { return m_text; }
  const std::u16string& WrittenUnits() const { return m_text; }
  void SetUnits(std::u16string_view text);
  // With the tags that are laid out. Without markup it is what was written.
  std::string GetText();
  void SetText(std::string_view text);
  // Replaces the text with a typewriter effect that keeps the markup intact. Other tweens of the text go on.
  std::shared_ptr<Tween> WriteOut(std::string_view text, float seconds);

  // The font; nil takes the default one.
  Font* GetFont() const { return m_font ? m_font.Get() : Font::Default(); }
  void SetFont(Font* font);
  // The size of the letters in UI units.
  int32_t FontSize() const { return m_size; }
  void SetFontSize(int32_t size) { Change(m_size, size); }
  // Normal, bold, italic or both.
  FontStyle Style() const { return m_style; }
  void SetStyle(FontStyle style) { Change(m_style, style); }
  // The distance between two lines; 1 is the height of a line.
  float LineSpacing() const { return m_lineSpacing; }
  void SetLineSpacing(float spacing) { Change(m_lineSpacing, spacing); }
  // Where the text lies in its rectangle.
  TextAnchor Anchor() const { return m_anchor; }
  void SetAnchor(TextAnchor anchor) { Change(m_anchor, anchor); }
  // Whether a long line is wrapped or goes on beyond the rectangle.
  HorizontalOverflow Horizontal() const { return m_horizontal; }
  void SetHorizontal(HorizontalOverflow overflow) { Change(m_horizontal, overflow); }
  // Whether lines below the rectangle are left out or shown beyond it.
  VerticalOverflow Vertical() const { return m_vertical; }
  void SetVertical(VerticalOverflow overflow) { Change(m_vertical, overflow); }
  // Whether tags such as <color=#FF0000> and <b> work.
  bool HasMarkup() const { return m_hasMarkup; }
  void SetHasMarkup(bool hasMarkup) { Change(m_hasMarkup, hasMarkup); }
  // What is laid out for a text that a player types, for which `hasMarkup` is off. Both are equally long, so that
  // positions in them are the same.
  virtual std::u16string FormOfTyped(std::u16string_view text) { return std::u16string(text); }
  // The size of inline images in a text without markup (TextSettings::pictureSize).
  virtual int32_t PictureSize() const { return 0; }
  // Whether the text takes the largest size, between `smallestSize` and `largestSize`, that fits into its rectangle.
  bool HasBestFit() const { return m_hasBestFit; }
  void SetHasBestFit(bool hasBestFit) { Change(m_hasBestFit, hasBestFit); }
  // Whether such a text may split words to be larger.
  virtual bool SplitsWords() const { return false; }
  // The smallest size of a text that fits itself into its rectangle.
  int32_t SmallestSize() const { return m_smallestSize; }
  void SetSmallestSize(int32_t size) { Change(m_smallestSize, size); }
  // The largest size of a text that fits itself into its rectangle.
  int32_t LargestSize() const { return m_largestSize; }
  void SetLargestSize(int32_t size) { Change(m_largestSize, size); }

  // For callers that lay out or measure with a generator of their own.
  TextSettings SettingsFor(Vector2 extent) const;
  // Generators work in pixels; this many make one unit of the rectangle.
  float PixelsPerUnit() const;

  // The width that the text takes when no line is wrapped; with `hasBestFit` at the smallest size.
  virtual float PreferredWidth();
  // The height that the text takes, wrapped in its present width; with `hasBestFit` at the smallest size.
  virtual float PreferredHeight();
  LayoutWish WishFor(Axis axis) override;

  // The up-to-date layout.
  const TextGenerator& LaidOut();
  // The unit whose left edge is nearest to a point of the rectangle's space.
  int32_t UnitAt(Vector2 point) { return LaidOut().UnitAt(point * PixelsPerUnit()); }

  Texture* MainTexture() const override;
  void OnEnabled() override;

 protected:
  void BuildMesh(MeshBuilder& builder) override;

 private:
  template <class T>
  void Change(T& place, const T& value) {
    if (place == value) return;
    place = value;
    MarkText();
  }
  void MarkText();
  static void FollowTexture(Font* font);

  std::u16string m_text;
  Ref<Font> m_font;
  int32_t m_size = 14;
  FontStyle m_style = FontStyle::Normal;
  float m_lineSpacing = 1;
  TextAnchor m_anchor = TextAnchor::UpperLeft;
  HorizontalOverflow m_horizontal = HorizontalOverflow::Wrap;
  VerticalOverflow m_vertical = VerticalOverflow::Truncate;
  bool m_hasMarkup = true;
  bool m_hasBestFit = false;
  int32_t m_smallestSize = 10, m_largestSize = 40;
  TextGenerator m_generator;
  Ref<Texture> m_meshTexture;  // where the mesh's glyphs lie, even if the font has replaced it since
};

// Templates and scripts see a UTF-16 string as an ordinary one.
template <>
struct Conversion<std::u16string> {
  static constexpr Type::Kind kind = Type::Kind::Text;
  static Value To(const std::u16string& units);
  static std::u16string From(const Value& value);
};

}  // namespace Engine
