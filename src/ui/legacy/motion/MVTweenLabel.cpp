/*
 * Runs a text sequence or a number count as one routine of the component and scales the node
 * beside it. Both stop whatever ran before and keep the new routine in the same handle, so either
 * one replaces the other. The scale change belongs to the node and can outlive the component.
 */
#include "ui/legacy/motion/MVTweenLabel.h"

#include <algorithm>

#include "engine/device/Clock.h"
#include "engine/kit/KitLabel.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/Numbers.h"

using Engine::Vector3;

namespace {

// In place of the node's pulse before it, which may be one of a component that has removed itself since.
void Scale(Engine::Node& node, float to, float seconds) {
  constexpr int64_t kPulse = 0x6C61626C;
  Engine::Tweens::Kill(&node, false, kPulse);
  Engine::Tweens::ScaleTo(&node, Vector3::One * to, seconds)->SetId(kPulse);
}

}  // namespace

MVTweenLabel* MVTweenLabel::Begin(Engine::Node& go, std::string text, float scale, float showTime) {
  MVTweenLabel* tween = go.GetOrAdd<MVTweenLabel>();
  tween->tweenParams = {{std::move(text), scale, showTime}};
  // On an inactive node the text waits in tweenParams until OnEnabled comes.
  if (go.IsActiveInHierarchy()) tween->OnEnabled();
  return tween;
}

void MVTweenLabel::OnEnabled() {
  EndShowTween();
  // A sequence that has ended inside the call may have begun the next one.
  const Engine::RoutineHandle sequence = StartRoutine(ShowSequence());
  if (sequence.IsRunning()) m_sequence = sequence;
}

void MVTweenLabel::Show(const std::string& text) {
  if (auto* canvasText = GetNode().Get<Engine::Text>()) {
    canvasText->SetText(text);
  } else if (auto* label = GetNode().Get<Engine::KitLabel>()) {
    label->SetText(text);
  }
}

Engine::Routine MVTweenLabel::ShowSequence() {
  GetNode().SetLocalScale(Vector3::One);
  // A copy, since tweenParams is public and may be replaced while the routine waits.
  const std::vector<TweenParam> steps = tweenParams;
  for (const TweenParam& step : steps) {
    Scale(GetNode(), step.scale, step.showTime);
    Show(step.text);
    co_await Engine::Seconds(step.showTime);
  }
  FinishShowTween();
}

void MVTweenLabel::TweenNum(Engine::Node* /*go*/, int32_t fromNum, int32_t toNum, float scale, float showTime) {
  EndShowTween();
  tweenParams.clear();
  m_scale = scale;
  m_first = fromNum;
  // Both ends count: 10 to 17 gives 8 numbers. A downward range gives 0, and no number is shown.
  // The 64 bits keep far ends from overflowing.
  m_count = std::max<int64_t>(0, int64_t{toNum} - fromNum + 1);
  // One that has ended inside the call has removed the component.
  const Engine::RoutineHandle count = StartRoutine(Count(showTime));
  if (count.IsRunning()) m_sequence = count;
}

Engine::Routine MVTweenLabel::Count(float showTime) {
  constexpr float kPulseSeconds = 0.25f;
  GetNode().SetLocalScale(Vector3::One);
  Scale(GetNode(), m_scale, kPulseSeconds);
  const double start = Engine::Clock::AwakeTime();
  // Without a positive time the loop is skipped, so nothing is divided by zero. With 8 numbers
  // from 10, half the time shows 10 + 4 = 14.
  for (double part = showTime > 0 ? 0 : 1; part < 1 && m_count > 0;
       part = (Engine::Clock::AwakeTime() - start) / showTime) {
    Show(Engine::ToText(m_first + Engine::ToInteger<int64_t>(part * static_cast<double>(m_count))));
    co_await Engine::EndOfFrame();
  }
  if (m_count > 0) Show(Engine::ToText(m_first + m_count - 1));
  Scale(GetNode(), 1, kPulseSeconds);
  // Has to come last, as no member may be touched afterwards.
  Engine::DestroyNow(this);
}
