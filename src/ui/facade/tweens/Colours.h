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

// Colours the node's picture or text. The colour is an HTML one such as "#FFCE23" or "#FFCE2380"; one that can't be
// read changes nothing.
inline constexpr At<UiFacade::PaintGraphic> SetColor;
// Colours a sprite in the scene by an HTML colour. One that can't be read makes the sprite invisible.
inline constexpr At<UiFacade::PaintSprite> SetSpriteColor;
// Colours the particles that the node's effect gives off from now on, by an HTML colour. One that can't be read makes
// them invisible.
inline constexpr At<UiFacade::PaintParticles> SetParticlesColor;
// SetParticlesColor for all active effects on and below the node. The path has no effect.
void SetAllParticlesColor(std::string_view colour, Engine::Node* node, std::string_view path = {});

// Shows the image in the colour `from` and blends it into `to` within `duration` seconds.
inline constexpr On<UiFacade::BlendImage> TweenColorGeneric;
// Blends the image from its present colour into an HTML colour within `duration` seconds.
inline constexpr On<UiFacade::TintImage> DOTextureColor;
// Shows the text in one HTML colour and blends it into another within `duration` seconds.
inline constexpr At<UiFacade::BlendText> TweenLabelColor;
// Blends a sprite in the scene from its present colour into another within `duration` seconds. Nil gives nil.
Engine::TweenHandle DOColor(Engine::SpriteRenderer* sprite, Engine::Colour colour, float duration);

// Gives the pictures of a button that darkens while it is pressed the colours back that they had before.
inline constexpr On<&MVUIButtonScale::RestoreColor> ResetAllUIButtonColor;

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
