#pragma once

#include <string>
#include <string_view>

#include "engine/controls/Toggle.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/groups/MVUIReward.h"
#include "ui/widgets/groups/MVUITabGroup.h"

// Check boxes, tabs, button groups and reward slots of the canvas. A tab or button is chosen in the group on its parent.
namespace UiFacade {

void ChooseTabAlone(Engine::Node& tab);  // leaves the flags below the tabs as they are
void ChooseButton(Engine::Node& button);

}  // namespace UiFacade

namespace MVUINew {

// With `ignoreGroup` the group's rules don't act during the change. Afterwards the mark no longer fades; `instant` has no
// effect.
void SetCheckBox(bool isOn, Engine::Node* root, std::string_view path = {}, bool instant = false,
                 bool ignoreGroup = false);
inline constexpr At<&Engine::Toggle::IsOn> GetCheckBox;
// The toggles of one window that are given the same number share a group.
void SetCheckBoxGroup(int32_t group, Engine::Node* root, std::string_view path = {});

inline constexpr At<Widgets::SetTab> SetTab;
inline constexpr At<UiFacade::ChooseTabAlone> SetTabSelf;
inline constexpr At<&MVUITabGroup::ActiveTabName> GetTabActiveName;
void SetAnimTab(bool animated, Engine::Node* root, std::string_view path = {}, Engine::Callback<void()> onShow = {},
                Engine::Callback<void()> onEnd = {});
inline constexpr At<UiFacade::ChooseButton> SetBtn;
inline constexpr At<&MVUIReward::UpdateView> SetReward;

}  // namespace MVUINew
