#pragma once

#include <string_view>

#include "engine/canvas/Image.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/text/Text.h"
#include "ui/facade/tweens/Channels.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/pointer/MVUIButtonScale.h"

// Setting and tweening colours. A colour given as text is an HTML colour; one that cannot be read is transparent black,
// except that MVUINew::SetColor then changes nothing. A colour to start from is shown at once.

namespace UiFacade {

void PaintGraphic(Engine::Graphic& graphic, std::string_view colour);
void PaintWidget(Engine::KitWidget& widget, std::string_view colour);
void PaintSprite(Engine::SpriteRenderer& sprite, std::string_view colour);
void PaintParticles(Engine::ParticleSystem& particles, std::string_view colour);

Engine::TweenHandle BlendImage(Engine::Image& image, Engine::Colour from, Engine::Colour to, float duration,
                               Engine::Ease ease);
Engine::TweenHandle BlendPicture(Engine::KitPicture& picture, Engine::Colour from, Engine::Colour to, float duration,
                                 Engine::Ease ease);
Engine::TweenHandle BlendText(Engine::Text& text, std::string_view from, std::string_view to, float duration);
Engine::TweenHandle BlendLabel(Engine::KitLabel& label, std::string_view from, std::string_view to, float duration);
Engine::TweenHandle TintImage(Engine::Image& image, std::string_view to, float duration);
Engine::TweenHandle TintWidget(Engine::KitWidget& widget, std::string_view to, float duration);

void WhitenKitButtons(Engine::Node& node);  // hidden ones too

}  // namespace UiFacade

namespace MVUINew {

inline constexpr At<UiFacade::PaintGraphic> SetColor;
inline constexpr At<UiFacade::PaintSprite> SetSpriteColor;
inline constexpr At<UiFacade::PaintParticles> SetParticlesColor;
// Of the active systems below the node itself: the path counts for nothing.
void SetAllParticlesColor(std::string_view colour, Engine::Node* node, std::string_view path = {});

inline constexpr On<UiFacade::BlendImage> TweenColorGeneric;
inline constexpr On<UiFacade::TintImage> DOTextureColor;
inline constexpr At<UiFacade::BlendText> TweenLabelColor;
Engine::TweenHandle DOColor(Engine::SpriteRenderer* sprite, Engine::Colour colour, float duration);

inline constexpr On<&MVUIButtonScale::RestoreColor> ResetAllUIButtonColor;  // to what they were before the press

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::PaintWidget, "SetColor trans null", "SetColor widget null"> SetColor;
inline constexpr At<UiFacade::PaintSprite, "SetSpriteColor trans null", "SetSpriteColor SpriteRenderer null">
    SetSpriteColor;
inline constexpr At<UiFacade::PaintParticles, "SetParticlesColor trans null", "SetParticlesColor ParticleSystem null">
    SetParticlesColor;
void SetAllParticlesColor(std::string_view colour, Engine::Node* node, std::string_view path = {});

inline constexpr On<UiFacade::BlendPicture, "TweenProgressBarCover param is null", "TweenProgressBarCover sp is null">
    TweenColorGeneric;
// Of the active canvas images of the subtree.
UiFacade::TweenList TweenColorRecursion(Engine::Node* node, Engine::Colour from, Engine::Colour to, float duration,
                                        Engine::Ease ease);
inline constexpr On<UiFacade::TintWidget, "DOTextureColor trans is null", "DOTextureColor uiWidget is null">
    DOTextureColor;
inline constexpr At<UiFacade::BlendLabel, "TweenLabelColor trans null", "TweenLabelColor label null"> TweenLabelColor;
Engine::TweenHandle DOColor(Engine::SpriteRenderer* sprite, Engine::Colour colour, float duration);

inline constexpr On<UiFacade::WhitenKitButtons, "ResetAllUIButtonColor trans null"> ResetAllUIButtonColor;

}  // namespace MVUI
