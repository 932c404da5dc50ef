#pragma once

#include <string>
#include <vector>

#include "engine/motion/Tween.h"
#include "engine/values/Dictionary.h"
#include "ui/legacy/widgets/PooledItems.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/effects/MarqueeRounds.h"

// Slides a queue of items across its rectangle, one at a time. The marquee, each item and the item's first label carry
// a RenderContainer, from whose sizes the way is planned (MarqueeRounds.h).
class MVMarquee final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVMarquee>& type);

  Engine::Ref<Engine::Node> m_objects_panel_trans;  // holds the templates and the shown items
  std::string m_editor_data;                        // "interval,loop"
  // What an editor shows in a preview of the marquee.
  std::string m_editor_item_str_list;
  // For each child of the panel its direction and its seconds: "h:7,v:3". A text that is wider than its item takes 10
  // seconds for each item width instead.
  std::string m_editor_item_param;

  // `clear` drops the pending items first.
  void AddItems(std::string name, Legacy::ItemValues data_list, Widgets::SetItemFunc callback, bool clear);
  // Each slide waits `interval` seconds. The queue is played `loop` times; -1 is for ever.
  void UpdateView(float interval, int32_t loop);
  // Shows the item with that index, from 0, and hides the others.
  void SetActiveIndex(int32_t index);

  // What an editor shows in a preview of the marquee.
  void SetEditorItems(float interval, int32_t loop, std::string_view items, std::string_view parameters);
  // Adds the items of the preview, in place of those that wait for the next UpdateView.
  void UseEditorItems();

  void OnDestroyed() override { StopSlide(); }

 private:
  struct ItemInfo : Legacy::PooledItem {
    float m_duration = Widgets::MarqueeRun::kUsualDuration;
    MarqueeDirection m_direction = MarqueeDirection::Horizontal;
  };

  void ReadParameters();
  void FillItems();
  void BeginSlide();
  void StopSlide();

  Legacy::PooledItems<ItemInfo> m_items{*this};
  std::vector<Engine::Ref<Engine::Node>> m_trans_list;  // of the shown items
  Engine::Dictionary<std::string, std::string> m_item_param_dict;
  int32_t m_loop = 0;
  float m_interval = 0;
  Widgets::MarqueeRounds m_rounds;
  Engine::TweenHandle m_slide;
  Widgets::MissingPart m_missing;
};
