/*
 * Switches tabs by node name, and builds a row of buttons on top of that. A click on a button's
 * node reaches its MVTabGroup through the click handle, and clickAction passes it to
 * MVButtonGroup::Click. That sets the look of every button and then the page of each linked group.
 */
#include "ui/legacy/widgets/MVTabGroup.h"

#include "base/runtime/GameMistakes.h"
#include "engine/kit/KitNodes.h"
#include "engine/values/Text.h"
#include "ui/legacy/handles/ActionHandles.h"
#include "ui/widgets/older/UpdateView.h"

using Engine::Node;
using Engine::Ref;

void MVTabGroup::OnStart() {
  if (auto* handle = GetNode().Get<OnClickHandle>()) handle->SetClickPreAction({this, &MVTabGroup::OnHandleClick});
}

void MVTabGroup::Active(std::string_view name) {
  Switch(std::string(name), Engine::SetBranchActive);
}

void MVTabGroup::ActiveSelf(std::string_view name) {
  Switch(std::string(name), [](Node& tab, bool isShown) { tab.SetActive(isShown); });
}

void MVTabGroup::Switch(std::string name, void (*show)(Node&, bool)) {
  // Cleared first, so that a name without a match leaves it empty. Several tabs with the same name
  // are all shown.
  ActiveTabName.clear();
  // Goes through a copy, since showing a tab may run code that changes the list.
  for (const Ref<Node>& tab : std::vector(m_trans_list)) {
    if (!tab) continue;
    const bool isShown = tab->Name() == name;
    if (isShown) ActiveTabName = name;
    show(*tab, isShown);
  }
}

void MVTabGroup::SetEditorActiveName(std::string_view name) {
  if (!name.empty()) {
    m_editor_active_name = std::string(name) + "_tab_status";
  } else if (!m_trans_list.empty() && m_trans_list.front()) {
    m_editor_active_name = m_trans_list.front()->Name();
  }
}

void MVTabGroup::UpdateTabGroup() {
  for (const Ref<Node>& tab : std::vector(m_trans_list)) {
    if (!tab) continue;
    Active(tab->Name());
    Widgets::UpdateView(GetNode());
  }
  UseEditorActiveName();
  Widgets::UpdateView(GetNode());
}

void MVButtonGroup::Init() {
  // Click calls Init and Init calls Click; the filled dictionary ends this circle. While no button
  // qualifies, each call tries again.
  if (m_btn_dict.Count() > 0) return;
  for (const Node* button : m_trans_list) {
    auto* looks = button ? button->Get<MVTabGroup>() : nullptr;
    if (!m_missing.Check(looks, *this, "MVTabGroup on a button")) continue;
    looks->clickAction.Add(this, [this](Node* clicked) { Click(*clicked); });
    m_btn_dict.Set(button->Name(), looks);
  }
  // Returns in the first pass, so just the first button is selected.
  for (const auto& [name, looks] : m_btn_dict) return Click(name);
}

void MVButtonGroup::Click(std::string name) {
  Init();
  if (!m_btn_dict.Contains(name)) return LogMistake("[Error! not exist button group]" + GetNode().Name() + ">" + name);
  for (const auto& [button, looks] : m_btn_dict) {
    if (looks) looks->Active(button == name ? MVTabGroup::kSelected : MVTabGroup::kUnselected);
  }
  const std::string page = Engine::Replace(name, "_group_btn", "_tab_status");
  for (const Ref<MVTabGroup>& pages : std::vector(m_tab_group_list)) {
    if (pages) pages->Active(page);
  }
}
