#pragma once

#include <cstdint>
#include <vector>

#include "assets/pools/ObjInstantian.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/MissingPart.h"

namespace Engine {
class KitSlider;
}

// Shows a value against ascending thresholds, on the kit slider of its node. The thresholds get marks at equal
// distances, from 0 at the foreground's place to the last one at its end. The child "exp_value" shows the value.
class MyProgress final : public Engine::Component {
 public:
  static constexpr const char* thumb_item_path = "prefab/ui/ui_use_item/progress_thumb";  // has a child "label"

  static void Describe(Engine::TypeInfo<MyProgress>& type);

  // Puts a 0 in front of the caller's thresholds.
  void InitProgress(std::vector<int32_t>& thresholds, int32_t current);

 private:
  bool TakeParts(Engine::KitSlider& slider);

  ObjInstantian m_progress_obj_list;
  bool m_has_init = false;
  Engine::Ref<Engine::Node> m_tran_thumb;  // the slider no longer moves it
  Widgets::MissingPart m_missing;
};

// A bar with marks at its thresholds: the node's children, each with a "label_desc" and a separator "split_sp". The
// foreground is centred, and slides in from the inset as it fills.
class MyOffsetProgress final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MyOffsetProgress>& type);

  float offset = 0;  // the part of the bar's width that stays free at each end

  // Any value above 0 shows at least a hundredth of the bar.
  void InitProgress(const std::vector<int32_t>& thresholds, int64_t current);
  void SetSliderValue(int32_t current);

 private:
  bool HasParts();
  void PlaceMarks();
  float RateOf(int64_t current) const;
  void Show(float rate);

  ObjInstantian m_progress_obj_list;
  bool m_has_init = false;
  Engine::Ref<Engine::KitSlider> m_slider;
  std::vector<int32_t> m_values;
  float m_border_offset = 0;  // the foreground's left border, as a part of its width
  Widgets::MissingPart m_missing;
};
