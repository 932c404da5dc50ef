#pragma once

#include <string_view>

#include "engine/controls/Toggle.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/groups/MVUIReward.h"
#include "ui/widgets/groups/MVUITabGroup.h"

// Check boxes, tabs, button groups and reward slots of the canvas. A tab or button is chosen in the group on its
// parent.
namespace UiFacade {

void ChooseTabAlone(Engine::Node& tab);  // leaves the flags below the tabs as they are
void ChooseButton(Engine::Node& button);

}  // namespace UiFacade

namespace MVUINew {

// Switches a check box. One that is switched on switches the others of its group off. With `ignoreGroup` it can also be
// switched off when its group always wants one on. `instant` has no effect.
void SetCheckBox(bool isOn, Engine::Node* root, std::string_view path = {}, bool instant = false,
                 bool ignoreGroup = false);
// Whether the check box is on.
inline constexpr At<&Engine::Toggle::IsOn> GetCheckBox;
// Puts a check box into a group, of which only one is on at a time. Those of one window that are given the same number
// share it.
void SetCheckBoxGroup(int32_t group, Engine::Node* root, std::string_view path = {});

// Shows this tab, with all nodes below it, in the tab group on its parent, and hides the group's others.
inline constexpr At<Widgets::SetTab> SetTab;
// Like SetTab, but nodes below the tab that were hidden for themselves stay hidden.
inline constexpr At<UiFacade::ChooseTabAlone> SetTabSelf;
// The name of the tab that the tab group on this node has shown last; "" before the first switch.
inline constexpr At<&MVUITabGroup::ActiveTabName> GetTabActiveName;
// Shows this tab in the animated group on its parent, at once when `animated` is false. `onShow` runs when the tab
// begins to appear and `onEnd` when it is there; neither without an animation, or when the next switch comes first.
void SetAnimTab(bool animated, Engine::Node* root, std::string_view path = {}, Engine::Callback<void()> onShow = {},
                Engine::Callback<void()> onEnd = {});
// Selects this button in the button group on its parent.
inline constexpr At<UiFacade::ChooseButton> SetBtn;
// Lets a reward slot show an item of that type: the name of a child in the template "UI/Prefab/ugui_reward_root", such
// as "default_reward". `onGetTrans` is called with the item's node to fill it, `onClick` with it at each tap, for which
// something in the slot or the item must take hits.
inline constexpr At<&MVUIReward::UpdateView> SetReward;

}  // namespace MVUINew
