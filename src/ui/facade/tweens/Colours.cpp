/*
 * Sets and tweens the colours of canvas graphics, kit widgets, sprites and particles. The Paint
 * functions write a colour at once, the Blend functions show a start colour and tween away from
 * it, and the Tint functions and DOColor tween from whatever colour is there. Colours given as
 * text are turned into values first, so the tweens themselves work only on Colour values through a
 * channel that fits the target. The MVUI versions of SetAllParticlesColor and DOColor report a
 * null argument and then share the MVUINew code.
 */
#include "ui/facade/tweens/Colours.h"

#include "engine/kit/KitButton.h"
#include "engine/values/HtmlColour.h"
#include "ui/root/paths/Styles.h"

using Engine::Colour;
using Engine::Ease;
using Engine::Node;
using Engine::TweenHandle;
using UiRoot::ReadColour;
using UiRoot::Scope;

namespace UiFacade {
namespace {

// TweenOne takes an end but no start, so the start is written through the same channel before the
// tween is made. In the other order the target would keep its old colour until the tween's first
// step.
template <class C>
TweenHandle Blend(typename C::Target& target, const C& channel, Colour from, Colour to, float duration,
                  Ease ease = {}) {
  channel.set(target, from);
  return TweenOne(target, channel, to, duration, ease);
}

}  // namespace

// The reading is optional here, and an empty one skips the write. The other Paint functions write
// whatever ReadColour returns.
void PaintGraphic(Engine::Graphic& graphic, std::string_view colour) {
  if (const std::optional<Colour> read = Engine::ReadHtmlColour(colour)) graphic.SetColour(*read);
}

void PaintWidget(Engine::KitWidget& widget, std::string_view colour) {
  widget.SetColour(ReadColour(colour));
}

void PaintSprite(Engine::SpriteRenderer& sprite, std::string_view colour) {
  sprite.colour = ReadColour(colour);
}

void PaintParticles(Engine::ParticleSystem& particles, std::string_view colour) {
  particles.startColour = ReadColour(colour);
}

TweenHandle BlendImage(Engine::Image& image, Colour from, Colour to, float duration, Ease ease) {
  return Blend(image, GraphicColour(), from, to, duration, ease);
}

TweenHandle BlendPicture(Engine::KitPicture& picture, Colour from, Colour to, float duration, Ease ease) {
  return Blend(picture, WidgetColour(), from, to, duration, ease);
}

TweenHandle BlendText(Engine::Text& text, std::string_view from, std::string_view to, float duration) {
  return Blend(text, GraphicColour(), ReadColour(from), ReadColour(to), duration);
}

TweenHandle BlendLabel(Engine::KitLabel& label, std::string_view from, std::string_view to, float duration) {
  return Blend(label, WidgetColour(), ReadColour(from), ReadColour(to), duration);
}

TweenHandle TintImage(Engine::Image& image, std::string_view to, float duration) {
  return TweenOne(image, GraphicColour(), ReadColour(to), duration);
}

TweenHandle TintWidget(Engine::KitWidget& widget, std::string_view to, float duration) {
  return TweenOne(widget, WidgetColour(), ReadColour(to), duration);
}

void WhitenKitButtons(Node& node) {
  UiRoot::ForEach<Engine::KitButton>(node, Scope::All, [](const Engine::KitButton& button) {
    // The colour goes to the widget on the button's target, which can be another node than the
    // button's own. A target without a widget is passed over.
    if (auto* widget = MVUINew::Locate<Engine::KitWidget>(button.Target(), {})) widget->SetColour(Colour::White);
  });
}

}  // namespace UiFacade

void MVUINew::SetAllParticlesColor(std::string_view colour, Node* node, std::string_view) {
  // This has to come before the node is dereferenced for the search.
  if (!GetTrans(node)) return;
  SetAll(UiFacade::Gather<Engine::ParticleSystem>(*node, Scope::Active), UiFacade::ParticleColour(),
         ReadColour(colour));
}

void MVUI::SetAllParticlesColor(std::string_view colour, Node* node, std::string_view) {
  MVUINew::SetAllParticlesColor(colour, Require(node, "SetAllParticlesColor trans null"));
}

TweenHandle MVUINew::DOColor(Engine::SpriteRenderer* sprite, Colour colour, float duration) {
  return sprite ? TweenOne(*sprite, UiFacade::SpriteColour(), colour, duration) : nullptr;
}

TweenHandle MVUI::DOColor(Engine::SpriteRenderer* sprite, Colour colour, float duration) {
  // The report needs no return after it, as the call below gives a null handle for a null sprite.
  if (!sprite) ReportError("DOColor sp is null");
  return MVUINew::DOColor(sprite, colour, duration);
}

UiFacade::TweenList MVUI::TweenColorRecursion(Node* node, Colour from, Colour to, float duration, Ease ease) {
  if (!Require(node, "TweenProgressBarCover param is null")) return {};
  const auto images = UiFacade::Gather<Engine::Image>(*node, Scope::Active);
  // An empty list is reported but not treated as a failure: the two calls below then have nothing
  // to work on.
  if (images.empty()) ReportError("TweenProgressBarCover widget len is 0");
  // TweenEach takes only the end colour, so all images get the start colour first.
  SetAll(images, UiFacade::GraphicColour(), from);
  return TweenEach(images, UiFacade::GraphicColour(), to, duration, ease);
}
