/*
 * Plays a label animation as one routine: grow, run through the texts, shrink, then report and
 * destroy the component. Play first undoes what an earlier run left on the label, then starts
 * Animate, which saves the look before changing it. RestoreLook uses that saved look up, whether
 * at the end of a run or at the next Play. Interrupt cuts a run short when the component is
 * enabled, disabled or destroyed.
 */
#include "ui/legacy/text/MyFontAnimation.h"

#include <utility>

#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"

using Engine::Clock;
using Engine::Vector3;

void MyFontAnimation::Init(Engine::KitLabel* label, int32_t fromFont, int32_t toFont, float fontDuration,
                           std::vector<std::string> texts, float textDuration) {
  m_label = label;
  m_from_font = fromFont;
  m_to_font = toFont;
  m_font_duration = fontDuration;
  m_text_list = std::move(texts);
  m_text_duration = textDuration;
}

void MyFontAnimation::UnInit() {
  // Scale, ShowTextAt and RestoreLook check the label, so a run that loses it here goes on without
  // touching it.
  Init(nullptr, 16, 48, 1, {}, 1);
  animationOver = {};
}

void MyFontAnimation::Play() {
  // The exchange empties the member before the call, so the callback runs once and may itself set
  // a new one.
  if (!m_label) return std::exchange(animationOver, {})();
  // A second start must not take the enlarged label for the one to go back to.
  StopAllRoutines();
  RestoreLook();
  StartRoutine(Animate());
}

Engine::Routine MyFontAnimation::Animate() {
  const Engine::Node& node = m_label->GetNode();
  // Saved before the setters below, so that RestoreLook gets the values from before the run.
  m_savedLook = Look{m_label->Overflow(), m_label->Pivot(),  m_label->Width(),    m_label->Height(),
                     m_label->FontSize(), node.LocalScale(), node.LocalPosition()};
  m_label->SetOverflow(Engine::KitOverflow::ResizeFreely);
  m_label->SetPivot(Engine::KitPivot::Centre);
  m_label->SetFontSize(m_to_font);

  // A division of whole numbers: a label that grows begins at 0.
  const float small = m_to_font == 0 ? 0 : static_cast<float>(int64_t{m_from_font} / m_to_font);
  // From 16 to 48 the quotient is 0, so the scale goes from 0 to 1; from 48 to 16 it goes from 3
  // to 1.
  Scale(small, 1);
  co_await Engine::Seconds(m_font_duration);

  // Subtracted as doubles and narrowed afterwards, so that a large clock value costs no precision.
  const double start = Clock::AwakeTime();
  while (ShowTextAt(static_cast<float>(Clock::AwakeTime() - start))) co_await Engine::NextFrame();

  Scale(1, small);
  co_await Engine::Seconds(m_font_duration);

  RestoreLook();
  std::exchange(animationOver, {})();
  m_label = nullptr;  // keeps the restored scale through this component's end
  Engine::Destroy(this);
}

bool MyFontAnimation::ShowTextAt(float seconds) {
  if (!m_label || m_text_list.empty()) return false;
  // With 4 texts in 2 seconds, 1.2 seconds give position 2.4 and so the text at index 2; from 2
  // seconds on the last text stays.
  const float count = static_cast<float>(m_text_list.size()), position = seconds / m_text_duration * count;
  // A duration of 0 or less goes straight to the last text, and the quotient is then never used as
  // an index.
  const bool isRunning = m_text_duration > 0 && position < count;
  m_label->SetText(isRunning ? m_text_list[static_cast<size_t>(position)] : m_text_list.back());
  return isRunning;
}

void MyFontAnimation::Scale(float from, float to) {
  StopScaling();
  if (!m_label) return;
  m_label->GetNode().SetLocalScale(Vector3::One * from);
  m_scaling = Engine::Tweens::ScaleTo(&m_label->GetNode(), Vector3::One * to, m_font_duration);
}

void MyFontAnimation::StopScaling() {
  if (const auto tween = std::exchange(m_scaling, nullptr)) tween->Kill();
}

void MyFontAnimation::RestoreLook() {
  StopScaling();
  // Taking the look out makes a second call harmless: it finds nothing to put back.
  const std::optional<Look> look = std::exchange(m_savedLook, std::nullopt);
  if (!look || !m_label) return;
  m_label->SetOverflow(look->overflow);
  m_label->SetFontSize(look->fontSize);
  m_label->SetSize(look->width, look->height);
  m_label->SetPivot(look->pivot);
  m_label->GetNode().SetLocalScale(look->scale);
  m_label->GetNode().SetLocalPosition(look->position);
}

void MyFontAnimation::Interrupt() {
  StopScaling();
  StopAllRoutines();
  // A tween cut off halfway would leave the label at some size in between. The saved look stays,
  // so the next Play puts back the rest.
  if (m_label) m_label->GetNode().SetLocalScale(Vector3::One);
}
