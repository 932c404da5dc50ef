#pragma once

#include <cstdint>

#include "engine/kit/KitSlider.h"
#include "engine/text/Text.h"
#include "ui/facade/tweens/Channels.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/bars/MVUIProgressBar.h"

// Numbers that count, bars that fill and texts that are typed.
//
// TweenNumber and TweenLongNumber hand each value to `onValue`; without one they show it on the node's text, cut to a
// whole number. They stop, without completing, as soon as that text is hidden or gone.

namespace UiFacade {

using Completion = Engine::Callback<void()>;

Engine::TweenHandle FillBar(MVUIProgressBar& bar, float end, float duration, Engine::Ease ease);
Engine::TweenHandle FillKitSlider(Engine::KitSlider& slider, float end, float duration, Engine::Ease ease);

// Types what the text shows now, in place of its other tweens. It doesn't shrink while it is typed, or its size would
// change with each character. A speed of 0 or less shows all at once. However it ends, the whole text is there then; one
// that was written meanwhile stays instead.
void TypeText(Engine::Text& text, float charactersPerSecond);
void StopTextTweens(Engine::Text& text);

}  // namespace UiFacade

namespace MVUINew {

// These two hand no tween back, and the long one never writes the text.
Engine::TweenHandle TweenNumber(Engine::Node* text, float from, float to, float duration, Engine::Ease ease,
                                Engine::Setter<float> onValue = {});
Engine::TweenHandle TweenLongNumber(Engine::Node* text, int64_t from, int64_t to, float duration, Engine::Ease ease,
                                    Engine::Setter<int64_t> onValue = {}, UiFacade::Completion onComplete = {});
Engine::TweenHandle TweenTo(float from, float to, float duration, Engine::Ease ease, Engine::Setter<float> onValue = {},
                            UiFacade::Completion onComplete = {});
inline constexpr At<UiFacade::FillBar> TweenProgressBar;

inline constexpr At<UiFacade::TypeText> DOText;
inline constexpr At<UiFacade::StopTextTweens> KillDOText;

}  // namespace MVUINew

namespace MVUI {

Engine::TweenHandle TweenNumber(Engine::Node* label, float from, float to, float duration, Engine::Ease ease,
                                Engine::Setter<float> onValue = {});
Engine::TweenHandle TweenLongNumber(Engine::Node* label, int64_t from, int64_t to, float duration, Engine::Ease ease,
                                    Engine::Setter<int64_t> onValue = {}, UiFacade::Completion onComplete = {});
using MVUINew::TweenTo;
inline constexpr At<UiFacade::FillKitSlider, "TweenProgressBar trans null", "TweenProgressBar slider null">
    TweenProgressBar;

}  // namespace MVUI
