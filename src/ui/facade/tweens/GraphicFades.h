#pragma once

#include <string_view>

#include "engine/canvas/Image.h"
#include "ui/facade/tweens/Channels.h"
#include "ui/root/paths/Rows.h"

// Fades of single graphics and widgets, by their own colours. The operations on raw images also make them white.
// A cross-fade leaves the colour alone and runs in real time.

namespace UiFacade {

void SetGraphicsAlpha(Engine::Node& node, float alpha);
void SetRawImagesAlpha(Engine::Node& node, float alpha);  // hidden ones too
// With the duration 0 it sets the colours and makes no tween.
TweenList FadeRawImages(Engine::Node& node, UiRoot::Scope scope, float alpha, float duration);
void CrossFadeRawImage(Engine::RawImage& image, float alpha, float duration);
void CrossFadeGraphics(Engine::Node& node, float alpha, float duration);
void CrossFadeImagesAndTexts(Engine::Node& node, float alpha, float duration);

// What marks a new chat message: graphics light up once, and kit widgets blink until they are stopped.
void PulseGraphics(Engine::Node& node, float duration);
void StopGraphicTweens(Engine::Node& node);
void BlinkKitWidgets(Engine::Node& node, float duration);
void StopKitBlinking(Engine::Node& node);

}  // namespace UiFacade

namespace MVUINew {

// Sets how opaque the active pictures and texts on and below the node are, from 0 (invisible) to 1. SetPanelAlpha does
// the same for the node as a whole and keeps what each has of its own.
inline constexpr At<UiFacade::SetGraphicsAlpha> SetWidgetsAlpha;
// Makes all raw images on and below the node white and so opaque, from 0 to 1, hidden ones too.
inline constexpr On<UiFacade::SetRawImagesAlpha> SetAllRawImageAlpha;
// Fades all raw images on and below the node, hidden ones too, from their present colour to white and this alpha.
// Returns a tween for each; with the duration 0 it sets them at once and returns none.
UiFacade::TweenList TweenAllRawImageAlpha(Engine::Node* node, float alpha, float duration);
// Fades the raw image's picture to `alpha` within `duration` seconds, on top of its own colour, also while the game's
// time stands still.
inline constexpr At<UiFacade::CrossFadeRawImage> CrossFadeRawImageAlpha;
// Fades all active pictures and texts on and below the node to `alpha` within `duration` seconds, on top of their own
// colours, also while the game's time stands still.
inline constexpr At<UiFacade::CrossFadeGraphics> CrossFadeUGUISliderAlpha;
// Lets the pictures and texts of a chat's new message light up once and return to how they were, `duration` seconds
// each way.
inline constexpr On<UiFacade::PulseGraphics> TweenBeginChatNewMessage;
// Stops all tweens of the active pictures and texts on and below the node where they are.
inline constexpr On<UiFacade::StopGraphicTweens> TweenEndChatNewMessage;

}  // namespace MVUINew

namespace MVUI {

inline constexpr On<UiFacade::SetRawImagesAlpha, "SetAllRawImageAlpha trans null"> SetAllRawImageAlpha;
UiFacade::TweenList TweenAllRawImageAlpha(Engine::Node* node, float alpha, float duration);  // shown ones
Engine::TweenHandle TweenUGUITextAlpha(float end, float duration, Engine::Node* root, std::string_view path = {},
                                       Engine::Ease ease = {});
inline constexpr At<UiFacade::CrossFadeRawImage, "trans null", "RawImage component null"> CrossFadeRawImageAlpha;
inline constexpr At<UiFacade::CrossFadeImagesAndTexts, "trans null"> CrossFadeUGUISliderAlpha;
inline constexpr On<UiFacade::BlinkKitWidgets, "TweenBeginChatNewMessage trans null"> TweenBeginChatNewMessage;
inline constexpr On<UiFacade::StopKitBlinking, "TweenEndChatNewMessage trans null"> TweenEndChatNewMessage;

}  // namespace MVUI
