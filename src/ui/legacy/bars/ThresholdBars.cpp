/*
 * Draws progress over a row of thresholds that are spaced evenly, however far apart their values
 * are. Both bars ask ThresholdStep::Find for the step that a value lies in, turn its index and
 * part into a share of the bar, and place one pooled mark for each threshold. MyProgress does it
 * all in one call and moves the thumb itself. MyOffsetProgress keeps the thresholds, so that
 * SetSliderValue can move the bar later without placing the marks again.
 */
#include "ui/legacy/bars/ThresholdBars.h"

#include <algorithm>

#include "assets/legacy/ResourceManager.h"
#include "base/runtime/Debuger.h"
#include "engine/content/Template.h"
#include "engine/device/Log.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitSlider.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "ui/legacy/bars/ThresholdSteps.h"
#include "ui/widgets/older/UiUtil.h"

using Engine::KitSlider;
using Engine::KitWidget;
using Engine::Node;
using Legacy::ThresholdStep;

namespace {

// The first threshold is 0, and the bar begins there.
float RateFromZero(const std::vector<int32_t>& thresholds, int32_t current) {
  const auto step = ThresholdStep::Find(thresholds, current);
  if (!step) return 1;
  if (step->index == 0) return 0;
  // With thresholds 0, 100 and 200, index 2 and part 0.5 give (0.5 + 1) / 2 = 0.75. A list of the
  // 0 alone has returned above, so the divisor is at least 1.
  return std::min((step->part + static_cast<float>(step->index - 1)) / static_cast<float>(thresholds.size() - 1), 1.0f);
}

}  // namespace

bool MyProgress::TakeParts(KitSlider& slider) {
  if (m_has_init) return true;
  auto* mark = dynamic_cast<Engine::Template*>(ResourceManager::Load(thumb_item_path));
  if (!m_missing.Check(mark, *this, thumb_item_path)) return false;
  m_progress_obj_list.Init(&GetNode(), *mark, 0, 0, 1);
  m_tran_thumb = slider.Thumb();
  // The slider lets go of its thumb, since InitProgress places it. The flag is set last, so a
  // failed load is tried again at the next call.
  slider.SetThumb(nullptr);
  m_has_init = true;
  return true;
}

void MyProgress::InitProgress(std::vector<int32_t>& thresholds, int32_t current) {
  auto* slider = GetNode().Get<KitSlider>();
  const KitWidget* foreground = slider ? slider->Foreground() : nullptr;
  if (!m_missing.Check(foreground, *this, "KitSlider with a foreground") || !TakeParts(*slider)) return;

  // This changes the caller's list: {100, 200} becomes {0, 100, 200}.
  thresholds.insert(thresholds.begin(), 0);
  UiUtil::SetLabel(GetNode().Find("exp_value"), Engine::ToText(current));

  const int32_t width = foreground->Width(), steps = static_cast<int32_t>(thresholds.size()) - 1;
  // Whole units only: a width of 100 over 3 steps puts the marks at 0, 33, 66 and 99 from the
  // left.
  const int32_t distance = steps > 0 ? width / steps : 0;
  const float left = foreground->GetNode().LocalPosition().x;
  m_progress_obj_list.ReturnAllItem();
  for (int32_t index = 0; index <= steps; ++index) {
    Node* mark = m_progress_obj_list.AddItem();
    mark->SetLocalPosition({left + static_cast<float>(distance * index), 0, 0});
    UiUtil::SetLabel(mark->Find("label"), Engine::ToText(thresholds[index]));
  }

  const float rate = RateFromZero(thresholds, current);
  if (m_tran_thumb) {
    m_tran_thumb->SetLocalPosition({left + rate * static_cast<float>(width), m_tran_thumb->LocalPosition().y, 0});
  }
  slider->SetValue(rate);
}

void MyOffsetProgress::InitProgress(const std::vector<int32_t>& thresholds, int64_t current) {
  if (!m_has_init) {
    m_slider = GetNode().Get<KitSlider>();
    m_progress_obj_list.Init(GetNode(), 0, 0, 1, false);
    m_has_init = true;
  }
  if (thresholds.empty()) return Engine::Log::Error("MyOffsetProgress Values error!");
  if (!HasParts()) return;

  m_values = thresholds;
  const auto* picture = dynamic_cast<const Engine::KitPicture*>(m_slider->Foreground());
  // The border as a share of the width: 10 of 200 is 0.05. RateOf uses it, so it must be set
  // before Show below.
  m_border_offset = picture && picture->Width() > 0 ? picture->Border().x / static_cast<float>(picture->Width()) : 0;
  PlaceMarks();
  // Any progress above 0 shows at least a hundredth of the bar.
  Show(std::max(RateOf(current), current > 0 ? 0.01f : 0));
}

void MyOffsetProgress::SetSliderValue(int32_t current) {
  if (!m_has_init) return Debuger::LogError("You must InitProgress before using!");
  if (HasParts()) Show(RateOf(current));
}

bool MyOffsetProgress::HasParts() {
  const KitWidget* background = m_slider && m_slider->Foreground() ? m_slider->Background() : nullptr;
  return m_missing.Check(background, *this, "KitSlider with a foreground and a background");
}

void MyOffsetProgress::PlaceMarks() {
  const KitWidget& foreground = *m_slider->Foreground();
  const float usable = (1 - 2 * offset) * static_cast<float>(foreground.Width());
  const float distance = usable / static_cast<float>(m_values.size());
  // With `offset` 0.1, a width of 200 and four values, 160 is usable and the marks are 40 apart.
  // Around x = 0 they stand at -40, 0, 40 and 80, or from -80 to 40 if the first value is 0.
  const float first = foreground.GetNode().LocalPosition().x - usable / 2 + (m_values.front() != 0 ? distance : 0);

  m_progress_obj_list.ReturnAllItem();
  for (size_t index = 0; index < m_values.size(); ++index) {
    Node* mark = m_progress_obj_list.AddItem();
    mark->SetLocalPosition({first + distance * static_cast<float>(index), 0, 0});
    UiUtil::SetLabel(mark->Find("label_desc"), Engine::Format("({0:N0})", m_values[index]));
    if (Node* separator = mark->Find("split_sp")) separator->SetActive(index + 1 < m_values.size());
  }
}

float MyOffsetProgress::RateOf(int64_t current) const {
  if (current < 1) return 0;
  const auto step = ThresholdStep::Find(m_values, current);
  if (!step) return 1;
  const bool isLast = step->index + 1 == std::ssize(m_values);
  const float rate = (step->part + static_cast<float>(step->index)) / static_cast<float>(m_values.size());
  // Index 1 of four with part 0.5 gives 1.5 / 4 = 0.375, less a border of 0.05 is 0.325. The last
  // step keeps its full rate, so that it can reach 1. Near the start the difference may be
  // negative, hence the clamp.
  return std::clamp(isLast ? rate : rate - m_border_offset, 0.0f, 1.0f);
}

void MyOffsetProgress::Show(float rate) {
  const KitWidget& background = *m_slider->Background();
  // The inset shrinks as the bar fills: with `offset` 0.1 and a width of 200 it is 20 at rate 0,
  // 15 at 0.25 and 0 at 1. It is added to the background's position, so repeated calls don't add
  // up.
  const float inset = (1 - rate) * (offset * static_cast<float>(background.Width()));
  m_slider->Foreground()->GetNode().SetLocalPosition(background.GetNode().LocalPosition() +
                                                     Engine::Vector3(inset, 0, 0));
  m_slider->SetValue(rate);
}
