/*
 * Turns the written text into the form that is laid out, and adds underlines, emoji and the
 * ellipsis to its mesh. Units processes the raw text and caches the result in m_processed, from
 * which BuildMesh, the emoji layer and the tap lookup take their runs and pictures. A change comes
 * in through MarkGeometry, where FollowChange chooses the mode, swaps blanks, shrinks the font and
 * calls the listeners before the base class marks the mesh. m_updatingText keeps the text's own
 * writes from starting that round again.
 */
#include "ui/widgets/text/MVUIImgText.h"

#include <algorithm>

#include "engine/canvas/ScreenPoints.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/CharacterKinds.h"
#include "engine/values/Format.h"
#include "ui/root/windows/SystemLayer.h"
#include "ui/widgets/ScopedFlag.h"
#include "ui/widgets/text/AtlasIndexAsset.h"
#include "ui/widgets/text/MVUITextTexture.h"
#include "ui/widgets/text/TextDecorations.h"

namespace {

// Steps at least one size down and lands on an even one: 13 gives 12, and 12 gives 10.
int32_t NextLowerEven(int32_t size) {
  return size - (size % 2 == 0 ? 2 : 1);
}

int32_t NextHigherEven(int32_t size) {
  return size + (size % 2 == 0 ? 2 : 1);
}

}  // namespace

MVUIImgText::MVUIImgText() : m_useUnitWord(UseUnitWord) {}

const std::u16string& MVUIImgText::Units() {
  const std::u16string& raw = WrittenUnits();
  if (!EnableEmoji && !HasUnderlines()) return raw;
  // The second test is true when markup was switched on or off since the last processing, because
  // m_isProcessedPlain holds the opposite of HasMarkup at that time.
  if (raw != m_lastProcessRawText || m_isProcessedPlain == HasMarkup()) {
    m_processed = Process(raw);
    m_lastProcessRawText = raw;
    m_isProcessedPlain = !HasMarkup();
  }
  return m_processed.text ? *m_processed.text : raw;
}

Widgets::ProcessedText MVUIImgText::Process(std::u16string_view raw) const {
  using Widgets::Underlines;
  const Underlines tags = HasUnderlines() ? Underlines::Tagged : Underlines::None;
  return Widgets::ProcessText(raw, {EnableEmoji ? imgAsset.Get() : nullptr, FontSize(),
                                    FullUnderLine ? Underlines::WholeText : tags, GetColour(), HasMarkup()});
}

// Works out the form of a text that isn't set, without touching the cache. MVUIInputMaxLine
// measures typed text with it.
std::u16string MVUIImgText::FormOfTyped(std::u16string_view text) {
  const std::u16string form = Process(text).text.value_or(std::u16string(text));
  return m_changeHandler == ChangeHandler::UnitWord ? Widgets::WithNonBreakingSpaces(form) : form;
}

int32_t MVUIImgText::PictureSize() const {
  return EnableEmoji ? Widgets::EmojiSize(FontSize()) : 0;
}

std::string MVUIImgText::RawText() const {
  return Engine::FromUnits(WrittenUnits());
}

const std::vector<UnderLineInfo>& MVUIImgText::UnderlineRuns() {
  // Called for its side effect: it brings m_processed up to date with the written text before the
  // runs are handed out.
  Units();
  return m_processed.runs;
}

const std::vector<TextImgInfo>& MVUIImgText::Emoji() {
  Units();
  return m_processed.emoji;
}

void MVUIImgText::BuildMesh(Engine::MeshBuilder& builder) {
  Text::BuildMesh(builder);
  MVUITextTexture* layer = EnableEmoji ? renderImage.Get() : nullptr;
  const bool hasUnderlines = HasUnderlines() && !m_processed.runs.empty();
  if (Ellipsis || hasUnderlines || (layer && !m_processed.emoji.empty())) {
    Widgets::TextDecorator decorator(*this, builder);
    if (Ellipsis) decorator.AddEllipsis();
    if (layer) decorator.PlaceEmoji(m_processed.emoji);
    if (hasUnderlines) decorator.AddUnderlines(m_processed.runs);
  }
  // Comes after PlaceEmoji because the layer copies the list. An empty list is passed on too, so
  // that the pictures of the previous text disappear.
  if (layer) layer->Show(m_processed.emoji);
}

void MVUIImgText::ChooseMode() {
  const ChangeHandler chosen = UseUnitWord ? ChangeHandler::UnitWord : ChangeHandler::Plain;
  if (chosen == m_changeHandler) return;
  m_useUnitWord = UseUnitWord;
  // Only a wrapping, truncated best-fit text takes its AutoShrink from the mode. On the way back
  // to plain mode the smallest size, which UpdateAutoShrink may have raised, returns to the common
  // minimum.
  if (Horizontal() == Engine::HorizontalOverflow::Wrap && Vertical() == Engine::VerticalOverflow::Truncate &&
      HasBestFit()) {
    AutoShrink = m_useUnitWord;
    if (!m_useUnitWord) SetSmallestSize(MinTextValidSize);
  }
  m_changeHandler = chosen;
  MarkLayout();
  // A text that nobody has written since gets its blanks back.
  if (!m_useUnitWord && Widgets::WithNonBreakingSpaces(m_withBlanks) == WrittenUnits()) SetUnits(m_withBlanks);
}

void MVUIImgText::MarkGeometry() {
  // Until ChooseMode has run for the first time the handler is None and changes are not followed.
  // Inactive texts skip this as well and rely on CatchUpWhileHidden.
  if (m_changeHandler != ChangeHandler::None && IsActiveAndEnabled()) FollowChange();
  if (!IsDestroyed()) Text::MarkGeometry();
}

void MVUIImgText::CatchUpWhileHidden() {
  if (!IsEnabled() || IsActiveAndEnabled()) return;
  ChooseMode();
  FollowChange();
}

void MVUIImgText::FollowChange() {
  if (m_updatingText) return;
  const Widgets::ScopedFlag updating(m_updatingText);
  ChooseMode();
  if (m_changeHandler == ChangeHandler::UnitWord) {
    // After the first pass the written text has no plain blanks left. Without this test the next
    // pass would overwrite the remembered original with the converted text, and ChooseMode could
    // not restore it.
    if (WrittenUnits().find(u' ') != std::u16string::npos) m_withBlanks = WrittenUnits();
    SetUnits(Widgets::WithNonBreakingSpaces(WrittenUnits()));
    UpdateAutoShrink();
  }
  // The flag is still set here, so a listener that changes this text doesn't set off another round
  // of calls.
  m_onVertexChanged();
}

void MVUIImgText::UpdateAutoShrink() {
  if (!AutoShrink || !HasBestFit()) return;
  if (!m_shrink) m_shrink = std::make_unique<Shrink>();
  // The search lays the text out several times, so it is skipped while both the text and the
  // rectangle are as they were at the last result.
  if (m_shrink->fontSize >= 1 && m_shrink->text == Units() && m_shrink->size == Rect().Size()) return;
  m_shrink->fontSize = FindFittingSize();
  m_shrink->text = Units();
  m_shrink->size = Rect().Size();
  SetSmallestSize(m_shrink->fontSize);
}

// Searches from the last result, or from the largest size at first, since small edits seldom move
// it far. From 20 with a largest size of 30, if 22 fits and 24 doesn't, the result is 22. On the
// way down it stops at MinTextValidSize, even if the text doesn't fit there.
int32_t MVUIImgText::FindFittingSize() {
  int32_t size = m_shrink->fontSize >= 1 ? std::min(m_shrink->fontSize, LargestSize()) : LargestSize();
  if (FitsAt(size)) {
    while (size < LargestSize()) {
      size = std::min(NextHigherEven(size), LargestSize());
      if (!FitsAt(size)) return NextLowerEven(size);
    }
    return size;
  }
  while (size > MinTextValidSize && !FitsAt(size)) size = NextLowerEven(size);
  return size;
}

// Needs m_shrink, which UpdateAutoShrink creates. A text exactly as high as the rectangle counts
// as too high.
bool MVUIImgText::FitsAt(int32_t fontSize) {
  // Nothing fits into a height of 0, so the best fit takes its smallest size.
  Engine::TextSettings settings = SettingsFor({Rect().Size().x, 0});
  settings.smallestSize = fontSize;
  settings.hasHiddenLines = true;
  return m_shrink->generator.PreferredHeight(Units(), settings) / PixelsPerUnit() < Rect().Size().y;
}

std::optional<std::string> MVUIImgText::GetUnderlineStringAtScreenPos(float x, float y) {
  if (FullUnderLine) return GetText();
  if (!EnableUnderLine || UnderlineRuns().empty()) return std::nullopt;
  const auto point = Engine::ScreenToLocal(GetNode(), {x, y}, SystemLayer::CameraOf(GetNode()));
  const int32_t index = point ? LaidOut().CharacterUnder(*point * PixelsPerUnit()) : -1;
  // Takes the first run that ends after the index; endIdx is exclusive and the runs must be in
  // ascending order. With runs 2 to 5 and 8 to 10, index 4 finds the first, while index 5 reaches
  // the second, which starts too late, and gives nothing. So does -1, the index for a missing
  // point.
  const auto run = std::ranges::upper_bound(m_processed.runs, index, {}, &UnderLineInfo::endIdx);
  if (run == m_processed.runs.end() || run->startIdx > index) return std::nullopt;
  return Engine::FromUnits(std::u16string_view(Units()).substr(run->startIdx, run->endIdx - run->startIdx));
}

int32_t MVUIImgText::GetCharIndexAtScreenPos(float x, float y) {
  // A point that can't be converted counts as the origin of the text's own space.
  return UnitAt(Engine::ScreenToLocal(GetNode(), {x, y}, SystemLayer::CameraOf(GetNode())).value_or(Engine::Vector2()));
}

int32_t MVUIImgText::GetUnclampedCharacterLineFromPosition(float, float y,
                                                           const Engine::TextGenerator& generator) const {
  return generator.LineAt(y * PixelsPerUnit());
}

int32_t MVUIImgText::DetermineCharacterLine(int32_t charIndex, const Engine::TextGenerator& generator) const {
  return generator.LineOf(charIndex);
}

int32_t MVUIImgText::GetLineEndPosition(const Engine::TextGenerator& generator, int32_t line) {
  return generator.EndOfLine(line);
}

std::u16string MVUIImgText::GetProcessText_Quad(std::u16string_view text, std::vector<int32_t>& text2Unit,
                                                std::vector<int32_t>& render2Unit,
                                                std::vector<ImgTextUnit>& textUnitList) {
  m_processed.emoji.clear();
  std::u16string processed = Widgets::MapEmoji(text, {imgAsset, FontSize()}, textUnitList);
  text2Unit.clear();
  render2Unit.clear();
  // An entry with textLen 4 and renderLen 1 puts its index four times into text2Unit and once into
  // render2Unit, so both maps can be read by unit position.
  for (int32_t index = 0; index < std::ssize(textUnitList); ++index) {
    text2Unit.insert(text2Unit.end(), textUnitList[index].textLen, index);
    render2Unit.insert(render2Unit.end(), textUnitList[index].renderLen, index);
  }
  return processed;
}

void MVUIImgText::CreateRenderImage() {
  if (!EnableEmoji || renderImage) return;
  Engine::Node* node = Engine::Node::Make("renderImage", &GetNode());
  node->SetLayer(GetNode().Layer());
  // With the text's own pivot both have one local space, in which the emoji are placed.
  Engine::NodeRectangle& rect = node->MakeRect();
  rect.SetPivot(Rect().Pivot());
  // Anchors at opposite corners and no size delta stretch the layer over the text's rectangle,
  // also when that is resized later.
  rect.SetAnchorMin({0, 0});
  rect.SetAnchorMax({1, 1});
  rect.SetSizeDelta({});
  rect.SetAnchoredPosition({});
  renderImage = node->Add<MVUITextTexture>();
  // The mesh has to be built again for the new layer to receive its emoji.
  MarkGeometry();
}

std::string MVUIImgText::ConvertCharStr2Unicode(std::u16string_view text, std::string_view preserve, bool) {
  // Characters below this code stay readable. "é" is 233, so "latin1" keeps it and "ascii" gives
  // E9.
  const char32_t firstDumped = preserve == "ascii" ? 128 : preserve == "latin1" ? 256 : 0;
  std::string dump;
  for (size_t unit = 0; unit < text.size(); ++unit) {
    const char32_t pair = Engine::CharacterAt(text, unit);
    if (pair > 0xFFFF) {
      dump += Dec2hex(static_cast<int32_t>(pair)) + " ";
      // The pair took two units, so its second half is skipped.
      ++unit;
    } else if ((text[unit] & 0xFC00) == 0xD800) {
      dump += "Error in convertChar2CP: surrogate out of range " + Dec2hex(text[unit]) + "!";
    } else if (text[unit] < firstDumped) {
      Engine::AppendCharacter(dump, text[unit]);
      dump += ' ';
    } else {
      dump += Dec2hex(text[unit]) + " ";
    }
  }
  if (!dump.empty()) dump.pop_back();
  return dump;
}

std::string MVUIImgText::Dec2hex(int32_t number) {
  return Engine::FormatNumber(number, "X1");
}
