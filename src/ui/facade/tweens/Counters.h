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
// change with each character. A speed of 0 or less shows all at once. However it ends, the whole text is there then;
// one that was written meanwhile stays instead.
void TypeText(Engine::Text& text, float charactersPerSecond);
void StopTextTweens(Engine::Text& text);

}  // namespace UiFacade

namespace MVUINew {

// Counts from one number to another within `duration` seconds. `onValue` is called with each value; without it the
// node's text shows them as whole numbers. The count ends when the text is hidden. Returns nil.
Engine::TweenHandle TweenNumber(Engine::Node* text, float from, float to, float duration, Engine::Ease ease,
                                Engine::Setter<float> onValue = {});
// Like TweenNumber for 64-bit integers, but without `onValue` nothing is shown. `onComplete` runs at the end, not when
// the text was hidden before. Returns nil.
Engine::TweenHandle TweenLongNumber(Engine::Node* text, int64_t from, int64_t to, float duration, Engine::Ease ease,
                                    Engine::Setter<int64_t> onValue = {}, UiFacade::Completion onComplete = {});
// Calls `onValue` in each frame with a number on its way from one to another within `duration` seconds, and
// `onComplete` at the end. It belongs to no node, so end it with Kill when you close what it acts on.
Engine::TweenHandle TweenTo(float from, float to, float duration, Engine::Ease ease, Engine::Setter<float> onValue = {},
                            UiFacade::Completion onComplete = {});
// Moves a progress bar from its present value to `end` within `duration` seconds.
inline constexpr At<UiFacade::FillBar> TweenProgressBar;

// Types the node's text from its beginning, so many characters a second. 0 shows all at once.
inline constexpr At<UiFacade::TypeText> DOText;
// Ends the typing of DOText and shows the whole text.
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
