/*
 * Plays a queue of items as slides, each started by the end of the one before. AddItems queues
 * items with the direction and seconds set for their template, and UpdateView stops the running
 * slide, fills nodes for the queue and starts the rounds. BeginSlide shows the current item and
 * moves it with a tween, whose completion advances m_rounds and calls BeginSlide again. The index
 * from m_rounds serves both m_item_list and m_trans_list, so the two have to match whenever a
 * slide begins.
 */
#include "ui/legacy/widgets/MVMarquee.h"

#include "base/runtime/Debuger.h"
#include "engine/device/ContentMistakes.h"
#include "engine/kit/KitLabel.h"
#include "engine/motion/Tweens.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "ui/legacy/EditorItems.h"
#include "ui/widgets/older/RenderContainer.h"
#include "ui/widgets/older/UpdateView.h"

using Engine::Node;
using Engine::Vector3;

// Pairs entries with the panel's children by position and stores them under the child's name: with
// children A and B, "h:7,v:3" gives A "h:7" and B "v:3". The entries are only split here; AddItems
// checks their contents.
void MVMarquee::ReadParameters() {
  if (m_editor_item_param.empty() || !m_objects_panel_trans) return;
  const std::vector<std::string_view> entries = Engine::Split(m_editor_item_param, ",");
  const int32_t count = std::min(static_cast<int32_t>(entries.size()), m_objects_panel_trans->ChildCount());
  for (int32_t i = 0; i < count; ++i)
    m_item_param_dict.Set(m_objects_panel_trans->Child(i)->Name(), std::string(entries[i]));
  if (count < std::ssize(entries))
    Engine::WarnOfMistake("MVMarquee has more parameters than templates: " + m_editor_item_param);
}

void MVMarquee::AddItems(std::string name, Legacy::ItemValues data_list, Widgets::SetItemFunc callback, bool clear) {
  // Read only while the dictionary is empty, so a later change of m_editor_item_param has no
  // effect until UseEditorItems clears it.
  if (m_item_param_dict.Count() == 0) ReadParameters();
  if (clear) {
    m_items.ClearPending();
    // SetActiveIndex rejects every index from here until a refresh or the next slide fills this
    // list again.
    m_trans_list.clear();
  }
  ItemInfo slide;
  if (const std::string* parameter = m_item_param_dict.Find(name)) {
    // "h:7" is horizontal for 7 seconds, and any first part other than "h" is vertical. "h" alone
    // or "h:x" brings a warning and keeps the defaults of ItemInfo, as does a template without a
    // parameter, though without the warning.
    const std::vector<std::string_view> parts = Engine::Split(*parameter, ":");
    if (const std::optional<int32_t> seconds = parts.size() > 1 ? Engine::ReadInt32(parts[1]) : std::nullopt) {
      slide.m_direction = parts[0] == "h" ? MarqueeDirection::Horizontal : MarqueeDirection::Vertical;
      slide.m_duration = static_cast<float>(*seconds);
    } else {
      Engine::WarnOfMistake("The marquee parameter \"" + *parameter + "\" of \"" + name + "\" is skipped.");
    }
  }
  m_items.Add(std::move(name), std::move(data_list), std::move(callback), slide);
}

void MVMarquee::UpdateView(float interval, int32_t loop) {
  m_items.operations.Run([=, this] {
    if (!m_missing.Check(m_objects_panel_trans, *this, "m_objects_panel_trans")) return;
    // Stored inside the queued operation, so a call from a fill callback can't change the settings
    // of the refresh that is still running.
    m_interval = interval;
    m_loop = loop;
    // The tween moves a node that FillItems is about to return to the pool, and its completion
    // would advance the new rounds.
    StopSlide();
    FillItems();
    if (m_rounds.Start(static_cast<int32_t>(m_items.m_item_list.size()), m_loop)) BeginSlide();
  });
}

void MVMarquee::FillItems() {
  MVItemPool& pool = m_items.m_item_pool;
  m_items.EnsurePool(*m_objects_panel_trans);
  for (const ItemInfo& item : m_items.TakeOverPending()) pool.AddItem(item.m_trans);
  m_trans_list.clear();
  for (ItemInfo& item : m_items.m_item_list) {
    pool.AddItem(item.m_trans, true);  // which it gets back at once
    item.m_trans = pool.GetItem(item.m_name);
    m_items.Fill(item);
    if (!item.m_trans) continue;
    m_trans_list.push_back(item.m_trans);
    // BeginSlide plans the way from the container sizes, so they are worked out once the item has
    // its contents.
    if (item.m_trans->Get<RenderContainer>()) Widgets::LayOutContainers(*item.m_trans, false);
  }
  // m_trans_list has no entry for an item without a node. Dropping such items here keeps the
  // indexes of both lists equal, and the count for m_rounds right.
  std::erase_if(m_items.m_item_list, [](const ItemInfo& item) { return !item.m_trans; });
  pool.SetOtherDeactive();
}

void MVMarquee::SetActiveIndex(int32_t index) {
  if (index < 0 || index >= std::ssize(m_trans_list)) return Debuger::LogError("select index error");
  // Works on a copy, since switching nodes may run code that changes m_trans_list.
  const auto nodes = m_trans_list;
  for (int32_t i = 0; i < std::ssize(nodes); ++i) {
    if (nodes[i]) nodes[i]->SetActive(i == index);
  }
}

void MVMarquee::BeginSlide() {
  const ItemInfo item = m_items.m_item_list[m_rounds.Current()];
  // The display goes on between an AddItems that clears and the next UpdateView.
  m_trans_list.clear();
  for (const ItemInfo& shown : m_items.m_item_list) m_trans_list.push_back(shown.m_trans);
  SetActiveIndex(m_rounds.Current());
  if (!item.m_trans) return;

  const auto* label = item.m_trans->GetBelow<Engine::KitLabel>(true);
  const auto *own = GetNode().Get<RenderContainer>(), *box = item.m_trans->Get<RenderContainer>();
  const auto* text = label ? label->GetNode().Get<RenderContainer>() : nullptr;
  if (!m_missing.Check(own, *this, "RenderContainer") || !m_missing.Check(box, *this, "RenderContainer on an item") ||
      !m_missing.Check(text, *this, "label with a RenderContainer in an item")) {
    return;
  }
  const auto run =
      Widgets::MarqueeRun::Plan(item.m_direction, own->m_size, box->m_size, text->m_size.x, item.m_duration);
  const Vector3 rest = item.m_trans->LocalPosition();
  // The node waits at its start while the tween is delayed. Both ends are offsets from the rest
  // position: with rest 10, start 100 and end -100 it goes from 110 to -90.
  item.m_trans->SetLocalPosition(rest + run.start);
  m_slide = Engine::Tweens::MoveLocalTo(item.m_trans, rest + run.end, run.duration)
                ->SetEase(Engine::Ease::Linear)
                ->SetDelay(m_interval)
                ->OnComplete({this, [this, node = item.m_trans, rest] {
                                // Has to come before BeginSlide, which reads the rest position
                                // again. With a single item it is the same node, which would
                                // otherwise drift further with each round.
                                node->SetLocalPosition(rest);
                                if (m_rounds.Advance()) BeginSlide();
                              }});
}

void MVMarquee::StopSlide() {
  // m_slide is emptied before the kill, so anything that this sets off finds no slide to stop.
  if (const Engine::TweenHandle slide = std::exchange(m_slide, nullptr)) slide->Kill();
}

void MVMarquee::SetEditorItems(float interval, int32_t loop, std::string_view items, std::string_view parameters) {
  m_editor_data = Engine::ToText(interval) + "," + Engine::ToText(loop);
  m_editor_item_str_list = Legacy::EditorItemsOrDefault(items, m_objects_panel_trans);
  m_editor_item_param = parameters;
}

void MVMarquee::UseEditorItems() {
  const std::vector<EditorItem> entries = Legacy::ReadEditorItems(m_editor_item_str_list, m_objects_panel_trans);
  m_item_param_dict.Clear();
  ReadParameters();
  m_items.ClearPending();
  // The pending items were cleared once above; clearing in each call would leave just the last
  // entry.
  for (const EditorItem& entry : entries) AddItems(entry.name, Legacy::ItemValues(entry.num), {}, false);

  const std::vector<std::string_view> settings = Engine::Split(m_editor_data, ",");
  // Unreadable settings become 2 seconds and endless rounds. They are only stored here, and
  // nothing slides until UpdateView is called.
  m_interval = Engine::ReadFloat(settings[0]).value_or(2);
  m_loop =
      (settings.size() > 1 ? Engine::ReadInt32(settings[1]) : std::nullopt).value_or(Widgets::MarqueeRounds::kEndless);
}
