/*
 * Drives three kinds of bar: a pair of sliders, a slider with step markers, and a row of segments
 * sized by chance. Each UpdateView looks up the nodes it needs, passes them to m_missing.Check and
 * returns early if a required one is absent. The pair of sliders keeps no values between calls.
 * The step bar keeps its thresholds and pooled markers, and the segments show what SetData stored
 * before.
 */
#include "ui/legacy/widgets/Bars.h"

#include <algorithm>
#include <cmath>

#include "base/runtime/Debuger.h"
#include "base/runtime/GameMistakes.h"
#include "core/text/Amounts.h"
#include "core/text/Parameters.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitNodes.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitSlider.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "ui/legacy/bars/ThresholdSteps.h"
#include "ui/legacy/widgets/MVTabGroup.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/older/RenderContainer.h"
#include "ui/widgets/text/SetText.h"

using Engine::KitSlider;
using Engine::Node;

namespace {

template <class Part>
Part* PartAt(Node& root, std::string_view path) {
  // Null stands for a missing node as well as for a node without the part, so callers need one
  // check.
  const Node* node = root.Find(path);
  return node ? node->Get<Part>() : nullptr;
}

float ReadChance(std::string_view text) {
  const std::optional<float> chance = Engine::ReadFloat(text);
  // Infinity and NaN are refused too, because segment widths are calculated from the result.
  if (!chance || !std::isfinite(*chance))
    throw Engine::FormatError(Engine::Format("The chance \"{0}\" is no number.", text));
  return *chance;
}

}  // namespace

// Reports a missing slider but still returns null, so the caller has to check.
KitSlider* MVProgress::FindSlider(std::string_view name) {
  auto* slider = PartAt<KitSlider>(GetNode(), name);
  m_missing.Check(slider, *this, "slider " + std::string(name));
  return slider;
}

void MVProgress::UpdateView(int32_t current, int32_t maximum, int32_t gain) {
  // Both are looked up before the test, so that a missing first slider does not hide a missing
  // second one.
  KitSlider *before = FindSlider("progress_before"), *after = FindSlider("progress_after");
  if (!before || !after) return;
  // As a double, the sum with the gain cannot overflow and the division keeps its fraction: 30 of
  // 100 with a gain of 20 gives 0.3 and 0.5.
  const double value = current;
  before->SetValue(static_cast<float>(value / maximum));
  after->SetValue(gain >= 1 ? static_cast<float>((value + gain) / maximum) : 0);
}

void MVProgressStepBar::UpdateView(int64_t current, std::optional<std::vector<int64_t>> thresholds) {
  auto* slider = GetNode().Get<KitSlider>();
  Node* root = GetNode().Find("step_root");
  // The order matters: the foreground is asked for once the slider is known to exist.
  if (!m_missing.Check(slider, *this, "KitSlider") || !m_missing.Check(slider->Foreground(), *this, "foreground") ||
      !m_missing.Check(GetNode().Find("step_root/step_item"), *this, "step_root/step_item")) {
    return;
  }
  // The pool's parent tells whether this bar was set up before: until Init it is not this root.
  const bool isFirst = m_item_pool.GetParent() != root;
  if (isFirst) m_item_pool.Init(root);
  if (thresholds) m_value_list = std::move(*thresholds);
  if (isFirst || thresholds) BuildSteps(*root, slider->Foreground()->Width());

  const auto step = Legacy::ThresholdStep::Find(m_value_list, current);
  const auto count = static_cast<float>(m_value_list.size());
  // Steps are equally long, however far apart their thresholds are. With three thresholds, index 1
  // and part 0.5 give 0.5 / 3 + 1 / 3 = 0.5. Without a step the slider is full.
  slider->SetValue(step ? std::clamp(step->part / count + static_cast<float>(step->index) / count, 0.0f, 1.0f) : 1);
}

void MVProgressStepBar::BuildSteps(Node& root, int32_t width) {
  // The present children go into the pool first, so the loop below can reuse them, and
  // SetOtherDeactive deals with those it did not take.
  UiRoot::ForEachChild(root, [&](Node& marker) { m_item_pool.AddItem(&marker); });
  const auto count = static_cast<int32_t>(m_value_list.size());
  for (int32_t i = 0; i < count; ++i) {
    Node* marker = m_item_pool.GetItem("step_item");
    if (!marker) break;
    // Counted from the bar's middle in whole numbers: a width of 200 with 3 steps puts the markers
    // at -34, 32 and 98.
    marker->SetLocalPosition({static_cast<float>(-width / 2 + width / count * (i + 1)), 0});
    Node *caption = marker->Find("label_desc"), *separator = marker->Find("split_sp");
    if (!m_missing.Check(caption, *this, "label_desc") || !m_missing.Check(separator, *this, "split_sp")) continue;
    Widgets::SetKitText(*caption, {"(" + LongValueToCommaString(m_value_list[i]) + ")"});
    // A separator stands between two steps, so the last marker shows none.
    i + 1 < count ? separator->SetLocalPosition({5, 0}) : separator->SetActive(false);
  }
  m_item_pool.SetOtherDeactive();
}

void MVPercent::SetData(int32_t count, std::optional<std::vector<Engine::Value>> chances, int32_t select_index) {
  // Read into a local list first, because ReadChance may throw halfway through. Without chances
  // the list becomes empty, which UpdateView reports as an error.
  std::vector<float> numbers;
  if (chances) {
    for (const Engine::Value& chance : *chances) numbers.push_back(ReadChance(chance.Text()));
  }
  m_chance_list = std::move(numbers);
  m_count = count;
  m_select_index = select_index;
}

void MVPercent::SetEditorData(int32_t count, std::string chances, int32_t select_index) {
  m_editor_count = count;
  m_editor_chance_list = std::move(chances);
  m_editor_select_index = select_index;
}

void MVPercent::UseEditorData() {
  std::vector<Engine::Value> chances;
  // "50,30,20" becomes three values, which SetData reads like those of any other caller. An empty
  // text gives an empty list.
  if (!m_editor_chance_list.empty()) {
    for (const std::string_view chance : Engine::Split(m_editor_chance_list, ",")) chances.emplace_back(chance);
  }
  SetData(m_editor_count, std::move(chances), m_editor_select_index);
}

void MVPercent::UpdateView() {
  if (m_chance_list.empty()) return Debuger::LogError("param error");
  // More chances than segments are accepted; the surplus ones get no segment.
  if (m_count > std::ssize(m_chance_list)) {
    return LogMistake(Engine::Format("MVPercent on \"{0}\" has {1} chances for {2} segments.", DisplayName(),
                                     m_chance_list.size(), m_count));
  }
  const auto* bar = GetNode().Get<RenderContainer>();
  // The segments are all found before the first one is changed, so a missing part does not leave a
  // half-updated row.
  const auto segments = m_missing.Check(bar, *this, "RenderContainer") ? FindSegments() : std::nullopt;
  if (!segments) return;

  const std::vector<int32_t> widths = SegmentWidths(bar->m_size.x);
  // Positions count from the bar's middle. On a bar of 400, widths of 240 and 160 start at edge
  // -200 and give centres at -80 and 120.
  float edge = -bar->m_size.x * 0.5f;
  for (int32_t i = 0; i < std::ssize(widths); ++i) {
    const auto half = static_cast<float>(widths[i] / 2);
    (*segments)[i]->SetLocalPosition({edge + half, 0});
    ShowSegment(*(*segments)[i], i, widths[i]);
    edge += 2 * half;
  }
}

std::optional<std::vector<Engine::Ref<Node>>> MVPercent::FindSegments() {
  std::vector<Engine::Ref<Node>> segments;
  for (int32_t i = 0; i < m_count; ++i) {
    const std::string path = "grid_root/" + AddParam(i) + "equip_quality_btn";
    Node* segment = GetNode().Find(path);
    // ShowSegment uses the label and the tab group without a check of its own, so both are
    // required here.
    if (!m_missing.Check(segment, *this, path) ||
        !m_missing.Check(PartAt<Engine::KitLabel>(*segment, "desc"), *this, "label " + path + "/desc") ||
        !m_missing.Check(segment->Get<MVTabGroup>(), *this, "MVTabGroup on " + path)) {
      return {};
    }
    segments.emplace_back(segment);
  }
  return segments;
}

std::vector<int32_t> MVPercent::SegmentWidths(float barWidth) const {
  // If no chance is above 0, the bar is divided equally.
  const bool hasChances = std::ranges::any_of(m_chance_list, [](float chance) { return chance > 0; });
  const double whole = barWidth;
  std::vector<int32_t> widths;
  for (int32_t i = 0; i < m_count; ++i) {
    // On a bar of 400 with chances 75 and 25, each segment has 400 * 0.6 / 2 = 120 as its equal
    // share. The chances add 120 and 40, which makes 240 and 160.
    widths.push_back(Engine::ToInteger(hasChances ? Engine::RoundHalfEven(Engine::RoundHalfEven(whole * 0.6 / m_count) +
                                                                          whole * 0.4 * m_chance_list[i] * 0.01)
                                                  : whole / m_count));
  }
  return widths;
}

void MVPercent::ShowSegment(Node& segment, int32_t index, int32_t width) const {
  constexpr int32_t kSelectionOverhang = 6;
  // The sprite and the selection frame are optional, unlike the label.
  if (auto* sprite = segment.Get<Engine::KitSprite>()) sprite->SetWidth(width);
  if (auto* frame = PartAt<Engine::KitSprite>(segment, MVTabGroup::kSelected))
    frame->SetWidth(width + kSelectionOverhang);
  auto* label = PartAt<Engine::KitLabel>(segment, "desc");
  label->SetText(Engine::ToText(m_chance_list[index]) + "%");
  label->SetWidth(width);
  const Engine::Ref<MVTabGroup> tabs = segment.Get<MVTabGroup>();
  Engine::SetBranchActive(segment, true);
  // Comes after the branch is switched on, so that the tab group's choice of state has the last
  // word.
  tabs->Active(index == m_select_index ? MVTabGroup::kSelected : MVTabGroup::kUnselected);
}
