/*
 * Starts the fades of subtrees in two ways: through the one canvas group of a node, or through a
 * panel or the single widgets of the older kit. The forms without a returned tween mark it with
 * one of two ids, and EndFades finds it again by target and id before the next one starts.
 * Handed-out tweens carry no id, so EndFades passes them over. The MVUI::TweenTransAlpha forms
 * also switch the subtree's buttons off at the call and tie their return to the end of a tween.
 */
#include "ui/facade/tweens/WindowFades.h"

#include <algorithm>

#include "engine/canvas/CanvasGroup.h"
#include "engine/kit/KitButton.h"
#include "engine/kit/KitTween.h"
#include "engine/kit/KitWidget.h"
#include "ui/widgets/windows/ViewBase.h"

using Engine::CanvasGroup;
using Engine::Ease;
using Engine::KitWidget;
using Engine::Node;
using Engine::TweenHandle;
using UiRoot::Scope;

namespace UiFacade {
namespace {

// The ids of the fades that nobody has a handle of, so that the next one can end them.
constexpr int64_t kFade = 0x66616465, kFadeBack = 0x6261636B;

// Adds the group where the node has none, so callers can rely on the reference.
CanvasGroup& GroupOf(Node& node) {
  return *node.GetOrAdd<CanvasGroup>();
}

// One that leads back to the target's own alpha leaves it with that.
void EndFades(Engine::Object& target) {
  // The flag decides where the alpha is left: a plain fade stops where it is, while a fade back is
  // first carried to its end value.
  Engine::Tweens::Kill(&target, false, kFade);
  Engine::Tweens::Kill(&target, true, kFadeBack);
}

// Switches the buttons off, and returns what switches them on again.
Engine::Callback<void()> SuspendButtons(const Node& node, Scope scope) {
  // The list is taken once, at the call, and shared by both switches. Buttons added during the
  // fade are left alone, and one that is gone by then is passed over.
  const auto switchAll = [buttons = Gather<Engine::KitButton>(node, scope)](bool enabled) {
    for (Engine::KitButton* button : buttons) {
      if (button) button->SetEnabled(enabled);
    }
  };
  switchAll(false);
  return [switchAll] { switchAll(true); };
}

}  // namespace

void SetGroupAlpha(Node& node, float alpha) {
  CanvasGroup& group = GroupOf(node);
  // This must come before the new value is set, since ending a fade back writes an alpha of its
  // own.
  EndFades(group);
  group.SetAlpha(alpha);
}

TweenHandle PlayKitFadeOnGroup(Node& node, Engine::KitAlphaTween* fade) {
  if (!fade) return nullptr;
  CanvasGroup& group = GroupOf(node);
  group.SetAlpha(fade->from);
  // Without an id this ends the tweens on the group whoever holds them. It has to precede
  // TweenOne, or the new fade would be ended too.
  Engine::Tweens::Kill(&group);
  // A template without a curve is played at an even pace.
  const Ease ease = fade->GetCurve() ? Ease(fade->GetCurve()) : Ease(Ease::Linear);
  return TweenOne(group, GroupAlpha(), fade->to, fade->Duration(), ease);
}

void StartGroupFade(Node& node, float duration, float end) {
  CanvasGroup& group = GroupOf(node);
  // The new fade begins where this leaves the group: a fade back to 0.8 that has got to 0.3 jumps
  // to 0.8 first.
  EndFades(group);
  TweenOne(group, GroupAlpha(), end, duration)->SetId(kFade);
}

void SetKitWidgetsAlpha(Node& node, float alpha) {
  UiRoot::ForEach<KitWidget>(node, Scope::All, [&](KitWidget& widget) { widget.SetAlpha(alpha); });
}

void StartKitWidgetFades(Node& node, float duration, float end) {
  // A hidden node's own widget is started here, apart from the walk over the active ones. The test
  // for activity keeps a visible node's widget from being started twice.
  if (!node.IsActiveInHierarchy() && node.Get<KitWidget>()) Engine::BeginAlphaTween(node, duration, end);
  UiRoot::ForEach<KitWidget>(node, Scope::Active,
                             [&](KitWidget& widget) { Engine::BeginAlphaTween(widget.GetNode(), duration, end); });
}

TweenHandle SlideClipping(Engine::KitPanel& panel, Engine::Vector2 from, Engine::Vector2 to, float duration) {
  using Engine::KitPanel;
  if (panel.Clipping() != Engine::KitClipping::Soft) return nullptr;
  // The tween runs from the panel's present offset, so `from` has to be in place before it is
  // made.
  panel.SetClipOffset(from);
  return TweenOne(panel, Channel<KitPanel, Engine::Vector2>{&KitPanel::ClipOffset, &KitPanel::SetClipOffset}, to,
                  duration);
}

}  // namespace UiFacade

TweenHandle MVUINew::TweenPanelAlpha(float end, float duration, Node* root, std::string_view path, Ease ease) {
  Node* node = GetTrans(root, path);
  return node ? TweenOne(UiFacade::GroupOf(*node), UiFacade::GroupAlpha(), end, duration, ease) : nullptr;
}

TweenHandle MVUINew::TweenTransAlpha(Node* node, float start, float end, float duration, Ease ease, bool) {
  // TweenPanelAlpha takes no start value: it goes on from the alpha set here. Fades without a
  // handle are ended by the same call.
  SetPanelAlpha(start, node);
  return TweenPanelAlpha(end, duration, node, {}, ease);
}

TweenHandle MVUINew::TweenTransAlpha(Node* node, float start, float end, float duration) {
  return TweenTransAlpha(node, start, end, duration, Ease::Linear, false);
}

UiFacade::TweenList MVUINew::TweenTransAlpha(Node* node, float end, float duration, int32_t ease) {
  // Without this check the list would hold a null tween instead of being empty.
  if (!GetTrans(node)) return {};
  return {TweenPanelAlpha(end, duration, node, {}, ease)};
}

void MVUINew::TweenTransAlpha(Node* node, float start, float duration) {
  if (!GetTrans(node)) return;
  CanvasGroup& group = UiFacade::GroupOf(*node);
  // If an earlier fade back to 0.8 is at 0.3, it is finished first, so 0.8 is read below as the
  // alpha to return to, and not 0.3. The id is set only after the call, because SetPanelAlpha
  // inside it ends whatever already bears one.
  UiFacade::EndFades(group);
  TweenTransAlpha(node, start, group.Alpha(), duration)->SetId(UiFacade::kFadeBack);
}

TweenHandle MVUINew::TweenViewFadeIn(ViewBase* view, float start, float end, float duration, Ease ease) {
  return view ? TweenTransAlpha(&view->GetNode(), start, end, duration, ease, false) : nullptr;
}

TweenHandle MVUI::TweenPanelAlpha(float end, float duration, Node* root, std::string_view path, Ease ease) {
  auto* panel = Locate<Engine::KitPanel>(root, path, "TweenPanelAlpha trans null", "TweenPanelAlpha panel null");
  return panel ? TweenOne(*panel, UiFacade::PanelAlpha(), end, duration, ease) : nullptr;
}

TweenHandle MVUI::TweenWidgetAlpha(float end, float duration, Node* root, std::string_view path, Ease ease) {
  auto* widget = Locate<KitWidget>(root, path, "Widget trans is null", "TweenWidgetAlpha widget null");
  return widget ? TweenOne(*widget, UiFacade::WidgetAlpha(), end, duration, ease) : nullptr;
}

TweenHandle MVUI::TweenTransAlpha(Node* node, float start, float end, float duration, Ease ease, bool withInactive) {
  if (!Require(node, "TweenTransAlpha trans null")) return nullptr;
  const Scope scope = withInactive ? Scope::All : Scope::Active;
  const auto widgets = UiFacade::Gather<KitWidget>(*node, scope);
  const TweenHandle tween = TweenTogether(widgets, UiFacade::WidgetAlpha(), start, end, duration, ease);
  // The buttons go off as the argument is evaluated, and the returned callback waits for the
  // tween's end. Both gathers use the same scope. With no widget to fade the buttons stay as they
  // are.
  if (!widgets.empty()) tween->OnEnd(UiFacade::SuspendButtons(*node, scope));
  SetAll(widgets, UiFacade::WidgetAlpha(), start);
  return tween;
}

TweenHandle MVUI::TweenTransAlpha(Node* node, float start, float end, float duration) {
  return TweenTransAlpha(node, start, end, duration, Ease::Linear, false);
}

UiFacade::TweenList MVUI::TweenTransAlpha(Node* node, float end, float duration, int32_t ease) {
  if (!Require(node, "TweenTransAlpha trans null")) return {};
  const auto widgets = UiFacade::Gather<KitWidget>(*node, Scope::Active);
  const UiFacade::TweenList tweens = TweenEach(widgets, UiFacade::WidgetAlpha(), end, duration, ease);
  // The first one outlives its widget: a tween whose target is destroyed would end without switching the buttons on.
  if (!tweens.empty()) tweens[0]->SetTarget({})->OnEnd(UiFacade::SuspendButtons(*node, Scope::Active));
  return tweens;
}

void MVUI::TweenTransAlpha(Node* node, float start, float duration) {
  if (!Require(node, "TweenTransAlpha trans null")) return;
  const auto widgets = UiFacade::Gather<KitWidget>(*node, Scope::Active);
  // A wait of the same length brings the buttons back, so this doesn't hang on any one widget's
  // tween.
  if (!widgets.empty()) Engine::Tweens::Wait(duration)->OnEnd(UiFacade::SuspendButtons(*node, Scope::Active));
  for (KitWidget* widget : widgets) {
    UiFacade::EndFades(*widget);
    // Read after EndFades, which may have restored it, and before `start` overwrites it.
    const float own = widget->Alpha();
    widget->SetAlpha(start);
    TweenOne(*widget, UiFacade::WidgetAlpha(), own, duration)->SetId(UiFacade::kFadeBack);
  }
}

TweenHandle MVUI::TweenViewFadeIn(ViewBase* view, float start, float end, float duration, Ease ease) {
  const Engine::Ref<Engine::KitPanel> panel =
      UiRoot::SubjectOf<UiRoot::SystemManner, Engine::KitPanel, UiRoot::Reach::FirstBelow>(
          view ? &view->GetNode() : nullptr, {}, "TweenViewFadeIn view null", "TweenViewFadeIn panel null: {name}");
  if (!panel) return nullptr;
  // The count is a share of the alpha found at the call: with 0.8, a share of 0.5 shows 0.4. It
  // must be read before the panel is set to 0 below. The panel may be gone while the count still
  // runs, hence the test.
  const auto show = [panel, full = panel->Alpha()](float share) {
    if (panel) panel->SetAlpha(std::clamp(share, 0.0f, 1.0f) * full);
  };
  panel->SetAlpha(0);
  return Engine::Tweens::Count(start, end, duration, show)->SetEase(ease)->SetTarget(view);
}
