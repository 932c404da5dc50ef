/*
 * A canvas graphic that shows a rich text, with its emoji as child nodes and links that can be
 * tapped. A change runs through up to three steps: ParseText turns the text into m_parsed,
 * UpdateLines lays that out into m_Lines, and BuildMesh later makes quads and emoji from the
 * lines. Setters that affect parsing begin at the first step, the others at the second. A rebuilt
 * font texture just sets a flag, which OnFrame or BuildMesh follows with a new layout, and fitting
 * the size to the text waits for OnFrame.
 */
#include "fightgame/view/richtext/UIRichText.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/ScreenPoints.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/text/StrokeThickness.h"
#include "engine/values/Characters.h"
#include "fightgame/view/richtext/UIRichTextMgr.h"

namespace MavoGame {
namespace {

// A font's texture doubles with each rebuild. Glyphs that don't fit into the largest one, alone or with those of other
// texts, would rebuild it for ever.
constexpr int32_t kMostRichLayoutAttempts = 5, kMostRestlessRichLayouts = 3;

constexpr Engine::Vector2 kRichOutlineShifts[] = {{1, 1}, {1, -1}, {-1, -1}, {-1, 1}};

void AddRichQuad(Engine::MeshBuilder& builder, const CharData& quad, Engine::Vector2 shift,
                 const Engine::Colour32* colour) {
  // Taken before the corners are added, since the builder may hold earlier quads. Both triangles
  // share the diagonal from the top left to the bottom right.
  const int32_t first = builder.VertexCount();
  Engine::CanvasVertex corner;
  for (const RichVertex& vertex : quad.vertices) {
    corner.position = vertex.position + shift;
    corner.texture = vertex.uv0;
    corner.colour = colour ? *colour : vertex.color;
    builder.AddVertex(corner);
  }
  builder.AddTriangle(first, first + 1, first + 2);
  builder.AddTriangle(first, first + 2, first + 3);
}

// An underline or a strike-through. The first two corners are the upper ones.
CharData StrokeOf(CharData quad, float unitsPerPixel) {
  // The thickness depends on the scale of the canvas, so it is set on a copy for each mesh and the
  // laid-out line stays as it was. The bar grows upward from its lower edge.
  const float bottom = quad.vertices[2].position.y, thickness = quad.vertices[0].position.y - bottom;
  quad.vertices[0].position.y = quad.vertices[1].position.y =
      bottom + Engine::StrokeThickness(thickness, unitsPerPixel);
  return quad;
}

}  // namespace

void UIRichText::SetText(std::string text) {
  m_Text = std::move(text);
  ParseText();
  UpdateLines();
}

void UIRichText::SetFont(Engine::Font* font) {
  m_Font = font;
  UpdateLines();
  MarkMaterial();
}

void UIRichText::SetFontSize(int32_t size) {
  m_FontSize = std::max(size, 1);
  UpdateLines();
}

void UIRichText::SetMaxChars(int32_t units) {
  m_MaxChars = std::max(units, 0);
  // The limit is applied while parsing, so the text is parsed again.
  SetText(m_Text);
}

void UIRichText::SetEnableRichText(bool isEnabled) {
  m_EnableRichText = isEnabled;
  SetText(m_Text);
}

void UIRichText::SetOutLineColor(Engine::Colour colour) {
  m_OutLineColor = colour;
  if (m_IsNeedOutLine) UpdateLines();
}

void UIRichText::ParseText() {
  // The text is cut before it is parsed, so the units of tags count toward the limit as well.
  UIRichTextParser::Parse(Engine::CutToUnits(m_Text, std::max(m_MaxChars, 0)), m_EnableRichText, m_parsed);
  // The parsed text ends with a line feed, which would give even an empty text a line and a
  // height.
  if (m_Text.empty()) m_parsed.text.clear();
  m_restlessLayouts = 0;
}

RichSettings UIRichText::Settings() const {
  const Engine::Rectangle& rect = Rect().Rect();
  return {.fontSize = std::max(m_FontSize, 1),
          .lineHeight = m_LineHeght,
          .lineSpacing = m_LineSpacing,
          .characterSpacing = m_OffCharX,
          .colour = m_TColor,
          .horizontal = m_HorizontalOverflow,
          .vertical = m_VerticalOverflow,
          .alignment = m_Alignment,
          .rect = rect,
          .wrapWidth = m_IsCustomWidthToNewLine ? m_CustomWidthToNewLine : rect.width,
          .measureEmoji = UIRichTextMgr::FetchRichImgResDetail};
}

void UIRichText::UpdateLines() {
  m_Lines.Clear();
  Engine::Font* font = m_Font;
  if (!font) return;
  // A glyph asked for during the layout can rebuild the texture and spoil coordinates already
  // taken, so the layout is repeated until the version stays the same. After the fifth attempt the
  // last result is used as it is.
  for (int32_t attempt = 0; attempt < kMostRichLayoutAttempts; ++attempt) {
    const int32_t version = font->TextureVersion();
    LayOutRichText(m_parsed, Settings(), *font, m_Lines);
    if (font->TextureVersion() == version) break;
  }
  // A rebuild noted up to here, also one from the loop above, gets no further layout.
  m_IsFontTextureDirty = false;
  MarkGeometry();
  MarkLayout();
}

// Compares textures, not fonts, so that two font objects with one texture count as the same. It
// does no more than set a flag, because the rebuild can come in the middle of this text's own
// layout.
void UIRichText::FontTextureRebuilt(Engine::Font* changedFont) {
  if (changedFont && m_Font && changedFont->GetTexture() == m_Font->GetTexture()) m_IsFontTextureDirty = true;
}

void UIRichText::FollowFontTexture() {
  const Engine::Font* font = m_Font;
  if (!font || m_restlessLayouts >= kMostRestlessRichLayouts) return;
  const int32_t version = font->TextureVersion();
  UpdateLines();
  // Counts the layouts in a row that rebuilt the texture again. After three the text stops
  // following, so that texts which push out each other's glyphs come to rest. ParseText sets the
  // count back to 0.
  m_restlessLayouts = font->TextureVersion() == version ? 0 : m_restlessLayouts + 1;
}

void UIRichText::BuildMesh(Engine::MeshBuilder& builder) {
  if (std::exchange(m_IsFontTextureDirty, false)) FollowFontTexture();  // it was hidden meanwhile
  // MainTexture returns this one, so that the mesh is drawn with the texture it was built for.
  m_meshTexture = m_Font ? m_Font->GetTexture() : nullptr;
  const Engine::Colour32 outline = m_OutLineColor;
  const float unitsPerPixel = 1 / Engine::Canvas::ScaleAt(GetNode());
  for (const LineData& line : Lines()) {
    for (const CharData& quad : line.charDatas) {
      const bool isGlyph = quad.cType == CharType::Normal;
      if (m_IsNeedOutLine && isGlyph) {
        // The outline's four copies go in before the glyph, so that it is drawn over them.
        for (const Engine::Vector2 shift : kRichOutlineShifts) AddRichQuad(builder, quad, shift, &outline);
      }
      AddRichQuad(builder, isGlyph ? quad : StrokeOf(quad, unitsPerPixel), {}, nullptr);
    }
  }
  ShowEmoji();
  m_IsPopulateMeshDone = true;
}

void UIRichText::UpdateAssetGo() {
  ShowEmoji();
  AdaptSize();
}

void UIRichText::ShowEmoji() {
  ClearAssetGoEx();
  // By index, since a layout above may react to a new child by resizing this text.
  for (size_t line = 0; line < Lines().size(); ++line) {
    for (size_t index = 0; line < Lines().size() && index < Lines()[line].assetDatas.size(); ++index) {
      // Copied, since creating the child may lay the text out anew and replace the line it came
      // from.
      const AssetData emoji = Lines()[line].assetDatas[index];
      m_richReses.push_back(UIRichTextMgr::CreateRichImgTrans(emoji, GetNode(), Lines()[line].z));
      // The canvas has clipped this frame's graphics already.
      if (auto* image = m_richReses.back()->GetNode().Get<Engine::RawImage>()) {
        image->SetClip(Clip(), IsClipped());
        image->SetClipSoftness(ClipSoftness());
      }
    }
  }
}

// It comes to rest, since a side is only adapted when the lines don't depend on it.
void UIRichText::AdaptSize() {
  if (!m_IsAutoAdaptiveWidthHeight || Engine::LayoutGroup::GivesSizeTo(GetNode())) return;
  const Engine::Vector2 size = Rect().Size();
  // With wrapping the width decides where lines break, so it stays as it is, and so does the
  // height when it decides which lines are dropped.
  const Engine::Vector2 wanted{m_HorizontalOverflow == Engine::HorizontalOverflow::Overflow ? PreferredWidth() : size.x,
                               m_VerticalOverflow == Engine::VerticalOverflow::Overflow ? PreferredHeight() : size.y};
  constexpr float kRoundingError = 0.001f;
  // A new size leads to another layout, so differences from rounding are ignored.
  if ((wanted - size).SquaredLength() > kRoundingError * kRoundingError) Rect().SetSize(wanted);
}

void UIRichText::ClearAssetGoEx() {
  for (UIRichTextRes* emoji : m_richReses) UIRichTextMgr::DestroyRichImgTrans(emoji);
  m_richReses.clear();
}

void UIRichText::ClearAssetGo() {
  for (Engine::Graphic* graphic : GetNode().GetAllBelow<Engine::Graphic>(true)) {
    const bool isImage = dynamic_cast<Engine::Image*>(graphic) || dynamic_cast<Engine::RawImage*>(graphic);
    // An image may have gone already with a node destroyed earlier in the loop, and the text's own
    // node has to stay.
    if (isImage && !graphic->IsDestroyed() && &graphic->GetNode() != &GetNode())
      Engine::DestroyNow(&graphic->GetNode());
  }
}

Engine::LayoutWish UIRichText::WishFor(Engine::Axis axis) {
  return {0, axis == Engine::Axis::Horizontal ? PreferredWidth() : PreferredHeight(), -1};
}

Engine::Texture* UIRichText::MainTexture() const {
  Engine::Texture* glyphs = m_meshTexture;
  if (!glyphs && m_Font) glyphs = m_Font->GetTexture();
  return glyphs ? glyphs : GetMaterial()->MainTexture();
}

void UIRichText::OnStart() {
  // The copy of a text has copies of its emoji, which nobody would take away.
  for (Engine::Node* child : GetNode().Children()) {
    UIRichTextRes* emoji = child->Get<UIRichTextRes>();
    if (emoji && std::count(m_richReses.begin(), m_richReses.end(), emoji) == 0) Engine::Destroy(child);
  }
  if (!m_Font) m_Font = Engine::Font::Default();
  Engine::Font::TextureRebuilt().Add(this, &UIRichText::FontTextureRebuilt);
  SetText(m_Text);
}

void UIRichText::OnFrame() {
  // Resizing goes first: a layout that it causes also clears the texture flag, which spares a
  // second one.
  if (std::exchange(m_IsPopulateMeshDone, false)) AdaptSize();
  if (std::exchange(m_IsFontTextureDirty, false)) FollowFontTexture();
}

void UIRichText::OnRectangleChanged() {
  UpdateLines();
  Graphic::OnRectangleChanged();
}

// A hidden text doesn't hear the end of its drag.
void UIRichText::OnDisabled() {
  m_IsDrag = false;
  Graphic::OnDisabled();
}

void UIRichText::OnDestroyed() {
  Engine::Font::TextureRebuilt().Remove(this, &UIRichText::FontTextureRebuilt);
  m_Lines.Clear();
  onLinkClick = nullptr;
}

void UIRichText::OnPointerClick(Engine::PointerEvent& event) {
  if (!onLinkClick || m_IsDrag) return;
  const std::optional<Engine::Vector2> point = Engine::ScreenToLocal(GetNode(), event.position, event.PressCamera());
  if (!point) return;
  for (const LineData& line : Lines()) {
    for (const LinkData& link : line.linkDatas) {
      // The first rectangle hit wins. The loops end with the call, as the handler may set a new
      // text and so replace the lines walked here.
      if (link.rect.Contains(*point)) return onLinkClick(*link.arg);
    }
  }
}

}  // namespace MavoGame
