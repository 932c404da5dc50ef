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

inline constexpr At<UiFacade::SetGraphicsAlpha> SetWidgetsAlpha;
inline constexpr On<UiFacade::SetRawImagesAlpha> SetAllRawImageAlpha;
UiFacade::TweenList TweenAllRawImageAlpha(Engine::Node* node, float alpha, float duration);  // hidden ones too
inline constexpr At<UiFacade::CrossFadeRawImage> CrossFadeRawImageAlpha;
inline constexpr At<UiFacade::CrossFadeGraphics> CrossFadeUGUISliderAlpha;
inline constexpr On<UiFacade::PulseGraphics> TweenBeginChatNewMessage;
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
