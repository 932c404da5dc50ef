/*
 * Turns the label's properties into settings for the text generator and keeps the widget's size in
 * step with the text. A setter that alters the layout ends in FollowText, which drops the parsed
 * text, marks the widget as changed and measures it again. ReadText parses on demand into m_read,
 * and ProcessText lays out those units; m_read.origins leads from a laid-out unit back to its
 * place in the text with markup.
 */
#include "engine/kit/KitLabel.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/kit/KitFont.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "engine/text/CharacterKinds.h"
#include "engine/values/Characters.h"

namespace Engine {
namespace {

// The tolerance keeps a small rounding error from adding a whole unit: 20.005 gives 20, while
// 20.02 gives 21.
int32_t RoundUp(float length) {
  constexpr float kTolerance = 0.01f;
  return static_cast<int32_t>(std::ceil(length - kTolerance));
}

// Labels of one font share a material.
Material* MaterialOf(Font& font) {
  static std::vector<std::pair<Ref<Font>, Ref<Material>>> known;
  // Entries whose font or material is gone are dropped first, so the search can't return a dead
  // material.
  std::erase_if(known, [](const auto& entry) { return !entry.first || !entry.second; });
  auto entry = std::ranges::find(known, &font, [](const auto& each) { return each.first.Get(); });
  if (entry == known.end()) {
    Material* material = Material::Default()->Copy();
    material->SetName(font.Name());
    entry = known.insert(known.end(), {&font, material});
  }
  // Set for known fonts too, so that the material follows when a font has got another texture.
  entry->second->SetMainTexture(font.GetTexture());
  return entry->second;
}

}  // namespace

// What the text looks like

template <class T>
void KitLabel::Change(T& value, const T& wanted) {
  if (value == wanted) return;
  value = wanted;
  FollowText();
}

void KitLabel::FollowText() {
  // Has to come before SetSize, which may measure through ReadText and would otherwise get the old
  // text.
  m_isRead = false;
  MarkChanged();
  SetSize(Width(), Height());
}

void KitLabel::SetText(std::string_view text) {
  Write(text, false);
}
void KitLabel::SetPlainText(std::string_view text) {
  Write(text, true);
}
void KitLabel::Write(std::string_view text, bool isPlain) {
  if (m_text == text && m_isPlain == isPlain) return;
  m_text = text;
  m_isPlain = isPlain;
  FollowText();
}
void KitLabel::SetFontSize(int32_t size) {
  Change(m_fontSize, size);
}
void KitLabel::SetStyle(FontStyle style) {
  Change(m_style, style);
}
void KitLabel::SetHasMarkup(bool hasMarkup) {
  Change(m_hasMarkup, hasMarkup);
}
void KitLabel::SetUsesEmoji(bool usesEmoji) {
  Change(m_usesEmoji, usesEmoji);
}
void KitLabel::SetSpacing(Vector2 spacing) {
  Change(m_spacing, spacing);
}
void KitLabel::SetOverflow(KitOverflow overflow) {
  Change(m_overflow, overflow);
}

Font* KitLabel::TrueTypeFont() const {
  const KitFont* kitFont = BitmapFont();
  return kitFont ? kitFont->DynamicFont() : m_font.Get();
}
KitFont* KitLabel::BitmapFont() const {
  return dynamic_cast<KitFont*>(m_font.Get());
}
void KitLabel::SetTrueTypeFont(Font* font) {
  // A font file and a kit font share this one field, so setting either replaces the other.
  m_font = font;
  FollowText();
}
void KitLabel::SetBitmapFont(KitFont* font) {
  SetTrueTypeFont(font);
}

Font& KitLabel::GetFont() const {
  // The font file comes first, then a kit font that has none, then the default font, so there is a
  // font to measure with even when none was set.
  if (Font* trueType = TrueTypeFont()) return *trueType;
  return m_font ? *m_font : *Font::Default();
}

Texture* KitLabel::GetTexture() const {
  return GetFont().GetTexture();
}
Material* KitLabel::SharedMaterial() const {
  return MaterialOf(GetFont());
}

// How much room it takes

void KitLabel::SetSize(int32_t width, int32_t height) {
  // The overflow mode can overrule the size that is asked for. ResizeFreely ignores both numbers,
  // ResizeHeight keeps the width and works out the height, and the other two take both as they
  // are.
  if (m_overflow == KitOverflow::ResizeFreely) width = 0;
  const bool follows = m_overflow == KitOverflow::ResizeFreely || m_overflow == KitOverflow::ResizeHeight;
  if (follows) {
    TextSettings settings = Settings();
    // Settings took the extent from the present size; measuring needs the width that is being set.
    // Height 0 is no limit here, because both modes let the text overflow downwards.
    settings.extent = {static_cast<float>(width), 0};
    const std::u16string& units = ReadText().units;
    height = m_text.empty() ? 0 : RoundUp(m_generator.PreferredHeight(units, settings));
    if (m_overflow == KitOverflow::ResizeFreely) width = RoundUp(m_generator.PreferredWidth(units, settings));
  }
  KitWidget::SetSize(width, height);
}

void KitLabel::OnEnabled() {
  KitWidget::OnEnabled();
  // Sends the present size through the override again, so that the modes that follow the text
  // measure it anew.
  SetSize(Width(), Height());
}

// A long word is split rather than made unreadable. Only a label that is lower than such a line goes below that.
int32_t KitLabel::SmallestSize() const {
  constexpr int32_t kSmallestReadable = 10;
  // Begins at 10, or at the font size if that is smaller, and goes down until one line fits the
  // height, but not below 1.
  int32_t size = std::min(kSmallestReadable, m_fontSize);
  while (size > 1 && GetFont().LineHeight(size) > Height()) --size;
  return size;
}

TextSettings KitLabel::Settings() const {
  TextSettings settings;
  settings.font = &GetFont();
  settings.size = m_fontSize;
  settings.style = m_style;
  settings.colour = GetColour();
  settings.characterSpacing = m_spacing.x;
  const auto lineHeight = static_cast<float>(settings.font->LineHeight(m_fontSize));
  // The generator takes a factor, not a distance: a spacing of 4 with lines of 20 gives 1.2. A
  // line height of 0 would divide by zero, so the default is kept then.
  if (lineHeight > 0) settings.lineSpacing = 1 + m_spacing.y / lineHeight;
  settings.anchor = static_cast<TextAnchor>(Pivot());  // both go row by row from the top left
  settings.hasMarkup = m_hasMarkup && !m_isPlain;
  settings.extent = LocalSize();
  settings.pivot = PointOf(Pivot());
  settings.hasBestFit = m_overflow == KitOverflow::Shrink;
  if (settings.hasBestFit) settings.smallestSize = SmallestSize();
  // The screen is 1334 units high. On a canvas, where it is 750, words are split at 10.
  constexpr int32_t kSmallestForWords = 18;
  settings.smallestSizeForWords = std::min(kSmallestForWords, m_fontSize);
  settings.largestSize = m_fontSize;
  const bool isFree = m_overflow == KitOverflow::ResizeFreely;
  settings.horizontal = isFree ? HorizontalOverflow::Overflow : HorizontalOverflow::Wrap;
  const bool follows = isFree || m_overflow == KitOverflow::ResizeHeight;
  settings.vertical = follows ? VerticalOverflow::Overflow : VerticalOverflow::Truncate;
  return settings;
}

const KitText& KitLabel::ReadText() {
  // Parsed once for each change; m_read stays valid until FollowText clears the flag.
  if (!m_isRead) m_read = KitText::Read(ToUnits(m_text), m_hasMarkup && !m_isPlain, BitmapFont());
  m_isRead = true;
  return m_read;
}

void KitLabel::ProcessText() {
  m_generator.Populate(ReadText().units, Settings());
}

std::string KitLabel::ProcessedText() {
  // Fills both m_generator and m_read, from which the rest is put together. "ab cd" wrapped before
  // the c has a second line that begins at 3: "ab " is copied, its blank is dropped and a break is
  // added, which gives "ab\ncd".
  ProcessText();
  const std::u16string text = ToUnits(m_text);
  std::u16string processed;
  const auto originOf = [&](int32_t unit) { return static_cast<size_t>(m_read.origins[static_cast<size_t>(unit)]); };
  size_t written = 0;
  for (const TextGenerator::Line& line : m_generator.Lines()) {
    const size_t begin = originOf(line.first);
    // Nothing stands before the first line, so it needs no break.
    if (begin == 0) continue;
    processed += text.substr(written, begin - written);
    written = begin;
    if (processed.ends_with(u'\n')) continue;
    // The blank at which a line was broken has become the break, and a soft hyphen is seen.
    if (processed.ends_with(u' ')) processed.pop_back();
    if (processed.ends_with(static_cast<char16_t>(kSoftHyphen))) processed.back() = u'-';
    processed += u'\n';
  }
  // The origin of the first unit that isn't visible is where the copy stops, which leaves out what
  // was cut.
  const size_t end = originOf(m_generator.VisibleCount());
  if (end > written) processed += text.substr(written, end - written);
  if (end < text.size() && processed.ends_with(u' ')) processed.pop_back();
  return FromUnits(processed);
}

}  // namespace Engine
