// What templates store of widgets, and what scripts may do with them. Scripts use the setters, which tell whoever keeps
// something that depends on the widget.

#include "engine/kit/KitFont.h"
#include "engine/kit/KitHudText.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitPlayTween.h"
#include "engine/kit/KitRoot.h"
#include "engine/kit/KitTween.h"
#include "engine/kit/KitTypewriter.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {

// The fields are open to scripts here, without Hidden. finalRegion and viewSize have a getter
// alone, so they can be read but neither written nor stored.
void KitPanel::Describe(TypeInfo<KitPanel>& type) {
  type.Base<Component>()
      .Field<&KitPanel::m_alpha>("alpha")
      .Field<&KitPanel::m_depth>("depth")
      .Field<&KitPanel::m_sortingOrder>("sortingOrder")
      .Field<&KitPanel::m_sortingLayer>("sortingLayer")
      .Field<&KitPanel::m_clipping>("clipping")
      .Field<&KitPanel::m_clipOffset>("clipOffset")
      .Field<&KitPanel::m_clipSoftness>("clipSoftness")
      .Field<&KitPanel::m_baseRegion>("baseRegion")
      .Property<&KitPanel::FinalRegion>("finalRegion")
      .Property<&KitPanel::ViewSize>("viewSize");
  // OnePerNode speaks of the whole type and not of the method before it, unlike Hidden and
  // Defaults.
  type.Method<&KitPanel::SetRectangle>("SetRectangle")
      .Method<&KitPanel::Refresh>("Refresh")
      .Method<&KitPanel::RebuildDrawCalls>("RebuildDrawCalls")
      .OnePerNode();
}

// Colour is the one open field. The others are hidden, and scripts change them through the setters
// below, except for fitsCollider: no method is entered for it, so it is left to templates.
void KitWidget::Describe(TypeInfo<KitWidget>& type) {
  type.Base<Component>()
      .Field<&KitWidget::m_colour>("colour")
      .Field<&KitWidget::m_width>("width")
      .Hidden()
      .Field<&KitWidget::m_height>("height")
      .Hidden()
      .Field<&KitWidget::m_depth>("depth")
      .Hidden()
      .Field<&KitWidget::m_pivot>("pivot")
      .Hidden()
      .Field<&KitWidget::m_fitsCollider>("fitsCollider")
      .Hidden()
      .Field<&KitWidget::m_material>("material")
      .Hidden();
  // alpha is a property with a getter and a setter, so a script can assign it and SetAlpha still
  // runs. It is no field, and nothing is stored under its name. localSize lacks a setter and can't
  // be assigned; SetSize, SetWidth and SetHeight are there for that.
  type.Property<&KitWidget::Alpha, &KitWidget::SetAlpha>("alpha")
      .Property<&KitWidget::LocalSize>("localSize")
      .Method<&KitWidget::Width>("Width")
      .Method<&KitWidget::Height>("Height")
      .Method<&KitWidget::SetWidth>("SetWidth")
      .Method<&KitWidget::SetHeight>("SetHeight")
      .Method<&KitWidget::SetSize>("SetSize")
      .Method<&KitWidget::Depth>("Depth")
      .Method<&KitWidget::SetDepth>("SetDepth")
      .Method<&KitWidget::Pivot>("Pivot")
      .Method<&KitWidget::SetPivot>("SetPivot")
      .Method<&KitWidget::GetTexture>("GetTexture")
      .Method<&KitWidget::GetMaterial>("GetMaterial")
      .Method<&KitWidget::SetMaterial>("SetMaterial")
      // Bottom left, top left, top right, bottom right.
      .Extension<[](const KitWidget& widget) {
        // The lambda stands in for a method and takes the widget as its parameter. The vector is a
        // copy, so changing its points doesn't move the widget.
        const auto corners = widget.WorldCorners();
        return std::vector<Vector3>(corners.begin(), corners.end());
      }>("WorldCorners")
      .Method<&KitWidget::SetRectangle>("SetRectangle")
      .Method<&KitWidget::GetPanel>("GetPanel");
  // Called by name to make the widget pick up fields that were changed directly.
  type.Method<&KitWidget::OnEnabled>("OnEnabled").Hidden();
}

// drawType and fillAmount are hidden behind their setters. fillDirection and isFillInverted have
// none: after writing them directly, a script calls OnEnabled, which is entered with KitWidget, to
// make the picture pick them up. border can only be read here.
void KitPicture::Describe(TypeInfo<KitPicture>& type) {
  type.Base<KitWidget>()
      .Field<&KitPicture::m_drawType>("drawType")
      .Hidden()
      .Field<&KitPicture::m_fillAmount>("fillAmount")
      .Hidden()
      .Field<&KitPicture::m_fillDirection>("fillDirection")
      .Field<&KitPicture::m_isFillInverted>("isFillInverted")
      .Property<&KitPicture::Border>("border")
      .Method<&KitPicture::DrawType>("DrawType")
      .Method<&KitPicture::SetDrawType>("SetDrawType")
      .Method<&KitPicture::FillAmount>("FillAmount")
      .Method<&KitPicture::SetFillAmount>("SetFillAmount")
      .Method<&KitPicture::TakeNativeSize>("TakeNativeSize");
}

// Both hidden fields have a getter and a setter, so scripts can still read and change them.
void KitSprite::Describe(TypeInfo<KitSprite>& type) {
  type.Base<KitPicture>()
      .Field<&KitSprite::m_atlas>("atlas")
      .Hidden()
      .Field<&KitSprite::m_spriteName>("spriteName")
      .Hidden()
      .Method<&KitSprite::Atlas>("Atlas")
      .Method<&KitSprite::SetAtlas>("SetAtlas")
      .Method<&KitSprite::SpriteName>("SpriteName")
      .Method<&KitSprite::SetSpriteName>("SetSpriteName");
}

// The texture has no getter here because GetTexture comes with KitWidget, two bases up. The stored
// border is called ownBorder, which keeps it apart from the readable border that KitPicture
// enters. The two names must stay different, as a texture has both.
void KitTexture::Describe(TypeInfo<KitTexture>& type) {
  type.Base<KitPicture>()
      .Field<&KitTexture::m_texture>("texture")
      .Hidden()
      .Field<&KitTexture::m_shader>("shader")
      .Hidden()
      .Field<&KitTexture::m_border>("ownBorder")
      .Hidden()
      .Method<&KitTexture::SetTexture>("SetTexture")
      .Method<&KitTexture::GetShader>("GetShader")
      .Method<&KitTexture::SetShader>("SetShader")
      .Method<&KitTexture::SetBorder>("SetBorder");
}

// These fields are hidden, as a change has to go through a setter. No method is entered for
// usesEmoji and spacing, so those two are left to templates. The style, the markup flag and the
// overflow can be set by scripts but not read.
void KitLabel::Describe(TypeInfo<KitLabel>& type) {
  type.Base<KitWidget>()
      .Field<&KitLabel::m_text>("text")
      .Hidden()
      .Field<&KitLabel::m_font>("font")
      .Hidden()
      .Field<&KitLabel::m_fontSize>("fontSize")
      .Hidden()
      .Field<&KitLabel::m_style>("style")
      .Hidden()
      .Field<&KitLabel::m_hasMarkup>("hasMarkup")
      .Hidden()
      .Field<&KitLabel::m_usesEmoji>("usesEmoji")
      .Hidden()
      .Field<&KitLabel::m_spacing>("spacing")
      .Hidden()
      .Field<&KitLabel::m_overflow>("overflow")
      .Hidden();
  // The three effect fields are open and have no setter, so a direct change needs OnEnabled
  // afterwards, as with the fill direction of a picture.
  type.Field<&KitLabel::m_effect>("effect")
      .Field<&KitLabel::m_effectColour>("effectColour")
      .Field<&KitLabel::m_effectDistance>("effectDistance")
      .Method<&KitLabel::Text>("Text")
      .Method<&KitLabel::SetText>("SetText")
      .Method<&KitLabel::ProcessedText>("ProcessedText")
      .Method<&KitLabel::TrueTypeFont>("TrueTypeFont")
      .Method<&KitLabel::SetTrueTypeFont>("SetTrueTypeFont")
      .Method<&KitLabel::FontSize>("FontSize")
      .Method<&KitLabel::SetFontSize>("SetFontSize")
      .Method<&KitLabel::SetStyle>("SetStyle")
      .Method<&KitLabel::SetHasMarkup>("SetHasMarkup")
      .Method<&KitLabel::SetOverflow>("SetOverflow")
      .Method<&KitLabel::PrintedSize>("PrintedSize");
}

// Unlike the other types here this one has no base. It enters a constructor without arguments
// instead, so that a symbol can be made by itself and its two fields filled in afterwards.
void KitSymbol::Describe(TypeInfo<KitSymbol>& type) {
  type.Field<&KitSymbol::sequence>("sequence").Field<&KitSymbol::spriteName>("spriteName").Constructor<>();
}
// Both properties have a getter alone, so this adds nothing to Font that could be written.
void KitFont::Describe(TypeInfo<KitFont>& type) {
  type.Base<Font>().Property<&KitFont::IsDynamic>("isDynamic").Property<&KitFont::DynamicFont>("dynamicFont");
}

// The duration and the style go through setters, while the curve is written directly. Defaults
// belongs to Reset, the method just before it, and gives the argument that a caller leaves out; a
// method put between them would take it over. The two ends are missing here because the derived
// tweens declare them.
void KitTween::Describe(TypeInfo<KitTween>& type) {
  type.Base<Component>()
      .Field<&KitTween::m_duration>("duration")
      .Hidden()
      .Field<&KitTween::m_style>("style")
      .Hidden()
      .Field<&KitTween::m_curve>("curve")
      .Method<&KitTween::SetDuration>("SetDuration")
      .Method<&KitTween::SetStyle>("SetStyle")
      .Method<&KitTween::PlayForward>("PlayForward")
      .Method<&KitTween::PlayBackward>("PlayBackward")
      .Method<&KitTween::Reset>("Reset")
      .Defaults(false)
      .Method<&KitTween::Finished>("Finished");
}

namespace {

// Enters what the derived tweens have in common. Kind must derive from KitTween and have members
// from and to that are accessible from outside the class, as this function is no member of it.
// Their type may differ from one tween to the next.
template <class Kind>
void DescribeEnds(TypeInfo<Kind>& type) {
  // The type depends on Kind, so each call needs the word template; without it the compiler would
  // read the angle bracket as a comparison.
  type.template Base<KitTween>().template Field<&Kind::from>("from").template Field<&Kind::to>("to").OnePerNode();
}

}  // namespace

// This tween and the three after it add just their ends. Duration, style, curve and the play
// methods come from KitTween, so an entry for every tween belongs there.
void KitAlphaTween::Describe(TypeInfo<KitAlphaTween>& type) {
  DescribeEnds(type);
}
void KitColourTween::Describe(TypeInfo<KitColourTween>& type) {
  DescribeEnds(type);
}
void KitScaleTween::Describe(TypeInfo<KitScaleTween>& type) {
  DescribeEnds(type);
}
void KitPositionTween::Describe(TypeInfo<KitPositionTween>& type) {
  DescribeEnds(type);
}

// Both fields are open and have no setter. Finished is entered as a method, as in KitTween and
// KitTypewriter, whereas the controls enter their listeners as State.
void KitPlayTween::Describe(TypeInfo<KitPlayTween>& type) {
  type.Base<Component>()
      .Field<&KitPlayTween::m_target>("target")
      .Field<&KitPlayTween::m_includesBelow>("includesBelow")
      .Method<&KitPlayTween::Play>("Play")
      .Method<&KitPlayTween::Finished>("Finished");
}

// The speed is the one field; scripts steer the rest with Reset and Finish.
void KitTypewriter::Describe(TypeInfo<KitTypewriter>& type) {
  type.Base<Component>()
      .Field<&KitTypewriter::m_charactersPerSecond>("charactersPerSecond")
      .Method<&KitTypewriter::Reset>("Reset")
      .Method<&KitTypewriter::Finish>("Finish")
      .Method<&KitTypewriter::Finished>("Finished");
}

// The effect is hidden because SetEffect changes it. The fields after it have no setter and are
// written directly.
void KitHudText::Describe(TypeInfo<KitHudText>& type) {
  type.Base<Component>().Field<&KitHudText::m_effect>("effect").Hidden();
  DescribeFields<&KitHudText::font, &KitHudText::fontSize, &KitHudText::fontStyle, &KitHudText::effectColour,
                 &KitHudText::offsetCurve, &KitHudText::alphaCurve, &KitHudText::scaleCurve>(type);
  // The default belongs to Add, not to SetEffect: a caller that leaves out the last argument of
  // Add passes 0.
  type.Method<&KitHudText::SetEffect>("SetEffect").Method<&KitHudText::Add>("Add").Defaults(0.0f);
}

// The two manual sizes are stored and open to scripts. activeHeight has a getter alone and can't
// be assigned.
void KitRoot::Describe(TypeInfo<KitRoot>& type) {
  type.Base<Component>()
      .Field<&KitRoot::m_manualWidth>("manualWidth")
      .Field<&KitRoot::m_manualHeight>("manualHeight")
      .Property<&KitRoot::ActiveHeight>("activeHeight")
      .Method<&KitRoot::ResetSize>("ResetSize")
      .Method<&KitRoot::UpdateScale>("UpdateScale")
      .OnePerNode();
}

}  // namespace Engine
