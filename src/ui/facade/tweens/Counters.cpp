/*
 * Runs numbers over time and uses them to count on a label, fill a bar or type a text. Counts on a
 * label go through CountOnLabel, whose step checks the label, then writes the number or hands it
 * to the callback. The MVUINew counts that show something or call back also go through CountAlone,
 * which allows one such count per text, while the MVUI ones return their handle and leave earlier
 * counts running. Typing keeps its state in a TypedText that the tween's callbacks share. The
 * tweens on texts have the text as their target, so StopTextTweens ends counts and typing alike.
 */
#include "ui/facade/tweens/Counters.h"

#include <memory>

#include "engine/device/Guarded.h"
#include "engine/kit/KitLabel.h"
#include "engine/text/TextReveal.h"
#include "engine/values/Numbers.h"
#include "ui/widgets/text/MVUIImgText.h"
#include "ui/widgets/text/TextProcessing.h"

using Engine::Ease;
using Engine::Node;
using Engine::Setter;
using Engine::TweenHandle;

namespace UiFacade {
namespace {

// The two overloads let the count template turn either number type into an integer for display: a
// float of 12.7 is shown as 12, and a 64-bit integer passes unchanged.
int32_t WholeNumber(float value) {
  return Engine::ToInteger(value);
}

int64_t WholeNumber(int64_t value) {
  return value;
}

template <class Label, class Number>
TweenHandle CountOnLabel(Label* shown, Number from, Number to, float duration, Ease ease, Setter<Number> onValue,
                         Completion onComplete = {}) {
  if (!shown) return nullptr;
  const Engine::Ref<Label> label = shown;
  // The step must be able to kill its own tween, which doesn't exist until To has returned. So
  // both share this empty slot, which is filled right after. It holds a weak reference, because a
  // strong one would make the tween own itself through its step. The step must not run before the
  // slot is filled.
  const auto self = std::make_shared<std::weak_ptr<Engine::Tween>>();
  const auto step = [label, onValue, self](Number value) {
    // The kill doesn't ask for completion, so onComplete is not run for a count whose label is
    // hidden or gone.
    if (!label || !label->GetNode().IsActiveInHierarchy()) return self->lock()->Kill();
    if (onValue.IsEmpty()) return label->SetText(Engine::ToText(WholeNumber(value)));
    Engine::Guarded([&] { onValue(value); });
  };
  const TweenHandle tween = Engine::Tweens::To<Number>([from] { return from; }, step, to, duration);
  *self = tween;
  // With the label as target, Tweens::Kill on the text finds this count.
  return tween->SetTarget(label)->SetEase(ease)->OnComplete(std::move(onComplete));
}

// A count that scripts have no handle of. The one before it on the text jumps to its end first, or it would go on
// behind this one and show its number last.
template <class Number>
void CountAlone(Engine::Text* text, Number from, Number to, float duration, Ease ease, Setter<Number> onValue,
                Completion onComplete = {}) {
  // Restricts the kill below to counts, so that typing on the same text goes on.
  constexpr int64_t kCount = 0x636E74;
  if (!text) return;
  // Completing the earlier count runs its callbacks, and these may destroy the text. The reference
  // notices that, and CountOnLabel then returns null, which is why the handle is tested before it
  // gets its id.
  const Engine::Ref<Engine::Text> label = text;
  Engine::Tweens::Kill(text, true, kCount);
  const TweenHandle tween =
      CountOnLabel(label.Get(), from, to, duration, ease, std::move(onValue), std::move(onComplete));
  if (tween) tween->SetId(kCount);
}

// A text while it is typed.
struct TypedText {
  // Takes the text as it stands at construction, so an earlier typing must have ended by then.
  explicit TypedText(Engine::Text& label) : text(&label), whole(label.WrittenUnits()) {}

  void Begin() {
    // The size is fitted while the whole text is still there, and then the shrinking is switched
    // off. After Show(0) there would be nothing left to fit.
    auto* shrinking = dynamic_cast<MVUIImgText*>(text.Get());
    shrinks = shrinking && shrinking->AutoShrink;
    if (shrinks) {
      shrinking->UpdateAutoShrink();
      shrinking->AutoShrink = false;
    }
    // Show compares the label with this, so it must be set before the first call. Left empty, it
    // would make the full text look like one that a script wrote, and nothing would be typed.
    written = text->WrittenUnits();
    Show(0);
  }
  void Show(float part) {
    // The label may have replaced the blanks since, but any other text was written by a script.
    const std::u16string& now = text->WrittenUnits();
    if (now != written && now != Widgets::WithNonBreakingSpaces(written)) return;
    text->SetUnits(Engine::RevealText(whole, part));
    // Read back instead of remembering what was passed, as the label may store it differently. The
    // reference is tested again in case setting the text destroyed it.
    if (text) written = text->WrittenUnits();
  }
  void End() {
    // The whole text is put back before shrinking is switched on again, so no partial text is
    // fitted. Shrinking returns even if Show left a script's text in place.
    Show(1);
    if (auto* shrinking = shrinks ? dynamic_cast<MVUIImgText*>(text.Get()) : nullptr) shrinking->AutoShrink = true;
  }

  Engine::Ref<Engine::Text> text;
  std::u16string whole, written;
  bool shrinks = false;
};

Engine::KitLabel* RequireCountingLabel(Node* node) {
  return MVUI::Require<Engine::KitLabel>(node, "TweenNumber trans is null", "TweenNumber label is null");
}

}  // namespace

// The bar is driven through the value of its Slider base, starting from where it stands.
TweenHandle FillBar(MVUIProgressBar& bar, float end, float duration, Ease ease) {
  using Engine::Slider;
  return TweenOne(bar, Channel<Slider, float>{&Slider::Value, &Slider::SetValue}, end, duration, ease);
}

TweenHandle FillKitSlider(Engine::KitSlider& slider, float end, float duration, Ease ease) {
  using Engine::KitSlider;
  return TweenOne(slider, Channel<KitSlider, float>{&KitSlider::Value, &KitSlider::SetValue}, end, duration, ease);
}

void TypeText(Engine::Text& text, float charactersPerSecond) {
  // Ending an earlier typing puts its whole text back. Without this first, the new typing would
  // take the half-typed text for the whole.
  StopTextTweens(text);
  const auto typed = std::make_shared<TypedText>(text);
  // The negated comparison also catches NaN. Nothing has been changed yet, so the text simply
  // stays complete.
  if (typed->whole.empty() || !(charactersPerSecond > 0)) return;
  // The length counts UTF-16 units: 40 of them at 20 a second take 2 seconds.
  const float duration = static_cast<float>(typed->whole.size()) / charactersPerSecond;
  typed->Begin();
  // The tween runs over the share of the text that is shown, from 0 to 1, and the linear ease
  // keeps the typing speed even.
  Engine::Tweens::Count(0, 1, duration, [typed](float part) { typed->Show(part); })
      ->SetEase(Ease::Linear)
      ->SetTarget(&text)
      ->OnEnd([typed] { typed->End(); });
}

void StopTextTweens(Engine::Text& text) {
  Engine::Tweens::Kill(&text);
}

}  // namespace UiFacade

TweenHandle MVUINew::TweenNumber(Node* text, float from, float to, float duration, Ease ease, Setter<float> onValue) {
  UiFacade::CountAlone(Locate<Engine::Text>(text, {}), from, to, duration, ease, std::move(onValue));
  return nullptr;
}

TweenHandle MVUINew::TweenLongNumber(Node* text, int64_t from, int64_t to, float duration, Ease ease,
                                     Setter<int64_t> onValue, UiFacade::Completion onComplete) {
  auto* label = Locate<Engine::Text>(text, {});
  if (onValue.IsEmpty()) {  // it only lasts, and shows nothing that another count could disturb
    // The callback that does nothing is needed: with an empty one CountOnLabel would write the
    // numbers on the text.
    UiFacade::CountOnLabel<Engine::Text, int64_t>(
        label, from, to, duration, ease, [](int64_t) {}, std::move(onComplete));
  } else {
    UiFacade::CountAlone(label, from, to, duration, ease, std::move(onValue), std::move(onComplete));
  }
  return nullptr;
}

TweenHandle MVUINew::TweenTo(float from, float to, float duration, Ease ease, Setter<float> onValue,
                             UiFacade::Completion onComplete) {
  const auto step = [onValue](float value) { Engine::Guarded([&] { onValue(value); }); };
  return Engine::Tweens::Count(from, to, duration, step)->SetEase(ease)->OnComplete(std::move(onComplete));
}

// A missing label is reported by the lookup and then gives a null handle.
TweenHandle MVUI::TweenNumber(Node* label, float from, float to, float duration, Ease ease, Setter<float> onValue) {
  return UiFacade::CountOnLabel(UiFacade::RequireCountingLabel(label), from, to, duration, ease, std::move(onValue));
}

TweenHandle MVUI::TweenLongNumber(Node* label, int64_t from, int64_t to, float duration, Ease ease,
                                  Setter<int64_t> onValue, UiFacade::Completion onComplete) {
  return UiFacade::CountOnLabel(UiFacade::RequireCountingLabel(label), from, to, duration, ease, std::move(onValue),
                                std::move(onComplete));
}
