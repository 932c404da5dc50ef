#pragma once

#include <cstdint>
#include <string_view>

#include "engine/kit/KitPanel.h"
#include "ui/facade/tweens/Channels.h"
#include "ui/root/paths/Rows.h"

// Fades of a whole subtree. MVUINew fades the node's canvas group, and adds one where there is none. MVUI fades a panel
// of the older kit, or each of its widgets.

class ViewBase;
namespace Engine {
class KitAlphaTween;
}

namespace UiFacade {

void SetGroupAlpha(Engine::Node& node, float alpha);
Engine::TweenHandle PlayKitFadeOnGroup(Engine::Node& node, Engine::KitAlphaTween* fade);
void StartGroupFade(Engine::Node& node, float duration, float end);

void SetKitWidgetsAlpha(Engine::Node& node, float alpha);  // hidden ones too
void StartKitWidgetFades(Engine::Node& node, float duration, float end);
// Null unless the panel clips softly.
Engine::TweenHandle SlideClipping(Engine::KitPanel& panel, Engine::Vector2 from, Engine::Vector2 to, float duration);

}  // namespace UiFacade

namespace MVUINew {

// Sets how opaque the node is with all below it, from 0 to 1. It ends a fade of TweenAllWidgetAlpha; one that has given
// a tween goes on until you end that.
inline constexpr At<UiFacade::SetGroupAlpha> SetPanelAlpha;
// Sets how opaque the node is with all below it, from 0 to 1. It ends a fade of TweenAllWidgetAlpha; one that has given
// a tween goes on until you end that.
inline constexpr On<UiFacade::SetGroupAlpha> SetAllWidgetsAlpha;

// Fades the node with all below it from its present alpha to `end` (0 to 1) within `duration` seconds.
Engine::TweenHandle TweenPanelAlpha(float end, float duration, Engine::Node* root, std::string_view path = {},
                                    Engine::Ease ease = {});
// The same as TweenPanelAlpha.
inline constexpr auto TweenWidgetAlpha = TweenPanelAlpha;
// Fades the node with all below it to `end` (0 to 1) within `duration` seconds. Note the order: the duration comes
// first. It gives no tween, and ends the fade of its kind before it.
inline constexpr On<UiFacade::StartGroupFade> TweenAllWidgetAlpha;

// Fades the node with all below it from `start` to `end` (0 to 1). `withInactive` has no effect.
Engine::TweenHandle TweenTransAlpha(Engine::Node* node, float start, float end, float duration, Engine::Ease ease,
                                    bool withInactive);
// Fades the node with all below it from `start` to `end` (0 to 1), at an even pace. The duration must be a float: write
// 1.0, since a whole number here is the ease of the next form.
Engine::TweenHandle TweenTransAlpha(Engine::Node* node, float start, float end, float duration);
// Fades the node with all below it from its present alpha to `end`, by the ease of that number, and returns the tween
// in a list.
UiFacade::TweenList TweenTransAlpha(Engine::Node* node, float end, float duration, int32_t ease);
// Fades the node with all below it from `start` back to its present alpha.
void TweenTransAlpha(Engine::Node* node, float start, float duration);
// TweenTransAlpha for a window's ViewBase. Nil gives nil.
Engine::TweenHandle TweenViewFadeIn(ViewBase* view, float start, float end, float duration, Engine::Ease ease);

// Plays the alpha tween of a template on the node with all below it, with its values, duration and curve. It ends the
// node's running fades.
inline constexpr At<UiFacade::PlayKitFadeOnGroup, "ConvertPlayTweenAlpha: trans is null, path = {path}">
    ConvertPlayTweenAlpha;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::SetKitWidgetsAlpha, "SetWidgetsAlpha trans null"> SetWidgetsAlpha;
inline constexpr On<UiFacade::SetKitWidgetsAlpha, "SetAllWidgetsAlpha trans null"> SetAllWidgetsAlpha;

Engine::TweenHandle TweenPanelAlpha(float end, float duration, Engine::Node* root, std::string_view path = {},
                                    Engine::Ease ease = {});
Engine::TweenHandle TweenWidgetAlpha(float end, float duration, Engine::Node* root, std::string_view path = {},
                                     Engine::Ease ease = {});
inline constexpr On<UiFacade::StartKitWidgetFades, "TweenAllWidgetAlpha trans null"> TweenAllWidgetAlpha;
inline constexpr At<UiFacade::SlideClipping, "TweenPanelClipping trans null", "TweenPanelClipping panel null">
    TweenPanelClipping;

// The buttons of the subtree are switched off until the fade ends, however it ends. The last form fades each widget
// back to the alpha that it has now.
Engine::TweenHandle TweenTransAlpha(Engine::Node* node, float start, float end, float duration, Engine::Ease ease,
                                    bool withInactive);
Engine::TweenHandle TweenTransAlpha(Engine::Node* node, float start, float end, float duration);
UiFacade::TweenList TweenTransAlpha(Engine::Node* node, float end, float duration, int32_t ease);
void TweenTransAlpha(Engine::Node* node, float start, float duration);
// Of the view's first panel, as shares of the alpha that it has now.
Engine::TweenHandle TweenViewFadeIn(ViewBase* view, float start, float end, float duration, Engine::Ease ease);

}  // namespace MVUI
