/*
 * Switches check boxes, and chooses tabs and buttons by finding the group component on the parent
 * node and handing it the child's name. A group number from a script becomes a toggle group on a
 * holder node named after it, so equal numbers in one window meet in the same group.
 */
#include "ui/facade/canvas/Choices.h"

#include "base/runtime/Debuger.h"
#include "engine/values/Numbers.h"
#include "ui/root/paths/Children.h"
#include "ui/root/paths/Owners.h"
#include "ui/widgets/groups/MVUIButtonGroup.h"

using Engine::Node;
using Engine::Toggle;

namespace {

Node* FindOrMakeRectangle(Node* parent, std::string_view name) {
  if (!parent) return nullptr;
  Node* child = parent->Find(name);
  return child ? child : MVUINew::CreateEmptyRectTransform(name, parent);
}

}  // namespace

void UiFacade::ChooseTabAlone(Node& tab) {
  if (auto* group = MVUINew::Locate<MVUITabGroup>(tab.Parent(), {})) group->ActiveSelf(tab.Name());
}

void UiFacade::ChooseButton(Node& button) {
  if (auto* group = MVUINew::Locate<MVUIButtonGroup>(button.Parent(), {})) group->SetSelectButton(button.Name());
}

void MVUINew::SetCheckBox(bool isOn, Node* root, std::string_view path, bool, bool ignoreGroup) {
  const Engine::Ref<Toggle> toggle = Locate<Toggle>(root, path);
  if (!toggle) return;
  // The group is kept before the toggle leaves it, so that rejoin can give it back.
  const Engine::Ref<Engine::ToggleGroup> group = toggle->Group();
  const auto rejoin = [&] {
    // Listeners run by SetOn may have destroyed the toggle, so it is tested again.
    if (!toggle) return;
    toggle->fades = false;
    toggle->SetGroup(group);
  };

  if (ignoreGroup) toggle->SetGroup(nullptr);
  toggle->fades = true;
  try {
    toggle->SetOn(isOn);
  } catch (...) {  // a failing listener must not cost the toggle its group
    rejoin();
    throw;
  }
  rejoin();
}

void MVUINew::SetCheckBoxGroup(int32_t group, Node* root, std::string_view path) {
  auto* toggle = Locate<Toggle>(root, path);
  if (!toggle) return;
  const Node* window = UiRoot::WindowOf(toggle->GetNode());
  if (!window || window->ChildCount() == 0) {
    return Debuger::LogError("SetCheckBoxGroup: Cannot find uiWindow, path = " + std::string(path));
  }
  // For group 3 the holder is "3" below "TempRoot" in the window's first child. Both are made when
  // absent, and a null from the inner call passes through the outer one.
  Node* holder = FindOrMakeRectangle(FindOrMakeRectangle(window->Child(0), "TempRoot"), Engine::ToText(group));
  if (holder) toggle->SetGroup(holder->GetOrAdd<Engine::ToggleGroup>());
}

void MVUINew::SetAnimTab(bool animated, Node* root, std::string_view path, Engine::Callback<void()> onShow,
                         Engine::Callback<void()> onEnd) {
  const Node* tab = GetTrans(root, path);
  auto* group = tab ? Locate<MVUIAnimatedTabGroup>(tab->Parent(), {}) : nullptr;
  if (group) group->Active(tab->Name(), animated, std::move(onShow), std::move(onEnd));
}
