/*
 * Switches between sibling nodes by name, either by turning them on and off, by moving them away,
 * or by fading them. The plain switches all run through SwitchTabs, which visits the tabs and
 * hands each one to a small function that shows or hides it. The cross-fading group replaces the
 * four-argument Active with a tween sequence and works on CanvasGroups kept parallel to tabList.
 * m_activeTabName is the state both share: the fading code sets it before anything else, because
 * IsChosen compares against it.
 */
#include "ui/widgets/groups/MVUITabGroup.h"

#include "engine/kit/KitNodes.h"
#include "engine/pointer/Receivers.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/FadeGroup.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/pointer/MVUIEvent.h"

using Engine::CanvasGroup;
using Engine::Node;

namespace {

// Sets the group's own flag and also each receiver on the active nodes below it, so a faded-out
// tab that is still active takes no taps.
void SetTabRaycasts(CanvasGroup& group, bool isOn) {
  group.takesHits = isOn;
  UiRoot::ForEach<Engine::CanvasReceiver>(group.GetNode(), UiRoot::Scope::Active,
                                          [&](Engine::Component& receiver) { receiver.SetEnabled(isOn); });
}

}  // namespace

void Widgets::SetTab(Node& tab) {
  if (MVUITabGroup* group = tab.Parent() ? tab.Parent()->Get<MVUITabGroup>() : nullptr) group->Active(tab.Name());
}

void MVUITabGroup::OnCreated() {
  // The listeners are looked up at the tap, not here, so those added after creation are called
  // too.
  if (MVUIEvent* event = GetNode().Get<MVUIEvent>()) {
    event->onClick = {this, [this](Node*) { m_onTabClickedCallback(&GetNode()); }};
  }
}

void MVUITabGroup::AddAllChildAsTab() {
  tabList.insert(tabList.end(), GetNode().Children().begin(), GetNode().Children().end());
}

template <class Switch>
void MVUITabGroup::SwitchTabs(const std::string& tabName, const Switch& switchTab) {
  // Starts at the first tab without a home, so known homes are not overwritten by the place a tab
  // was moved to. With 2 homes and 3 tabs only index 2 is recorded. A dead tab gets a zero vector
  // to keep both lists in step, and since homes go by index, tabList has to keep its order.
  for (size_t i = m_homes.size(); UseMoveActive && i < tabList.size(); ++i) {
    m_homes.push_back(tabList[i] ? tabList[i]->LocalPosition() : Engine::Vector3());
  }
  for (size_t i = tabList.size(); i-- > 0;) {
    // Showing or hiding a tab may run hooks that shorten tabList, so the index is checked again
    // before each access.
    Node* tab = i < tabList.size() ? tabList[i].Get() : nullptr;
    if (!tab) continue;
    const bool isShown = tab->Name() == tabName;
    // Set only on a match, so an unknown name hides the tabs but leaves the last shown name in
    // place.
    if (isShown) m_activeTabName = tabName;
    switchTab(*tab, i < m_homes.size() ? m_homes[i] : Engine::Vector3(), isShown);
  }
}

void MVUITabGroup::ActiveTab(const std::string& tabName, bool allActive) {
  EnsureInitUseMoveActive(GetNode());
  SwitchTabs(tabName, [&](Node& tab, Engine::Vector3 home, bool isShown) {
    if (UseMoveActive) {
      // A hidden tab gives up its room in the layout; ActiveButtonGroupTab leaves this flag alone,
      // which is the difference between the two.
      if (MVUILayout* layout = tab.Get<MVUILayout>()) layout->ignoreSelf = !isShown;
      MoveTab(tab, home, isShown);
    } else if (allActive) {
      Engine::SetBranchActive(tab, isShown);
    } else {
      tab.SetActive(isShown);
    }
  });
}

void MVUITabGroup::ActiveButtonGroupTab(std::string tabName) {
  EnsureInitUseMoveActive(GetNode());
  if (!UseMoveActive) return Active(std::move(tabName));
  SwitchTabs(tabName, MoveTab);
}

void MVUITabGroup::MoveTab(Node& tab, Engine::Vector3 home, bool isShown) {
  // Moving a tab back does not help if its node is off, so an inactive tab is first turned on with
  // its branch. Hiding does not turn it off here.
  if (isShown && !tab.IsActive()) Engine::SetBranchActive(tab, true);
  Widgets::ShowByMoving(tab, isShown, home);
}

// Cross-fading

void MVUIAlphaTabGroup::AddAllChildAsTab() {
  MVUITabGroup::AddAllChildAsTab();
  for (CanvasGroup* group : CanvasGroups()) group->takesHits = true;
}

// Those of the living tabs. A template may list tabs without groups.
std::vector<CanvasGroup*> MVUIAlphaTabGroup::CanvasGroups() {
  // Slot i belongs to tab i. A dead tab keeps its slot but is left out of the result, so the
  // returned pointers are not null.
  m_canvasGroupList.resize(tabList.size());
  std::vector<CanvasGroup*> groups;
  for (size_t i = 0; i < tabList.size(); ++i) {
    if (tabList[i]) groups.push_back(m_canvasGroupList[i] = tabList[i]->GetOrAdd<CanvasGroup>());
  }
  return groups;
}

bool MVUIAlphaTabGroup::IsChosen(const CanvasGroup& group) const {
  return group.GetNode().Name() == m_activeTabName;
}

void MVUIAlphaTabGroup::RestoreRaycasts() {
  for (CanvasGroup* group : CanvasGroups()) SetTabRaycasts(*group, IsChosen(*group));
}

void MVUIAlphaTabGroup::Active(std::string tabName, bool needAnim, Action onShowCallBack, Action onEndCallBack) {
  // Has to come first: the old sequence would otherwise go on fading and end by restoring raycasts
  // in the middle of the new switch.
  if (m_switchTween) m_switchTween->Kill();
  m_activeTabName = std::move(tabName);
  if (!needAnim) {
    for (CanvasGroup* group : CanvasGroups()) group->SetAlpha(IsChosen(*group) ? 1 : 0);
    return RestoreRaycasts();
  }
  const Engine::Sequence::Handle sequence = Engine::Tweens::Row();
  CanvasGroup* chosen = nullptr;
  for (CanvasGroup* group : CanvasGroups()) {
    SetTabRaycasts(*group, false);
    if (IsChosen(*group)) {
      chosen = group;
    } else {
      // All of these start at time 0 and run side by side. With 0.3 seconds the others fade until
      // 0.3, then the show callback runs, and the chosen tab fades in until 0.6.
      sequence->Insert(0, Widgets::FadeGroup(*group, 0, animDuration));
    }
  }
  if (chosen) sequence->AppendCallback(std::move(onShowCallBack))->Append(Widgets::FadeGroup(*chosen, 1, animDuration));
  // Hits are restored before the end callback, which thus finds the new tab ready for taps.
  // Without a chosen tab this still runs, while the show callback does not.
  sequence->AppendCallback({this, &MVUIAlphaTabGroup::RestoreRaycasts})->AppendCallback(std::move(onEndCallBack));
  m_switchTween = sequence->SetTarget(this);
}
