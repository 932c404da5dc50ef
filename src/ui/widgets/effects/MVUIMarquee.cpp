/*
 * Queued items become a display when UpdateView returns the old nodes to the pool, takes a node
 * for each waiting item and has its callback fill it. RunCurrentItem then activates only the
 * current item and slides it with a tween, whose end leads through EndRun to the next item until
 * the rounds are over. Callbacks may start another display or destroy the marquee in the middle of
 * this, so the steps compare m_displays with the number they began with. SetEditorItems only
 * stores settings and lists, and shows nothing.
 */
#include "ui/widgets/effects/MVUIMarquee.h"

#include <algorithm>
#include <utility>

#include "engine/device/ContentMistakes.h"
#include "engine/device/Guarded.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/Text.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/layout/Sizing.h"

using Engine::Node;
using Engine::Ref;

namespace {

// Calls `take` with the index of each entry of "a:1,b:2", its first part and its number. What it refuses is logged.
template <class Take>
void ReadEditorPairs(std::string_view text, const Take& take) {
  if (text.empty()) return;
  int32_t index = 0;
  for (const std::string_view entry : Engine::Split(text, ",")) {
    const std::vector<std::string_view> parts = Engine::Split(entry, ":");
    const std::optional<int32_t> number = parts.size() < 2 ? std::nullopt : Engine::ReadInt32(parts[1]);
    if (!number || !take(index, parts[0], *number)) {
      Engine::ReportMistake("MVUIMarquee: the entry \"" + std::string(entry) + "\" is malformed.");
    }
    // Refused entries count too, so that later ones keep their place: in "h:x,v:8" the second
    // still has index 1.
    ++index;
  }
}

float WidthOfText(const Node& item) {
  Widgets::SizeHiddenLabels(item);
  Engine::ReusableList<Engine::Text> texts;
  UiRoot::CollectMeasured(item, *texts);
  // Only the first text counts, and an item without one has width 0.
  return texts->empty() ? 0 : texts->front()->Rect().Size().x;
}

}  // namespace

void MVUIMarquee::AddItems(std::string_view name, const std::vector<Engine::Value>& data, FillCallback onSetValue,
                           bool clear) {
  if (clear) m_tempItemList.clear();
  ItemInfo item;
  item.name = name;
  item.onSetValue = std::move(onSetValue);
  // The configuration is copied now, so later changes to it do not reach items that already wait.
  // A template without one keeps the defaults of ItemInfo.
  if (const auto config = std::ranges::find(itemConfigList, name, &ItemConfig::name); config != itemConfigList.end()) {
    item.direction = config->direction;
    item.duration = static_cast<float>(config->duration);
  }
  for (const Engine::Value& value : data) {
    item.data = value;
    m_tempItemList.push_back(item);
  }
}

bool MVUIMarquee::HasPanel() const {
  if (!objectPanel) Engine::ReportMistake("MVUIMarquee on \"" + GetNode().Name() + "\" has no objectPanel.");
  return objectPanel;
}

void MVUIMarquee::UpdateView(float interval, int32_t loop) {
  if (!HasPanel()) return;
  m_interval = interval;
  m_loop = loop;
  if (!m_itemPool) {
    UiRoot::ForEachChild(*objectPanel, [](Node& child) {
      child.MakeRect().SetAnchorMin({0.5f, 0.5f});
      child.MakeRect().SetAnchorMax({0.5f, 0.5f});
    });
    m_itemPool.emplace().Init(objectPanel, true, false);
  }
  // The old nodes go back first, so that the pool can hand them out again for the new items.
  RecycleItems();
  // After a false from FillItems the rounds are left alone, since they may already belong to a
  // newer display.
  if (FillItems() && m_rounds.Start(static_cast<int32_t>(m_itemList.size()), loop)) RunCurrentItem();
}

void MVUIMarquee::RecycleItems() {
  // The run must stop before its node returns to the pool, or it would go on moving a node that
  // another item may use.
  if (m_run) std::exchange(m_run, nullptr)->Kill();
  for (const ItemInfo& item : std::exchange(m_itemList, {})) {
    if (!item.trans) continue;
    Engine::Tweens::Kill(item.trans);
    const std::string key = MVUIUtils::RemoveParam(item.trans->Name());
    item.trans->SetName(key);
    m_itemPool->Push(key, item.trans);
  }
  m_itemPool->DeactiveItems();
}

// False when a callback has destroyed the marquee or started another display.
bool MVUIMarquee::FillItems() {
  const uint32_t display = ++m_displays;
  // The waiting list is emptied before any callback runs, so what a callback adds waits for the
  // next display.
  for (ItemInfo& item : std::exchange(m_tempItemList, {})) {
    item.trans = m_itemPool->Pop(item.name);
    if (!item.trans) continue;
    // Items for which the pool has no node are left out, and the index counts only those that are
    // shown.
    const auto index = static_cast<int32_t>(m_itemList.size());
    // Listed before its callback runs, so that an UpdateView inside the callback can recycle this
    // node as well.
    m_itemList.push_back(item);
    item.trans->SetLocalScale({1, 1, 1});
    MVUIUtils::SetLocalPos(item.trans, {});
    item.trans->SetActive(true);
    Engine::Guarded([&] { item.onSetValue(item.trans, item.data, index); });
    if (IsDestroyed() || display != m_displays) return false;
  }
  return true;
}

void MVUIMarquee::RunCurrentItem() {
  const uint32_t display = m_displays;
  // The display and the list's size are checked again at each step, in case switching a node
  // starts another display.
  for (int32_t index = 0; display == m_displays && index < std::ssize(m_itemList); ++index) {
    if (Node* node = m_itemList[index].trans) node->SetActive(index == m_rounds.Current());
  }
  if (IsDestroyed() || display != m_displays) return;

  const ItemInfo& item = m_itemList[m_rounds.Current()];
  const Ref<Node> node = item.trans;
  // If the item's node is gone, the run is planned with a text width and duration of 0.
  const auto run = Widgets::MarqueeRun::Plan(item.direction, MVUIUtils::GetSize(&GetNode()), MVUIUtils::GetSize(node),
                                             node ? WidthOfText(*node) : 0, node ? item.duration : 0);
  // Placed now, because the tween waits for the interval first and the item is already visible at
  // its start.
  MVUIUtils::SetLocalPos(node, run.start);
  // The marquee owns the run, so that the display goes on when somebody destroys an item.
  m_run = Engine::Tweens::To<Engine::Vector2>([run] { return run.start; },
                                              [node](Engine::Vector2 place) { MVUIUtils::SetLocalPos(node, place); },
                                              run.end, run.duration);
  m_run->SetTarget(this)->SetEase(Engine::Ease::Linear)->SetDelay(m_interval);
  m_run->OnComplete({this, [this, node] { EndRun(node); }});
}

void MVUIMarquee::EndRun(Node* item) {
  MVUIUtils::SetLocalPos(item, {});
  // After the last round nothing more is started, and the last item stays active at position zero.
  if (m_rounds.Advance()) RunCurrentItem();
}

void MVUIMarquee::SetEditorItems(float interval, int32_t loop, std::string_view items, std::string_view config) {
  if (!HasPanel()) return;
  m_interval = interval;
  m_loop = loop;
  const std::vector<Node*>& templates = objectPanel->Children();

  editorItemList.clear();
  // Without a list the preview shows one item of each template.
  if (items.empty()) {
    for (const Node* child : templates) editorItemList.push_back({child->Name(), 1});
  }
  ReadEditorPairs(items, [&](int32_t, std::string_view childNumber, int32_t count) {
    const std::optional<int32_t> number = Engine::ReadInt32(childNumber);
    if (!number || templates.empty()) return false;
    // A number outside the children falls back to the first: with two templates, "9:2" gives two
    // items of the first.
    const bool exists = *number >= 1 && *number <= std::ssize(templates);
    editorItemList.push_back({templates[exists ? *number - 1 : 0]->Name(), count});
    return true;
  });

  itemConfigList.clear();
  ReadEditorPairs(config, [&](int32_t index, std::string_view direction, int32_t duration) {
    // Entries beyond the last template are passed over without a report. Each direction other than
    // "h" is vertical, so "h:5,v:8" gives the first template 5 seconds across and the second 8
    // seconds vertically.
    if (index < std::ssize(templates)) {
      const auto way = direction == "h" ? MarqueeDirection::Horizontal : MarqueeDirection::Vertical;
      itemConfigList.push_back({templates[index]->Name(), way, duration});
    }
    return true;
  });
}
