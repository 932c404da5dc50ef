#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"
#include "ui/widgets/effects/MarqueeRounds.h"
#include "ui/widgets/pool/MVUIPool.h"

namespace Engine {
class Tween;
}

// Shows items one at a time, each sliding across the node's rectangle after a pause. The items are copies of the
// children of `objectPanel`.
//
//   marquee:AddItems("notice", {first, second}, function(node, data, index) ... end, true)
//   marquee:UpdateView(2, -1)
class MVUIMarquee final : public Engine::Component {
 public:
  using FillCallback = Engine::Callback<void(Engine::Node* item, Engine::Value data, int32_t index)>;

  // How the items of one template run.
  struct ItemConfig {
    // The template that this is about, how it slides and for how many seconds. A text that is wider than its item takes
    // 10 seconds for each item width instead.
    std::string name;
    MarqueeDirection direction = MarqueeDirection::Horizontal;
    int32_t duration = 0;
    static void Describe(Engine::TypeInfo<ItemConfig>& type);
  };
  // What the design-time preview shows.
  struct EditorItem {
    // So many items of that template.
    std::string name;
    int32_t num = 0;
    static void Describe(Engine::TypeInfo<EditorItem>& type);
  };

  // Its children are the templates of the items.
  Engine::Ref<Engine::Node> objectPanel;
  // What an editor shows in a preview.
  std::vector<EditorItem> editorItemList;
  // How the items of each template run.
  std::vector<ItemConfig> itemConfigList;

  // Adds an item for each value, to be shown by the next UpdateView. `name` is a template; `onSetValue(node, value,
  // index)` fills each item, with an index from 0. With `clear` those that still wait are dropped first.
  void AddItems(std::string_view name, const std::vector<Engine::Value>& data, FillCallback onSetValue, bool clear);
  // Replaces what is shown by the waiting items. `loop` counts rounds: -1 is endless, and with 0 all items stand still.
  void UpdateView(float interval, int32_t loop);
  // The rounds of the last UpdateView; -1 is endless.
  int32_t Loop() const { return m_loop; }
  // The seconds between two items.
  float Interval() const { return m_interval; }

  // `items` is "1:3,2:1", children from 1 with their counts; `config` is "h:5,v:8", a direction and duration per child.
  void SetEditorItems(float interval, int32_t loop, std::string_view items, std::string_view config);
  // Has no effect while the game runs.
  void UseEditorValue() {}

  static void Describe(Engine::TypeInfo<MVUIMarquee>& type);

 private:
  struct ItemInfo {
    std::string name;
    float duration = Widgets::MarqueeRun::kUsualDuration;
    MarqueeDirection direction = MarqueeDirection::Horizontal;
    Engine::Value data;
    FillCallback onSetValue;
    Engine::Ref<Engine::Node> trans;
  };

  bool HasPanel() const;
  void RecycleItems();
  bool FillItems();
  void RunCurrentItem();
  void EndRun(Engine::Node* item);

  int32_t m_loop = 0;
  float m_interval = 0;
  std::vector<ItemInfo> m_itemList, m_tempItemList;  // shown, and waiting
  std::optional<MVUIPool> m_itemPool;
  Widgets::MarqueeRounds m_rounds;
  std::shared_ptr<Engine::Tween> m_run;
  uint32_t m_displays = 0;  // tells a fill that one of its callbacks has started another display
};
