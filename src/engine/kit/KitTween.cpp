/*
 * Moves a progress between 0 and 1 and turns it into a value on a node. Play sets the direction
 * and enables the component; Run then builds a motion that calls MoveTo, which bends the progress
 * through the curve and hands it to Show. The value tweens mix their two ends there and write the
 * result through SetCurrent. A change of duration or style goes through Run again, which picks up
 * at the stored progress.
 */
#include "engine/kit/KitTween.h"

#include <algorithm>
#include <utility>

#include "engine/kit/KitPanel.h"
#include "engine/kit/KitWidget.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"

namespace Engine {

KitTween::KitTween() : m_curve(std::make_shared<Curve>(std::vector<CurveKey>{{0, 0, 0, 1}, {1, 1, 1, 0}})) {}

void KitTween::SetDuration(float seconds) {
  m_duration = seconds;
  Run();
}
void KitTween::SetStyle(KitTweenStyle style) {
  m_style = style;
  Run();
}
void KitTween::SetCurve(std::shared_ptr<Curve> curve) {
  m_curve = std::move(curve);
}

void KitTween::Play(bool forward) {
  m_isForward = forward;
  if (m_part == (forward ? 1.0f : 0.0f)) MoveTo(forward ? 0 : 1);
  if (IsActiveAndEnabled()) {
    Run();
  } else {
    // Enabling leads to Run through OnEnabled, so a call of Run here as well would build the
    // motion twice.
    SetEnabled(true);
  }
}

void KitTween::Reset(bool atEnd) {
  MoveTo(atEnd ? 1 : 0);
  Run();
}

void KitTween::MoveTo(float part) {
  m_part = part;
  Show(m_curve ? m_curve->At(part) : part);
}

// Restarts from the current progress, with the current settings.
void KitTween::Run() {
  if (const TweenHandle old = std::exchange(m_motion, nullptr)) old->Kill();
  if (!IsActiveAndEnabled()) return;
  // The motion counts a full pass and is then wound forward by the part already covered. Backward
  // from 0.25 with 2 seconds, passed is 0.75, so it goes to 1.5 and has half a second left.
  const float begin = m_isForward ? 0 : 1, passed = m_isForward ? m_part : 1 - m_part;
  m_motion = Tweens::Count(begin, 1 - begin, std::max(m_duration, 0.0f), {this, &KitTween::MoveTo});
  m_motion->SetEase(Ease::Linear)->SetUnscaled()->SetTarget(this);
  // Without a positive duration even a looping style is played as a single pass.
  if (m_style != KitTweenStyle::Once && m_duration > 0) {
    const bool returns = m_style == KitTweenStyle::PingPong;
    m_motion->SetLoops(-1, returns ? Tween::LoopStyle::BackAndForth : Tween::LoopStyle::Restart);
  }
  m_motion->OnComplete({this, &KitTween::End});
  if (passed > 0) m_motion->GoTo(passed * m_duration);
}

// The handle is cleared first, so OnDisabled has nothing to kill. Listeners come last, so that one
// of them may call Play without being disabled again right after.
void KitTween::End() {
  m_motion = nullptr;
  SetEnabled(false);
  m_finished();
}

void KitTween::OnDisabled() {
  if (const TweenHandle motion = std::exchange(m_motion, nullptr)) motion->Kill();
}

// The kinds

namespace {

// A panel's alpha is multiplied into that of its widgets, so when there is one it is faded alone.
template <class Use>
void ForEachFaded(const Node& node, const Use& use) {
  if (auto* panel = node.Get<KitPanel>()) return use(*panel);
  if (auto* widget = node.Get<KitWidget>()) return use(*widget);
  ReusableList<KitWidget> widgets;
  node.GetAllBelow(*widgets, true);
  for (KitWidget* widget : widgets) use(*widget);
}

}  // namespace

float KitAlphaTween::Current() const {
  float alpha = 1;
  bool isFirst = true;
  // Several widgets may differ, and the first one speaks for all; with nothing to fade the answer
  // is 1.
  ForEachFaded(GetNode(), [&](const auto& faded) {
    if (std::exchange(isFirst, false)) alpha = faded.Alpha();
  });
  return alpha;
}
void KitAlphaTween::SetCurrent(const float& alpha) {
  ForEachFaded(GetNode(), [&](auto& faded) { faded.SetAlpha(alpha); });
}

Colour KitColourTween::Current() const {
  const auto* widget = GetNode().Get<KitWidget>();
  return widget ? widget->GetColour() : Colour::White;
}
void KitColourTween::SetCurrent(const Colour& colour) {
  if (auto* widget = GetNode().Get<KitWidget>()) widget->SetColour(colour);
}

Vector3 KitScaleTween::Current() const {
  return GetNode().LocalScale();
}
void KitScaleTween::SetCurrent(const Vector3& scale) {
  GetNode().SetLocalScale(scale);
}

Vector3 KitPositionTween::Current() const {
  return GetNode().LocalPosition();
}
void KitPositionTween::SetCurrent(const Vector3& position) {
  GetNode().SetLocalPosition(position);
}

// Disabled first, so that the setters' calls of Run start nothing. The current alpha must be taken
// before Reset, which writes the first value back to the node.
KitAlphaTween* BeginAlphaTween(Node& node, float seconds, float alpha) {
  auto* tween = node.GetOrAdd<KitAlphaTween>();
  tween->SetEnabled(false);
  tween->SetStyle(KitTweenStyle::Once);
  tween->SetDuration(seconds);
  tween->BeginFromCurrent();
  tween->to = alpha;
  tween->Reset();
  tween->PlayForward();
  return tween;
}

}  // namespace Engine
