/*
 * Keeps one button of a group selected, by the name of its node. A click goes through
 * OnClickButton and SetSelectButton to SelectButtonOf, which updates the looks and then stores the
 * name. The second group also makes its buttons: SetStaticItem clones the children once and
 * destroys the originals, while SetItem takes buttons from a pool and returns them at the next
 * call. Both read the same entry list, register buttons through AddButton and finish with
 * UpdateView.
 */
#include "ui/widgets/groups/MVUIButtonGroup.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "base/runtime/Debuger.h"
#include "engine/content/Instantiate.h"
#include "engine/kit/KitNodes.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/groups/MVUITabGroup.h"
#include "ui/widgets/layout/Axes.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/pointer/MVUIEvent.h"
#include "ui/widgets/status/MVUIStatus.h"

using Engine::Axis;
using Engine::Node;
using Engine::Ref;

namespace {

// Shows each button as selected or not. Over a copy: the looks have hooks.
template <class Button, class Show>
void SelectButtonOf(std::vector<Ref<Button>> buttons, const std::string& name, std::string& selected,
                    const Show& show) {
  // The looks are set before it is known whether the name exists, so an unknown name leaves the
  // listed buttons unselected. Buttons that share the name all look selected.
  bool isFound = false;
  for (Button* button : buttons) {
    if (!button) continue;
    const bool isSelected = button->GetNode().Name() == name;
    show(*button, isSelected);
    isFound |= isSelected;
  }
  if (!isFound) return Debuger::LogError("MVUIButtonGroup: tab " + name + " not found!");
  // Stored after the looks have changed, so a hook that reads SelectBtn meanwhile still gets the
  // previous name.
  selected = name;
}

struct ButtonEntry {
  std::string key, name;
};

std::vector<ButtonEntry> ReadButtonEntries(std::string_view items, const std::string& defaultKey) {
  std::vector<ButtonEntry> entries;
  for (const std::string_view entry : Engine::Split(items, ",")) {
    const size_t colon = entry.find(':');
    // A colon in first place is no separator: ":buy" gets the default key and keeps its colon.
    // Only the first colon splits, so "a:b:c" has the key "a" and the name "b:c".
    const bool hasKey = colon != entry.npos && colon > 0;
    entries.push_back({hasKey ? std::string(entry.substr(0, colon)) : defaultKey,
                       std::string(hasKey ? entry.substr(colon + 1) : entry)});
  }
  return entries;
}

std::string KeyOfButtonTemplate(const Node* node) {
  // A child without the suffix is found under its whole name.
  return Engine::Replace(node->Name(), "_tab_group", "");
}

void WarnOfUnknownTemplate(const ButtonEntry& entry, const Node& group) {
  Debuger::LogWarning("[MVUIButtonGroup2] \"" + group.Name() + "\" has no template \"" + entry.key + "\" for \"" +
                      entry.name + "\".");
}

// What is drawn inside the node grows with it; what is laid out or sizes itself is left to the layout.
void ResizeButton(Node& node, Axis axis, float length) {
  const Engine::Vector2 size = node.Rect()->Size();
  // Children grow by the same amount, not in proportion: when a node goes from 100 to 130, a child
  // of 80 becomes 110, and so on down the tree.
  const float change = length - Widgets::Along(axis, size);
  node.Rect()->SetSize(Widgets::With(axis, length, size));
  UiRoot::ForEachChild(node, [&](Node& child) {
    const float own = Widgets::Along(axis, MVUIUtils::GetSize(&child));
    const MVUILayout* layout = child.Get<MVUILayout>();
    const bool sizesItself = layout && (axis == Axis::Horizontal ? layout->m_autoWidth : layout->m_autoHeight);
    const bool isFlowed = layout && layout->m_align == MVUILayout::Align::Auto;
    if (own > 1 && !sizesItself && !isFlowed) ResizeButton(child, axis, own + change);
  });
}

}  // namespace

// Buttons with tabs

void MVUIButtonGroup::OnCreated() {
  const MVUITabGroup::ClickListener onClick(this, &MVUIButtonGroup::OnClickButton);
  for (MVUITabGroup* button : buttonList) {
    if (!button) continue;
    // Removing the listener first keeps a button from calling twice when this hook runs again or
    // the list names it twice.
    button->RemoveOnClickTabListener(onClick);
    button->AddOnClickTabListener(onClick);
  }
  if (!buttonList.empty() && buttonList.front()) OnClickButton(&buttonList.front()->GetNode());
}

void MVUIButtonGroup::OnClickButton(Node* button) {
  SetSelectButton(button->Name());
}

void MVUIButtonGroup::SetSelectButton(std::string btnName) {
  // Has to come first, because the lambda below reads UseMoveActive to choose how the tab is
  // shown.
  EnsureInitUseMoveActive(GetNode());
  SelectButtonOf(buttonList, btnName, m_selectedBtn, [&](MVUITabGroup& button, bool isSelected) {
    const char* tab = isSelected ? TAB_SELECTED : TAB_UNSELECTED;
    if (UseMoveActive) return button.ActiveButtonGroupTab(tab);
    button.Active(tab);
  });
}

void MVUIButtonGroup::BindTabGroup(Node& itemObj) {
  MVUITabGroup* button = itemObj.Get<MVUITabGroup>();
  if (!button) {
    button = itemObj.Add<MVUITabGroup>();
    // A node without a tab group gets one made of its children, and selection then looks for the
    // two tab names among them.
    button->AddAllChildAsTab();
  }
  buttonList.emplace_back(button);
}

// Buttons with statuses

void MVUIButtonGroup2::OnCreated() {
  // In a dynamic group this hook neither binds clicks nor selects a button.
  if (!isStatic) return;
  for (const MVUIStatus* button : buttonList) {
    if (!button) continue;
    if (MVUIEvent* event = button->GetNode().Get<MVUIEvent>()) {
      // The handler is assigned, not added, so it replaces a click handler set earlier.
      event->onClick = {this, &MVUIButtonGroup2::OnClickButton};
    } else {
      Debuger::LogError("Error: tab上缺少事件：" + MVUIUtils::GetTransPath(&GetNode()));
    }
  }
  SelectFirst();
}

void MVUIButtonGroup2::SelectFirst() {
  if (!buttonList.empty() && buttonList.front()) OnClickButton(&buttonList.front()->GetNode());
}

void MVUIButtonGroup2::OnClickButton(Node* button) {
  SetSelectButton(button->Name());
}

void MVUIButtonGroup2::SetSelectButton(std::string btnName) {
  SelectButtonOf(buttonList, btnName, m_selectedBtn, [](MVUIStatus& button, bool isSelected) {
    button.SetStatus(isSelected ? MVUIStatus::STATUS_SELECTED : MVUIStatus::STATUS_UNSELECT);
  });
}

void MVUIButtonGroup2::BindStatus(Node& itemObj) {
  MVUIStatusGroup* button = itemObj.Get<MVUIStatusGroup>();
  if (!button) {
    button = itemObj.Add<MVUIStatusGroup>();
    button->AddDirectChildStatus();
  }
  buttonList.emplace_back(button);
}

// Takes the present children as the templates.
bool MVUIButtonGroup2::CheckTemplates() {
  const Node& node = GetNode();
  const auto isFlowed = [](const Node* child) {
    const MVUILayout* layout = child->Get<MVUILayout>();
    return layout && layout->m_align == MVUILayout::Align::Auto;
  };
  // Counts the children, so it has to run before buttons are added beside the templates. The
  // number later gives the place of the first button.
  m_templateNum = node.ChildCount();
  if (m_templateNum == 0) {
    Debuger::LogError("btns2中没有item: " + node.Name());
    return false;
  }
  if (!std::ranges::all_of(node.Children(), isFlowed)) {
    Debuger::LogError("btns2的子节点必须为自动布局: " + node.Name());
    return false;
  }
  m_defaultItemName = KeyOfButtonTemplate(node.Child(0));
  return true;
}

void MVUIButtonGroup2::AddButton(Node& button, std::string_view name) {
  button.SetName(std::string(name) + "_group_btn");
  // With 2 templates and 2 buttons already made, the new one goes to index 4. The index is set
  // before BindStatus, which lengthens buttonList.
  button.SetSiblingIndex(m_templateNum + static_cast<int32_t>(buttonList.size()));
  BindStatus(button);
}

void MVUIButtonGroup2::SetStaticItem(std::string_view items) {
  if (items.empty()) return;
  isStatic = true;
  buttonList.clear();
  if (!CheckTemplates()) return;
  // The list is taken before clones join the same parent, so the search below cannot match a
  // button made in this loop.
  const std::vector<Node*> templates = GetNode().Children();
  for (const ButtonEntry& entry : ReadButtonEntries(items, m_defaultItemName)) {
    const auto found = std::ranges::find(templates, entry.key, KeyOfButtonTemplate);
    if (found == templates.end()) {
      WarnOfUnknownTemplate(entry, GetNode());
    } else {
      AddButton(*Engine::Instantiate(**found, &GetNode()), entry.name);
    }
  }
  // The templates must be gone at once, because UpdateView shares the size among the children that
  // are left. The count becomes 0 only now, as AddButton needed it in the loop.
  for (Node* used : templates) Engine::DestroyNow(used);
  m_templateNum = 0;
  UpdateView();
  SelectFirst();
}

void MVUIButtonGroup2::SetItem(std::string_view items) {
  if (isStatic) return Debuger::LogError("该ButtonGroup为静态，请让xml加上dyn=\"t\"改为动态设置");
  if (items.empty()) return;
  buttonList.clear();
  // Done once, while the children are still just the templates. On later calls they would include
  // pooled buttons.
  if (!m_pool) {
    if (!CheckTemplates()) return;
    m_pool.emplace().Init(&GetNode(), false, false);
    UiRoot::ForEachChild(GetNode(), [&](Node& child) { m_pool->Prepare(KeyOfButtonTemplate(&child), &child); });
  }
  for (const PooledButton& old : m_pooledButtons | std::views::reverse) {
    // A button whose node was destroyed in the meantime is dropped instead of going back to the
    // pool.
    if (old.node) m_pool->Push(old.key, old.node);
  }
  m_pooledButtons.clear();
  for (const ButtonEntry& entry : ReadButtonEntries(items, m_defaultItemName)) {
    // An unknown key costs only its own entry; a warning is logged and the remaining buttons are
    // still made.
    Node* button = m_pool->HasTemplate(entry.key) ? m_pool->Pop(entry.key) : nullptr;
    if (!button) {
      WarnOfUnknownTemplate(entry, GetNode());
      continue;
    }
    m_pooledButtons.push_back({entry.key, button});
    // A pooled node may come back scaled or inactive from its earlier use.
    button->SetLocalScale(Engine::Vector3::One);
    button->SetActive(true);
    AddButton(*button, entry.name);
  }
  UpdateView();
}

void MVUIButtonGroup2::UpdateView() {
  Engine::SetBranchActive(GetNode(), true);
  if (m_pool) m_pool->DeactiveItems();  // its templates and spare buttons are a part of that subtree
  // The sizes must be set before the layout runs, since it places the buttons by them.
  if (expand) Expand();
  if (MVUILayout* layout = GetNode().Get<MVUILayout>()) layout->UpdateView();
}

void MVUIButtonGroup2::Expand() {
  // Pooled groups count the buttons in use, because their children also include templates and
  // spares. A count of 0 stops here, before the division.
  const auto count = static_cast<float>(m_pool ? std::ssize(m_pooledButtons) : GetNode().ChildCount() - m_templateNum);
  if (count < 1) return;
  const Axis axis = dir == Direction::Horizontal ? Axis::Horizontal : Axis::Vertical;
  const float share = Widgets::Along(axis, MVUIUtils::GetSize(&GetNode())) / count;
  UiRoot::ForEachChild(GetNode(), [&](Node& child) {
    // A width of 100 for 3 buttons gives 33 each, rounded down; heights keep their fraction.
    if (child.Rect()) ResizeButton(child, axis, axis == Axis::Horizontal ? std::floor(share) : share);
  });
}
