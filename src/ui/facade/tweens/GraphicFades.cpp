/*
 * Fades the graphics and kit widgets of a subtree. Most functions gather the components and then
 * set or tween the alpha of their colours, while the cross-fades call FadeAlpha on each graphic
 * and make no tween here. A pulse carries an id so that a new one can complete the old one first.
 * Kit widgets blink by a tween component on their own node, which StopKitBlinking finds again by
 * its type.
 */
#include "ui/facade/tweens/GraphicFades.h"

#include <ranges>

#include "engine/kit/KitTween.h"
#include "engine/kit/KitWidget.h"
#include "engine/text/Text.h"

using Engine::Graphic;
using Engine::Node;
using UiRoot::ForEach;
using UiRoot::Scope;

namespace UiFacade {
namespace {

// Kind must derive from Graphic, since the callback takes each find as one.
template <class Kind>
void CrossFadeAll(const Node& node, float alpha, float duration) {
  ForEach<Kind>(node, Scope::Active, [&](Graphic& graphic) { graphic.FadeAlpha(alpha, duration); });
}

}  // namespace

void SetGraphicsAlpha(Node& node, float alpha) {
  SetAll(Gather<Graphic>(node, Scope::Active), AlphaOf(GraphicColour()), alpha);
}

void SetRawImagesAlpha(Node& node, float alpha) {
  // With the duration 0 no tweens are made, so the returned list is empty and can be dropped.
  FadeRawImages(node, Scope::All, alpha, 0);
}

TweenList FadeRawImages(Node& node, Scope scope, float alpha, float duration) {
  const auto images = Gather<Engine::RawImage>(node, scope);
  const Engine::Colour white = {1, 1, 1, alpha};
  if (duration != 0) return TweenEach(images, GraphicColour(), white, duration);
  SetAll(images, GraphicColour(), white);
  return {};
}

void CrossFadeRawImage(Engine::RawImage& image, float alpha, float duration) {
  image.FadeAlpha(alpha, duration);
}

void CrossFadeGraphics(Node& node, float alpha, float duration) {
  CrossFadeAll<Graphic>(node, alpha, duration);
}

// Goes kind by kind, so graphics of other kinds keep their alpha, unlike in CrossFadeGraphics.
void CrossFadeImagesAndTexts(Node& node, float alpha, float duration) {
  CrossFadeAll<Engine::RawImage>(node, alpha, duration);
  CrossFadeAll<Engine::Image>(node, alpha, duration);
  CrossFadeAll<Engine::Text>(node, alpha, duration);
}

void PulseGraphics(Node& node, float duration) {
  constexpr int64_t kPulse = 0x70756C73;
  const auto graphics = Gather<Graphic>(node, Scope::Active);
  // A pulse under way ends where it began, so that this one comes back to there, too.
  for (Graphic* graphic : graphics) Engine::Tweens::Kill(graphic, true, kPulse);
  // Two loops back and forth make one flash: a graphic at 0.4 goes to 1 and returns to 0.4, taking
  // twice the duration. One that is already at 1 shows no change.
  for (const auto& tween : TweenEach(graphics, AlphaOf(GraphicColour()), 1, duration)) {
    tween->SetLoops(2, Engine::Tween::LoopStyle::BackAndForth)->SetId(kPulse);
  }
}

void StopGraphicTweens(Node& node) {
  // No id is given, so other tweens that target these graphics end as well, not just pulses.
  ForEach<Graphic>(node, Scope::Active, [](Graphic& graphic) { Engine::Tweens::Kill(&graphic); });
}

void BlinkKitWidgets(Node& node, float duration) {
  const auto widgets = Gather<Engine::KitWidget>(node, Scope::Active);
  for (const Engine::KitWidget* widget : widgets | std::views::reverse) {
    Engine::KitAlphaTween* blink = widget ? Engine::BeginAlphaTween(widget->GetNode(), duration, 1) : nullptr;
    if (!blink) continue;
    // Makes the blink start from invisible, whatever alpha the widget had.
    blink->from = 0;
    blink->SetStyle(Engine::KitTweenStyle::PingPong);
    blink->PlayForward();
  }
}

void StopKitBlinking(Node& node) {
  ForEach<Engine::KitAlphaTween>(node, Scope::Active, [](Engine::KitAlphaTween& blink) {
    // The blink can stop at any alpha, so the widget is made opaque; an alpha it had before is not
    // restored. This applies to all active alpha tweens of the subtree, including those that
    // BlinkKitWidgets did not start.
    if (auto* widget = blink.GetNode().Get<Engine::KitWidget>()) widget->SetAlpha(1);
    blink.SetEnabled(false);
  });
}

}  // namespace UiFacade

UiFacade::TweenList MVUINew::TweenAllRawImageAlpha(Node* node, float alpha, float duration) {
  return GetTrans(node) ? UiFacade::FadeRawImages(*node, Scope::All, alpha, duration) : UiFacade::TweenList();
}

UiFacade::TweenList MVUI::TweenAllRawImageAlpha(Node* node, float alpha, float duration) {
  if (!Require(node, "TweenAllRawImageAlpha trans null")) return {};
  // Hidden images are left out here, while the MVUINew version includes them.
  return UiFacade::FadeRawImages(*node, Scope::Active, alpha, duration);
}

Engine::TweenHandle MVUI::TweenUGUITextAlpha(float end, float duration, Node* root, std::string_view path,
                                             Engine::Ease ease) {
  auto* text = Locate<Engine::Text>(root, path, "UGUIText trans is null");
  return text ? TweenOne(*text, AlphaOf(UiFacade::GraphicColour()), end, duration, ease) : nullptr;
}
