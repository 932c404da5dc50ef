#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/older/MVItemPool.h"

namespace Engine {
class KitSlider;
}

// Two sliders, the children "progress_before" and "progress_after": a value, and behind it the value after a gain.
class MVProgress final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVProgress>& type);

  // Shows `current` of `maximum`, and behind it `current` + `gain`.
  void UpdateView(int32_t current, int32_t maximum, int32_t gain);

 private:
  Engine::KitSlider* FindSlider(std::string_view name);

  Widgets::MissingPart m_missing;
};

// Beside a slider: divides it into one step of equal length for each threshold, with a marker at each step's end. The
// markers are copies of "step_root/step_item", which has the children "label_desc" and "split_sp".
class MVProgressStepBar final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVProgressStepBar>& type);

  std::vector<int64_t> m_value_list{1, 2, 3};  // ascending

  // The markers are built at the first call, and again when thresholds are given.
  void UpdateView(int64_t current, std::optional<std::vector<int64_t>> thresholds);

 private:
  void BuildSteps(Engine::Node& root, int32_t width);

  MVItemPool m_item_pool;
  Widgets::MissingPart m_missing;
};

// A row of segments, "grid_root/[0]equip_quality_btn" and so on, whose widths follow their chances; one of them is
// selected. Each has an equal share of 60% of the bar, and of the other 40% its chance.
class MVPercent final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVPercent>& type);

  // The selected segment, from 0. SetData sets it.
  int32_t m_select_index = 0;
  // The number of segments. SetData sets it.
  int32_t m_count = 0;
  std::vector<float> m_chance_list;  // percentages
  // What an editor shows in a preview of the bar.
  int32_t m_editor_count = 0, m_editor_select_index = 0;
  // What an editor shows in a preview of the bar.
  std::string m_editor_chance_list;

  // Sets the number of segments, their chances in percent, and the selected one, from 0. Throws FormatError for a
  // chance that is no number, and then changes nothing.
  void SetData(int32_t count, std::optional<std::vector<Engine::Value>> chances, int32_t select_index);
  // Takes the values of the preview.
  void UseEditorData();
  // What an editor shows in a preview of the bar.
  void SetEditorData(int32_t count, std::string chances, int32_t select_index);

  // Shows what SetData has set.
  void UpdateView();

 private:
  std::vector<int32_t> SegmentWidths(float barWidth) const;
  std::optional<std::vector<Engine::Ref<Engine::Node>>> FindSegments();
  void ShowSegment(Engine::Node& segment, int32_t index, int32_t width) const;

  Widgets::MissingPart m_missing;
};
