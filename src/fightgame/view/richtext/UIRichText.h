#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/canvas/Graphic.h"
#include "engine/canvas/LayoutSource.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/text/TextSettings.h"
#include "fightgame/view/richtext/RichLayout.h"

namespace MavoGame {

class UIRichTextRes;

// A text with colours, gradients, sizes, bars, links and emoji (RichTags.h). Each change of `text`, `fontSize` and
// their like lays it out at once (RichLayout.h), and the graphic's mesh is made of those lines. The emoji are child
// nodes from UIRichTextMgr, which are placed with the mesh. The adaptive size follows in the next frame.
class UIRichText final : public Engine::Graphic,
                         public Engine::LayoutSource,
                         public Engine::PointerClickHandler,
                         public Engine::PointerDownHandler,
                         public Engine::PointerUpHandler,
                         public Engine::BeginDragHandler,
                         public Engine::EndDragHandler {
 public:
  using DelegateUIRichTextEvent = Engine::Callback<void(std::string)>;

  const std::string& GetText() const { return m_Text; }
  void SetText(std::string text);
  void SetFont(Engine::Font* font);  // one without a font takes the default one at its start
  void SetFontSize(int32_t size);
  void SetMaxChars(int32_t units);
  void SetEnableRichText(bool isEnabled);  // off shows the markup as it is, which is safe for a player's words
  void SetOutLineColor(Engine::Colour colour);

  void ParseText();
  void UpdateLines();
  std::span<const LineData> Lines() const { return m_Lines.All(); }
  float PreferredWidth() const { return m_Lines.preferredSize.x; }
  float PreferredHeight() const { return m_Lines.preferredSize.y; }
  void FontTextureRebuilt(Engine::Font* changedFont);

  void UpdateAssetGo();
  void ClearAssetGoEx();  // hands the emoji back to the pool
  void ClearAssetGo();    // destroys all images below
  void PreLoadAsset() {}

  Engine::LayoutWish WishFor(Engine::Axis axis) override;
  Engine::Texture* MainTexture() const override;

  void OnStart() override;
  void OnFrame() override;
  void OnRectangleChanged() override;
  void OnDestroyed() override;
  void OnPointerClick(Engine::PointerEvent& event) override;
  void OnPointerDown(Engine::PointerEvent&) override {}
  void OnPointerUp(Engine::PointerEvent&) override {}
  void OnBeginDrag(Engine::PointerEvent&) override { m_IsDrag = true; }
  void OnEndDrag(Engine::PointerEvent&) override { m_IsDrag = false; }
  void OnDisabled() override;

  static void Describe(Engine::TypeInfo<UIRichText>& type);

  DelegateUIRichTextEvent onLinkClick;  // gets the link's argument

  // A change is seen after the next UpdateLines, which the properties without "m_" call themselves.
  float m_LineHeght = 40, m_LineSpacing = 0, m_OffCharX = 8;
  bool m_IsCustomWidthToNewLine = false;
  float m_CustomWidthToNewLine = 100;
  bool m_IsNeedOutLine = false;
  Engine::Colour m_TColor{0, 0, 0, 1};
  bool m_IsAutoAdaptiveWidthHeight = false;
  Engine::HorizontalOverflow m_HorizontalOverflow = Engine::HorizontalOverflow::Wrap;
  Engine::VerticalOverflow m_VerticalOverflow = Engine::VerticalOverflow::Overflow;
  Engine::TextAnchor m_Alignment = Engine::TextAnchor::UpperLeft;

 private:
  void BuildMesh(Engine::MeshBuilder& builder) override;
  RichSettings Settings() const;
  void FollowFontTexture();
  void ShowEmoji();
  void AdaptSize();

  std::string m_Text;
  Engine::Ref<Engine::Font> m_Font;
  int32_t m_FontSize = 28;
  int32_t m_MaxChars = 1000;  // UTF-16 units of the markup
  Engine::Colour m_OutLineColor{0, 0, 0, 1};
  bool m_EnableRichText = true;

  ParsedRichText m_parsed;
  RichLines m_Lines;
  Engine::Ref<Engine::Texture> m_meshTexture;  // where the mesh's glyphs lie, even if the font has replaced it since
  std::vector<Engine::Ref<UIRichTextRes>> m_richReses;
  bool m_IsFontTextureDirty = false, m_IsPopulateMeshDone = false, m_IsDrag = false;
  int32_t m_restlessLayouts = 0;  // in a row: caused by a rebuilt font texture, and rebuilding it again
};

}  // namespace MavoGame
